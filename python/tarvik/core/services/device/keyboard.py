"""The keys of a keyboard, whatever drives it."""

from tarvik._core import BaseKey, modifier_keys

MODIFIER_KEYS = tuple(modifier_keys)
