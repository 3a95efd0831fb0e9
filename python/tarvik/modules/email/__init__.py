from .client import EmailClient, IMAPAttachment, IMAPMessage
