from tarvik._core import ServiceFactory
