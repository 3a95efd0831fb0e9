from tarvik._mail import SendEmailAction
