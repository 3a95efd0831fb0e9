import copy
import json
import multiprocessing
import re
from concurrent.futures import ProcessPoolExecutor
from pathlib import Path

import pytest

from tarvik.actions.documents.tables import StringTableReader, TableRow
from tarvik.actions.email.schemas import Address, EmailAttachment, EmailMessage
from tarvik.core.utils.bound_box import Area, BoundBox, Point, merge_bboxes
from tarvik.core.utils.configuration import TarvikConfig
from tarvik.core.utils.exceptions import ValidationError
from tarvik.modules.reader import InvoiceData, InvoiceField
from tarvik._core import StreamingConfig


def test_a_record_reads_checks_and_writes():
    config = TarvikConfig(vision_server={"max_cache": 7}, credentials={"api_key": "hunter2"})
    assert config.vision_server.max_cache == 7 and config.logger.buffer.text_limit == 200
    assert isinstance(config.cache.folder, Path) and config.model_dump()["cache"]["folder"] == str(config.cache.folder)
    config.vision_server.max_cache = 9
    config.streaming = StreamingConfig(port=5000)
    assert config.model_dump(exclude_unset=True)["vision_server"] == {"max_cache": 9}
    assert TarvikConfig.model_validate_json(config.model_dump_json()) == config
    assert config.model_copy(update={"cross_validation_retries": 1}).cross_validation_retries == 1
    assert "hunter2" not in repr(config)
    assert config.model_dump(context={"mask_values": True})["credentials"]["api_key"] == "********"


def test_mistakes_are_told_together_and_change_nothing():
    with pytest.raises(ValidationError) as caught:
        TarvikConfig(vision_server={"max_cache": 0}, streaming={"port": "x"})
    assert [path for path, _ in caught.value.problems] == ["vision_server.max_cache", "streaming.port"]
    config = TarvikConfig()
    with pytest.raises(ValueError):
        config.vision_server.max_cache = -1
    assert config.vision_server.max_cache == 5
    with pytest.raises(AttributeError):
        config.vision_server.max_cahce = 5


def test_lists_and_mappings_belong_to_their_record():
    config = TarvikConfig()
    config.logger.logging_levels["tarvik"] = "debug"
    assert config.logger.logging_levels == {"tarvik": "debug"}
    box = BoundBox(0, 0, 9, 9, text_boxes=[BoundBox(0, 0, 4, 9, text="a")])
    box.text_boxes.append(BoundBox(5, 0, 9, 9, text="b"))
    assert [word.text for word in box.text_boxes] == ["a", "b"]
    with pytest.raises(AttributeError, match="copy"):
        box.text_boxes[0].text = "lost"


class NotedBox(BoundBox):
    """A record as scripts extend it."""


def test_records_travel_to_other_processes():
    box = BoundBox(0, 0, 9, 9, "text", 0.5, text="a", text_boxes=[BoundBox(0, 0, 4, 9, text="a")], extra_data={"page": 2**70, "scan": b"\0\xff"})
    table = StringTableReader("a\tb\r\n1\t2")()
    mail = EmailMessage(sender=Address(address="a@b.cz", full=""), file_attachments=[EmailAttachment.from_email_bytes(b"abc", "a")])
    noted = NotedBox(0, 0, 1, 1)
    noted.note = "mine"
    sent = [box, box.text_boxes, Area(1, 2, 3, 4), TarvikConfig(credentials={"api_key": "hunter2"}), table, table[0], mail,
            InvoiceData(invoice_id=InvoiceField("7", box, 0)), TableRow(index=0, header=None, values=[1]), noted]
    with ProcessPoolExecutor(1, multiprocessing.get_context("spawn")) as other:
        back = other.submit(copy.copy, sent).result()
    assert back == sent and back[0].identifier == box.identifier and back[0].extra_data == box.extra_data
    assert back[4][0].values == ["1", "2"] and back[6].file_attachments[0].content == b"abc"
    assert type(back[-1]) is NotedBox and back[-1].note == "mine"


def test_boxes():
    box = BoundBox(10, 20, 30, 40, "text", text="abc", text_type="word")
    assert str(box) == "<BoundBox TEXT [10, 20],[30, 40] 'abc' .../>"
    assert box.center_point == Point(20, 30) and isinstance(box, Area)
    assert box == Area(10, 20, 30, 40) and not box != Area(10, 20, 30, 40) and box != BoundBox(10, 20, 30, 40)
    assert json.loads(box.model_dump_json())["regex_match"] is None
    assert sorted([Area(50, 1, 60, 9), Area(10, 4, 20, 9)])[0].x_min == 10
    assert merge_bboxes([box, box.translate(30, 0)]).text == "abc abc"
    assert len({box, BoundBox.model_validate(box.model_dump())}) == 1
    assert box.center_point.xy == (20, 30) and box.extra_data == {}
    with pytest.warns(DeprecationWarning, match="'copy' will be removed"):
        assert box.copy(0, y_max=50, extra={"text": "new"}) == BoundBox(0, 20, 30, 50, "text", text="new", text_type="word")


def test_the_copy_of_a_box_is_checked_as_a_whole():
    box = BoundBox(0, 0, 5, 5)
    box.extra_data["note"] = "mine"
    moved = box.model_copy(update={"x_min": 50, "x_max": 100})
    assert (moved.x_min, moved.x_max, moved.identifier) == (50, 100, box.identifier)
    assert moved.extra_data == {"note": "mine"} and "extra_data" not in moved.model_dump()
    with pytest.raises(ValidationError, match="x_min=50 must be less than x_max=5"):
        box.model_copy(update={"x_min": 50})


def test_a_match_is_used_like_one_of_re():
    box = BoundBox(0, 0, 1, 1, regex_match={"string": "číslo 42 Kč", "pattern": r"(?P<amount>\d+) (K)(x)?"})
    match = box.regex_match
    assert (match.group(0), match["amount"], match.groups()) == ("42 K", "42", ("42", "K", None))
    assert match.span() == (6, 10) and match.groupdict() == {"amount": "42"}
    assert match.string[match.start():match.end()] == "42 K" and match.re.pattern.startswith("(?P")
    for given in (match, re.search(r"(?P<value>\d+) (?P<currency>\w+)", match.string)):
        assert BoundBox(0, 0, 1, 1, regex_match=given).regex_match.groupdict() == given.groupdict()


def test_areas_made_of_boxes():
    from tarvik.core.services.working_area_service import (
        expand_area_to_border, get_min_area_from_reference, get_min_enclosing_area)

    boxes = [BoundBox(10, 10, 20, 20), BoundBox(40, 40, 50, 50), BoundBox(900, 900, 910, 910)]
    assert get_min_enclosing_area(boxes[:2], 1, 2) == Area(9, 8, 51, 52)
    assert get_min_area_from_reference(boxes, boxes[0], 100) == Area(10, 10, 50, 50)
    assert expand_area_to_border(BoundBox(100, 200, 300, 400)) == Area(0, 100, 400, 500)


def test_rows_and_columns_of_pandas_cross_as_lists_and_whole_tables_do_not():
    import pandas

    table = pandas.DataFrame({"name": ["Ada", "Bob"], "age": [36, 41]})
    box = BoundBox(0, 0, 1, 1)
    for given, taken in [(table["age"], [36, 41]), (table["age"][0], 36),
                         (table.to_dict("list"), {"name": ["Ada", "Bob"], "age": [36, 41]})]:
        box.extra_data = {"x": given}
        assert box.extra_data == {"x": taken}
    with pytest.raises(TypeError, match=r"table.values.tolist\(\)"):
        box.extra_data = {"x": table}
