"""Works one part of a screen that has everything twice and never stands still."""

from pathlib import Path

import tarvik
from tarvik import BoundaryArea, Button, Input, MaskByDisplay, Text, WorkingArea
from tarvik.core.utils.global_context import GlobalContext

context = GlobalContext.new()
tarvik.init_logging(global_context=context)
robot = tarvik.create_web_robot(headless=True, global_context=context)

# The clock on the page never stops. What a mask covers does not count as movement.
with robot.set_animation_timeout(1):
    robot.go_to_url((Path(__file__).parent / "pages" / "addresses.html").absolute().as_uri())
    robot.set(masks=MaskByDisplay(Text("Time left"), to_right=True))

# Both addresses have a street, a city and a button. Inside the block there is only one of each.
with robot.set(working_area=WorkingArea(BoundaryArea(Text("Delivery address")))):
    robot.type_text(Input("Street"), "Mill Lane 7")
    robot.type_text(Input("City"), "Brno")
    robot.click(Button("Save"))
    robot.see(Text("Saved"))
