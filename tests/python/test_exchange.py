import os
import sys
from pathlib import Path

import exchangelib
import pytest
from exchangelib.version import EXCHANGE_2016

from tarvik import _mail
from tarvik.actions.email import (
    ExchangeO365InteractiveConfig, ExchangeOAuth2AuthorizationCodeConfig, ExchangeOAuth2Config, ExchangeOAuth2LegacyConfig,
    IMAPExchangelibConfig, SMTPExchangelibConfig,
)
from tarvik.actions.email.schemas import EmailAttachment, create_mime_email
from tarvik.modules.email.client.authorization.exchangelib.connector import IMAPExchangelib, SMTPExchangelib
from tarvik.modules.email.client.storage.path import IMAPQuery

sys.path.append(str(Path(__file__).parents[1] / "support"))
from exchange import Exchange  # noqa: E402
from microsoft import SECRET, Microsoft  # noqa: E402


@pytest.fixture
def exchange(monkeypatch, tmp_path):
    server = Exchange(tmp_path)
    for variable in ("SSL_CERT_FILE", "REQUESTS_CA_BUNDLE"):
        monkeypatch.setenv(variable, str(server.authority_file))
    yield server
    server.close()


def account(exchange, record=IMAPExchangelibConfig, **more):
    return record(**{"server": exchange.endpoint, "service_endpoint": True, "username": exchange.user,
                     "password": exchange.password, "email_address": "ann@example.com", **more})


def test_the_server_is_one_to_an_independent_client(exchange):
    config = exchangelib.Configuration(
        service_endpoint=exchange.endpoint, auth_type="basic", version=exchangelib.Version(EXCHANGE_2016),
        credentials=exchangelib.Credentials(exchange.user, exchange.password))
    client = exchangelib.Account("ann@example.com", config=config, autodiscover=False, access_type=exchangelib.DELEGATE)
    for subject in ("one", "two", "three", "four"):
        exchange.add_mail(subject)
    items = list(client.inbox.all().order_by("-datetime_received"))
    assert [item.subject for item in items] == ["four", "three", "two", "one"]
    items[0].is_read = True
    items[0].save(update_fields=["is_read"])
    assert [item.subject for item in client.inbox.filter(is_read=True)] == ["four"]
    folder = exchangelib.Folder(parent=client.root / "Top of Information Store", name="Done")
    folder.save()
    items[1].move(folder)
    items[2].move_to_trash()
    assert exchange.subjects(folder.id) == ["three"] and exchange.subjects("deleteditems") == ["two"]
    message = exchangelib.Message(account=client, folder=client.sent, subject="Hi", body="x", to_recipients=["bob@example.com"])
    message.attach(exchangelib.FileAttachment(name="a.txt", content=b"A"))
    message.send_and_save()
    assert exchange.sent[0]["to"] == ["bob@example.com"] and exchange.sent[0]["files"] == {"a.txt": b"A"}


def test_mails_are_read_and_tidied(exchange):
    for subject in ("one", "two & <more>", "three", "four"):
        exchange.add_mail(subject)
    client = IMAPExchangelib(account(exchange))
    mails = list(client.fetch())
    assert {mail.subject for mail in mails} == {"one", "two & <more>", "three", "four"}
    assert (mails[0].file_attachments[0].content, mails[0].path) == (b"A", "INBOX")
    assert len(list(client.fetch(limit=2))) == 2

    client.create_folder("Reports")
    client.create_folder("inbox/Přijaté & <nové>")
    assert [folder.name for folder in client.list_folders_row()][-2:] == ["Reports", "Inbox/Přijaté & <nové>"]
    by_subject = {mail.subject: mail.id for mail in mails}
    client.move(by_subject["one"], "Inbox/Přijaté & <nové>", "INBOX")
    client.copy(by_subject["three"], "Reports", "INBOX")
    client.delete(by_subject["four"], "INBOX")
    client.set_seen(by_subject["three"], True, "INBOX")
    assert [mail.subject for mail in client.fetch("inbox/Přijaté & <nové>")] == ["one"]
    assert [mail.subject for mail in client.fetch("Reports")] == ["three"]
    assert [mail.subject for mail in client.fetch("deleteditems")] == ["four"]
    assert [mail.subject for mail in client.fetch("INBOX", seen=True)] == ["three"]
    assert (client.folder_exists("Reports"), client.folder_exists("Nowhere")) == (True, False)
    client.delete_folder("Reports")
    assert not client.folder_exists("Reports")
    with pytest.raises(Exception, match="ErrorItemNotFound"):
        client.move("gone", "INBOX", "INBOX")
    with pytest.raises(ValueError, match="Folder path is empty"):
        client.create_folder("")
    with pytest.raises(NotImplementedError, match="Execute query method is not implemented yet."):
        client.execute_query(IMAPQuery(seen=True))


def test_no_mail_is_sent_twice(exchange, waits):
    client = SMTPExchangelib(account(exchange, SMTPExchangelibConfig, sender_name="Žofie", timeout=1))
    mail, envelope = create_mime_email("bob@example.com", "S & <T>", "x < y", client.get_fullname(), bcc="boss@example.com",
                                       attachments=[EmailAttachment.from_email_bytes(b"A", "a")])
    exchange.failures = ["busy"]
    client.send_mail(client.email, envelope, mail)
    [sent] = exchange.sent
    assert (sent["subject"], sent["from"], sent["to"], sent["bcc"], sent["files"], sent["kept in"]) == (
        "S & <T>", ["ann@example.com"], ["bob@example.com"], ["boss@example.com"], {"a.eml": b"A"}, "sentitems")
    assert "x &lt; y" in sent["body"]
    for failure in ("hang", "silence"):
        exchange.sent.clear()
        exchange.failures = [failure]
        with pytest.raises(OSError):
            client.send_mail(client.email, envelope, mail)
        assert len(exchange.sent) == 1


def test_a_wrong_password_is_tried_once(exchange, waits):
    with pytest.raises(Exception, match="answered 401"):
        IMAPExchangelib(account(exchange, password="wrong")).list_folders_row()
    assert waits == []


def test_certificates_are_checked_for_each_client(exchange, monkeypatch, waits):
    monkeypatch.delenv("SSL_CERT_FILE")
    assert IMAPExchangelib(account(exchange, no_verify=True)).folder_exists("inbox")
    with pytest.raises(OSError, match="certificate"):
        IMAPExchangelib(account(exchange, timeout=1)).folder_exists("inbox")


@pytest.mark.parametrize("oauth2", [
    ExchangeOAuth2Config(client_id="app", client_secret=SECRET, tenant_id="tenant"),
    ExchangeOAuth2LegacyConfig(client_id="app", client_secret=SECRET, tenant_id="tenant", username="ann@example.com", password="p"),
    ExchangeOAuth2AuthorizationCodeConfig(client_id="app", client_secret=SECRET, tenant_id="tenant", authorization_code="c"),
    ExchangeO365InteractiveConfig(client_id="app", username="ann@example.com"),
], ids=lambda config: config.kind)
def test_applications_sign_in_with_a_token(tmp_path_factory, monkeypatch, waits, oauth2):
    platform = Microsoft(tmp_path_factory.mktemp("platform"))
    platform.signed_in = True
    exchange = Exchange(tmp_path_factory.mktemp("exchange"), platform.tokens)
    both = tmp_path_factory.mktemp("both") / "authorities.pem"
    both.write_bytes(platform.authority_file.read_bytes() + exchange.authority_file.read_bytes())
    monkeypatch.setenv("SSL_CERT_FILE", str(both))
    for file in Path(os.environ["TARVIK__HOME_DIR"]).glob("exchange_token_*"):
        file.unlink()
    _mail.set_identity_root(platform.url)
    client = IMAPExchangelib(account(exchange, username="ann@example.com", oauth2=oauth2))
    assert client.folder_exists("inbox")
    assert exchange.impersonated == ("ann@example.com" if oauth2.kind == "oauth2" else None)
    if oauth2.kind == "oauth2_authorization_code":  # a token that the script has already
        ready = oauth2.model_copy(update={"access_token": platform.new_token(), "authorization_code": None})
        requests = len(platform.requests)
        assert IMAPExchangelib(account(exchange, username="ann@example.com", oauth2=ready)).folder_exists("inbox")
        assert len(platform.requests) == requests
    platform.close()
    exchange.close()
