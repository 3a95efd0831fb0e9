import pickle

import pytest

from tarvik._core import BaseKey, BoundaryType, FindMethod, IconCategory, LayoutAnchor, LayoutPositions


def test_keys_chain_in_order():
    copy = BaseKey.LEFT_CONTROL.KEY_C
    assert copy is BaseKey.LEFT_CONTROL + BaseKey.KEY_C
    assert copy is BaseKey(["ctrlleft", "c"])
    assert copy != BaseKey.KEY_C.LEFT_CONTROL
    assert list(copy) == [BaseKey.LEFT_CONTROL, BaseKey.KEY_C] and len(copy.KEY_C) == 3
    assert str(copy) == "BaseKey.LEFT_CONTROL.KEY_C"
    assert repr(copy) == "<BaseKey.LEFT_CONTROL.KEY_C: 'ctrlleft'.'c'>"
    assert len(BaseKey) == 101 and BaseKey.DOUBLE_HYPHEN in BaseKey
    assert BaseKey.LEFT_CONTROL.DOUBLE_HYPHEN is BaseKey.LEFT_CONTROL.EQUAL
    with pytest.raises(ValueError, match="no such key"):
        BaseKey("no such key")


@pytest.mark.parametrize("name, meant", [("ESC", "ESCAPE"), ("CTRL", "LEFT_CONTROL or RIGHT_CONTROL"), ("PAGEDOWN", "PAGE_DOWN")])
def test_an_unknown_key_leads_to_the_near_ones(name, meant):
    for keys in (BaseKey, BaseKey.LEFT_CONTROL):
        with pytest.raises(AttributeError, match=f"BaseKey has no {name}. Is it {meant}\\?"):
            getattr(keys, name)
    assert not hasattr(BaseKey, "no_such_key")


def test_options_fold_together():
    both = FindMethod.EQUAL.EXCLUSIVE
    assert both == FindMethod.EXCLUSIVE.EQUAL == FindMethod.EQUAL | FindMethod.EXCLUSIVE
    assert len(both) == 2 and list(both) == sorted(both, key=lambda option: option.value)
    assert str(BoundaryType.TOP_EDGE.LEFT_EDGE) == "BoundaryType.TOP_LEFT_CORNER"


def test_members_travel_to_other_processes():
    for member in (BaseKey.LEFT_CONTROL.KEY_C, FindMethod.EQUAL.EXCLUSIVE, IconCategory.CHECK, LayoutAnchor.LEFT):
        assert pickle.loads(pickle.dumps(member)) is member


def test_text_members_equal_their_text():
    first = next(iter(IconCategory))
    assert first == first.value and IconCategory(first.value) is first
    assert LayoutAnchor(next(iter(LayoutAnchor)).value) is next(iter(LayoutAnchor))
    assert LayoutPositions.IS_ABOVE and LayoutPositions.IS_ABOVE != 0 and LayoutPositions(0) is LayoutPositions.IS_ABOVE
