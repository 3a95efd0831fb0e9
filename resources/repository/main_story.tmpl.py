from pathlib import Path

import tarvik
from tarvik.modules.config import YAMLConfig

DATA = next(folder / "data" for folder in Path(__file__).absolute().parents if (folder / "data").is_dir())


class Scenario(tarvik.BaseScenario):
    """What {{ story_name }} does."""

    def _run(self):
        robot = self.robot("browser")
        robot.go_to_url("https://example.com")


def main():
    with Scenario(YAMLConfig("main_config.yaml", DATA)) as scenario:
        scenario.start()


if __name__ == "__main__":
    main()
