import pydoc
import subprocess
import sys

import pytest

import tarvik
from tarvik.core.constants.ui_constants import BoundaryType, FindMethod
from tarvik.core.utils.api_client import CloudClient
from tarvik.core.utils.configuration import TarvikConfig, get_user_config


def test_lower_case_names_are_the_enumerations_themselves():
    assert tarvik.find_method is FindMethod and tarvik.boundary_type is BoundaryType
    assert tarvik.key.LEFT_CONTROL.KEY_C and tarvik.table_anchor.LEFT and tarvik.scroll_option.PAGE_DOWN
    with pytest.warns(DeprecationWarning, match="Please use instead 'tarvik.boundary_type'"):
        assert tarvik.working_area_method.EXCLUDE_BOTH is BoundaryType.EXCLUDE_BOTH
    assert tarvik.user_config is get_user_config()
    assert FindMethod.EQUAL.EXCLUSIVE.is_valid() and not FindMethod.EQUAL.SUBSTRING.is_valid()


def test_importing_stays_light():
    heavy = "{'numpy', 'pydantic', 'inspect', 'multiprocessing', 'asyncio', 'cv2', 'prefect'}"
    code = f"import sys, tarvik; print(sorted({heavy} & set(sys.modules)))"
    assert subprocess.check_output([sys.executable, "-c", code], text=True) == "[]\n"


@pytest.mark.parametrize("name, texts", [
    ("Text", ["Text(label: str = '', find_method: FindMethod = find_method.AUTO,", "A text, read from the screen."]),
    ("BoundBox", ["x_min: integer (required)", "is_inside(self, other: Area, strict: bool = False) -> bool"]),
    ("init_logging", ["init_logging(log_folder: Optional[os.PathLike] = None,", "Opens the log of this run"]),
    ("step", ['@step(name="Read invoices", metric="invoices")']),
    ("user_config", ["Seconds that actions and checks wait for their objects."]),
])
def test_help_reads_like_documentation(name, texts):
    text = pydoc.plain(pydoc.render_doc(getattr(tarvik, name)))
    for expected in texts:
        assert expected in text
    assert "PyCapsule" not in text and "::" not in text


def test_every_public_name_has_a_description():
    assert not [name for name, value in vars(tarvik).items()
                if not name.startswith("_") and (callable(value) or isinstance(value, type)) and not value.__doc__]


def test_wrong_arguments_are_named_by_their_types():
    with pytest.raises(TypeError, match=r"^Text.__init__\(self, label: str = '', .* cannot take \(int, find_method: str\)$"):
        tarvik.Text(3, find_method="hunter2")
    with pytest.raises(TypeError, match=r"cannot take \(NoneType\)$"):
        tarvik.WebRobot(None)


@pytest.mark.parametrize("option, value, error, message", [
    ("text_similarity_threshold", 1, ValueError, r"Text similarity value must be in interval \(0,1\)"),
    ("text_similarity_threshold", "high", TypeError, "Input value of text_similarity_threshold variable is not <float>"),
    ("implicit_wait", 2.5, TypeError, "Input value of implicit_wait variable is not <int>"),
    ("implicit_wait", 10**12, TypeError, "A value of this type or size cannot be used here"),
    ("text_normalization", 3, TypeError, "Input value of text_normalization variable is not callable"),
    ("text_normalization", len, TypeError, "Return type of text_normalization method is not '<str>'"),
    ("text_normalization", lambda text: 1 / 0, ZeroDivisionError, "division by zero"),
    ("text_find_strategy", FindMethod.EQUAL, TypeError, "Input value of text_find_strategy variable is not <list>"),
    ("text_find_strategy", ["EQUAL"], TypeError,
     "Input method='EQUAL' of text_find_strategy variable is not list of <FindMethod>"),
])
def test_options_refuse_what_does_not_fit(option, value, error, message):
    before = getattr(tarvik.user_config, option)
    with pytest.raises(error, match=message):
        setattr(tarvik.user_config, option, value)
    assert getattr(tarvik.user_config, option) == before


def test_options_are_kept_as_they_were_given():
    options = tarvik.user_config
    options.text_normalization = str.upper
    options.text_find_strategy = [FindMethod.EQUAL]
    options.text_find_strategy.append(FindMethod.SIMILAR)
    assert options.text_normalization is str.upper and options.text_find_strategy == [FindMethod.EQUAL, FindMethod.SIMILAR]
    options.text_normalization, options.text_find_strategy, options.implicit_wait = None, [], None
    assert (options.text_normalization, options.text_find_strategy, options.implicit_wait) == (None, [], 0)


def test_a_broken_environment_is_named(script):
    run = script("import tarvik", TARVIK_DEBUG="maybe")
    assert run.err.splitlines()[-1].endswith("The environment variable TARVIK_DEBUG must be a whole number, not 'maybe'.")
