"""The sections of the configuration."""

from .api import *
from .cache import *
from .database import *
from .logging import *
from .streaming import *
