from tarvik._mail import IMAPBasic, SMTPBasic
