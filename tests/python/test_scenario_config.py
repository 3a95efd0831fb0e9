import copy
import csv
import json
import pickle

import pytest

from tarvik.modules.config import CSVConfig, YAMLConfig
from tarvik.modules.config.base import BaseConfig, NormalizedBox

MAIN = """
shop: {address: "https://shop.example", smtpServer: mail.example, tries: [1, 2]}
titles: {10: Done, 40: Broken}
merge: yes
"""


@pytest.fixture
def yaml(tmp_path):
    def make(text, encoding="utf-8"):
        (tmp_path / "main.yaml").write_text(text, encoding)
        return YAMLConfig("main.yaml", tmp_path, encoding)
    return make


def test_settings_are_read_by_key_and_by_attribute(yaml):
    config = yaml(MAIN)
    assert config.shop.smtp_server == config["shop"].smtpServer == config.shop["smtpServer"] == "mail.example"
    assert config["merge"] is True and callable(config.merge)
    assert config["titles"][10] == "Done"  # numbers as keys stay numbers
    assert isinstance(config.shop, dict) and dict(**config.shop)["tries"] == [1, 2]
    assert json.loads(json.dumps(config.shop)) == config.shop == copy.deepcopy(config.shop)
    assert pickle.loads(pickle.dumps(config.shop)).smtp_server == "mail.example"
    for ask in (lambda: config.shop.colour, lambda: config["shop"]["colour"], lambda: config.colour):
        with pytest.raises(KeyError, match="colour"):
            ask()
    assert getattr(config.shop, "colour", "none") == "none" and not hasattr(config, "colour")


def test_settings_may_have_any_name(yaml):
    config = yaml("items: [Lamp]\nshop: {items: [Desk], Get: 1, values: {copy: 2}, update: no}", "utf-8-sig")
    assert config.items == ["Lamp"] and config.shop.items == ["Desk"] and config.shop.get == 1
    assert copy.deepcopy(config.shop).values.copy == pickle.loads(pickle.dumps(config.shop)).values.copy == 2
    assert (config | config).shop == config.shop and NormalizedBox.to_dict(config.shop)["items"] == ["Desk"]
    assert "items" in config and "limit" not in config and list(config) == ["items", "shop"]
    config.shop.items = 3
    assert config.shop["items"] == 3 and config.shop.keys() == {"items", "Get", "values", "update"}


def test_a_changed_box_stays_one():
    box = NormalizedBox(smtpServer={"port": 25})
    box.smtp_server.port = 587
    box["list"] = [{"a": 1}]
    box.update(more={"b": 2})
    box.smtp_server |= {"inner": {"c": 3}}
    assert box["smtpServer"]["port"] == 587 and box.list[0].a + box.more.b + box.smtp_server.inner.c == 6
    assert type(box.to_dict()["list"][0]) is dict
    del box.smtp_server
    assert list(box) == ["list", "more"]


@pytest.mark.parametrize("key, name", [
    ("Číslo účtu.", "cislo_uctu"), ("Název", "nazev"), ("HTTPProxy2Address", "http_proxy2_address"), ("DPH %", "dph"),
    ("Total!!", "total"), ("2nd line", "_2nd_line"), ("from", "from_"), ("Straße - Nr.", "strasse_nr"),
])
def test_keys_have_simple_names(key, name):
    assert getattr(NormalizedBox({7: 0, "": 0, "other": 0, key: 1}), name) == 1


def test_configurations_are_merged(yaml):
    main, own = yaml(MAIN), yaml("shop: {tries: [3], user: ann}\nmerge: {a: 1}")
    both = main | own
    assert both.shop == {"address": "https://shop.example", "smtpServer": "mail.example", "tries": [3], "user": "ann"}
    both.shop.address = "elsewhere"
    both.shop.tries.append(4)
    assert main.shop.address == "https://shop.example" and own.shop.tries == [3] and both["merge"] == {"a": 1}
    with pytest.raises(TypeError):
        main | {"a": 1}


def test_a_configuration_without_a_file_is_empty():
    config = YAMLConfig()
    assert config.raw_data == {} and CSVConfig()["Any"] == CSVConfig().any == {}
    config.raw_data = None
    with pytest.raises(AttributeError, match="Configuration is not loaded"):
        config["a"]


@pytest.mark.parametrize("text, message", [
    ("a: [", r"main\.yaml' cannot be read\. No valid YAML: .*line 1"),
    ("- a", r"main\.yaml' cannot be read\. It must hold a mapping, such as 'robot:', not a list\."),
])
def test_a_broken_file_is_named(yaml, text, message):
    with pytest.raises(ValueError, match=message):
        yaml(text)


def test_other_encodings_are_read(yaml):
    assert yaml("jméno: Žofie", "cp1250").jmeno == "Žofie" and yaml("").raw_data == {}


def test_a_table_is_looked_up_by_any_column(tmp_path):
    (tmp_path / "suppliers.csv").write_text(
        'Name;"Číslo účtu."\nLamp;"1\n""2"""\n\nBakery;3\nLamp;4\nShort\n', encoding="cp1250", newline="")

    class Semicolons(csv.excel):
        delimiter = ";"

    table = CSVConfig("suppliers.csv", tmp_path, "cp1250", Semicolons)
    assert table["Name"]["Lamp"].cislo_uctu == "4" and table.cislo_uctu['1\n"2"'].name == "Lamp"
    assert list(table["Name"]) == ["Lamp", "Bakery", "Short"] and table.name["Short"].cislo_uctu is None
    with pytest.raises(KeyError, match="Town"):
        table["Town"]
    with pytest.raises(UnicodeDecodeError):
        CSVConfig("suppliers.csv", tmp_path)


def test_columns_may_have_any_name(tmp_path):
    (tmp_path / "shop.csv").write_text("Items,Count\nLamp,3\n", encoding="utf-8-sig")  # as spreadsheets do
    table = CSVConfig("shop.csv", tmp_path)
    assert table["Items"]["Lamp"].count == table.items["Lamp"].count == "3" and [row.items for row in table] == ["Lamp"]
    assert "Items" in table and "Town" not in table
    with pytest.raises(KeyError, match="copy"):
        table.copy


def test_scripts_read_files_of_their_own_kind(tmp_path):
    class Lines(BaseConfig[list]):
        def load_config(self, path):
            return path.read_text(self._encoding).split() if path else []

    (tmp_path / "names.txt").write_text("Ann\nBob")
    assert Lines("names.txt", tmp_path).raw_data == ["Ann", "Bob"]


def test_the_environment_names_the_folder_first(script):
    for folder in "named", "old", "own":
        (script.folder / folder).mkdir()
        (script.folder / folder / "main.yaml").write_text(f"from: {folder}")
    code = """
        from tarvik.modules.config import YAMLConfig
        for arguments in ("main.yaml", "own"), ("main.yaml",), ("other.yaml", "own"):
            try:
                print(YAMLConfig(*arguments)["from"])
            except FileNotFoundError as error:
                print(error)
    """
    run = script(code, TARVIK__CONFIG_FOLDER="named", CONFIG_PATH="old")
    assert run.out.split("\n")[:3] == ["named", "named", "Configuration file do not exist at 'named/other.yaml'"]
    run = script(code, CONFIG_PATH="old")
    assert run.out.startswith("old\nold\n")
    assert "UserWarning: Using CONFIG_PATH environment variable is deprecated. Use TARVIK__CONFIG_FOLDER" in run.err
    assert script(code).out.split("\n")[:2] == ["own", "Configuration folder is not set"]
