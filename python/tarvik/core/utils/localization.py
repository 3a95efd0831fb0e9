"""Texts for the user in the language of the environment variable TARVIK__LOCALE."""

import contextlib
import enum

from tarvik._core import LOCALE_KEY, LOCALE_ROOT, LOCALE_VALUE, available_locales, gettext, speak

__all__ = ["LOCALE_KEY", "LOCALE_ROOT", "LOCALE_TRANSLATIONS", "LOCALE_VALUE", "AvailableLocales", "gettext", "in_language"]

AvailableLocales = enum.Enum("AvailableLocales", {name: name for name in available_locales})


class _Translations:
    """The catalogue, with the names that template engines look for."""

    gettext = staticmethod(gettext)

    def ngettext(self, singular, plural, number):
        return gettext(singular if number == 1 else plural)


LOCALE_TRANSLATIONS = _Translations()


@contextlib.contextmanager
def in_language(language):
    """Texts that are made in this block and thread are in this language, such as "de"."""
    former = speak(language)
    try:
        yield
    finally:
        speak(former)
