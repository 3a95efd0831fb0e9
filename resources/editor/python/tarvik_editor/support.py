"""Gives the functions of support_functions.py to runs and to scripts.

A run gets each as a script would have it: made from its own lines and what they need, when it is first asked for. So the
editor starts without the libraries that only some of them use, and no function can lack an import in a script.
"""
import ast
import dataclasses
import functools
import importlib
import pathlib
import time

FILE = pathlib.Path(__file__).with_name("support_functions.py")
_LINES = FILE.read_text("utf-8").splitlines()
MODULES_OF_SCRIPTS = ("pathlib", "subprocess", "tarvik", "typing")  # each imports them


@dataclasses.dataclass(frozen=True)
class SourceInfo:
    """One definition, with what a script must have before it."""
    name: str
    imports: tuple  # (module, name or "", alias or None)
    requirements: tuple  # names of other definitions
    node: ast.stmt


def _imports_of(statement):
    for alias in statement.names:
        if isinstance(statement, ast.Import):
            yield alias.name, "", alias.asname
        else:
            yield statement.module, alias.name, alias.asname


def bound_name(imported):
    """How the code behind it calls what was imported."""
    module, name, alias = imported
    return alias or name or module.partition(".")[0]


def _first_line(definition):
    return min(part.lineno for part in (definition, *getattr(definition, "decorator_list", ())))


def source_of(definition, left_out=()):
    """The lines of a definition as they stand in the file, without some of its methods."""
    missing = {number for method in left_out for number in range(_first_line(method), method.end_lineno + 2)}
    lines = range(_first_line(definition), definition.end_lineno + 1)
    return "\n".join(_LINES[number - 1] for number in lines if number not in missing).rstrip()


def _read():
    imports, definitions = {}, {}
    for node in ast.parse("\n".join(_LINES), FILE).body:
        if isinstance(node, (ast.Import, ast.ImportFrom)):
            imports.update((bound_name(imported), imported) for imported in _imports_of(node))
        elif isinstance(node, ast.Assign):
            definitions[node.targets[0].id] = node
        elif isinstance(node, (ast.ClassDef, ast.FunctionDef)):
            definitions[node.name] = node
    for name, node in definitions.items():
        used = {part.id for part in ast.walk(node) if isinstance(part, ast.Name)} - {name}
        yield name, SourceInfo(name, tuple(triple for bound, triple in imports.items() if bound in used),
                               tuple(other for other in definitions if other in used), node)


FUNCTION_DATA = dict(_read())


@functools.cache
def _made(name):
    info = FUNCTION_DATA[name]
    symbols = {requirement: _made(requirement) for requirement in info.requirements}
    symbols["__name__"] = __name__
    lines = [f"import {module}" + (f" as {alias}" if alias else "") if not imported else
             f"from {module} import {imported}" + (f" as {alias}" if alias else "")
             for module, imported, alias in info.imports]
    exec("\n".join(lines), symbols)
    exec(compile(ast.Module([info.node], []), FILE, "exec"), symbols)
    return symbols[name]


def __getattr__(name):
    if name not in FUNCTION_DATA:
        raise AttributeError(f"module {__name__!r} has no attribute {name!r}")
    return _made(name)


@functools.cache
def evaluate(code):
    """The value of a piece of code that a block has written, where a script holds the same piece."""
    names = {part.id for part in ast.walk(ast.parse(code)) if isinstance(part, ast.Name)}
    symbols = {name: importlib.import_module(name) for name in MODULES_OF_SCRIPTS}
    return eval(code, symbols | {name: _made(name) for name in names & FUNCTION_DATA.keys()})


_code_of_modules = {}


def code_module(name, code):
    """The user's own module. It keeps its state from run to run until its code changes."""
    time.sleep = importlib.import_module("tarvik.core.utils.common").tarvik_sleep  # which ends when the run is stopped
    module = _made("import_from_string")(name, code, reload=_code_of_modules.get(name) != code)
    _code_of_modules[name] = code
    return module
