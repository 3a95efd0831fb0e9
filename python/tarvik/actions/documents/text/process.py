from tarvik.actions.base import DirectRobotAction


class ProcessText(DirectRobotAction):
    """Takes data out of a text and of pictures of its pages; see CloudClient.post_llm_process_text."""

    def __init__(self, instructions, output_model, text, examples=None, images=None):
        super().__init__("actions")
        self.instructions = instructions
        self.output_model = output_model
        self.text = text
        self.examples = list(examples or [])
        self.images = list(images or [])

    def execute(self, service_factory):
        return service_factory.cloud_client.post_llm_process_text(
            self.instructions, self.output_model, self.text, self.examples, self.images)
