import datetime
import time

import pytest

from tarvik_editor import sandbox

START = datetime.date(2024, 2, 28)


@pytest.mark.parametrize("code, value", [
    ("count + 1", 5),
    ("(n := 3) * n", 9),
    ("math.floor(2.7)", 2),
    ("sqrt(16)", 4),
    ("datetime_add(START, days=2)", datetime.date(2024, 3, 1)),
    ("f'{count:03}' + '{0.year}'.format(START)", "0042024"),
    ("f'{names!r:>16.5}|{START:%Y 20240228123}'", "           ['Ada|2024 20240228123"),
    ("'No. 20240228123: %5.1f' % count + format(count, '>3')", "No. 20240228123:   4.0  4"),
    ("sum(x * count for x in [1, 2] if x > 1)", 8),
    ("max(names, key=lambda name: len(name))", "Grace"),
    ("re.sub('a', 'o', names[0])", "Ado"),
    ("next(iter(names)) + next(name for name in names)", "AdaAda"),
    ("[*zip(names, map(len, names))]", [("Ada", 3), ("Grace", 5)]),
    ("'Grace' in reversed(names)", True),
    ("sorted(names, key=len, reverse=True)[0]", "Grace"),
])
def test_expressions_have_values(code, value):
    variables = {"count": 4, "START": START, "names": ["Ada", "Grace"]}
    assert sandbox.evaluate(code, variables) == value
    assert sandbox.preview(code, variables) == [value]
    assert len(variables) == 3


@pytest.mark.parametrize("code", [
    "", "1 +", "x = 1", "print(1)", "open('a')", "dir()", "missing", "eval('1')", "__import__('os')", "().__class__",
    "random._os", "datetime.sys", "'{0.__class__}'.format(1)", "str.format('{0.__class__}', 1)",
    "'{a.__class__}'.format_map({'a': 1})", "(x for x in [1]).gi_frame", "getattr(1, 'real')", "9 ** 9 ** 9", "1 << 10 ** 9",
    "[0] * 10 ** 12", "f'{1:>10000000000}'", "f'{1:>{10 ** 10}}'", "'{:>10000000000}'.format(1)", "format(1, '>10000000000')",
    "'%10000000000d' % 1", "'%.10000000000f' % 1", "(lambda: (yield))()",
])
def test_what_an_expression_must_not_do(code):
    for run in (sandbox.evaluate, sandbox.preview):
        with pytest.raises(Exception):
            run(code, {})


@pytest.mark.parametrize("code", [
    "items.pop()", "items.sort()", "list(map(items.append, [1]))", "file.unlink()", "next(lines)", "list(lines)",
    "random.shuffle(items)", "random.seed(1)", "sum(range(10 ** 10))",
    "next(open['it'])", "list(open['it'])", "[*open['it']]", "[x for x in open['it']]", "sum(x for x in open['it'])",
    "'b' in open['it']", "' '.join(open['it'])", "list(zip(*open.values()))", "list(map(next, open.values()))",
    "max(open.values(), key=list)", "[next(it) for it in open.values()]", "next(iter(open['it']))",
    "sum(open['long'])", "'a'.ljust(10 ** 11)",
])
def test_typing_an_expression_changes_nothing(code, tmp_path):
    file = tmp_path / "kept"
    file.touch()
    variables = {"items": [3, 1], "file": file, "lines": iter("ab"), "open": {"it": iter("ab"), "long": range(10 ** 12)}}
    assert sandbox.preview(code, variables) == []
    assert variables["items"] == [3, 1] and file.exists() and list(variables["lines"]) == ["a", "b"]
    assert list(variables["open"]["it"]) == ["a", "b"]


@pytest.mark.parametrize("text, checked", [
    ("integer", "int"), ("list[string]", "list[str]"), ("dict[string, any]", "dict[str, Any]"),
    ("dict[str, int | None]", "dict[str, int | None]"),
    ("Decimal", "Type 'Decimal' is not allowed"), ("().__class__", "Type '().__class__' is not allowed"),
    ("list[", "'[' was never closed (<unknown>, line 1)"),
])
def test_types_of_templates(text, checked):
    try:
        assert sandbox.check_allowed_types(text, any_enabled=False) == checked
    except ValueError as error:
        assert str(error) == checked
    assert sandbox.check_allowed_types(text) == text


def test_an_expression_seen_before_is_fast():
    variables = {f"name_{i}": i for i in range(100)}
    sandbox.evaluate("name_1 + len('a')", variables)
    start = time.perf_counter()
    for _ in range(1000):
        sandbox.evaluate("name_1 + len('a')", variables)
    assert time.perf_counter() - start < 0.05
