class FAIL(Exception):
    pass
