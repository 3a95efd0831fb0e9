from tarvik._core import StreamingConfig
