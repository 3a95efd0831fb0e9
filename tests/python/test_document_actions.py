import numpy
import pytest

import tarvik
from tarvik.actions.base import DirectRobotAction
from tarvik.actions.documents import ImageExtractStructuredText, ProcessInvoice, ProcessText
from tarvik.core.utils.configuration import TarvikConfig
from tarvik.core.utils.global_context import GlobalContext


@pytest.fixture
def robot(cloud, tmp_path):
    config = TarvikConfig(
        vision_server={"hostname": cloud.url},
        credentials={"client_id": cloud.client_id, "api_key": cloud.api_key.ljust(171), "token_folder": tmp_path},
        cache={"enabled": False})
    robot = tarvik.create_static_robot(global_context=GlobalContext.new(config))
    yield robot
    GlobalContext.clear()


def test_any_robot_reads_invoices_and_texts(cloud, robot, tmp_path):
    for path, body in {"/v1/auth/token": {"access_token": "t", "expiration": "2099-01-01T00:00:00Z", "token_type": "Bearer"},
                       "/v1/llm/process-text": {"response": '{"total": 3}', "model_usage": None},
                       "/v2/invoice": {"page_count": 1}}.items():
        cloud.answer(path, body, times=0)
    schema = {"type": "object", "properties": {"total": {"type": "integer"}}}
    assert ProcessText("Find the total", schema, "3 in all")(robot=robot).response_dict == {"total": 3}
    invoice = ProcessInvoice(tmp_path / "invoice.pdf", "C-*")
    with pytest.raises(FileNotFoundError):
        invoice(robot=robot)


def test_a_picture_gives_its_text_with_the_columns(cloud, robot):
    cloud.answer("/v1/auth/token", {"access_token": "t", "expiration": "2099-01-01T00:00:00Z", "token_type": "Bearer"}, times=0)
    words = [{"x_min": x, "y_min": 10, "x_max": x + 40, "y_max": 20, "label": "text", "text": text}
             for x, text in [(10, "Desk"), (150, "Lamp")]]
    cloud.answer("/v1/detect", {"ocr_boxes": words, "ouir_boxes": []})
    text = ImageExtractStructuredText(numpy.full((60, 200, 3), 255, numpy.uint8))(robot=robot)
    assert text.split() == ["Desk", "Lamp"] and "Desk   " in text


def test_scripts_write_actions_of_their_own(robot, caplog):
    class TellRobot(DirectRobotAction[str]):
        def execute(self, service_factory):
            return service_factory.robot_id

    with caplog.at_level("DEBUG", "tarvik"):
        assert TellRobot()(robot) == robot.robot_id
    lines = [record.getMessage() for record in caplog.records if "[ACTION]" in record.getMessage()]
    assert lines == ["[ACTION] [start] TellRobot", "[ACTION] [end] TellRobot"]
    with pytest.raises(TypeError, match="abstract"):
        DirectRobotAction()
