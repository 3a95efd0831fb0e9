"""Evaluates what users write into the fields of a scenario: one expression over its variables.

A tree of allowed nodes is checked, its attribute reads are put under guard, and Python's own compiler does the rest. So
foreign projects, whose expressions are evaluated as soon as they are shown, reach neither files nor programs. It is no
wall against an author who is trusted anyway: the code of a Python block is free to do everything.
"""
import ast
import builtins
import collections.abc
import datetime
import decimal
import functools
import math
import random
import re
import string
import types

from tarvik_editor import support

ALLOWED_NODES = (
    ast.Expression, ast.Constant, ast.Name, ast.Load, ast.Store, ast.JoinedStr, ast.FormattedValue,
    ast.BoolOp, ast.boolop, ast.BinOp, ast.operator, ast.UnaryOp, ast.unaryop, ast.Compare, ast.cmpop, ast.IfExp,
    ast.List, ast.Tuple, ast.Set, ast.Dict, ast.Starred, ast.Subscript, ast.Slice, ast.Attribute,
    ast.Call, ast.keyword, ast.Lambda, ast.arguments, ast.arg, ast.NamedExpr,
    ast.ListComp, ast.SetComp, ast.DictComp, ast.GeneratorExp, ast.comprehension,
)
BUILTINS = """
    abs all any ascii bin bool bytearray bytes chr complex dict divmod enumerate filter float format frozenset hash hex
    int isinstance issubclass iter len list map max min next oct ord pow range repr reversed round set slice sorted str
    sum tuple zip ArithmeticError Exception IndexError KeyError LookupError TypeError ValueError
""".split()
# They lead from a value to the code that made it.
FORBIDDEN_ATTRIBUTES = {"mro", "gi_frame", "gi_code", "cr_frame", "cr_code", "ag_frame", "ag_code", "tb_frame", "tb_next",
                        "f_globals", "f_locals", "f_builtins", "f_back", "f_code", "func_globals", "func_code"}
FORMATTING = {"format", "format_map"}
OWN_LANGUAGES = {"eval", "query"}  # of data frames
FILE_NAME = "<expression>"
MOST_BITS = 100_000
MOST_STEPS = 1_000_000  # while somebody types
MOST_ITEMS = 100_000_000


class _Module:
    """What a module gives to everybody, without the modules that it uses itself."""

    def __init__(self, module):
        names = getattr(module, "__all__", None) or [name for name in dir(module) if not name.startswith("_")]
        for name in names:
            found = getattr(module, name)
            if not isinstance(found, types.ModuleType):
                setattr(self, name, found)


def _attribute(owner, name):
    if name.startswith("_") or name in FORBIDDEN_ATTRIBUTES:
        raise AttributeError(f"'{name}' can't be used in an expression")
    found = getattr(owner, name)
    if isinstance(found, types.ModuleType):
        raise AttributeError(f"'{name}' can't be used in an expression")
    if name in FORMATTING and isinstance(owner, str):
        return functools.partial(_Formatter().format if name == "format" else _format_map, owner)
    if name in FORMATTING and owner is str:
        return functools.partial(_unbound_format, name)
    if name in OWN_LANGUAGES:
        return functools.partial(_in_own_language, found)
    return found


class _Formatter(string.Formatter):
    """`'{0.name}'.format(x)` reads attributes too."""

    def format_field(self, value, format_spec):
        return _formatted(value, format_spec)

    def get_field(self, field_name, arguments, named):
        first, rest = string._string.formatter_field_name_split(field_name)
        value = self.get_value(first, arguments, named)
        for is_attribute, name in rest:
            value = _attribute(value, name) if is_attribute else value[name]
        return value, first


def _unbound_format(name, text, *arguments, **named):
    return _attribute(text, name)(*arguments, **named)


def _format_map(text, mapping):
    return _Formatter().vformat(text, (), mapping)


def _in_own_language(method, text, *arguments, **named):
    if "@" in str(text) or "__" in str(text):
        raise ValueError("'@' and '__' can't be used in an expression")
    return method(text, *arguments, **named)


def _power(base, exponent, *modulus):
    if not modulus and isinstance(base, int) and isinstance(exponent, int) and exponent * base.bit_length() > MOST_BITS:
        raise OverflowError("the result would be too large")
    return pow(base, exponent, *modulus)


def _shift(number, places):
    if isinstance(places, int) and places > MOST_BITS:
        raise OverflowError("the result would be too large")
    return number << places


def _product(a, b):
    for items, times in ((a, b), (b, a)):
        if isinstance(times, int) and isinstance(items, (str, bytes, list, tuple)) and len(items) * times > MOST_ITEMS:
            raise OverflowError("the result would be too large")
    return a * b


def _check_widths(widths):
    if any(int(width) > MOST_ITEMS for width in widths if width):
        raise OverflowError("the result would be too large")


def _formatted(value, pattern=""):
    if not isinstance(value, (datetime.date, datetime.time)):  # whose patterns may have any text in them
        _check_widths(re.findall(r"\d+", pattern))
    return format(value, pattern)


def _inserted(value, pattern, conversion):
    return _formatted(_Formatter().convert_field(value, conversion), pattern)


def _rest(a, b):
    if isinstance(a, str):  # a pattern: '%5.2f' % price
        _check_widths(sum(re.findall(r"%(?:\(.*?\))?[-+ #0]*(\d*)(?:\.(\d+))?", a), ()))
    return a % b


def _iter(iterable, *end):
    # A function of C that goes through Python's own one, such as sum, could not be ended.
    return _results(iterable, *end) if end else iter(iterable)


def _results(function, end):
    while (result := function()) != end:
        yield result


# No name that a user can write has a blank in it.
GUARDS = {" attribute": _attribute, " power": _power, " shift": _shift, " product": _product, " rest": _rest,
          " inserted": _inserted}
GUARDED_OPERATORS = {ast.Pow: " power", ast.LShift: " shift", ast.Mult: " product", ast.Mod: " rest"}

SYMBOLS = {
    "__builtins__": {"__import__": __import__},  # for what Python imports by itself; no expression can name it
    **{name: value for name, value in vars(math).items() if not name.startswith("_")},  # as older scenarios use them
    **{name: getattr(builtins, name) for name in BUILTINS},
    "pow": _power,
    "iter": _iter,
    "format": _formatted,
    **{module.__name__: _Module(module) for module in (re, math, random, datetime)},
    **{name: getattr(support, name) for name in support.FUNCTION_DATA if name.startswith("datetime_") or name == "sentence"},
    **GUARDS,
}
# What is called is the function, also where a variable has its name: sum($items) beside $sum.
CALLED = "{}()"
SYMBOLS.update({CALLED.format(name): found for name, found in tuple(SYMBOLS.items()) if callable(found)})


def local_names(node):
    """The names that an expression gives to parts of itself."""
    return {part.id if isinstance(part, ast.Name) else part.arg for part in ast.walk(node)
            if isinstance(part, ast.Name) and isinstance(part.ctx, ast.Store) or isinstance(part, ast.arg)}


class _Guarded(ast.NodeTransformer):
    def __init__(self, is_preview, local):
        self.names = set()
        self._is_preview = is_preview
        self._local = local

    def visit(self, node):
        if not isinstance(node, ALLOWED_NODES):
            raise SyntaxError(f"{type(node).__name__} can't be used in an expression")
        return super().visit(node)

    def visit_Name(self, node):
        if node.id.startswith("__"):
            raise SyntaxError(f"'{node.id}' can't be used in an expression")
        self.names.add(node.id)
        return node

    def visit_Attribute(self, node):
        return self._call(" attribute", self.visit(node.value), ast.Constant(node.attr))

    def visit_Call(self, node):
        self.generic_visit(node)
        if isinstance(node.func, ast.Name) and node.func.id in SYMBOLS and node.func.id not in self._local:
            node.func.id = CALLED.format(node.func.id)
        if self._is_preview:
            node.args.insert(0, node.func)
            node.func = ast.Name(" call", ast.Load())
        return node

    def visit_GeneratorExp(self, node):
        self.generic_visit(node)
        return self._call(" made", node) if self._is_preview else node

    def visit_FormattedValue(self, node):  # f'{price:10.2f}'
        self.generic_visit(node)
        if node.format_spec:
            conversion = ast.Constant(chr(node.conversion) if node.conversion > 0 else None)
            node = ast.FormattedValue(self._call(" inserted", node.value, node.format_spec, conversion), -1)
        return node

    def visit_comprehension(self, node):
        return self._going_through(node, "iter")

    def visit_Starred(self, node):
        return self._going_through(node, "value")

    def visit_Compare(self, node):
        self.generic_visit(node)
        if self._is_preview:
            node.comparators = [self._call(" read", part) if isinstance(operator, (ast.In, ast.NotIn)) else part
                                for operator, part in zip(node.ops, node.comparators)]
        return node

    def _going_through(self, node, field):
        self.generic_visit(node)
        if self._is_preview:
            setattr(node, field, self._call(" read", getattr(node, field)))
        return node

    def visit_BinOp(self, node):
        self.generic_visit(node)
        guard = GUARDED_OPERATORS.get(type(node.op))
        return self._call(guard, node.left, node.right) if guard else node

    @staticmethod
    def _call(guard, *arguments):
        return ast.Call(ast.Name(guard, ast.Load()), list(arguments), [])


@functools.lru_cache(512)
def _compiled(code, is_preview=False):
    tree = ast.parse(code.strip(), mode="eval")
    guarded = _Guarded(is_preview, local_names(tree))
    tree = ast.fix_missing_locations(guarded.visit(tree))
    return compile(tree, FILE_NAME, "eval"), tuple(guarded.names)


def _plain(value):
    """Entries of the vault lie among the variables; their secret is read when an expression uses it."""
    return value.value if hasattr(value, "serialize") and hasattr(value, "value") else value


def _run(compiled, names, variables, guards=()):
    symbols = {**SYMBOLS, **dict(guards)}
    for name in names:
        if name in variables:
            symbols[name] = _plain(variables[name])
    return eval(compiled, symbols)


def evaluate(code, variables):
    """The value of the expression. Variables come before everything else that has a name, but for what is called."""
    return _run(*_compiled(code), variables)


def text_of(typed, variables):
    """The value of what was typed, if it is an expression, else the text itself. So is a name that is no variable:
    'list' is a good title."""
    if typed.isidentifier() and typed not in variables:
        return typed
    if typed.startswith("sentence("):
        return str(evaluate(typed, variables))
    try:
        return str(evaluate(typed, variables))
    except Exception:
        return typed


class _Unsure(Exception):
    """Finding out could change something."""


UNCHANGING = (bool, int, float, complex, str, bytes, tuple, frozenset, range, decimal.Decimal, re.Match, re.Pattern,
              datetime.date, datetime.datetime, datetime.time, datetime.timedelta, datetime.timezone)
READING_METHODS = {
    list: {"copy", "count", "index"},
    dict: {"copy", "get", "items", "keys", "values"},
    set: {"copy", "difference", "intersection", "isdisjoint", "issubset", "issuperset", "symmetric_difference", "union"},
}
READING_FUNCTIONS = {id(found) for symbol in SYMBOLS.values()
                     for found in (vars(symbol).values() if isinstance(symbol, _Module) else [symbol])
                     if found not in (random.seed, random.setstate, random.shuffle)}


def _only_reads(function):
    if isinstance(function, functools.partial):
        return function.func is not _in_own_language
    if isinstance(function, types.FunctionType) and function.__code__.co_filename == FILE_NAME:
        return True
    owner = getattr(function, "__self__", None)
    return (id(function) in READING_FUNCTIONS or type(owner) in UNCHANGING or isinstance(owner, str) or
            isinstance(owner, type) and issubclass(owner, UNCHANGING) or
            function.__name__ in READING_METHODS.get(type(owner), ()))


MAKERS = (_iter, map, filter, zip, enumerate, reversed, re.finditer)  # of iterators
FILLING = {"ljust", "rjust", "center", "zfill", "expandtabs"}  # up to any width


class _Preview:
    """Does what changes nothing and comes to an end, and raises _Unsure at the rest."""

    def __init__(self):
        self._made = []  # iterators that the expression may use up, as nobody else knows them
        self.guards = {" call": self.call, " read": self.read, " made": self.made}

    def made(self, iterator):
        self._made.append(iterator)
        return iterator

    def read(self, value):
        if isinstance(value, collections.abc.Iterator) and not any(value is own for own in self._made):
            raise _Unsure
        if isinstance(value, range) and len(value) > MOST_STEPS:
            raise _Unsure
        return value

    def call(self, function, *arguments, **named):
        given = [*arguments, *named.values()]
        if not all(map(_only_reads, [function, *filter(callable, given)])):
            raise _Unsure
        if function in (bytes, bytearray) or getattr(function, "__name__", "") in FILLING:
            if any(isinstance(size, int) and size > MOST_STEPS for size in given):
                raise _Unsure
        if function is range and len(range(*arguments)) > MOST_STEPS:
            raise _Unsure
        for value in given:
            self.read(value)
        if function in (map, filter) and callable(arguments[0]):
            arguments = (functools.partial(self.call, arguments[0]), *arguments[1:])
        if callable(named.get("key")):
            named["key"] = functools.partial(self.call, named["key"])
        result = function(*arguments, **named)
        return self.made(result) if function in MAKERS else result


def preview(code, variables):
    """What an expression gives while it is still typed: [value], or [] where finding out could change something."""
    compiled, names = _compiled(code, is_preview=True)
    if any(isinstance(variables.get(name), collections.abc.Iterator) for name in names):
        return []  # it would be used up
    try:
        return [_run(compiled, names, variables, _Preview().guards)]
    except _Unsure:
        return []


TYPE_NAMES = {"integer": "int", "string": "str", "any": "Any",
              **{name: name for name in ("int", "str", "float", "bool", "list", "dict", "Any")}}


TYPE_NODES = (ast.Expression, ast.Name, ast.Load, ast.Subscript, ast.Tuple, ast.List, ast.BinOp, ast.BitOr)


def check_allowed_types(text, any_enabled=True):
    """The type as Python names it; a ValueError for one that a template of the AI service can't have."""
    if any_enabled:
        return text
    try:
        tree = ast.parse(text.strip(), mode="eval")
    except SyntaxError as error:
        raise ValueError(str(error)) from None
    for node in ast.walk(tree):
        if isinstance(node, ast.Name) and node.id in TYPE_NAMES:
            node.id = TYPE_NAMES[node.id]
        elif isinstance(node, ast.Name) or not (isinstance(node, TYPE_NODES) or ast.unparse(node) == "None"):
            raise ValueError(f"Type '{ast.unparse(node)}' is not allowed")
    return ast.unparse(tree)
