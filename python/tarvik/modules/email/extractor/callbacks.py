from abc import ABC, abstractmethod


class BaseCallbackStrategy(ABC):
    """What happens when a condition rejects a mail."""

    @abstractmethod
    def __call__(self, message, logger):
        """Is called with the mail and the logger of the extractor."""


class InvalidEmailNotificationCallback(BaseCallbackStrategy):
    """Tells the report of the run that a mail was left for people to do."""

    def __init__(self, notifier, message):
        self._notifier = notifier
        self._message = message

    def __call__(self, message, logger):
        from tarvik.modules.notifier import Item

        self._notifier.default_block.unable_to_process(Item("email", str(message)).text(self._message))
