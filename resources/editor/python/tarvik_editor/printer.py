"""Prints a syntax tree as `ast.unparse` does, with what that leaves out: comments, and the lines of long texts.

A comment is the statement `_comment("text")`. As the first one in a `with` block it is the comment behind its head.
"""
import ast
import re

_MARK = re.compile(r"\n( *)\0(comment|head) (\d+)\0|\0text (\d+)\0")


def _comment_in(statement):
    call = statement.value if isinstance(statement, ast.Expr) else None
    is_comment = isinstance(call, ast.Call) and isinstance(call.func, ast.Name) and call.func.id == "_comment"
    return call.args[0].value if is_comment else None


class _Marks(ast.NodeTransformer):
    """Puts a mark, which no code can hold, into the place of each such text."""

    def __init__(self):
        self.texts = []

    def mark(self, kind, text):
        self.texts.append(text)
        return ast.Name(f"\0{kind} {len(self.texts) - 1}\0", ast.Load())

    def visit_Expr(self, node):
        comment = _comment_in(node)
        return self.generic_visit(node) if comment is None else ast.Expr(self.mark("comment", comment))

    def visit_With(self, node):
        comment = _comment_in(node.body[0])
        if comment is not None:
            node.body[0] = ast.Expr(self.mark("head", comment))
        return self.generic_visit(node)

    def visit_Constant(self, node):
        return self.mark("text", node.value) if isinstance(node.value, str) and "\n" in node.value else node

    def visit_JoinedStr(self, node):
        return node  # only Python knows which quotes fit into its own


def _long_text(text):
    shown = "".join(char if char in "\n\t" or char.isprintable() and char != "\\"
                    else char.encode("unicode_escape").decode() for char in text)
    fitting = [quotes for quotes in ('"""', "'''") if quotes not in shown]
    if not fitting:
        return repr(text)
    quotes = min(fitting, key=lambda quotes: quotes[0] == shown[-1])
    if quotes[0] == shown[-1]:
        shown = f"{shown[:-1]}\\{shown[-1]}"
    return quotes + shown + quotes


def printed(tree):
    """The code of a tree, which is used up by that."""
    marks = _Marks()
    code = ast.unparse(marks.visit(tree))

    def fill(found):
        indentation, kind, comment, text = found.groups()
        if text:
            return _long_text(marks.texts[int(text)])
        lines = marks.texts[int(comment)].splitlines() or [""]
        if kind == "head":
            return f"  # {' '.join(lines)}"
        return "".join(f"\n{indentation}# {line}".rstrip() for line in lines)

    return _MARK.sub(fill, f"\n{code}")[1:]
