import os
import re
import subprocess
from datetime import datetime, timedelta
from email import message_from_string
from pathlib import Path
from types import SimpleNamespace

import pytest

import tarvik
from tarvik.actions.email import (
    CreateFolderAction, DeleteEmailAction, FetchEmailsAction, IMAPBasicConfig, ListFoldersAction, MoveEmailAction,
    SendEmailAction, SMTPBasicConfig,
)
from tarvik.actions.email.configs import IMAPBasicConfig, create_imap_client
from tarvik.actions.email.schemas import EmailAttachment, EmailMessage, normalize_filename
from tarvik.core.utils.global_context import GlobalContext
from tarvik.modules.email import EmailClient, IMAPAttachment, IMAPMessage
from tarvik.modules.email.extractor import (
    BaseCallbackStrategy, BaseCondition, EmailDatetimeCondition, EmailExtractor, FileExtensionCondition,
    InvalidEmailNotificationCallback, NoEmailToExtract, OrCondition,
)


@pytest.fixture
def client(servers, request):
    with pytest.warns(DeprecationWarning, match="Please use `tarvik.actions.email` instead"):
        client = EmailClient(GlobalContext.new())
    with client:
        yield client.setup_imap_basic_auth(**servers.imap(request.node.name)).setup_smtp_basic_auth(**servers.smtp())


def test_actions_work_with_a_robot(servers):
    robot = tarvik.create_static_robot(global_context=GlobalContext.new())
    servers.send_to("actions", "Invoice", "a")
    account = IMAPBasicConfig(**servers.imap("actions"))
    [mail] = FetchEmailsAction(config=account, limit=5, seen=False)(robot=robot)
    assert (mail.subject, mail.sender.address, mail.file_attachments[0].filename) == ("Invoice", "jan@example.com", "a.eml")
    assert mail.file_attachments[0].content == b"a"
    assert [folder.name for folder in ListFoldersAction(account)(robot)] == ["INBOX"]
    with pytest.raises(tarvik.TarvikException, match="Nowhere"):
        MoveEmailAction(config=account, message=mail, destination_folder="Nowhere")(robot=robot)

    SendEmailAction(config=SMTPBasicConfig(**servers.smtp()), recipients=("Žofie", "zofie@example.com"), subject="Re",
                    message="Thanks", attachments=[Path(__file__), mail.file_attachments[0]], cc=["bob@example.com"],
                    reply_msg=mail)(robot=robot)
    [sent] = servers.take_sent()
    assert sent["to"] == ["zofie@example.com", "bob@example.com"]
    SendEmailAction(config=SMTPBasicConfig(**servers.smtp()), recipients=["a@b.cz", ("B", "b@b.cz")], subject="S", message="M",
                    attachments=None, cc=None, bcc=None, reply_msg=None, sender_email=None, message_as_html=False)(robot=robot)
    assert servers.take_sent()[0]["to"] == ["a@b.cz", "b@b.cz"]
    with pytest.raises(TypeError, match="Invalid type of attachment - int"):
        SendEmailAction(config=SMTPBasicConfig(**servers.smtp()), recipients="a@b.cz", subject="", message="", attachments=[5])
    DeleteEmailAction(config=account, message=mail)(robot=robot)
    assert FetchEmailsAction(config=account)(robot=robot) == []
    robot.close()


def test_the_loop_in_the_docs_saves_every_attachment(servers, tmp_path):
    files = [IMAPAttachment(name, "text/plain", "", "attachment", 1, b"a", False)
             for name in ("", "a" * 400 + ".txt", "b.txt", "b.txt", "..")]
    servers.send_to("loop", "Files", *files)
    robot = tarvik.create_static_robot(global_context=GlobalContext.new())
    account = IMAPBasicConfig(**servers.imap("loop"))
    CreateFolderAction(account, "Done")(robot)
    page = (Path(__file__).parents[2] / "docs/mail.md").read_text()
    imports, loop = re.search(r"```python\n(.*?)\nreading = .*?\n\n(.*?)```", page, re.DOTALL).groups()
    exec(imports + "\n" + loop, {"reading": account, "sending": SMTPBasicConfig(**servers.smtp()), "robot": robot,
                                 "folder": tmp_path})
    assert sorted(file.name[:7] for file in tmp_path.iterdir()) == ["1 ", "2 aaaaa", "3 b.txt", "4 b.txt", "5 .."]
    servers.take_sent()
    robot.close()


def test_the_example_answers_orders(servers, tmp_path):
    table = tmp_path / "orders.csv"
    table.write_text("Name,Street,City,Product\nAnn Novak,Mill Lane 7,Brno,Desk lamp\n", encoding="utf-8-sig")
    servers.send_to("shop", "Our order", table)
    servers.send_to("shop", "No order")
    root = Path(__file__).parents[2]
    example = subprocess.run(
        [root / "tools/with-local-cloud", "/usr/bin/python3", root / "examples/mail/orders.py"], cwd=tmp_path, text=True,
        capture_output=True, timeout=200,
        env={**os.environ, "MAIL_SERVER": "localhost", "MAIL_USER": "shop", "MAIL_PASSWORD": "secret",
             "IMAP_PORT": str(servers.ports["imaps"]), "SMTP_PORT": str(servers.ports["smtp_starttls"]),
             "SSL_CERT_FILE": str(servers.folder / "authority.pem")})
    assert "Our order: 1 orders\n" in example.stdout and "No order: 0 orders\n" in example.stdout, example.stderr
    [answer] = servers.take_sent()
    assert answer["to"] == ["jan@example.com"]
    text = message_from_string(answer["mime"]).get_payload(0).get_payload(0).get_payload(decode=True).decode()
    assert text.startswith("Ann Novak: Order 1042 received")


def test_a_client_hands_out_mails_that_move_themselves(servers, client, request):
    for subject in ("one", "two"):
        servers.send_to(request.node.name, subject)
    done = client.root / "Done"
    done.create()
    assert (client.inbox.path, str(done / ("a", "b")), len(done), done[0]) == ("INBOX", "Done.a.b", 1, "Done")
    for mail in client.all():
        mail.move(done)
        mail.reply("Thanks")
    assert [mail["to"] for mail in servers.take_sent()] == [["jan@example.com", f"{request.node.name}@example.com"]] * 2
    assert [mail.subject for mail in done.query(subject="two").or_(subject="three")] == ["two"]
    assert [mail.subject for mail in client.query(folder=done, subject="one", limit=1)] == ["one"]
    assert [mail.subject for mail in done.query(None, "one", date_from=datetime.now() - timedelta(days=2))] == ["one"]
    with pytest.raises(TypeError, match="no criterion 'subjct'"):
        client.query(subjct="one")
    with pytest.raises(RuntimeError, match="IMAP is already set up"):
        client.setup_imap_basic_auth("s", "u", "p")


def test_scripts_write_conditions_and_callbacks(servers, client, request):
    class Short(BaseCondition):
        def __call__(self, attachments, message):
            for attachment in attachments:
                attachment.filename = attachment.filename.replace("x", "y")
            return len(message.subject) < 5

    class Note(BaseCallbackStrategy):
        def __call__(self, message, logger):
            notes.append((message.subject, logger.name))

    notes = []
    for subject in ("long subject", "ok"):
        servers.send_to(request.node.name, subject, "x")
    client.create_folder("Done")
    extractor = EmailExtractor(client, "INBOX", ["Done"], attachment_conditions=[
        Short(Note()), OrCondition(FileExtensionCondition("pdf"), lambda attachments, message: True),
        EmailDatetimeCondition(timedelta(days=1), callback=None)][:2])
    [(message, [file])] = extractor.extract_all()
    assert (message.subject, file.name, file.read_bytes()) == ("ok", "y.eml", b"x")
    assert notes == [("long subject", "tarvik.modules.email.EmailExtractor")]
    extractor.move_to_processed(message)
    with pytest.raises(NoEmailToExtract, match="No valid email to extract"):
        extractor.extract_one()
    extractor.close()
    assert not file.exists()
    with pytest.raises(TypeError, match="abstract"):
        BaseCondition()


def test_a_script_error_in_a_condition_comes_back(servers, client, request):
    servers.send_to(request.node.name, "x")
    error = KeyError("mine")

    def fail(attachments, message):
        raise error

    with pytest.raises(KeyError) as raised:
        EmailExtractor(client, "INBOX", "INBOX", attachment_conditions=[fail]).extract_one()
    assert raised.value is error


def test_the_report_tells_of_mails_that_nobody_processed():
    items = []
    notifier = SimpleNamespace(default_block=SimpleNamespace(unable_to_process=items.append))
    InvalidEmailNotificationCallback(notifier, "has no invoice")("the mail", None)
    assert str(items[0]) == "Email 'the mail' has no invoice"


def test_records_are_as_scripts_know_them():
    mail = EmailMessage(id="7", subject="S", sender={"address": "a@b.cz", "full": "A <a@b.cz>", "name": "A"})
    assert mail.sender.as_tuple() == ("A", "a@b.cz")
    assert f"from {mail.sender}" == "from A <a@b.cz>"
    assert mail.as_file_attachment("old").as_email_message().subject == "S"
    assert EmailMessage.model_validate(mail.model_dump()) == mail
    with pytest.raises(ValueError, match="must have a time zone"):
        EmailMessage(datetime="2024-05-01T10:00:00")
    assert normalize_filename(None) == ""
    file = IMAPAttachment("a.txt", "text/plain", "", "attachment", 3, b"abc", False)
    assert (len(file), file.content, file.content_subtype) == (3, b"abc", "plain")
    file.payload = b"x"
    assert (file.payload, EmailAttachment.from_action_schema(file)) == (b"x", file)
    old = IMAPAttachment("a.txt", "text/plain", content_id="", content_disposition="", _size=2, _payload=b"ab", is_inline=False)
    assert (len(old), old.content) == (2, b"ab")
    assert IMAPMessage(_id="7", subject="S", sender=mail.sender).uuid == "7"
    with pytest.raises(ValueError, match="content_type: is missing"):
        EmailAttachment(filename="a", payload=b"x")
    with pytest.raises(TypeError, match="Unsupported IMAP config type: <class 'int'>"):
        create_imap_client(5)


def test_a_client_has_a_server_while_it_is_connected(servers):
    client = create_imap_client(IMAPBasicConfig(**servers.imap("ann")))
    with pytest.raises(RuntimeError, match="IMAP connection error"):
        client.server
    with client as connection:
        assert client.server is connection and connection.folder_exists("INBOX")
