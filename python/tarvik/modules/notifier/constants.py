from tarvik._core import load_html_template
from tarvik._notifier import NotificationType, default_title

__all__ = ["NotificationTitle", "NotificationType", "load_html_template"]


class NotificationTitle:
    """The usual titles in the user's language: `NotificationTitle.SUCCESS`"""


for _type in NotificationType:
    setattr(NotificationTitle, _type.name, default_title(_type))
