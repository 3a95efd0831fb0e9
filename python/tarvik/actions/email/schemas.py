from typing import List, Tuple, Union

from tarvik._mail import (
    Address, EmailAttachment, EmailFolder, EmailMessage, EmailRecipients, create_mime_email, normalize_filename,
)

# An address, its owner's name with it, or a list of both.
ADDR_TYPE = Union[str, Tuple[str, str], List[Union[str, Tuple[str, str]]]]
