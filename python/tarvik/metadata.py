"""Which version of the package this is, and who stands behind it."""

from tarvik._core import VERSION as __version__

__status__ = "5 - Production/Stable"
__author__ = "The Tarvik maintainers"
__contact__ = "maintainers@tarvik.invalid"
