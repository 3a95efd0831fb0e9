"""What the variables of a run hold for its report."""
import datetime

from tarvik_editor import support

FIELDS = "message", "msg_type", "block_id", "section_title", "title"


def _of(variables):
    """Scripts add notifications too, or pairs of a message and its type. Anything else is left out."""
    entries = variables.get("TARVIK_NOTIFICATIONS")
    for entry in entries if isinstance(entries, (list, tuple)) else ():
        if isinstance(entry, tuple) and len(entry) == 2:
            yield support.Notification(message=str(entry[0]), msg_type=str(entry[1]))
        elif isinstance(entry, support.Notification):
            yield entry


def as_data(variables):
    return [{field: str(getattr(entry, field)) for field in FIELDS} for entry in _of(variables)]


def render(title, variables, failures):
    start, entries = variables.get("TARVIK_REPORT_START_TIME"), support.with_failures([*_of(variables)], failures)
    return {"html": support.render_report_html(title, entries,
                                               start if isinstance(start, datetime.datetime) else None),
            "plain_text": support.render_report_plain_text(title, entries)}
