from .connector import IMAPExchangelib, SMTPExchangelib
