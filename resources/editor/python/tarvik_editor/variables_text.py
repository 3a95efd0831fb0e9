"""Variables as text that users copy and paste: one line for each, as `name = 'Anna'`."""
import ast
import warnings


def write(variables):
    return "\n".join(f"{name} = {value!r}" for name, value in variables)


def read(text):
    """(pairs of name and value, the names whose values are no literals)"""
    found, failed = [], []
    for line in text.splitlines():
        name, equals, value = line.partition("=")
        if not equals or not name.strip():
            continue
        try:
            found.append((name.strip(), _value(value.strip())))
        except Exception:  # whatever Python finds wrong, also that it is nested too deeply
            failed.append(name.strip())
    return found, failed


def _value(text):
    with warnings.catch_warnings():
        warnings.simplefilter("ignore")
        try:
            return ast.literal_eval(text)
        except Exception:
            return _readable_part(ast.parse(text, mode="eval").body)


def _readable_part(node):
    """What other programs print holds objects too, such as dates. They are left out of lists and mappings."""
    match node:
        case ast.Constant():
            return node.value
        case ast.UnaryOp(op=ast.USub()):
            return -_readable_part(node.operand)
        case ast.UnaryOp(op=ast.UAdd()):
            return _readable_part(node.operand)
        case ast.Dict():
            entries = zip(node.keys, node.values)
            return {key: value for entry in entries if entry[0] for key, value in _readable_entry(*entry)}
        case ast.List() | ast.Tuple() | ast.Set():
            kind = {ast.List: list, ast.Tuple: tuple, ast.Set: set}[type(node)]
            return kind(value for item in node.elts for value in _readable(item))
    raise ValueError(f"{type(node).__name__} is no literal")


def _readable(node):
    try:
        return [_readable_part(node)]
    except (ValueError, TypeError):
        return []


def _readable_entry(key, value):
    pairs = [(name, content) for content in _readable(value) for name in _readable(key)]
    try:
        return dict(pairs).items()
    except TypeError:  # a list can't be a key
        return []
