import datetime
import random

import pytest
import tarvik

from tarvik_editor import sandbox, script

VARIABLES = {
    "id": 5, "sum": 12, "input": "typed", "type": "invoice", "random": 4, "max": 7, "len": 3, "sentence": "no", "robot": "R2",
    "text_of": "mine", "print": 1, "x": 16.5, "items": [3, 1, 2], "name": "Ann", "day": datetime.date(2024, 5, 6),
    "datetime": datetime.datetime(2023, 1, 2, 3, 4), "key": tarvik.Secret("hunter2"), "nothing": None,
}


def _outcome(work):
    try:
        return work()
    except Exception as error:
        return type(error)


def _value_in_run(code):
    return _outcome(lambda: sandbox.evaluate(code, VARIABLES))


def _value_in_script(code):
    body = f"variables['datetime'] = input_variables['datetime']\ninput_variables['RESULT'] = _expression({code!r})"
    symbols, variables = {"__name__": "scenario"}, dict(VARIABLES)
    try:
        exec(script.write_script(body), symbols)
    except script.ExportValidationError:
        return SyntaxError
    return _outcome(lambda: symbols["main"](None, variables) or variables["RESULT"])


@pytest.mark.parametrize("code, value", [
    ("sqrt(16) + floor(x)", 20),
    ("round(pi, 2)", 3.14),
    ("id == 5 and sum == 12", True),
    ("sum(items) + sum", 18),
    ("[input, type, max, print, robot, text_of]", ["typed", "invoice", 7, 1, "R2", "mine"]),
    ("len(items) + len", 6),
    ("random + 1", 5),
    ("datetime.year", 2023),
    ("sorted(map(str, items))", ["1", "2", "3"]),
    ("isinstance(x, float)", True),
    ("[last := i for i in items][0] + last", 5),
    ("[half for i in items if (half := i / 2) > 1]", [1.5]),
    ("(lambda *, factor=x: factor * 2)()", 33.0),
    ("(robot := 1) + robot", 2),
    ("(len := 1) + len", 2),
    ("[len for len in items]", [3, 1, 2]),
    ("sentence('Is ', name, ' there? ', x)", "Is Ann there? 16.5"),
    ("sentence('Key: ', key)", tarvik.Secret("Key: hunter2")),
    ("sentence('Dear ', nothing)", ValueError),
    ("int(x) if id else missing", 16),
])
def test_an_expression_has_the_same_value_in_a_script(code, value):
    assert _value_in_run(code) == value
    assert _value_in_script(code) == value


class _RandomExpression:
    """Full of names that the language has too."""

    def __init__(self, seed):
        self._random = random.Random(seed)

    def code(self, depth=3):
        pick = self._random.choice
        if depth == 0 or self._random.random() < 0.2:
            return pick([*(name for name in VARIABLES if name != "datetime"), "pi", "e", "1", "'a'", "2.5", "min", "str"])
        a, b = (self.code(depth - 1) for _ in "ab")
        name = pick(["id", "sum", "new", "robot", "x"])
        return pick([
            f"({a} + {b})", f"({a} == {b})", f"({a} or {b})", f"({a} if {b} else {a})", f"str({a})", f"len({a})",
            f"max({a}, {b})", f"floor({a})", f"[{a}, {b}]", f"[{name} for {name} in {a}]", f"[{a} for {name} in items]",
            f"(lambda {name}={a}, *, y={b}: [{name}, y])()", f"[({name} := {a}), {name}]", f"sentence({a}, ' and ', {b})",
            f"[{name} for i in items if ({name} := {a})]", f"math.floor({a})", f"sorted(items, key=lambda {name}: {a})",
        ])


def test_random_expressions_have_the_same_value_in_a_script():
    for seed in range(300):
        code = _RandomExpression(seed).code()
        assert repr(_value_in_run(code)) == repr(_value_in_script(code)), code


def _step(how, work):
    return f"with rc.{how}:\n rc.check_should_run()\n {work}\n"


@pytest.mark.parametrize("ending, failure, done", [
    ("def run(robot, variables):\n import sys\n sys.exit()", ExceptionGroup, ["always"]),
    ("import sys\nsys.exit('no orders today')", ExceptionGroup, ["always"]),
    ("def run(robot, variables):\n raise KeyboardInterrupt", KeyboardInterrupt, []),
    ("def run(robot, variables):\n try:\n  raise KeyboardInterrupt\n except KeyboardInterrupt:\n  exit()", SystemExit, []),
    ("def run(robot, variables):\n from tarvik import _termination\n _termination._end(15, None)", SystemExit, []),
])
def test_only_who_runs_a_script_ends_it(ending, failure, done):
    """A piece of code in it can't, and is no more than a block that fails."""
    body = (_step("run_on_success()", "code.run(robot, variables)") + _step("run_always()", "robot.append('always')")
            + _step("run_on_success()", "robot.append('next')"))
    symbols, robot = {"__name__": "scenario"}, []
    exec(script.write_script(body, code_modules=[("code", ending)]), symbols)
    with pytest.raises(failure) as raised:
        symbols["main"](robot)
    assert robot == done
    if failure is ExceptionGroup:
        assert [str(error) for error in raised.value.exceptions] == ["The code ended itself with SystemExit. Let it return instead."]


def test_a_run_needs_the_secrets_of_its_own_steps_only(tmp_path, monkeypatch):
    monkeypatch.setattr("tarvik.modules.secrets.FILE", tmp_path / "secrets")
    monkeypatch.setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere")
    in_test, in_production = "run_on_success(is_production_run=False)", "run_on_success(is_production_run=True)"
    body = (_step(in_test, "robot.append(secrets['{{SECRET:a}}'])") + _step(in_test, "robot.append(_expression('b'))")
            + _step(in_production, "robot.append(secrets['{{SECRET:c}}'])")
            + _step(in_production, f"with rc.{in_test}:\n  rc.check_should_run()\n  robot.append(secrets['{{{{SECRET:d}}}}'])")
            + _step("run_on_success()", "robot.append(secrets['{{SECRET:e}}'])"))
    symbols = {"__name__": "scenario"}
    exec(script.write_script(body, secrets=[(key, "Type") for key in "acde"], vault_entries=["b"]), symbols)
    for is_test, secrets in ((True, "aeb"), (False, "ce")):
        monkeypatch.setattr(tarvik, "TARVIK_DEBUG_VALUE", is_test)
        (tmp_path / "secrets").unlink(missing_ok=True)
        with pytest.raises(RuntimeError) as missing:
            symbols["main"]([])
        assert [name for name in "abcde" if f"'{name}'" in str(missing.value)] == sorted(secrets)
        (tmp_path / "secrets").write_text("".join(f"{key}: {key}\n" for key in secrets))
        (tmp_path / "secrets").chmod(0o600)
        robot = []
        symbols["main"](robot)
        assert sorted(map(str, robot)) == sorted(secrets)
