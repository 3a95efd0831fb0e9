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


def _as_typed(text):
    """With the members of enumerations as scripts have them: scroll_option.MOUSE_DOWN."""
    def member(match):
        import tarvik

        enumeration, _, name = match[1].rpartition(".")
        if enumeration == "ImplicitWait":
            return name
        alias = re.sub("(?<=[a-z])(?=[A-Z])", "_", enumeration).lower()
        return f"{alias if hasattr(tarvik, alias) else enumeration}.{name}"

    return re.sub(r"<([\w.]+): [^<>]*>", member, text)


def _signature(text):
    from inspect import Parameter, Signature

    text = re.sub(r"tarvik(::|\.(_core\.)?(\w+\.)*)(?=\w)", "", text)
    arguments, _, result = _as_typed(text).rpartition(" -> ")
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


def _explain(error, function, arguments, keywords):
    """Names the types of wrong arguments in place of their values, which may be secrets."""
    if "\nInvoked with: " not in str(error):
        return
    from inspect import signature

    given = [type(argument).__name__ for argument in arguments]
    given += [f"{name}: {type(argument).__name__}" for name, argument in keywords.items()]
    expected = signature(function) if hasattr(function, "__wrapped__") else "(...)"
    raise TypeError(f"{function.__qualname__}{expected} cannot take ({', '.join(given)})") from None


def _written(compiled, owner="", is_method=False):
    def function(*args, **keywords):
        try:
            return compiled(*args, **keywords)
        except TypeError as error:
            _explain(error, function, args, keywords)
            raise

    def method(self, *args, **keywords):
        try:
            return compiled(self, *args, **keywords)
        except TypeError as error:
            _explain(error, method, args, keywords)
            raise

    written = method if is_method else function
    # The name in the code tells the compiled half that this is no script's own version of the method.
    written.__code__ = written.__code__.replace(co_name=compiled.__name__)
    written.__name__ = compiled.__name__
    written.__qualname__ = owner + compiled.__name__
    written.__module__ = "tarvik"
    signature, _, text = (compiled.__doc__ or "").partition("\n")
    written.__doc__ = text.strip()
    if not text.startswith("Overloaded function."):
        written.__wrapped__ = _Compiled(signature)
    return written


def operation(compiled, name, text, arguments, module, owner=None):
    """A function out of the runtime's own list of what it takes; with an owner, a method of that class."""
    def function(*args, **keywords):
        return compiled(*args, **keywords)

    function.__name__ = name
    function.__qualname__ = f"{owner.__name__}.{name}" if owner else name
    function.__module__ = module
    function.__doc__ = "\n".join([text, ""] + [f"    {argument[0]}: {argument[3]}" for argument in arguments]).strip()
    function.__wrapped__ = _Listed(arguments, bool(owner))
    return function


class _Listed:
    """The signature with the real defaults."""

    def __init__(self, arguments, is_method):
        self._arguments = arguments
        self._is_method = is_method

    @property
    def __signature__(self):
        from inspect import Parameter, Signature

        class Argument(Parameter):
            __slots__ = ()

            def __str__(self):
                default = self.default
                if default is Parameter.empty or isinstance(default, str):
                    return super().__str__()
                text = _as_typed(repr(default))
                return str(self.replace(default=_Word(str(default) if text.startswith("<") else text)))

        first = [Argument("self", Parameter.POSITIONAL_OR_KEYWORD)] if self._is_method else []
        return Signature(first + [Argument(name, getattr(Parameter, kind), **default)
                                  for name, kind, default, _ in self._arguments])


def document(module):
    for name, value in list(vars(module).items()):
        if isinstance(value, types.BuiltinFunctionType):
            setattr(module, name, _written(value))
        elif isinstance(value, type):
            _document_class(value)
        elif isinstance(value, types.ModuleType):
            document(value)


def _document_class(cls):
    if not hasattr(cls, "__members__"):  # pickle looks for an enumeration where its module says
        cls.__module__ = "tarvik"
    owner = cls.__name__ + "."
    for name, value in list(vars(cls).items()):
        if type(value).__name__ == "instancemethod":
            setattr(cls, name, _written(value.__func__, owner, is_method=True))
        elif isinstance(value, (staticmethod, classmethod)) and isinstance(value.__func__, types.BuiltinFunctionType):
            setattr(cls, name, type(value)(_written(value.__func__, owner)))
        elif isinstance(value, type) and value.__qualname__ == owner + name:
            _document_class(value)
