import platform

import numpy
import pydantic
import pytest

from tarvik.core.utils.api_client import (
    CloudClient, CloudClientOptions, MetricsRequest, ProcessTextResponse, UIRecognitionRequest,
    UIRecognitionRequestExtra, Variable,
)
from tarvik.core.utils.api_client.schemas.invoice import FieldDataV2
from tarvik.core.utils.exceptions import HTTPResponseError, HttpConnectionError, HttpError
from tarvik.core.utils.metrics import MetricsStorage
from tarvik.core.utils.secret import Secret


@pytest.fixture
def options(cloud, tmp_path):
    return CloudClientOptions(host=cloud.url, client_id=cloud.client_id, api_key=cloud.api_key, token_folder=tmp_path)


def test_a_picture_gives_boxes_and_is_counted(cloud, options):
    cloud.answer("/v1/detect", {"ocr_boxes": [{"x_min": 1, "y_min": 2, "x_max": 30, "y_max": 14, "label": "text", "text": "Save"}]})
    counts = MetricsStorage()
    with CloudClient(options, counts) as client:
        found = client.post_ui_recognition(
            UIRecognitionRequest(image=numpy.full((40, 60, 3), 200, numpy.uint8), call_ocr=True, call_ouir=False,
                                 extra=UIRecognitionRequestExtra()))
    assert found.ocr_boxes[0].text == "Save" and found.ouir_boxes == []
    assert (counts.api_ocr_calls, counts.api_ouir_calls) == (1, 0)
    request = cloud.requests("/v1/detect")[0]
    assert request["query"] == {"ocr": "true", "ouir": "false"}
    assert request["body"]["extra"]["python_version"] == platform.python_version()


def test_what_is_left_out_may_be_none(cloud, options):
    cloud.answer("/v1/llm/expressions", {"expression": {"function": "abs", "arguments": [-3]}, "model_usage": {"tokens_in": 5, "tokens_out": 2}})
    client = CloudClient(options)
    client.post_llm_expressions("the third", variables=None)
    assert cloud.requests("/v1/llm/expressions")[0]["body"]["variables"] == {}
    assert options.token_file == options.token_folder / "api_cloud_token.json"


def test_a_variable_names_its_kind_of_secret():
    class Password(Secret):
        pass

    assert Variable(value=Password("x")).data_type == "Password" and Variable(value=Secret("x")).data_type == "Secret"
    assert FieldDataV2[int](value=3).value_type == "int"


class Invoice(pydantic.BaseModel):
    number: str
    total: float = 0


def test_a_class_of_pydantic_says_what_to_take_out_of_a_text(cloud, options):
    client = CloudClient(options)
    cloud.answer("/v1/llm/process-text", {"response": '{"number": "17", "total": 9.5}',
                                          "model_usage": {"tokens_in": 5, "tokens_out": 2}})
    answer = client.post_llm_process_text("Read it", Invoice, "Invoice 17 over 9.50",
                                          examples=[("Invoice 3", Invoice(number="3"))])
    assert Invoice.parse_obj(answer.response_dict) == Invoice(number="17", total=9.5)
    assert answer.model_usage.total_tokens == client.metrics_storage.api_llm_usage == 7
    context = cloud.requests("/v1/llm/process-text")[0]["body"]["context"]
    assert '"number"' in context["output_schema"] and context["examples"][0]["output"] == '{"number": "3", "total": 0}'

    cloud.answer("/v1/llm/process-text", {"response": '{"total": "much"}'})
    with pytest.raises(pydantic.ValidationError):
        client.post_llm_process_text("Read it", Invoice, "Invoice")
    with pytest.raises(TypeError, match="Example model 'Variable' is not of the same type as output model 'Invoice'"):
        client.post_llm_process_text("Read it", Invoice, "Invoice", examples=[("x", Variable(value=1))])


def test_long_numbers_stay_exact():
    parcel = 9400111899560000000017
    assert ProcessTextResponse(response=f'{{"parcel": {parcel}}}').response_dict == {"parcel": parcel}
    variable = Variable.model_validate_json(Variable(value=parcel).model_dump_json())
    assert (variable.value, variable.data_type) == (parcel, "int")


def test_other_output_models(cloud, options):
    cloud.answer("/v1/llm/process-text", {"response": "{}"}, times=0)
    client = CloudClient(options)
    for model in ({"type": "object"}, MetricsRequest):
        client.post_llm_process_text("Read it", model, "text")
    schemas = [request["body"]["context"]["output_schema"] for request in cloud.requests("/v1/llm/process-text")]
    assert schemas[0] == '{"type": "object"}' and "api_ocr_calls" in schemas[1]


def test_refusals_name_their_reason_and_no_secret(cloud, options):
    options.api_key = "a wrong key"
    with pytest.raises(HTTPResponseError, match="API key is wrong") as caught:
        CloudClient(options).get_profile()
    assert caught.value.status_code == 401 and caught.value.response.json()["detail"] == caught.value.detail
    assert "a wrong key" not in f"{caught.value!r} {options} {caught.value.response}"


def test_a_dead_server_is_a_connection_error(options):
    from tarvik.core.utils.common import tarvik_sleep_context
    options.host = "http://127.0.0.1:9"
    waits = []
    token = tarvik_sleep_context.set(waits.append)
    try:
        with pytest.raises(HttpConnectionError, match="127.0.0.1:9") as caught:
            CloudClient(options).get_profile()
    finally:
        tarvik_sleep_context.reset(token)
    assert isinstance(caught.value, (HttpError, ConnectionError)) and len(waits) >= 9
