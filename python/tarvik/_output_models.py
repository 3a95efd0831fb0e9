"""What a script wants taken out of a text: a JSON Schema, or a class of records, the runtime's or pydantic's."""

import json


def schema_of(model):
    if isinstance(model, dict):
        return model
    for method in ("model_json_schema", "schema"):  # pydantic 1 knows only the second
        if hasattr(model, method):
            return getattr(model, method)()
    raise TypeError(f"{model!r} is no output model. Give a JSON Schema as a dict, or a class of pydantic.")


def plain_examples(examples, model):
    return [(text, _plain(example, model)) for text, example in examples or ()]


def _plain(example, model):
    if isinstance(model, type) and not isinstance(example, model):
        raise TypeError(f"Example model '{type(example).__name__}' is not of the same type as output model "
                        f"'{model.__name__}'")
    for method in ("model_dump_json", "json"):
        if hasattr(example, method):
            return json.loads(getattr(example, method)())
    return example


def check_answer(model, answer):
    for method in ("model_validate", "parse_obj"):
        if hasattr(model, method):
            getattr(model, method)(answer)
            return
