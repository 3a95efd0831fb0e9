from tarvik._scenario import EmailNotifier
