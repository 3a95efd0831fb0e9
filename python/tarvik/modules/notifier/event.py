from tarvik._notifier import BaseEvent, SendMessageEvent
