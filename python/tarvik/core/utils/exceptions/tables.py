from csv import Error as CSVError

from .base import TarvikException

__all__ = ["CSVError", "ExcelInvalidSheet", "ExcelTableHeaderNotFound", "TableHeaderNotProvided", "TablesException"]


class TablesException(TarvikException):
    """A table cannot be read."""


class ExcelTableHeaderNotFound(TablesException):
    pass


class ExcelInvalidSheet(TablesException):
    """The Excel file has no sheet of that name or number."""


class TableHeaderNotProvided(TablesException):
    pass
