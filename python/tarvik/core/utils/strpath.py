from tarvik._core import StrPath
