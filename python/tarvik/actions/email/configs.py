"""A mail account is one record to read with and one to send with, of the kind that its server understands."""

from typing import Union

from tarvik._mail import (
    ExchangeO365InteractiveConfig, ExchangeOAuth2AuthorizationCodeConfig, ExchangeOAuth2Base, ExchangeOAuth2Config,
    ExchangeOAuth2LegacyConfig, IMAPBaseConfig, IMAPBasicConfig, IMAPExchangelibConfig,
    IMAPOutlookOAuth2ConfidentialConfig, IMAPOutlookOAuth2PublicConfig, SMTPBaseConfig, SMTPBasicConfig,
    SMTPExchangelibConfig, SMTPOutlookOAuth2ConfidentialConfig, SMTPOutlookOAuth2PublicConfig, create_imap_client,
    create_smtp_client,
)

ExchangeOAuth2 = Union[ExchangeOAuth2Config, ExchangeOAuth2LegacyConfig, ExchangeOAuth2AuthorizationCodeConfig,
                       ExchangeO365InteractiveConfig]
IMAPConfig = Union[IMAPBasicConfig, IMAPOutlookOAuth2PublicConfig, IMAPOutlookOAuth2ConfidentialConfig,
                   IMAPExchangelibConfig]
SMTPConfig = Union[SMTPBasicConfig, SMTPOutlookOAuth2PublicConfig, SMTPOutlookOAuth2ConfidentialConfig,
                   SMTPExchangelibConfig]
