from .connector import IMAPBasic, SMTPBasic
