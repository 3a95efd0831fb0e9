from tarvik._mail import IMAPClient
