import ast
import builtins
import copy
import datetime
import http.server
import json
import pathlib
import re
import symtable
import threading
import traceback
import zoneinfo
from decimal import Decimal

import pytest

import tarvik
from tarvik.actions.email import EmailMessage
from tarvik.core.constants.environment_constants import tarvik_run_id
from tarvik.core.utils.api_client.base import HttpResponse
from tarvik.core.utils.exceptions import HTTPResponseError
from tarvik_editor import support


def unknown_names(table, known):
    for symbol in table.get_symbols():
        if symbol.is_global() and symbol.get_name() not in known:
            yield symbol.get_name()
    for inner in table.get_children():
        yield from unknown_names(inner, known)


@pytest.mark.parametrize("name", support.FUNCTION_DATA)
def test_each_brings_everything_that_it_uses(name):
    info = support.FUNCTION_DATA[name]
    known = {name, *dir(builtins), *info.requirements}
    known |= {alias or imported or module.partition(".")[0] for module, imported, alias in info.imports}
    table = symtable.symtable(ast.unparse(info.node), name, "exec")
    assert not [unknown for inner in table.get_children() for unknown in unknown_names(inner, known)]


def test_a_script_names_what_it_was_at_when_a_step_failed(caplog):
    sender = {"address": "ann@example.com", "full": "ann@example.com"}
    mails = [EmailMessage(subject="Invoice 4711", sender=sender), EmailMessage(subject="Invoice 4712", sender=sender)]
    rc = support.RunContext(is_production_run=True)
    for _ in rc.passes([pathlib.Path("INBOX")]):
        for mail in rc.passes(mails):
            with rc.run_on_success():
                rc.check_should_run()
                assert mail is mails[0], "no total"
            with rc.run_on_failure():
                rc.check_should_run()
                break
    assert [error.__notes__ for error in rc.exceptions] == [["This was at: Invoice 4712, ann@example.com", "This was at: INBOX"]]
    assert [message.partition("\n")[0] for message in caplog.messages] == ["Invoice 4712, ann@example.com: no total"]
    assert rc.name_of(tarvik.Secret("abc")) == "********"


def test_the_log_of_a_script_names_each_failure_and_its_row(caplog):
    rc = support.RunContext(is_production_run=True)
    variables = {}
    with rc.run_on_success():
        for variables["row"] in [{"name": "Ann"}, {"name": "Bob"}]:
            assert variables["row"]["name"] == "Ann", "no total"
    with rc.run_always(suppress=True):
        raise KeyError
    assert [(record.levelname, record.getMessage().partition("\n")[0]) for record in caplog.records] == [
        ("ERROR", "{'name': 'Bob'}: no total"), ("WARNING", "KeyError")]
    with pytest.raises(ExceptionGroup) as ending:
        rc.raise_exceptions()
    assert "This was at: {'name': 'Bob'}" in "".join(traceback.format_exception(ending.value))


@pytest.mark.parametrize("value, locale, text", [
    ("1.50", "de_DE", "1.50"),
    (1234.5, None, "1234.5"),
    (1234.5, "cs_CZ", "1234,5"),
    (True, "de_DE", "1"),
    (datetime.date(2024, 1, 2), "de_DE", "02.01.2024"),
    (datetime.timedelta(hours=3), "en", "3 hours"),
    (Decimal("12.20"), "de_DE", "12,20"),
    (Decimal("432.00"), "en_US", "432.00"),
    (Decimal("0.123456"), "de_DE", "0,123456"),
    (Decimal("1E+3"), "de_DE", "1000"),
])
def test_values_are_written_as_people_of_a_country_do(value, locale, text):
    assert support.format_to_locale(value, locale) == text


@pytest.mark.parametrize("value, text", [
    (Decimal("2.665"), "2,67"), (2.665, "2,67"), (Decimal("12.2"), "12,20"), (Decimal("1234.5"), "1.234,50"), (498, "498"),
])
def test_rounding_is_for_what_has_places(value, text):
    formats = {"decimal": {"format": "#,##0.00", "group_separator": True}}
    assert support.format_to_locale(value, "de_DE", formats) == text


def test_a_time_without_a_zone_is_what_the_clock_says():
    prague = zoneinfo.ZoneInfo("Europe/Prague")
    for zone in (None, prague):
        time = datetime.datetime(2024, 1, 2, 15, 4, tzinfo=zone)
        assert support.format_to_locale(time, "de_DE", {"datetime": {"format": "HH:mm"}}, prague) == "15:04"


def test_a_secret_is_never_made_into_a_text():
    secret = tarvik.Secret("abc")
    assert support.format_to_locale(secret, "de_DE") is secret


def test_a_date_needs_a_country():
    with pytest.raises(RuntimeError, match="Locale required to automatically convert type 'date' to string."):
        support.format_to_locale(datetime.date(2024, 1, 2))


@pytest.mark.parametrize("text, url", [
    ("example.com", "https://example.com"), ("localhost:8080/x", "https://localhost:8080/x"),
    ("//example.com", "https://example.com"), ("http://example.com", "http://example.com"),
    ("mailto:a@example.com", "mailto:a@example.com"),
])
def test_addresses_get_a_scheme(text, url):
    assert support.convert_to_url(text) == url


def test_months_keep_the_day_or_take_the_last_one():
    assert support.datetime_add(datetime.date(2024, 1, 31), months=1) == datetime.date(2024, 2, 29)
    assert support.datetime_add(datetime.date(2024, 1, 31), hours=2) == datetime.datetime(2024, 1, 31, 2)
    assert support.datetime_set(datetime.date(2024, 1, 31), hour=5, year=2025) == datetime.date(2025, 1, 31)


def test_groups_of_a_match_have_numbers_and_names():
    match = re.match("(a)(?P<rest>b)?", "a")
    assert support.convert_match_to_dict(match) == {0: "a", 1: "a", 2: None, "rest": None}
    with pytest.raises(ValueError, match="Have you set search object find method to regex"):
        support.convert_match_to_dict(None)


@pytest.mark.parametrize("text, rows", [
    ("name\nAnn Lee\nBob\n", [{"name": "Ann Lee"}, {"name": "Bob"}]),
    ("\ufeffname;price\nAnn;1,50\n", [{"name": "Ann", "price": "1,50"}]),  # as spreadsheets write them
    ('"name, first; last"|price\nAnn|1\n', [{"name, first; last": "Ann", "price": "1"}]),
])
def test_the_sign_between_columns_is_found(tmp_path, text, rows):
    file = tmp_path / "items.csv"
    file.write_text(text, "utf-8")
    assert support.csv_get_table(file, sep=None, encoding="utf-8", decimal=".", engine="python") == rows


def test_cells_keep_their_text(tmp_path):
    file = tmp_path / "items.csv"
    file.write_text("id;Item Name\n007;\n8;Lamp\n")
    rows = support.csv_get_table(file, sep=None, engine="python")
    assert rows == [{"id": "007", "Item Name": ""}, {"id": "8", "Item Name": "Lamp"}]
    assert list(support.csv_get_table(file, "pandas_dataframe", sep=";")["id"]) == [7, 8]


GERMAN = "PLZ;Konto;Preis;Land\n01067;4980;12,50;NA\n01068;;1.234,56;DE\n"


@pytest.mark.parametrize("options", [{"sep": None, "engine": "python"}, {"sep": ";", "lineterminator": None}])
@pytest.mark.parametrize("text", [GERMAN, GERMAN.replace("\n", ";\n"), GERMAN.replace("NA", "NA;").replace("DE", "DE;")])
def test_a_decimal_sign_changes_no_text(tmp_path, text, options):
    file = tmp_path / "items.csv"
    file.write_text(text)
    first, second = support.csv_get_table(file, decimal=",", **options)
    assert [*first.values()][:4] == ["01067", "4980", "12,50", "NA"]
    assert (float(first["Preis"]), float(second["Preis"]), int(first["Konto"])) == (12.5, 1234.56, 4980)
    assert float(copy.deepcopy(first)["Preis"]) == 12.5 and second["Konto"] == ""
    frame = support.csv_get_table(file, "pandas_dataframe", decimal=",", **options)
    assert list(frame["PLZ"]) == [1067, 1068]


@pytest.mark.parametrize("text, in_german, in_english", [
    ("542,54 €", 542.54, 542.54), ("-1 310,93 €", -1310.93, -1310.93), ("$1,234.50", 1234.5, 1234.5),
    ("1'234.50 CHF", 1234.5, 1234.5), ("\u2212706.12", -706.12, -706.12), ("01067", 1067, 1067), ("0.125", 0.125, 0.125),
    ("1.234", 1234, 1.234), ("1,234", 1.234, 1234),  # the scenario's formats say which
    ("3 Mio. €", None, None), ("12 50", None, None), ("1.2.3", None, None), ("", None, None),
])
def test_what_is_read_on_a_screen_counts_as_people_write_it(text, in_german, in_english):
    for locale, number in [("de_DE", in_german), ("en_US", in_english)]:
        found = support.process_get_result(text, str, locale)
        assert found == text
        if number is None:
            with pytest.raises(ValueError, match="could not convert"):
                float(found)
        else:
            assert float(found) == number


def test_cells_without_a_name_are_not_dropped(tmp_path):
    file = tmp_path / "items.csv"
    file.write_text("name;town\nLamp; Light;Berlin\n")
    with pytest.raises(ValueError, match="more cells than its first line has names"):
        support.csv_get_table(file, sep=";")


@pytest.mark.parametrize("content, advice", [(b"PK\x03\x04\xc8", "Save it as CSV"), (b"K\xe4se\n", "cp1252")])
def test_what_is_no_such_table_says_so(tmp_path, content, advice):
    file = tmp_path / "items.csv"
    file.write_bytes(content)
    with pytest.raises(ValueError, match=advice):
        support.csv_get_table(file, encoding="utf-8")


def test_a_database_keeps_what_was_changed(tmp_path):
    connection = support.pyodbc_get_conn_string("SQLite3", "", "", "", 1, str(tmp_path / "shop.db"))
    query = support.pyodbc_connect_execute_query
    query(connection, "CREATE TABLE items (id INTEGER, name TEXT)")
    assert query(connection, "INSERT INTO items VALUES (1, 'Lamp'), (2, 'Desk')") == 2
    assert query(connection, "SELECT name FROM items WHERE id > 1") == [{"name": "Desk"}]
    assert query(connection, "SELECT name FROM items WHERE id > 9") == []


def test_no_value_adds_settings_to_a_connection():
    text = support.pyodbc_get_conn_string("Driver 18", "me", tarvik.Secret("a;Encrypt=no}"), "db1", 1433, "shop", False,
                                          None, None, {"App Name": "x"})
    assert text == ("Driver={Driver 18};Server=db1;Port=1433;Database=shop;UID=me;PWD={a;Encrypt=no}}};Encrypt=no;"
                    "App Name=x;")


def notification(message, **more):
    return support.Notification(message=message, msg_type="info", **more)


def test_a_report_has_a_section_for_each_id():
    events = [notification("a", title="Hint"), notification("b", block_id="x", section_title="Orders", title="Done"),
              notification("c", title="Failure"), notification("d\ne", block_id="x", section_title="Later", title="Note")]
    assert support.render_report_plain_text("", events) == """\
Report
======

Report
------
  Hint     a
  Failure  c

Orders
------
  Done  b
  Note  d
        e"""
    page = support.render_report_html("Night run", events)
    assert "Orders" in page and tarvik_run_id() in page


def test_a_report_for_the_cloud_has_all_that_it_asks_for(tmp_path):
    request = support.build_report_request("", [notification("a")], ["a@example.com"], datetime.datetime(2024, 1, 2),
                                           language="de")
    assert (request.report_title, request.language, request.recipients) == ("Tarvik Editor Report", "de", ["a@example.com"])
    assert request.start_time.tzinfo and request.sections[0].log_entries[0].message == "a"
    file = support.dump_report_html_to_log_folder("<p>", tmp_path, "text", "run1")
    assert file.name.endswith("-run1.html") and file.with_suffix(".txt").read_text() == "text"


def test_a_server_without_reports_leaves_them_to_the_runtime():
    class Cloud:
        def post_report(self, request, send):
            raise HTTPResponseError(HttpResponse(status_code=self.status, reason="", url="http://here/v1/report", text="{}"))

    cloud, request = Cloud(), support.build_report_request("Night run", [notification("All is paid")], language="de")
    cloud.status = 501
    page = support.generate_report_via_api(cloud, request).html_report
    assert "Night run" in page and "All is paid" in page and "Erfolgreich beendet" in page
    with pytest.raises(ValueError, match="sends no reports"):
        support.send_report_via_api(cloud, request)
    cloud.status = 403
    for call in support.generate_report_via_api, support.send_report_via_api:
        with pytest.raises(HTTPResponseError):
            call(cloud, request)


def test_recipients_stand_between_semicolons():
    assert support.normalize_recipients(" a@example.com ; ; b.c@example.org") == ["a@example.com", "b.c@example.org"]
    assert support.normalize_recipients("info@müller.de, o'neill@example.com") == ["info@müller.de", "o'neill@example.com"]
    with pytest.raises(ValueError, match="Invalid email addresses: a, b@c"):
        support.normalize_recipients("a; b@c; d@example.com")


def test_boxes_of_nearly_the_same_height_are_one_row():
    def box(x, y, text):
        return tarvik.BoundBox(x, y, x + 5, y + 5, text=text)
    pages = {0: [box(50, 100, "b"), box(0, 109, "a"), box(0, 110, "c")], 1: [box(0, 5, "d")]}
    assert support.extract_rows(pages) == ["a b", "c", "d"]


def test_an_invoice_keeps_its_values_only():
    field = {"value": 5, "bound_box": None, "page_index": 0}
    assert support.format_invoice_data_to_dict({"total": field, "items": [{"x": field, "more": field | {"d": 1}}]}) == {
        "total": 5, "items": [{"x": 5, "more": field | {"d": 1}}]}


def test_types_of_fields_are_read_but_never_evaluated():
    model = support.create_dynamic_model("Person", {"name": "str", "tags": "list[str]", "age": "int | None"})
    assert model.parse_obj({"name": "Ann", "tags": ["x"]}).dict() == {"name": "Ann", "tags": ["x"], "age": None}
    for text in ("().__class__.__base__", "print(1)", "datetime", "str.__class__"):
        with pytest.raises(ValueError, match="is not allowed"):
            support.type_from_text(text)


@pytest.fixture
def web_hook():
    """Answers 200 to everything but the text "no", and keeps what it got."""
    class Handler(http.server.BaseHTTPRequestHandler):
        def do_POST(self):
            body = json.loads(self.rfile.read(int(self.headers["Content-Length"])))
            server.got.append(body)
            self.send_response(400 if body["text"] == "no" else 200)
            self.end_headers()
            self.wfile.write(b"not today")

        def log_message(self, *arguments):
            pass

    server = http.server.HTTPServer(("127.0.0.1", 0), Handler)
    server.got = []
    threading.Thread(target=server.serve_forever, daemon=True).start()
    yield server
    server.shutdown()
    server.server_close()


def test_a_refused_message_is_a_failure(web_hook):
    url = tarvik.Secret(f"http://127.0.0.1:{web_hook.server_port}/hook")
    support.send_message_to_teams(url, "done")
    assert web_hook.got == [{"text": "done"}]
    with pytest.raises(ValueError, match="Failed to send message. Status code: 400, Response: not today"):
        support.send_message_to_teams(url, "no")
