"""Takes PDF files apart."""

from tarvik._documents import PDFSplitPages, find_and_cut_pages

from ..base import PDFRobotDirectAction


class PDFFindAndCutPages(PDFRobotDirectAction):
    """Cuts off what follows the pages that a document counts itself, such as "Page 1 of 3", and gives the path of the
    shorter copy, or of the file itself when there is nothing to cut. Call it with a robot that has parsed a PDF file."""

    def __init__(self, output_dir=None):
        super().__init__("pdf_cut")
        self._output_dir = output_dir
        self._robot = None

    def __call__(self, robot):
        self._robot = robot
        return self.execute(robot.ser_fact)

    def execute(self, service_factory):
        return find_and_cut_pages(self.robot, self._output_dir)

    @property
    def robot(self):
        """The robot of the last call."""
        if self._robot is None:
            raise ValueError("Robot has not been set yet")
        return self._robot

    @property
    def source_file(self):
        """The file of that robot."""
        if self.robot.source_file is None:
            raise ValueError("Robot source file is not set. Please provide valid pdf file.")
        return self.robot.source_file
