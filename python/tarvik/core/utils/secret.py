from tarvik._core import Secret

__all__ = ["Secret"]
