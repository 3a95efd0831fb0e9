import inspect
import pydoc

import numpy
import pytest

import tarvik
from tarvik.core.actions.base import IMPLICIT_WAIT
from tarvik.core.utils.global_context import GlobalContext

STAR = numpy.random.default_rng(7).integers(0, 255, (20, 30, 3), dtype=numpy.uint8)


def page(*places):
    """A white screen with a star at each place."""
    screen = numpy.full((200, 300, 3), 255, numpy.uint8)
    for x, y in places:
        screen[y:y + 20, x:x + 30] = STAR
    return screen


@pytest.fixture
def robot():
    yield tarvik.create_static_robot(global_context=GlobalContext.new())
    GlobalContext.clear()


def test_operations_read_like_documentation():
    signature = inspect.signature(tarvik.DynamicRobot.click)
    assert list(signature.parameters) == ["self", "elements", "offset_x", "offset_y", "hold_button", "skip_waiting",
                                          "wait", "move_away"]
    assert signature.parameters["elements"].kind is inspect.Parameter.VAR_POSITIONAL
    assert signature.parameters["wait"].default is IMPLICIT_WAIT
    assert signature.parameters["hold_button"].default is False
    help_text = pydoc.render_doc(tarvik.DesktopRobot.click, renderer=pydoc.plaintext)
    assert "click(self, *elements, offset_x=0, offset_y=0, " in help_text
    assert "move_away: moves the pointer" in help_text
    assert str(inspect.signature(tarvik.RDPRobot.wait_until_ready)) == (
        "(self, element=<And <Text '' FindMethod.AUTO/>, <Icon '' FindMethod.AUTO/>/>, timeout=120, position='bottom')")
    assert tarvik.RDPRobot.click is tarvik.DynamicRobot.click
    assert not hasattr(tarvik.StaticRobot, "click") and not hasattr(tarvik.WebRobot, "get_clipboard_text")
    assert inspect.signature(tarvik.create_web_robot).parameters["resolution"].default == (1920, 1080)


def test_get_gives_nothing_one_box_or_a_list(robot):
    star, other = tarvik.Image(STAR), tarvik.Image(numpy.ascontiguousarray(STAR[::-1]))
    robot.set_image(page((50, 40)))
    assert robot.get(star) == tarvik.BoundBox(x_min=50, y_min=40, x_max=80, y_max=60, label="sub-image")
    assert robot.get(other) is None
    assert [len(boxes) for boxes in robot.get(star, other)] == [1, 0]
    assert len(robot.get(star, screen=page((10, 10), (100, 100)))) == 2
    assert len(robot.get(star)) == 2  # that screen stays


def test_errors_are_the_callers_own_when_asked_for(robot):
    robot.set_image(page())
    both = tarvik.Image(STAR) & tarvik.Image(STAR[:10])
    with pytest.raises(tarvik.AndElementError) as plain:
        robot.get(both)
    assert plain.value.screen.shape == (200, 300, 3)
    with pytest.raises(LookupError) as of_type:
        robot.get(both, exception_to_raise=LookupError)
    assert isinstance(of_type.value.__cause__, tarvik.AndElementError)
    ready = LookupError("no stars tonight")
    with pytest.raises(LookupError) as as_given:
        robot.get(both, exception_to_raise=ready)
    assert as_given.value is ready
    assert robot.get(both, ignore_exception=True) is None


def test_the_cloud_calls_of_a_script_count_with_the_robots(robot):
    robot.ser_fact.cloud_client.metrics_storage.api_ocr_calls = 3
    assert robot.ser_fact.metrics_storage.api_ocr_calls == 3
    assert robot.ser_fact.tarvik_config == robot.ser_fact.global_context.tarvik_config


def test_threads_may_make_their_first_calls_at_once(script):
    assert script("""
        import faulthandler, sys, threading, time
        import tarvik
        from tarvik.core.utils.global_context import GlobalContext
        from tarvik.core.utils.metrics import ScenarioInfo

        faulthandler.dump_traceback_later(60, exit=True)
        sys.setswitchinterval(1e-6)
        tarvik._host.flow_run_id = lambda: time.sleep(0.1) or ""  # as while an orchestrator is imported
        context = GlobalContext.new()
        start = threading.Barrier(4)

        def make():
            start.wait()
            ScenarioInfo()
            tarvik.create_static_robot(global_context=context)

        threads = [threading.Thread(target=make) for _ in range(4)]
        for thread in threads:
            thread.start()
        for thread in threads:
            thread.join()
    """).returncode == 0


def test_settings_end_with_their_block(robot):
    robot.set_image(page((50, 40)))
    area = tarvik.Area(0, 0, 100, 100)
    mask, = tarvik.Mask(area, mask_group_name="night").execute(robot.ser_fact)
    assert mask.box == area and mask.group_name == "night"
    assert tarvik.WorkingArea(tarvik.Image(STAR)).execute(robot.ser_fact) == tarvik.Area(50, 40, 80, 60)
    with robot.set(masks=tarvik.Mask(area, color=tarvik.Color(0, 0, 255))):
        assert robot.get(tarvik.Image(STAR)) is None
        robot.see_color(tarvik.Color(0, 0, 255))
    assert robot.get(tarvik.Image(STAR)).x_min == 50
    setting = robot.set(working_area=tarvik.WorkingArea(area))
    assert robot.get_working_area() == tarvik.BoundBox(x_min=0, y_min=0, x_max=100, y_max=100, label="working-area")
    setting.clean()
    assert robot.get_working_area() is None
    with pytest.raises(TypeError, match="All masks must be of type Mask, got type Text"):
        robot.set(masks=tarvik.Text("Name"))
    with pytest.raises(TypeError, match="BaseMask cannot be instantiated directly"):
        tarvik.BaseMaskElement()


def test_a_script_scrolls_in_its_own_way(robot):
    pages = [page((5, 5)), page((50, 40))]
    robot.set_image(page())
    assert robot.get_by_scroll(tarvik.Image(STAR), scroll_function=lambda: robot.set_image(pages.pop(0))).x_min == 5

    def broken():
        raise ZeroDivisionError("the wheel is off")

    robot.set_image(page())
    with pytest.raises(ZeroDivisionError, match="the wheel is off"):
        robot.get_by_scroll(tarvik.Image(STAR), scroll_function=broken)
    with pytest.raises(tarvik.ScrollEndException):
        robot.get_by_scroll(tarvik.Image(STAR), scroll_function=lambda: None)


def test_wrong_arguments_are_named(robot):
    for call, text in [
        (lambda: robot.get(tarvik.Text("a"), screens=None), r"get\(\) has no argument 'screens'"),
        (lambda: robot.get("a"), r"get\(\) argument 'elements\[0\]': must be a search object, such as Text"),
        (lambda: tarvik.StaticRobot.set_image(), r"set_image\(\) is a method of robots"),
        (lambda: tarvik.WebRobot.close_tab(robot), "a method of WebRobot, not of StaticRobot"),
        (lambda: robot.check_have_size(tarvik.Area(0, 0, 1, 1), height=1), r"needs the argument 'width'"),
    ]:
        with pytest.raises(TypeError, match=text):
            call()
    robot.close()
    with pytest.raises(RuntimeError, match="BaseRobot was closed"):
        robot.get(tarvik.Area(0, 0, 1, 1))


def test_deprecated_operations_name_the_line_of_the_script(robot):
    robot.set_image(page())
    with pytest.warns(DeprecationWarning, match="use instead `set") as warnings:
        robot.set_working_area(None)
    assert warnings[0].filename == __file__


def test_a_robot_is_made_as_the_environment_says(monkeypatch):
    for description, text in [
        (None, "Environment variable 'TARVIK_ROBOT_ENV' not found"),
        ("{robot_type}", "Environment variable 'TARVIK_ROBOT_ENV': No valid JSON"),
        ("{}", "Key 'robot_type' not found in the environment variable 'TARVIK_ROBOT_ENV'"),
        ('{"robot_type": "toaster"}', "'toaster' is invalid type of the robot"),
        ('{"robot_type": "static"}', "Creating 'static' robot is not supported"),
        ('{"robot_type": "rdp", "version": 3}', "Unsupported version of rdp robot's configuration, version=3"),
        ('{"robot_type": "web", "webdriver_type": "Opera"}', "'Opera' is not supported webdriver type"),
    ]:
        monkeypatch.delenv("TARVIK_ROBOT_ENV", raising=False)
        if description:
            monkeypatch.setenv("TARVIK_ROBOT_ENV", description)
        with pytest.raises(ValueError) as error:
            tarvik.create_env_robot()
        assert str(error.value).startswith(text)


def test_a_folder_that_cannot_be_shared_is_named():
    for folder, error, text in [
        ("/no/such/folder", FileNotFoundError, "'/no/such/folder'"),
        (("/no/such/folder", None), FileNotFoundError, "'/no/such/folder'"),
        (5, ValueError, "path: must be a path"),
    ]:
        with pytest.warns(DeprecationWarning), pytest.raises(error, match=text):
            tarvik.create_rdp_robot("127.0.0.1", "ada", "hunter2", ".", shared_folder=folder)
