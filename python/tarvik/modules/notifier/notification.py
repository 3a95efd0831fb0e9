from typing import Union

from tarvik._notifier import Notification, NotificationBlock

from .message import Msg

MSG_TYPE = Union[Msg, str]
