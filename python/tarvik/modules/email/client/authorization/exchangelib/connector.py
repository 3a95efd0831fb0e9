from tarvik._mail import IMAPExchangelib, SMTPExchangelib
