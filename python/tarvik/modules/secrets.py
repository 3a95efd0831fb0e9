"""Where scripts that the editor has exported get their secrets.

In such a script a placeholder stands for each one, such as `{{SECRET:portal}}`. Its text comes from the file `secrets` in
the folder of the machine's configuration, with a line `portal: ...`, or else from the password store of the desktop, where
the editor keeps it.
"""
import json
import os
import re

import tarvik
from tarvik._core import HOME_DIR, Secret

__all__ = ["load_secrets"]

FILE = HOME_DIR / "secrets"
HIDDEN_TEXT = "__hidden__"  # the names of texts that were typed into hidden fields begin so; no two are the same


def load_secrets(vault, placeholders, variables=None, entries=(), only_in_tests=(), only_in_production=()):
    """All secrets that a script needs, by their placeholders, so that it doesn't begin without them. `placeholders` tells
    which block needs each. The `entries` of the vault become variables, unless there are such."""
    not_needed = only_in_production if tarvik.TARVIK_DEBUG_VALUE else only_in_tests
    placeholders = {placeholder: user for placeholder, user in placeholders.items() if placeholder not in not_needed}
    names = {placeholder: _name(placeholder) for placeholder in placeholders}
    wanted = [entry for entry in entries if entry not in variables and entry not in not_needed]
    found, problems = {}, []
    for name in filter(None, [*names.values(), *wanted]):
        found[name] = _find(name, vault, problems)
    users = {names[placeholder]: user for placeholder, user in placeholders.items()}
    missing = [f"'{name}'" + (f" for '{users[name]}'" if users.get(name) else "") for name in found if found[name] is None]
    if missing:
        raise RuntimeError(" ".join([
            f"This machine lacks secrets that the script needs: {', '.join(missing)}. Write each into a line of its own, "
            f"'name: secret', of the file {FILE}, which nobody else may read.", *problems[:1]]))
    for entry in wanted:
        variables[entry] = Secret(found[entry])
    return {placeholder: Secret(found[name] if name else placeholder) for placeholder, name in names.items()}


def _name(placeholder):
    """None for a text that another program has already put in its place."""
    match = re.fullmatch(r"\{\{SECRET:(.+)\}\}", placeholder, re.DOTALL)
    return match and match[1]


def _find(name, vault, problems):
    text = _in_file(name)
    if text is not None:
        return text
    try:
        return _in_store(name, vault)
    except OSError as error:  # a server has none
        problems.append(str(error))
        return None


def _in_file(name):
    if not FILE.exists():
        return None
    if os.name == "posix" and FILE.stat().st_mode & 0o077:
        raise PermissionError(f"Other users may read the secrets in {FILE}. Run: chmod 600 '{FILE}'")
    for line in FILE.read_text(encoding="utf-8-sig").split("\n"):
        if line == f"{name}:":
            return ""
        if line.startswith(f"{name}: "):
            return line[len(name) + 2:]  # to its end, whatever signs are in it
    return None


def _in_store(name, vault):
    from tarvik._passwords import find_password, get_password  # few scripts need what it loads

    text = get_password(f"tarvik:{vault}", name)
    if text is None and name.startswith(HIDDEN_TEXT):
        return find_password(name)
    account, mark, part = name.rpartition("#")  # "work#imap.password"
    if text is not None or not mark:
        return text
    entry = get_password(f"tarvik:{vault}", account)
    try:
        found = json.loads(entry or "null")
        for key in part.split("."):
            found = found[key]
    except (ValueError, KeyError, TypeError):
        return None
    return found if isinstance(found, str) else None
