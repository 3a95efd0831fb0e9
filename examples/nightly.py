"""A scenario for every night: its work stands here, its settings in nightly.yaml. See docs/scenarios.md."""

from pathlib import Path

import tarvik
from tarvik import Button, OnTheRight, SearchObjectError, Text
from tarvik.modules.config import YAMLConfig

HERE = Path(__file__).absolute().parent


class Holidays(tarvik.BaseScenario):
    def _run(self):
        robot = self.robot("browser")
        robot.go_to_url((HERE / self.config.page).as_uri())
        report = self.report_builder()
        for person in self.config.people:
            try:
                self.approve(robot, person)
                report.successful(f"**{person}** may go.")
            except SearchObjectError as error:
                report.unable_to_process(f"**{person}** is left for a person.", [str(error)])
        print(f"{report.metrics.success} approved, {report.metrics.info} left for a person")

    @tarvik.step
    def approve(self, robot, person):
        robot.click(OnTheRight(Button("Approve"), Text(person)))
        robot.see(OnTheRight(Text("Approved"), Text(person)))


with Holidays(YAMLConfig("nightly.yaml", HERE)) as scenario:
    scenario.start()
