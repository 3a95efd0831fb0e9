from tarvik._documents import Char, DocumentText, FontInfo, Line, PageText, Word
