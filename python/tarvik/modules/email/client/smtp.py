from tarvik._mail import SMTPClient
