from tarvik._mail import FetchEmailsAction
