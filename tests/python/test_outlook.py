import base64
import os
import sys
from pathlib import Path

import msal
import pytest

from tarvik import _mail
from tarvik.actions.email import (
    IMAPOutlookOAuth2ConfidentialConfig, IMAPOutlookOAuth2PublicConfig, SMTPOutlookOAuth2PublicConfig,
)
from tarvik.actions.email.schemas import create_mime_email
from tarvik.modules.email.client.authorization.outlook_oauth2 import (
    IMAPOutlookOAuth2Confidential, IMAPOutlookOAuth2Public, SMTPOutlookOAuth2Public,
)

sys.path.append(str(Path(__file__).parents[1] / "support"))
from microsoft import SECRET, Microsoft  # noqa: E402


@pytest.fixture
def microsoft(monkeypatch, tmp_path):
    server = Microsoft(tmp_path)
    for variable in ("SSL_CERT_FILE", "REQUESTS_CA_BUNDLE"):
        monkeypatch.setenv(variable, str(server.authority_file))
    _mail.set_graph_root(server.url)
    for file in Path(os.environ["TARVIK__HOME_DIR"]).glob("outlook_token_*"):
        file.unlink()
    yield server
    server.close()


def person(microsoft, record=IMAPOutlookOAuth2PublicConfig, **more):
    return record(username="ann@example.com", client_id="app", authority_url=microsoft.authority, **more)


def application(microsoft):
    return IMAPOutlookOAuth2Confidential(IMAPOutlookOAuth2ConfidentialConfig(
        username="guest#x@example.com", client_id="app", authority_url=microsoft.authority, secret=SECRET))


def test_the_servers_identity_platform_is_one_to_microsofts_own_client(microsoft):
    settings = dict(authority=microsoft.authority, instance_discovery=False)
    application = msal.ConfidentialClientApplication("app", client_credential=SECRET, **settings)
    assert application.acquire_token_for_client([microsoft.url + "/.default"])["access_token"] in microsoft.tokens
    public = msal.PublicClientApplication("app", **settings)
    token = public.acquire_token_by_device_flow(public.initiate_device_flow(["Mail.Read"]))
    assert token["access_token"] in microsoft.tokens
    [account] = public.get_accounts("ann@example.com")
    assert public.acquire_token_silent(["Mail.Send"], account)["access_token"] in microsoft.tokens


def test_a_person_signs_in_once(microsoft, waits, caplog):
    IMAPOutlookOAuth2Public(person(microsoft)).list_folders_row()
    assert "Enter the code ABC" in caplog.messages
    assert waits == [1]
    caplog.clear()
    sent_before = len(microsoft.requests)
    IMAPOutlookOAuth2Public(person(microsoft)).list_folders_row()
    SMTPOutlookOAuth2Public(person(microsoft, SMTPOutlookOAuth2PublicConfig)).open()
    assert not [request for request in microsoft.requests[sent_before:] if "oauth2" in request]
    assert not caplog.messages or "Enter the code ABC" not in caplog.messages
    [file] = Path(os.environ["TARVIK__HOME_DIR"]).glob("outlook_token_ann_public.bin")
    assert file.stat().st_mode & 0o777 == 0o600

    microsoft.tokens.clear()  # the service forgets the token; the refresh token still counts
    IMAPOutlookOAuth2Public(person(microsoft)).list_folders_row()
    assert "Enter the code ABC" not in caplog.messages


def test_a_wrong_secret_ends_at_once(microsoft, waits):
    client = IMAPOutlookOAuth2Confidential(IMAPOutlookOAuth2ConfidentialConfig(
        username="ann", client_id="app", authority_url=microsoft.authority, secret="wrong"))
    with pytest.raises(RuntimeError, match="Unable to acquire access_token - Wrong secret"):
        client.open()
    assert waits == []


def test_mails_are_read_with_their_attachments(microsoft):
    signed = b"Content-Type: multipart/mixed; boundary=x\r\n\r\n--x\r\nContent-Disposition: attachment; filename=in.txt\r\n\r\nIN\r\n--x--"
    inner = {"@odata.type": "#microsoft.graph.message", "subject": "in ner", "body": {"contentType": "text", "content": "hi"}}
    files = [{"@odata.type": "#microsoft.graph.fileAttachment", "name": "a.txt", "contentBytes": base64.b64encode(b"A").decode(),
              "contentType": "text/plain", "contentId": None, "isInline": False, "size": 1},
             {"@odata.type": "#microsoft.graph.fileAttachment", "name": "smime.p7m", "contentBytes": base64.b64encode(signed).decode()},
             {"@odata.type": "#microsoft.graph.itemAttachment", "id": "i/1", "item": inner},
             {"@odata.type": "#microsoft.graph.itemAttachment", "id": "i/2", "contentType": "text/calendar"}]
    microsoft.add_message(microsoft.inbox, subject="old", body={"contentType": "html", "content": "<p>x<br>y"})
    microsoft.add_message(microsoft.inbox, subject=None, hasAttachments=True, files=files,
                          sender={"emailAddress": {"name": "Jan", "address": "jan@example.com"}})
    microsoft.add_message(microsoft.inbox, subject="bad", hasAttachments=True,
                          files=[{"@odata.type": "#microsoft.graph.fileAttachment", "name": "b", "contentBytes": "?"}])
    new, old = application(microsoft).fetch()
    assert (new.subject, new.sender.full, old.body) == ("", "Jan <jan@example.com>", "x\ny")
    assert [(file.filename, file.content[:4]) for file in new.file_attachments] == [
        ("a.txt", b"A"), ("in.txt", b"IN"), ("in_ner.eml", b"Cont")]
    assert new.file_attachments[2].as_email_message().body == "hi"


def test_pages_are_followed_up_to_the_limit(microsoft):
    for number in range(250):
        microsoft.add_message(microsoft.inbox, subject=str(number), sentDateTime=None)
    client = application(microsoft)
    assert len(list(client.fetch())) == 250
    assert [mail.subject for mail in client.fetch(limit=3)] == ["249", "248", "247"]
    assert list(client.fetch(limit=0)) == []


def test_folders_are_found_by_name_path_and_id(microsoft):
    client = application(microsoft)
    client.create_folder("INBOX/Processed")
    client.create_folder("Processed")
    mail = microsoft.add_message(microsoft.inbox, subject="x")
    client.move(mail, "Processed", "inbox")
    [top] = [folder for folder in client.list_folders_row() if folder.name == "Processed"]
    assert microsoft.subjects(top.id) == ["x"]  # and not in the one inside the inbox
    client(top.id)
    [inner] = [folder for folder in client.list_folders_row() if folder.name == "Inbox/Processed"]

    fresh = application(microsoft)  # which has seen neither
    fresh.move(mail, inner.id, top.id)
    assert microsoft.subjects(inner.id) == ["x"]
    assert fresh.folder_exists("Inbox/Processed") is fresh.folder_exists("INBOX/Processed") is True
    client.delete_folder("Processed")
    assert client.folder_exists("Processed") is False
    with pytest.raises(RuntimeError, match="Folder with name 'Processed' does not exist"):
        client.copy(mail, "Processed", inner.id)
    with pytest.raises(Exception, match="404"):
        client.delete("mail#gone", inner.id)


def test_a_busy_service_is_asked_again_and_no_mail_is_sent_twice(microsoft, waits):
    microsoft.signed_in = True
    client = SMTPOutlookOAuth2Public(person(microsoft, SMTPOutlookOAuth2PublicConfig, sender_name="Ann", timeout=1))
    mail, envelope = create_mime_email("bob@example.com", "S", "M", client.get_fullname(), bcc="boss@example.com")
    microsoft.failures = [429, 503]
    client.send_mail(client.email, envelope, mail)
    assert waits == [1, 3]
    assert (microsoft.sent[0]["To"], microsoft.sent[0]["Bcc"]) == ("bob@example.com", "boss@example.com")

    for failure in ("hang", "silence"):
        microsoft.sent.clear()
        microsoft.failures = [failure]
        with pytest.raises(OSError):
            client.send_mail(client.email, envelope, mail)
        assert len(microsoft.sent) == 1

    waits.clear()
    microsoft.failures = [503] * 5
    reader = IMAPOutlookOAuth2Public(person(microsoft))
    reader.set_retry_enabled(False)
    with pytest.raises(Exception, match="answered 503"):
        reader.open()
    assert waits == [1, 3, 5, 5]
    assert reader.folder_exists("inbox")  # the next opening signs in again
