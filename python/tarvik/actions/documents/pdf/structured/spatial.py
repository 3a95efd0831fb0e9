from tarvik._documents import crop, outside_bbox, within_bbox


def filter_chars(chars, predicate):
    """The characters for which the function says yes."""
    return [char for char in chars if predicate(char)]
