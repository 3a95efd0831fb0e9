"""Mail without a state: each action makes a connection of its own for one operation.

    mails = FetchEmailsAction(config=account, limit=10, seen=False)(robot=robot)
    MoveEmailAction(config=account, message=mails[0], destination_folder="Done")(robot=robot)
"""

from .configs import (
    ExchangeO365InteractiveConfig, ExchangeOAuth2, ExchangeOAuth2AuthorizationCodeConfig, ExchangeOAuth2Config,
    ExchangeOAuth2LegacyConfig, IMAPBasicConfig, IMAPConfig, IMAPExchangelibConfig, IMAPOutlookOAuth2ConfidentialConfig,
    IMAPOutlookOAuth2PublicConfig, SMTPBasicConfig, SMTPConfig, SMTPExchangelibConfig,
    SMTPOutlookOAuth2ConfidentialConfig, SMTPOutlookOAuth2PublicConfig,
)
from .fetch import FetchEmailsAction
from .folders import (
    CreateFolderAction, DeleteFolderAction, FolderExistsAction, GetFolderDelimiterAction, ListFoldersAction,
)
from .manage import CopyEmailAction, DeleteEmailAction, MoveEmailAction, SetEmailSeenAction
from .schemas import EmailAttachment, EmailFolder, EmailMessage
from .send import SendEmailAction
