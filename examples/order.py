"""Orders a lamp in a small web shop, by nothing but what is on the screen."""

import datetime
import os
import re
from pathlib import Path

import tarvik
from tarvik import Button, CheckBox, Input, OnTheRight, Text
from tarvik.core.utils.file_utils import load_image
from tarvik.core.utils.global_context import GlobalContext
from tarvik.core.utils.image_utils import create_and_save_gif


def order_a_lamp(robot, report):
    # The banner never stands still, so only what lies below it counts from here on.
    with robot.set_animation_timeout(1):
        robot.set(working_area=tarvik.WorkingArea(tarvik.BoundaryArea(Text("Your order"))))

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


def moment(picture):
    """When a log picture was taken, by its name: 2026-12-31_14-54-00-7_..., where 7 are the milliseconds."""
    return [int(number) for number in re.findall(r"\d+", picture.name)[:7]]


started = datetime.datetime.now().astimezone()
context = GlobalContext.new()
folder = tarvik.init_logging(global_context=context).script_run_log_folder
report = tarvik.ReportBuilder("Order a lamp", folder.name, started)
try:
    robot = tarvik.create_web_robot(headless="DISPLAY" not in os.environ, resolution=(1600, 1000), global_context=context)
    robot.go_to_url((Path(__file__).parent / "pages" / "order.html").absolute().as_uri(), wait=2)
    order_a_lamp(robot, report)
except Exception as error:
    report.error(str(error))
    raise
finally:
    context.close()  # draws the screenshots of the log

    (folder / "report.html").write_text(report.generate_html_report(datetime.datetime.now().astimezone()))
    pictures = [load_image(picture) for picture in sorted((folder / "images").glob("*.png"), key=moment)]
    print(f"\nThis run left its log in {folder}:")
    if pictures:
        create_and_save_gif(folder / "run.gif", pictures, seconds_per_frame=1)
        print("  images/      what the robot saw, with what it found and clicked")
        print("  run.gif      the same as an animation")
    print("  report.html  what it has to tell")
