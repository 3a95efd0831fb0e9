"""Makes compiled functions look like written ones, to `help`, to editors and to `pprint`."""

import re
import types


class LateText:
    """A `__doc__` that is written when somebody reads it."""

    def __init__(self, write):
        self._write = write

    def __get__(self, instance, owner):
        return self._write()


class _Word(str):
    """Shown without quotes in a signature."""

    __repr__ = str.__str__


class _Compiled:
    """Where `inspect.signature` finds the signature, which is made when somebody asks for it."""

    def __init__(self, text):
        self._text = text

    @property
    def __signature__(self):
        return _signature(self._text)


def _pieces(text):
    """Splits at the commas that stand in no bracket or quotes."""
    depth, start, quote = 0, 0, ""
    for place, letter in enumerate(text):
        if quote:
            quote = "" if letter == quote and text[place - 1] != "\\" else quote
        elif letter in "'\"":
            quote = letter
        elif letter in "([{<":
            depth += 1
        elif letter in ")]}>":
            depth -= 1
        elif letter == "," and not depth:
            yield text[start:place].strip()
            start = place + 1
    if text[start:].strip():
        yield text[start:].strip()


def _signature(text):
    from inspect import Parameter, Signature

    text = re.sub(r"tarvik(::|\.(_core\.)?(\w+\.)*)(?=\w)", "", text)
    text = re.sub(r"<([\w.]+): [^<>]*>", r"\1", text)  # members of enumerations
    arguments, _, result = text.rpartition(" -> ")
    parameters, kind = [], Parameter.POSITIONAL_OR_KEYWORD
    for piece in _pieces(arguments[arguments.index("(") + 1:-1]):
        if piece == "*":
            kind = Parameter.KEYWORD_ONLY
            continue
        name, _, more = piece.partition(": ")
        annotation, _, default = more.partition(" = ")
        stars = len(name) - len(name.lstrip("*"))
        parameters.append(Parameter(
            name.lstrip("*"), {0: kind, 1: Parameter.VAR_POSITIONAL, 2: Parameter.VAR_KEYWORD}[stars],
            default=_Word(default) if default else Parameter.empty,
            annotation=_Word(annotation) if annotation and name not in ("self", "cls") else Parameter.empty))
    return Signature(parameters, return_annotation=_Word(result))


def _written(compiled, owner=""):
    def function(*args, **keywords):
        return compiled(*args, **keywords)

    signature, _, text = (compiled.__doc__ or "").partition("\n")
    function.__name__ = compiled.__name__
    function.__qualname__ = owner + compiled.__name__
    function.__module__ = "tarvik"
    function.__doc__ = text.strip()
    if not text.startswith("Overloaded function."):
        function.__wrapped__ = _Compiled(signature)
    return function


class _Method:
    """Calls go straight to the compiled function; who asks the class gets the written one."""

    def __init__(self, compiled, owner):
        self._compiled = compiled
        self._owner = owner
        self._written = None

    def __get__(self, instance, owner):
        if instance is not None:
            return types.MethodType(self._compiled, instance)
        if self._written is None:
            self._written = _written(self._compiled, self._owner)
        return self._written


def document(module):
    for name, value in list(vars(module).items()):
        if isinstance(value, types.BuiltinFunctionType):
            setattr(module, name, _written(value))
        elif isinstance(value, type):
            _document_class(value)
        elif isinstance(value, types.ModuleType):
            document(value)


def _document_class(cls):
    owner = cls.__name__ + "."
    cls.__module__ = "tarvik"
    for name, value in list(vars(cls).items()):
        if type(value).__name__ == "instancemethod":
            setattr(cls, name, _Method(value.__func__, owner))
        elif isinstance(value, (staticmethod, classmethod)) and isinstance(value.__func__, types.BuiltinFunctionType):
            setattr(cls, name, type(value)(_written(value.__func__, owner)))
