"""Looks up what the script of a block names. A script that is only read would hide a misspelt command until it runs."""
import ast
import copy
import inspect

import tarvik
from tarvik_editor import support


def _takes_the_same(definition):
    """A function with these parameters, for which nothing has to be there that the true one imports."""
    arguments = copy.deepcopy(definition.args)
    for part in ast.walk(arguments):
        if isinstance(part, ast.arg):
            part.annotation = None
    arguments.defaults = [ast.Constant(None) for _ in arguments.defaults]
    arguments.kw_defaults = [default and ast.Constant(None) for default in arguments.kw_defaults]
    return eval(ast.unparse(ast.Lambda(arguments, ast.Constant(None))))


def _refusal(call, function):
    """Why it can't be called so."""
    if any(isinstance(argument, ast.Starred) for argument in call.args):
        return None
    try:
        inspect.signature(function).bind(*call.args, **{keyword.arg: keyword.value for keyword in call.keywords})
    except TypeError as error:
        return f"{ast.unparse(call)}: {error}"
    return None


def unknown_names(code, robots):
    """What a robot of one of these classes lacks, or would refuse, and so for the support functions."""
    problems = set()
    for node in ast.walk(ast.parse(code)):
        if isinstance(node, ast.Attribute) and isinstance(node.value, ast.Name):
            owners = [getattr(tarvik, name) for name in robots] if node.value.id == "robot" else \
                [tarvik] if node.value.id == "tarvik" else []
            problems.update(f"{owner.__name__} has no {node.attr}" for owner in owners if not hasattr(owner, node.attr))
        if not isinstance(node, ast.Call):
            continue
        function = node.func
        known = support.FUNCTION_DATA.get(function.id) if isinstance(function, ast.Name) else None
        if known and isinstance(known.node, ast.FunctionDef):
            problems.add(_refusal(node, _takes_the_same(known.node)))
        if isinstance(function, ast.Attribute) and isinstance(function.value, ast.Name) and function.value.id == "robot":
            arguments = [ast.Constant(None), *node.args]
            if function.attr == "type_text" and len(node.args) == 1:  # into what has the focus
                arguments.append(ast.Constant(None))
            for name in robots:
                if method := getattr(getattr(tarvik, name), function.attr, None):
                    problems.add(_refusal(ast.Call(function, arguments, node.keywords), method))
    return sorted(problems - {None})
