"""Reads a table that is longer than the screen."""

from pathlib import Path

import tarvik
from tarvik import OnTheRight, RegexText
from tarvik.core.utils.global_context import GlobalContext

context = GlobalContext.new()
tarvik.init_logging(global_context=context)
robot = tarvik.create_web_robot(headless=True, global_context=context)
robot.go_to_url((Path(__file__).parent / "pages" / "table.html").absolute().as_uri())

amounts = {}
while (invoices := robot.get(RegexText(r"20\d\d")))[-1].text not in amounts:
    for invoice in invoices:
        amounts[invoice.text] = int(robot.get(OnTheRight(RegexText(r"\d+"), invoice)).text)
    robot.scroll_down(10, wait=1)  # a second: at the end of the page there is no movement to wait for
print(f"{len(amounts)} invoices, together {sum(amounts.values())}")
