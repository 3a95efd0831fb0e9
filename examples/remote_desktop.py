"""Works a remote desktop as if one sat in front of it."""

import tarvik
from tarvik import Button, Input, RDPDeviceSpecsV2, Text
from tarvik.core.utils.global_context import GlobalContext
from windows.remote_machine import remote_machine

context = GlobalContext.new()
tarvik.init_logging(global_context=context)
with remote_machine() as port:
    robot = tarvik.create_rdp_robot_v2(
        server=RDPDeviceSpecsV2.Connection(host="127.0.0.1", port=port, username="robot", password="pass word"),
        options=["/cert:ignore"],  # this machine is new in every run; with a real one, trust its fingerprint
        global_context=context)
    robot.type_text(Input("Name"), "Ann Novak")
    robot.type_text(Input("Company"), "Lamp and Light")
    robot.click(Button("Save"))
    robot.see(Text("Ann Novak, Lamp and Light"))
    robot.close()
