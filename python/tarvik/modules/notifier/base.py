from tarvik._abstract import abstract
from tarvik._notifier import BaseNotifier, NotifierLog

abstract(BaseNotifier, "handle_event", "Does what the event asks for. Returns whether the event was for this notifier.")
