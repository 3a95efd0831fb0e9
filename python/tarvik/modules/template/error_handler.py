from tarvik._scenario import ErrorHandler
