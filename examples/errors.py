"""Goes on when one thing fails, and tells at the end what is left for a person."""

from pathlib import Path

import tarvik
from tarvik import Button, OnTheRight, SearchObjectError, Text
from tarvik.core.utils.global_context import GlobalContext

context = GlobalContext.new()
tarvik.init_logging(global_context=context)
robot = tarvik.create_web_robot(headless=True, global_context=context)
robot.go_to_url((Path(__file__).parent / "pages" / "holidays.html").absolute().as_uri())

left_over = {}
for person in "Ann Novak", "Bob Miller", "Eva Schmidt":
    try:
        robot.click(OnTheRight(Button("Approve"), Text(person)))
        robot.see(OnTheRight(Text("Approved"), Text(person)))
    except SearchObjectError as error:
        left_over[person] = error

print(f"{len(left_over)} of them left for a person")
for person, error in left_over.items():
    print(f"{person}: {error}")
