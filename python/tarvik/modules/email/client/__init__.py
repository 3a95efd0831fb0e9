"""A client that a scenario keeps. New scenarios use `tarvik.actions.email`."""

from tarvik._mail import EmailClient

from .storage.message import IMAPAttachment, IMAPMessage
