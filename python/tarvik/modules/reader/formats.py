from tarvik import _invoice


class OrderNumberFormats:
    """Patterns for `ReaderConfig.order_number_formats`."""

    PRIMARY_REGEX_9SLASH3 = _invoice.PRIMARY_REGEX_9SLASH3
    PRIMARY_REGEX_3SLASH9 = _invoice.PRIMARY_REGEX_3SLASH9
    PREDEFINED_REGEX = _invoice.PREDEFINED_REGEX
