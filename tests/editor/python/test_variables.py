from types import SimpleNamespace

import pytest

from tarvik_editor import notifications, support
from tarvik_editor.variables import PromptVariableException, VariableDict, get_by_path, rows, set_by_path


def test_each_change_is_told_once():
    changes = []
    variables = VariableDict(lambda: changes.append(1))

    def changes_of(change):
        changes.clear()
        change()
        return len(changes)

    assert changes_of(lambda: variables.update(a=1, b=2, c=3)) == 3
    assert changes_of(lambda: variables.setdefault("a", 5)) == 0 and changes_of(lambda: variables.pop("b")) == 1
    assert changes_of(lambda: [len(variables), "a" in variables, dict(variables)]) == 0
    assert variables.popitem() == ("a", 1) and changes_of(variables.clear) == 1


def test_code_joins_them_as_in_a_script():
    variables = VariableDict(lambda: None)
    variables |= {"a": 1, "b": 2}
    assert variables | {"b": 3} == {"a": 1, "b": 3} and {"b": 3} | variables == {"a": 1, "b": 2}
    assert dict(variables) == {"a": 1, "b": 2}


@pytest.mark.parametrize("read", [iter, VariableDict.copy, VariableDict.values, VariableDict.items])
def test_another_thread_may_delete_what_is_being_read(read):
    variables = VariableDict(lambda: None)
    variables.update(a=1, b=2)
    reading = iter(read(variables))
    next(reading)
    del variables["b"]
    assert len(list(reading)) == 1


class Broken:
    name = "x"

    def method(self):
        pass

    @property
    def total(self):
        raise ValueError("unknown")


def shown(value, path=None):
    return {row[4]: row[3] for row in rows(value, path)}


@pytest.mark.parametrize("value, path, lines", [
    ({"b": 1, "a": "it's", "my var": None}, None, {"a": '"it\'s"', "b": "1", "'my var'": "None"}),
    ({"x": 1, 1: 2}, "m", {"m['x']": "1", "m[1]": "2"}),
    ([3, 1], "items", {"items[0]": "3", "items[1]": "1"}),
    (Broken(), "row", {"row.name": "'x'", "row.total": "ValueError('unknown')"}),
    ("text", "t", {}),
])
def test_what_stands_below_a_value(value, path, lines):
    assert shown(value, path) == lines and list(shown(value, path)) == list(lines)


def test_long_values_are_cut():
    (row,) = rows({"many": list(range(1_000_000))}, None)
    assert len(row[3]) < 1100 and row[3].startswith("[0, 1, 2") and row[3].endswith("...")


def test_values_are_reached_by_their_path():
    variables = {"items": [{"a": 1}], "box": SimpleNamespace(name="x"), "my var": 5}
    for path, value in [("items[0]['a']", 2), ("box.name", "y"), ("'my var'", 6), ("new", 7)]:
        set_by_path(variables, path, value)
        assert get_by_path(variables, path) == value
    for path, message in [("5", "Invalid path: 5"), ("x[", "Invalid path syntax: x["),
                          ("items[new]", "Variable references not supported in path expressions.")]:
        with pytest.raises((ValueError, PromptVariableException), match="^" + message.replace("[", r"\[")):
            set_by_path(variables, path, 0)


def test_what_a_run_has_to_report():
    record = support.Notification(message="saved", msg_type="success")
    found = notifications.as_data({"TARVIK_NOTIFICATIONS": [record, (5, "error"), ("a", "b", "c"), "text"]})
    assert [(entry["message"], entry["msg_type"]) for entry in found] == [("saved", "success"), ("5", "error")]
    assert notifications.as_data({}) == []
