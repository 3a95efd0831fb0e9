"""Takes mail in: hands out what fulfils all conditions, with the attachments as files, and puts the rest aside."""

from tarvik._mail import EmailExtractor, NoEmailToExtract

from .callbacks import BaseCallbackStrategy, InvalidEmailNotificationCallback
from .conditions import (
    BaseCondition, EmailDatetimeCondition, EmailSubjectCondition, FileExtensionCondition, FilenameCondition,
    HasAttachmentsCondition, OrCondition, ReplaceFilenameCondition,
)
