import contextvars
import gc
import logging
import pickle
import threading
import weakref

import pytest

from tarvik.core.utils.common import (
    BaseContextSetter, FPSWaitingHelper, LimitedSizeDict, command_wrapper, extract_text_from_html, hash_blake2s,
    tarvik_sleep, tarvik_sleep_context, validate_url, wait_for_conditions, weak_lru,
)
from tarvik.core.utils.exceptions import HTTPResponseError, SearchObjectError, save_exception_debug_images
from tarvik.core.utils.file_utils import generate_file_name, load_image, save_image
from tarvik.core.utils.null_import import pandas_import
from tarvik.core.utils.strpath import StrPath


def test_the_sleep_of_a_thread_can_be_replaced(waits):
    before = tarvik_sleep_context.get()
    token = tarvik_sleep_context.set(lambda seconds: waits.append(-seconds))
    tarvik_sleep(3)
    for call in (tarvik_sleep, 0), (contextvars.copy_context().run, tarvik_sleep, 5):
        thread = threading.Thread(target=call[0], args=call[1:])
        thread.start()
        thread.join()
    tarvik_sleep_context.reset(token)
    tarvik_sleep(4)
    assert waits == [-3, -5, 4] and tarvik_sleep_context.get() == before


def test_waiting_while_conditions_hold(waits):
    answers = iter([True, [1], [], True])
    wait_for_conditions([lambda: next(answers)], 9, "too long")
    assert waits == [0.5, 0.5] and next(answers)
    with pytest.raises(TimeoutError, match="too long"):
        wait_for_conditions([lambda: True], -1, "too long")
    with pytest.raises(ZeroDivisionError):
        wait_for_conditions([lambda: 1 / 0], 9, "too long")


class Volume(BaseContextSetter):
    def __init__(self, calls):
        self.calls = calls
        super().__init__()

    def _setup(self):
        self.calls.append("set")

    def _cleanup(self):
        self.calls.append("undone")


def test_a_setting_counts_at_once_and_is_undone_once():
    calls = []
    volume = Volume(calls)
    assert calls == ["set"]
    with pytest.raises(KeyError), volume:
        raise KeyError
    volume.clean()
    assert calls == ["set", "set", "undone"]
    Volume(calls)
    gc.collect()
    assert calls[3:] == ["set"]
    with pytest.raises(AttributeError):
        BaseContextSetter()


def test_a_setting_that_cannot_be_undone_hides_no_error():
    class Stuck(BaseContextSetter):
        def _setup(self):
            pass

        def _cleanup(self):
            raise RuntimeError("stuck")

    with pytest.raises(RuntimeError, match="stuck"), Stuck():
        pass
    with pytest.raises(KeyError), Stuck():
        raise KeyError


def test_the_oldest_entry_goes():
    entries = LimitedSizeDict(2)
    entries["a"], entries["b"] = 1, 2
    assert entries["a"] == 1
    entries["c"] = 3
    assert list(entries) == ["a", "c"]
    assert entries.get("a") == 1
    entries.update(d=4)
    assert list(entries.copy().items()) == [("c", 3), ("d", 4)]


def test_results_are_remembered_without_keeping_the_object():
    class Page:
        reads = 0

        @weak_lru
        def text(self, size):
            self.reads += 1
            return size

    page = Page()
    assert (page.text(1), page.text(1), page.text(2), page.reads) == (1, 1, 2, 2)
    gone = weakref.ref(page)
    del page
    assert gone() is None


def test_commands_tell_their_start_and_end(caplog):
    class Mask:
        logger = logging.getLogger("commands")

        @command_wrapper
        def execute(self, holds):
            assert holds, "no box"
            return 5

    with caplog.at_level("DEBUG"):
        assert Mask().execute(True) == 5
    assert caplog.messages == ["[COMMAND] [start] Mask", "[COMMAND] [finished] Mask"]
    with pytest.raises(AssertionError, match="^Mask: no box"):
        Mask().execute(False)


def test_frames_are_paced(waits):
    pacer = FPSWaitingHelper(target_fps=10, use_nanoseconds=False)
    assert pacer.check() and pacer.average_time_per_frame == 0.1
    pacer.update()
    assert not pacer.check() and 0 < waits[0] <= 0.1 and not pacer.check(wait=False) and len(waits) == 1


def test_paths_of_texts():
    path = StrPath("a//b/", "c")
    assert path.parts == ("a", "b", "c") and str(path / "d/e") == "a/b/c/d/e" and repr(path) == "StrPath(a/b/c)"
    assert StrPath("a", sep="\\") / path == StrPath("a", path) and StrPath("a") != "a" and len({path, StrPath(path)}) == 1


def test_small_helpers(tmp_path):
    assert [validate_url(url) for url in ("https://a.b/c", "a.b", "http://[")] == [True, False, False]
    assert extract_text_from_html("<p>Hello<br>you</p>") == "Hello\nyou" and extract_text_from_html(None) == ""
    assert hash_blake2s("login") == hash_blake2s("login") and len(hash_blake2s("login", digest_size=8)) == 16
    assert generate_file_name(tmp_path, "video", ".mp4") == tmp_path / "video_0.mp4"
    with pytest.raises(ImportError, match="To use reader module, optional dependency is required."):
        pandas_import.DataFrame


def test_the_screen_of_a_failed_search_is_saved(tmp_path):
    import numpy

    screen = numpy.full((8, 9, 3), 7, numpy.uint8)
    saved = save_exception_debug_images(SearchObjectError("not there", screen=screen), tmp_path / "new", "login")
    assert saved.name.startswith("login_error_") and numpy.array_equal(load_image(saved), screen)
    assert save_exception_debug_images(ValueError(), tmp_path / "other") is None and (tmp_path / "other").is_dir()
    with pytest.warns(UserWarning):
        assert not save_image("/proc/no/picture.png", screen)


def test_a_refusal_can_be_made_for_tests():
    from tarvik.core.utils.api_client.base import HttpResponse

    refused = HTTPResponseError(HttpResponse(status_code=403, reason="Forbidden", url="http://a/b", text='{"detail": "no"}',
                                             headers={"WWW-Authenticate": 'Bearer scope="reports"'}))
    for error in refused, pickle.loads(pickle.dumps(refused)):  # other processes hear of it too
        assert str(error) == "Error '403 Forbidden' for 'http://a/b': no"
        assert (error.status_code, error.detail, error.auth_scope) == (403, "no", "reports")
