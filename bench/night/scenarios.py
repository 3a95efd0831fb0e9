"""The ten scenarios of the night, written as the editor stores its projects."""
from support.editor_program import (block, click, condition, element, for_each, open_url, type_text, variable, wait_for,
                                    write_project)

ALWAYS_FAILS = "Never there"
DIARY = "Write the diary"


def _code(comment, code, **more):
    return block("other", "PythonCodeBlock", comment=comment, code=code, **more)


START_MOUSEPAD = """import pathlib, subprocess, tempfile
def run(robot, variables):
    note = pathlib.Path(tempfile.mkdtemp()) / "night.txt"
    note.write_text("Dear diary")
    variables["note"] = str(note)
    variables["mousepad"] = subprocess.Popen(["mousepad", "--disable-server", str(note)])
"""
END_MOUSEPAD = """import pathlib, shutil
def run(robot, variables):
    variables.pop("mousepad").kill()
    note = pathlib.Path(variables["note"])
    text = note.read_text()
    shutil.rmtree(note.parent)
    assert text.strip() == "All is quiet", text
"""
KEEP_PRICES = """import csv, json, urllib.request
def run(robot, variables):
    with urllib.request.urlopen("{url}/prices", timeout=20) as answer:
        prices = json.load(answer)
    with open("prices.csv", "w", newline="") as file:
        csv.writer(file).writerows(price.values() for price in prices)
"""


def _scenarios(url, orders):
    order = [open_url(f"{url}/shop"), click("Button", "Order"), wait_for("Thank you")]
    return {
        "Order": order,
        "Open the report": [open_url(f"{url}/report"), click("Button", "Open"), wait_for("Report opened")],
        "Find a contract": [
            open_url(f"{url}/contracts"),
            block("mouse_actions", "ScrollUntilAction", search_object=element("Button", "View 112")),
            click("Button", "View 112"), wait_for("Opened 112")],
        "Enter invoices": [
            block("other", "LoadCSVFileAction", file_path=str(orders), variable_name="orders"),
            open_url(f"{url}/form"),
            for_each("order", "orders", type_text("Name", variable("order['name']")),
                      type_text("Amount", variable("str(order['amount'])")), click("Button", "Save")),
            wait_for("Saved 3")],
        "Watch the stock": [
            open_url(f"{url}/stock"),
            block("loop", "LoopRepeatAction", [
                block("input_actions", "WaitForAction", search_object=element("Text", "Available today"), timeout=2,
                       required_success=False),
                click("Button", "Refresh")], x="3")],
        "Keep the prices": [_code("Write them into a table", KEEP_PRICES.replace("{url}", url))],
        "Order twice": [for_each("time", "[1, 2]", *order)],
        "Weekend or not": [condition("datetime.datetime.now().weekday() > 4", order, [
            open_url(f"{url}/stock"), wait_for("Stock")])],
        ALWAYS_FAILS: [open_url(f"{url}/shop"), wait_for("Free of charge", timeout=5)],
        DIARY: [
            _code("Start the text editor", START_MOUSEPAD), click("Text", "Dear diary"),
            _code("Write and save", """import tarvik
def run(robot, variables):
    robot.key_shortcut(tarvik.key.LEFT_CONTROL.KEY_A)
    robot.type_text("All is quiet")
    robot.key_shortcut(tarvik.key.LEFT_CONTROL.KEY_S)
"""),
            _code("End the text editor", END_MOUSEPAD, enable_execution="Run Always")]}


def write_projects(folder, url, interval):
    """Each is due every `interval` minutes, a minute after the one before it. Returns their files."""
    folder.mkdir()
    orders = folder / "orders.csv"
    orders.write_text("name,amount\nAnn,12\nBob,7.5\nEve,130\n")
    files = []
    for minute, (name, blocks) in enumerate(_scenarios(url, orders).items()):
        files.append(folder / f"{name}.json")
        write_project(files[-1], blocks, cron=f"{minute}-59/{interval} * * * *",
                      profile="Desktop" if name == DIARY else "Browser")
    return files
