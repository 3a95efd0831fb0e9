from tarvik._mail import EmailAttachment as IMAPAttachment
from tarvik._mail import IMAPMessage, MailParameters
