"""Works a window on the desktop."""

import os
import sys
from pathlib import Path

import tarvik
from tarvik import Button, Input, Text
from tarvik.core.utils.global_context import GlobalContext

if "DISPLAY" not in os.environ:  # a machine without a screen gets one for this run
    os.execvp("xvfb-run", ["xvfb-run", "-a", sys.executable, __file__])

context = GlobalContext.new()
tarvik.init_logging(global_context=context)
robot = tarvik.create_desktop_robot(global_context=context)
robot.start_process(sys.executable, [str(Path(__file__).parent / "windows" / "visitors.py")])

robot.wait_for(Button("Save"), timeout=10)
for name, company in {"Ann Novak": "Lamp and Light", "Bob Miller": "Mill Lane Bakery"}.items():
    robot.type_text(Input("Name"), name)
    robot.type_text(Input("Company"), company)
    robot.click(Button("Save"))
robot.see(Text("Ann Novak, Lamp and Light"), Text("Bob Miller, Mill Lane Bakery"))
