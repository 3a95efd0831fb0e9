"""What stands in for optional packages that are not installed, until somebody uses them."""

__all__ = ["gradio_import", "pandas_import"]

_GUIDE = "https://docs.tarvik.invalid/installation/optional-dependencies"


class _NullImport:
    def __init__(self, module):
        self.__module = module

    def __getattr__(self, name):
        raise ImportError(f"To use {self.__module} module, optional dependency is required. "
                          f"Please follow installation instructions at '{_GUIDE}'")


pandas_import = _NullImport("reader")
gradio_import = _NullImport("deploy")
