import copy
import pickle

import numpy
import pytest

from tarvik.core.services.layout_service import are_inside, are_spaced_in_rows, is_inside_with_margins
from tarvik.core.utils.bound_box import Area, BoundBox, Point, UiSize, draw_boxes
from tarvik.core.utils.distance_utils import calculate_normalized_distance
from tarvik.core.utils.exceptions import ElementIndexError, SearchObjectError
from tarvik.core.utils.image_utils import ImageLine, crop_image, differences_as_bound_box, get_dominant_color
from tarvik.core.utils.search_objects import *
from tarvik._core import BoundaryType, FindMethod, SearchObjectType, UIElementType


def test_search_objects_combine_and_print():
    button = OnTheRight(Button("Save"), Text("Name"), element_index=0) | Button("OK") | Text("Yes")
    assert len(button.objects) == 3 and isinstance(button.objects[0], OnTheRight)
    assert str(Button("OK") & Text("Yes")) == "<And <Button 'OK' FindMethod.AUTO/>, <Text 'Yes' FindMethod.AUTO/>/>"
    assert Text("a") == Text("a") and len({Text("a"), Text("a")}) == 1
    form = {"save": Button("Save"), "color": Color(1, 2, 3)}
    assert copy.deepcopy(form) == form
    assert Or(Text("a"), Area(0, 0, 1, 1)).objects[1] == Area(0, 0, 1, 1)
    with pytest.raises(TypeError):
        Text("a") | Area(0, 0, 1, 1)
    with pytest.raises(ValueError, match="Invalid combination"):
        Text("a", FindMethod.EQUAL.SUBSTRING)
    with pytest.raises(TypeError, match="Expected a search object, an area or a box, got list"):
        Or([Text("a"), Text("b")])
    anything = InternalElement("OK", FindMethod.AUTO, True, None, SearchObjectType.CUSTOM_OBJECT,
                               UIElementType.PREDICT_ELEMENT)
    assert str(anything) == "<InternalElement 'OK' FindMethod.AUTO/>"
    assert CustomBox(Text("a"), -10, y_max_offset=5).x_min_offset == -10
    with pytest.raises(TypeError, match="LargestSize.Area, LargestSize.Width"):
        LargestSize(Text("a"))
    between = BoundaryArea(Text("a"), Text("b"), BoundaryType.EXCLUDE_FIRST)
    assert between.calc_working_area(Area(10, 10, 50, 30), BoundBox(100, 100, 150, 130), UiSize(1920, 1080)) == (
        Area(50, 30, 150, 130))
    assert TableAnchor.LEFT.THRESHOLD.is_valid() and not TableAnchor.LEFT.RIGHT.is_valid()


def test_a_blank_that_keeps_a_pattern_from_matching_is_told():
    with pytest.warns(UserWarning, match="The blank in ': ' .* Leave it out"):
        RegexText(r"Total: \d+")


def test_a_script_names_its_own_search_objects():
    class LoginForm(CustomSearchObject):
        def __init__(self):
            super().__init__(Text("Log in"))

    form = LoginForm()
    assert str(form | Text("x")).startswith("<Or <LoginForm <Text 'Log in' FindMethod.AUTO/>/>, ")
    assert (form | Text("x")).objects[0] is form


def test_pictures_cross_without_a_copy():
    pixels = numpy.zeros((20, 30, 3), numpy.uint8)
    pixels[5:9, 5:9] = 255
    image = Image(pixels)
    assert numpy.array_equal(image.image, pixels) and not image.image.flags.writeable
    assert image.image.__array_interface__["data"] == Image(image.image).image.__array_interface__["data"]
    with pytest.raises(ValueError, match="8-bit"):
        Image(pixels.astype(float))
    with pytest.raises(TypeError, match="Invalid type of image_data=int"):
        Image(5)


def test_boxes_are_drawn_on_a_copy():
    pixels = numpy.zeros((60, 80, 3), numpy.uint8)
    assert draw_boxes(pixels, [None]) is pixels
    assert draw_boxes(pixels, [None, BoundBox(5, 30, 50, 50)]).any() and not pixels.any()


def test_an_error_names_what_was_searched():
    error = SearchObjectError(elements=[Text("a"), BoundBox(0, 0, 1, 1)])
    assert str(error).startswith("Objects <Text 'a' FindMethod.AUTO/>, <BoundBox ")


def test_scripts_judge_pictures_and_places_themselves():
    screen = numpy.zeros((100, 200, 3), numpy.uint8)
    lamp, row = BoundBox(30, 20, 120, 60), Area(0, 15, 200, 65)
    before = screen.copy()
    screen[20:60, 30:120] = 10, 200, 30
    assert get_dominant_color(screen) == Color(0, 0, 0)
    assert get_dominant_color(crop_image(screen, lamp)) == Color(30, 200, 10)
    by_structure, by_pixels = differences_as_bound_box(before, screen)
    assert lamp.iou(by_structure[0]) > 0.8 and lamp.iou(by_pixels[0]) > 0.8
    assert ImageLine(0, 100, 200, 50).l_type == "upward"

    assert are_inside([lamp, Area(5, 20, 10, 30)], row) and not are_inside([lamp, row], row, strict=True)
    assert not is_inside_with_margins(lamp, row, left_margin=40) and is_inside_with_margins(lamp, row, right_margin=40)
    assert are_spaced_in_rows([lamp, Area(0, 70, 9, 90)], num_rows=2, dy=10, tolerance=0)
    assert calculate_normalized_distance(Point(0, 0), Point(192, 108), UiSize(1920, 1080)) == pytest.approx(0.1414, abs=1e-4)


def test_failed_searches_are_told_to_other_processes():
    screen = numpy.zeros((5, 5, 3), numpy.uint8)
    failed = ElementIndexError(element=Text("a"), screen=screen, element_index=3, number_of_results=1)
    told = pickle.loads(pickle.dumps(failed))
    assert type(told) is ElementIndexError and str(told) == str(failed) and "<Text 'a'" in str(told)
    assert told.element_index == 3 and told.screen.shape == (5, 5, 3) and told.elements == []
