import datetime

import pytest

from tarvik_editor import variables_text


def test_variables_come_back_from_their_text():
    variables = [("count", 5), ("name", "x='y'\n"), ("all", [None, True, b"\0", {1: (2.5,)}, {3}])]
    text = variables_text.write(variables)
    assert text.splitlines()[0] == "count = 5"
    assert variables_text.read(text) == (variables, [])
    assert variables_text.read(variables_text.write([("day", datetime.date(2024, 1, 1))])) == ([], ["day"])


@pytest.mark.parametrize("line, found", [
    ("  a  =  1  ", [("a", 1)]), ("no sign", []), (" = 5", []), ("a = 1\r\na = 2", [("a", 1), ("a", 2)]),
    ("g = [1, foo, 3]", [("g", [1, 3])]), ("h = {'k': 1, 'when': foo(2)}", [("h", {"k": 1})]),
    ("i = {**x, 'a': 1}", [("i", {"a": 1})]), ("j = --5", [("j", 5)]), ("k = +'a'", [("k", "a")]),
    ("m = {[1]: 2}", [("m", {})]), ("o = [{[1]}]", [("o", [])]), ("p = [1+2j, x]", [("p", [])]),
    ("q = [1+2j]", [("q", [1 + 2j])]), ("t = set()", [("t", set())]),
])
def test_what_is_read_of_a_line(line, found):
    assert variables_text.read(line) == (found, [])


@pytest.mark.parametrize("line", ["c == 1", "c = foo()", "c = abc", "c =", "c = -'a'", "c = {[1]}", "c = " + "[" * 9999])
def test_what_is_no_value(line):
    assert variables_text.read(line) == ([], ["c"])
