from tarvik._mail import (
    IMAPOutlookOAuth2Confidential, IMAPOutlookOAuth2Public, SMTPOutlookOAuth2Confidential, SMTPOutlookOAuth2Public,
)
