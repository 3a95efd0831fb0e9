"""Everything the runtime raises. Several kinds are standard exceptions as well: `except IndexError` works."""

from .base import *
from .http import *
from .pdf import *
from .process import *
from .search_objects import *
from .tables import *
