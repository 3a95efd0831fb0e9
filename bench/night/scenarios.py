"""The ten scenarios of the night, written as the editor stores its projects."""
import json
import uuid

ALWAYS_FAILS = "Never there"
DIARY = "Write the diary"


def _value(content):
    names = {bool: "BoolValue", int: "IntValue", str: "StrValue"}
    if isinstance(content, dict):
        return content
    return {"__class__": ("parameters.primitive", names[type(content)]), "value": content}


def _block(module, name, children=(), **values):
    return {"__class__": (f"actions.{module}", name), "unique_id": uuid.uuid4().hex, "children": list(children),
            "values": {name: _value(value) for name, value in values.items()}}


def _variable(expression):
    return {"__class__": ("parameters.variable", "VariableValue"), "value": expression}


def _element(kind, label):
    return {"__class__": ("parameters.tarvik_internal", f"{kind}ElementValue"), "values": {"text": _value(label)}}


def _open(url):
    return _block("other", "GoToUrlAction", url=repr(url))


def _click(kind, label):
    return _block("mouse_actions", "ClickAction", search_object=_element(kind, label))


def _wait_for(label, timeout=30):
    return _block("input_actions", "WaitForAction", search_object=_element("Text", label), timeout=timeout)


def _type(label, text):
    return _block("keyboard_actions", "TypeText", search_object=_element("Input", label), text=text)


def _code(comment, code):
    return _block("other", "PythonCodeBlock", comment=comment, code=code)


def _for_each(name, items, *children):
    return _block("loop", "LoopOverAction", children, iterable=items, iterator=name)


def _condition(condition, then, otherwise):
    return _block("condition", "ConditionAction", [_block("condition", "TruthyBlock", then),
                                                   _block("condition", "FalsyBlock", otherwise)], condition=condition)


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
    order = [_open(f"{url}/shop"), _click("Button", "Order"), _wait_for("Thank you")]
    return {
        "Order": order,
        "Open the report": [_open(f"{url}/report"), _click("Button", "Open"), _wait_for("Report opened")],
        "Find a contract": [
            _open(f"{url}/contracts"),
            _block("mouse_actions", "ScrollUntilAction", search_object=_element("Button", "View 120")),
            _click("Button", "View 120"), _wait_for("Opened 120")],
        "Enter invoices": [
            _block("other", "LoadCSVFileAction", file_path=str(orders), variable_name="orders"),
            _open(f"{url}/form"),
            _for_each("order", "orders", _type("Name", _variable("order['name']")),
                      _type("Amount", _variable("str(order['amount'])")), _click("Button", "Save")),
            _wait_for("Saved 3")],
        "Watch the stock": [
            _open(f"{url}/stock"),
            _block("loop", "LoopRepeatAction", [
                _block("input_actions", "WaitForAction", search_object=_element("Text", "Available today"), timeout=2,
                       required_success=False),
                _click("Button", "Refresh")], x="3")],
        "Keep the prices": [_code("Write them into a table", KEEP_PRICES.replace("{url}", url))],
        "Order twice": [_for_each("time", "[1, 2]", *order)],
        "Weekend or not": [_condition("datetime.datetime.now().weekday() > 4", order, [
            _open(f"{url}/stock"), _wait_for("Stock")])],
        ALWAYS_FAILS: [_open(f"{url}/shop"), _wait_for("Free of charge", timeout=5)],
        DIARY: [
            _code("Start the text editor", START_MOUSEPAD), _click("Text", "Dear diary"),
            _code("Write and save", """import tarvik
def run(robot, variables):
    robot.key_shortcut(tarvik.key.LEFT_CONTROL.KEY_A)
    robot.type_text("All is quiet")
    robot.key_shortcut(tarvik.key.LEFT_CONTROL.KEY_S)
"""),
            _code("End the text editor", END_MOUSEPAD)]}


def _document(root):
    """Objects name their classes by numbers, which the document explains."""
    classes = {}

    def numbered(stored):
        if isinstance(stored, tuple):
            return classes.setdefault(stored, hex(len(classes)))
        if isinstance(stored, list):
            return [numbered(item) for item in stored]
        if isinstance(stored, dict):
            return {name: numbered(value) for name, value in stored.items()}
        return stored

    tree = numbered(root)
    return {"obj": tree, "__mapping__": {number: [f"tarvik_editor.{module}", name]
                                         for (module, name), number in classes.items()}}


def write_projects(folder, url, interval):
    """Each is due every `interval` minutes, a minute after the one before it. Returns their files."""
    folder.mkdir()
    orders = folder / "orders.csv"
    orders.write_text("name,amount\nAnn,12\nBob,7.5\nEve,130\n")
    files = []
    for minute, (name, blocks) in enumerate(_scenarios(url, orders).items()):
        files.append(folder / f"{name}.json")
        files[-1].write_text(json.dumps({
            "id": str(uuid.uuid4()),
            "root_action": _document(_block("block", "ActionBlock", blocks)),
            "schedule": {"config": {"cron": f"{minute % interval}-59/{interval} * * * *"}, "auto_schedule": True,
                         "run_profile": "Desktop" if name == DIARY else "Browser"},
            "settings": {}}))
    return files
