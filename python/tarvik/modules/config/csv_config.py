import csv
from typing import List

from .base import BaseConfig, NormalizedBox

__all__ = ["CSVConfig"]


class CSVConfig(BaseConfig[List[NormalizedBox]]):
    """A table that a scenario looks things up in, from a CSV file with a line of headers.

        suppliers = CSVConfig("suppliers.csv", "configs")
        suppliers["Supplier"]["Lamp and Light"].account  # the row of this supplier, then its column "Account"

    `dialect` is one of the module `csv`, which a script may add to.
    """

    def __init__(self, file_name=None, file_dir=None, encoding="utf-8", dialect="excel"):
        self._dialect = dialect
        super().__init__(file_name, file_dir, encoding)

    def load_config(self, path):
        if path is None:
            return []
        with open(path, encoding=self._encoding, newline="") as file:
            return list(map(NormalizedBox, csv.DictReader(file, dialect=self._dialect)))

    def __getitem__(self, column):
        """The rows by what they hold in this column; of equal ones the last."""
        return {row[column]: row for row in self.raw_data}

    def __getattr__(self, column):
        if column.startswith("_"):
            raise AttributeError(column)
        return {row[row._key(column)]: row for row in self.raw_data}

    def __contains__(self, column):
        return any(column in row for row in self.raw_data)

    def __iter__(self):
        return iter(self.raw_data)
