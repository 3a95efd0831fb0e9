from abc import ABC, abstractmethod

from tarvik._mail import (
    CompiledCondition, EmailDatetimeCondition, EmailSubjectCondition, FileExtensionCondition, FilenameCondition,
    HasAttachmentsCondition, OrCondition, ReplaceFilenameCondition,
)


class BaseCondition(ABC):
    """What a mail must be like. `callback` is called with each mail that is not."""

    def __init__(self, callback=None):
        self._callback = callback

    @abstractmethod
    def __call__(self, attachments, message):
        """Whether the mail fulfils the condition."""


BaseCondition.register(CompiledCondition)
