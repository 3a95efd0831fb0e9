"""Writes expressions that arrive as trees: operations with their arguments, variables, and plain values."""
import ast
import functools
import math

CALLS = {"abs", "len", "max", "min", "sum", "any", "all"}
BINARY = {"+": ast.Add, "-": ast.Sub, "*": ast.Mult, "/": ast.Div, "//": ast.FloorDiv, "%": ast.Mod, "**": ast.Pow}
SIGNS = {"+": ast.UAdd, "-": ast.USub}
COMPARISONS = {"==": ast.Eq, "!=": ast.NotEq, ">": ast.Gt, ">=": ast.GtE, "<": ast.Lt, "<=": ast.LtE}
CHAINS = {"and": ast.And, "or": ast.Or}
# How many arguments an operation needs, where one is not enough.
FEWEST = {**dict.fromkeys(["*", "/", "//", "%", "**", *COMPARISONS, "contains", "index", "=", "map"], 2), "if_else": 3}
PARTS_OF_VARIABLES = (ast.Name, ast.Attribute, ast.Subscript, ast.Constant, ast.expr_context)


def _variable(node):
    found = ast.parse(node["variable"], mode="eval").body
    if not all(isinstance(part, PARTS_OF_VARIABLES) for part in ast.walk(found)):
        raise ValueError(f"{node['variable']} is no variable.")
    return found


def _literal(value):
    if isinstance(value, float) and not math.isfinite(value):
        return ast.Call(ast.Name("float"), [ast.Constant(str(value))], [])
    if isinstance(value, (int, float)) and math.copysign(1, value) < 0:
        return ast.UnaryOp(ast.USub(), ast.Constant(-value))  # so that its power gets parentheses
    return ast.Constant(value)


def _loop_variable(tree):
    """The first variable in it, those further up first."""
    level = [tree]
    while level:
        for node in level:
            if isinstance(node, dict) and "variable" in node:
                return node["name"]
        level = [argument for node in level if isinstance(node, dict) for argument in node["arguments"]]
    return "_"


def _comprehension(arguments):
    if len(arguments) == 2:
        item = _loop_variable(arguments[0])
    else:
        first = arguments.pop(0)
        item = first["name"] if isinstance(first, dict) and "name" in first else first
    if not isinstance(item, str) or not item.isidentifier():
        raise ValueError(f"{item!r} can't be the name of a variable.")
    element, collection = map(_node, arguments)
    return ast.ListComp(element, [ast.comprehension(ast.Name(item), collection, [], 0)])


def _operation(name, arguments):
    if len(arguments) < FEWEST.get(name, 1) or len(arguments) > 3 and name in ("if_else", "map"):
        raise ValueError(f"The operation {name!r} has {len(arguments)} arguments.")
    if name == "map":
        return _comprehension(arguments)
    nodes = [_node(argument) for argument in arguments]
    first, second, third = (nodes + [None, None])[:3]
    if name in ("lower", "upper") and len(nodes) == 1:
        return ast.Call(ast.Attribute(first, name), [], [])
    if name in CALLS or name in ("lower", "upper"):
        return ast.Call(ast.Name(name), nodes, [])
    if name in SIGNS and len(nodes) == 1:
        return ast.UnaryOp(SIGNS[name](), first)
    if name in BINARY:
        return functools.reduce(lambda left, right: ast.BinOp(left, BINARY[name](), right), nodes)
    if name in COMPARISONS:
        return ast.Compare(first, [COMPARISONS[name]()], [second])
    if name in CHAINS:
        return ast.BoolOp(CHAINS[name](), nodes) if len(nodes) > 1 else first
    if name == "not":
        return ast.UnaryOp(ast.Not(), first)
    if name == "contains":
        return ast.Compare(second, [ast.In()], [first])
    if name == "index":
        return ast.Subscript(first, second)
    if name == "slice":
        return ast.Subscript(first, ast.Slice(second, third))
    if name == "if_else":
        return ast.IfExp(first, second, third)
    if name == "=" and isinstance(first, ast.Name):
        return ast.NamedExpr(first, second)
    raise ValueError(f"The operation {name!r} can't be written there.")


def _node(tree):
    if not isinstance(tree, dict):
        return _literal(tree)
    return _variable(tree) if "variable" in tree else _operation(tree["function"], tree["arguments"])


def render(tree):
    return ast.unparse(_node(tree))
