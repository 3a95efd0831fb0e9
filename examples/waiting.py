"""Waits for what goes away and for what appears: as long as needed, and no longer."""

from pathlib import Path

import tarvik
from tarvik import Button, RegexText, Text
from tarvik.core.utils.global_context import GlobalContext

context = GlobalContext.new()
tarvik.init_logging(global_context=context)
robot = tarvik.create_web_robot(headless=True, global_context=context)
robot.go_to_url((Path(__file__).parent / "pages" / "export.html").absolute().as_uri())

robot.click(Button("Export"))
robot.wait_until_disappear(Text("Please wait"), timeout=20)
answer = robot.wait_for(RegexText(r"\d+ accounts"), timeout=5)
print(answer.text)
