from tarvik._invoice import CloudProcessor

__all__ = ["CloudProcessor"]
