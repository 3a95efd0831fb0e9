"""Orders a lamp in a small web shop, by nothing but what is on the screen."""

import datetime
import os
from pathlib import Path

import tarvik
from tarvik import Button, CheckBox, Input, OnTheRight, Text

started = datetime.datetime.now(datetime.timezone.utc)
log = tarvik.init_logging()
report = tarvik.ReportBuilder("Order a lamp", log.script_run_log_folder.name, started)
robot = tarvik.create_web_robot(headless="DISPLAY" not in os.environ, resolution=(1600, 900))

robot.go_to_url((Path(__file__).parent / "pages" / "order.html").as_uri(), wait=2)
# The banner never stands still: only what lies below it counts from here on.
robot.set(tarvik.WorkingArea(tarvik.BoundaryArea(Text("Your order"))))

robot.type_text(Input("Name"), "Ann Novak")
robot.type_text(Input("Street"), "Mill Lane 7")
robot.type_text(Input("City"), "Brno")
robot.click(CheckBox("Wrap as a gift"))
robot.click(OnTheRight(Button("Add"), Text("Desk lamp")))
robot.see(Text("Total: 49.00"))
report.successful("The form is filled in and the lamp is in the basket.")

robot.click(Button("Send order"))
answer = robot.wait_for(Text("Order 1042 received"), timeout=20)
report.successful(f"The shop says: **{answer.text}**")
robot.click(Button("Close"))
