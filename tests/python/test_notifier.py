import json

import pytest

from tarvik.modules.notifier import (
    BaseNotifier, Item, Msg, NotificationTitle, NotificationType, SendMessageEvent, Style,
)


class Printer(BaseNotifier):
    def handle_event(self, event):
        return isinstance(event, SendMessageEvent)


def test_a_script_writes_a_notifier_of_its_own(capfd, caplog):
    notifier = Printer("Orders", notification_titles={NotificationType.ERROR: "Broken"})
    line = Item("order", "A-1").text("is late", Style(italic=True))
    added = notifier.error(line).add_sub_msg("check the stock")
    assert notifier.default_block.get_notification(0) is added and added.notification_type == NotificationType.ERROR
    assert notifier.successful("sent").plain_text == f"{NotificationTitle.SUCCESS.capitalize()} - Sent"
    assert (line, hash(line), bool(Msg())) == (Msg("Order 'A-1' is late"), hash(Msg(str(line))), False)
    assert notifier.handle_event(SendMessageEvent(scope="run", propagate=False))

    caplog.set_level("INFO")
    notifier.log_plain_text()
    assert caplog.records[-1].name == "tarvik.modules.notifier.Printer" and "Broken - Order" in caplog.text
    notifier.log_prefect_markdown_text()
    frame = capfd.readouterr().err.partition("[TRV-MSG]")[2].partition("[/TRV-MSG]")[0]
    assert json.loads(frame) == {"artifact": notifier.report_markdown}


def test_a_notifier_must_say_how_it_sends():
    with pytest.raises(TypeError, match="abstract class BaseNotifier with abstract method handle_event"):
        BaseNotifier("Orders")
