"""What may follow the text before the cursor while an expression is typed.

It comes as tokens (kind, text, place), in which variables have their dollar sign.
"""
import inspect
import re
from collections.abc import Mapping

from tarvik_editor import sandbox
from tarvik_editor.variables import VaultSecretValue

MOST_INDICES = 5  # that are offered of one list


def _type_name(value):
    return "Secret" if isinstance(value, VaultSecretValue) else type(value).__name__


def _find(mapping, name):
    """[the key that is spelled like this, whatever its case], or []."""
    return next(([key] for key in mapping if str(key).lower() == name.lower()), [])


def _read(owner, name):
    """An attribute for the list of all. A property written in Python may do anything, so it isn't asked."""
    found = inspect.getattr_static(owner, name, None)
    if isinstance(found, property) and inspect.isfunction(found.fget):
        return found
    try:
        return getattr(owner, name)
    except Exception:
        return None


def _symbol(name):
    """A function or module. Other words are but words: "It costs 5 e." """
    found = sandbox.SYMBOLS.get(name)
    return None if isinstance(found, float) else found


class _Chain:
    """A name and what is read from its value, `$orders[0]['total']`, as far as it has been typed."""

    def __init__(self, variables, start):
        self.variables = variables
        self.start = start  # of what a suggestion replaces
        self.value = None
        self.code = ""  # with the names and keys as they are really spelled
        self.typed = ""  # of the next name or key
        self.quote = ""
        self.expects = self.name

    def name(self, kind, text, place, is_last):
        if kind == "DOT":  # behind a call or a list, whose value nobody knows yet
            self.expects = self.attribute
            return self
        if kind != "IDENTIFIER":
            is_sign = is_last and text.endswith("$")  # of a name that comes next
            return _Chain(self.variables, place + len(text) - is_sign)
        self.start = place
        if is_last:
            self.typed = text
            return self
        name = text.removeprefix("$")
        found = _find(self.variables, name)
        self.value = self.variables[found[0]] if found else _symbol(name)
        self.code = text.removesuffix(name) + (found[0] if found else name)
        self.expects = self.accessor
        return self

    def accessor(self, kind, text, place, is_last):
        if kind not in ("L_BRACKET", "DOT"):
            return _Chain(self.variables, place).name(kind, text, place, is_last)
        self.expects = self.key if kind == "L_BRACKET" else self.attribute
        return self

    def key(self, kind, text, place, is_last):
        if kind == "QUOTE":
            self.quote = text
            self.expects = self.quoted_key
        elif text.startswith("$") or kind not in ("IDENTIFIER", "NUMBER"):
            return _Chain(self.variables, place).name(kind, text, place, is_last)
        elif is_last:
            self.typed = text
        else:
            self._enter(text)
        return self

    def quoted_key(self, kind, text, place, is_last):
        if text == self.quote:
            self._enter(self.typed)
        else:
            self.typed += text
        return self

    def _enter(self, key):
        self.typed = ""
        self.expects = self.end_of_key
        if isinstance(self.value, Mapping):
            found = _find(self.value, key)
        else:
            found = [int(key)] if isinstance(self.value, (list, tuple)) and key.isdecimal() else []
        try:
            self.value = self.value[found[0]]
            self.code += f"[{found[0]!r}]"
        except LookupError:
            self.value = None

    def end_of_key(self, kind, text, place, is_last):
        if kind == "R_BRACKET":
            self.expects = self.accessor
        return self

    def attribute(self, kind, text, place, is_last):
        if kind != "IDENTIFIER":
            return _Chain(self.variables, place + len(text))
        if is_last:
            self.typed = text
            return self
        self.value = getattr(self.value, text, None)
        self.code += "." + text
        self.expects = self.accessor
        return self

    def suggestions(self):
        if self.expects == self.name:
            yield from self._variables()
        elif self.value is None or isinstance(self.value, VaultSecretValue):
            return
        elif self.expects in (self.key, self.quoted_key):
            yield from _items(self.value, self._code_of_variable(), self.typed)
        elif self.expects == self.accessor:
            yield from _items(self.value, self._code_of_variable())
            yield from _attributes(self.value, self.code)
        elif self.expects == self.attribute:
            yield from _attributes(self.value, self.code, self.typed)

    def _code_of_variable(self):
        is_symbol = self.code.startswith("$") or re.match(r"\w+", self.code)[0] not in self.variables
        return self.code if is_symbol else "$" + self.code

    def _variables(self):
        for name, value in self.variables.items():
            code = f"${name}"
            if name.isidentifier() and not inspect.ismodule(value) and (
                    code.startswith(self.typed) or name.startswith(self.typed)):
                if isinstance(value, Mapping):
                    yield from _items(value, code)
                yield code, _type_name(value)


def _items(owner, code, typed=""):
    if isinstance(owner, Mapping):
        for key, value in owner.items():
            if str(key).lower().startswith(typed.lower()):
                yield f"{code}[{key!r}]", _type_name(value)
    elif isinstance(owner, (list, tuple)):
        places = [place for place in range(len(owner)) if str(place).startswith(typed)]
        last = places[-1:] if not typed and len(places) > MOST_INDICES else []
        for place in places[:MOST_INDICES] + last:
            yield f"{code}[{place}]", _type_name(owner[place])


def _attributes(owner, code, typed=""):
    for name in sorted(dir(owner)):
        if name.startswith(typed) and not name.startswith("_"):
            found = _read(owner, name)
            if found is not None:
                yield f"{code}.{name}{'()' if callable(found) else ''}", _type_name(found)


def complete(tokens, variables):
    """The suggestions with their types, the place from which they replace the text, and what closes an open key."""
    chain = _Chain(variables, 0)
    words = [token for token in tokens if token[0] != "WS"]
    end = 0
    for token in tokens:
        kind, text, place = token
        end = place + len(text)
        if chain.expects == chain.quoted_key:
            chain = chain.quoted_key(*token, False)
        elif kind in ("L_PAREN", "OPERATOR"):
            chain = _Chain(variables, end)
        elif kind != "WS":
            chain = chain.expects(*token, token is words[-1])
    if tokens and tokens[-1][0] == "WS" and chain.expects != chain.quoted_key:
        chain = _Chain(variables, end)
    closing = chain.quote + "]" if chain.expects == chain.quoted_key else "]" if chain.expects == chain.key else ""
    return {"items": dict(chain.suggestions()), "start": chain.start, "closing": closing}


def signature(function):
    """Of a function of the modules that expressions may use; empty for any other."""
    for module in ("re", "math", "random", "datetime"):
        found = getattr(sandbox.SYMBOLS[module], function, None)
        if callable(found):
            try:
                parameters = list(inspect.signature(found).parameters)
            except ValueError:
                break
            doc = (inspect.getdoc(found) or "").partition("\n")[0]
            return {"name": f"{module}.{function}", "parameters": parameters, "doc": doc}
    return {}
