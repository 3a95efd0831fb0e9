"""Reading 1,000 mails of 20 kB, beside the standard library."""
import email
import email.policy
import imaplib
import json
import random
import subprocess
import tempfile
import time
from contextlib import contextmanager
from email.header import decode_header, make_header
from email.message import EmailMessage
from pathlib import Path

import tarvik
from tarvik.actions.email import FetchEmailsAction, IMAPBasicConfig

MAILS = 1000


def write_mail(number):
    mail = EmailMessage()
    mail["Subject"], mail["From"], mail["To"] = f"Faktura č. {number}", "Jan Novák <jan@example.com>", "ann@example.com"
    mail["Date"] = "Wed, 01 May 2024 10:20:30 +0000"
    mail.set_content("Dobrý den,\n" + "posíláme vám fakturu.\n" * 20)
    mail.add_alternative("<p>Dobrý den,</p>" + "<p>posíláme vám fakturu.</p>" * 20, subtype="html")
    mail.add_attachment(random.randbytes(13000), maintype="application", subtype="pdf", filename="faktura.pdf")
    return mail.as_bytes(policy=email.policy.SMTP)


@contextmanager
def mail_server():
    """The port of an IMAP server with the mails of ann."""
    with tempfile.TemporaryDirectory() as name:
        folder = Path(name)
        program = Path(__file__).parents[1] / "tests/support/mail_servers.py"
        server = subprocess.Popen(["/usr/bin/python3", program, folder])
        while not (folder / "ready.json").exists():
            time.sleep(0.05)
        for part in ("", "new", "tmp", "cur"):
            (folder / "mail/ann" / part).mkdir()
            (folder / "mail/ann" / part).chmod(0o777)
        for number in range(MAILS):
            file = folder / f"mail/ann/cur/{number}.bench:2,"
            file.write_bytes(write_mail(number))
            file.chmod(0o666)
        yield json.loads((folder / "ready.json").read_text())["imap"]
        server.terminate()
        server.wait()


def read_with_standard_library(port):
    server = imaplib.IMAP4("127.0.0.1", port)
    server.login("ann", "secret")
    server.select(readonly=True)
    mails = []
    for uid in server.uid("search", None, "ALL")[1][0].split():
        mail = email.message_from_bytes(server.uid("fetch", uid, "(BODY[])")[1][0][1])
        contents = [part.get_payload(decode=True) for part in mail.walk() if not part.is_multipart()]
        mails.append((str(make_header(decode_header(mail["Subject"]))), contents))
    server.logout()
    return mails


def seconds_of(work, *arguments):
    started = time.perf_counter()
    assert len(work(*arguments)) == MAILS
    return time.perf_counter() - started


def times(context, repetitions=5):
    """The shortest time of tarvik and of the standard library, in seconds."""
    robot = tarvik.create_static_robot(global_context=context)
    with mail_server() as port:
        account = IMAPBasicConfig(server="127.0.0.1", port=port, username="ann", password="secret", unencrypted=True)
        read_with_standard_library(port)  # the server prepares its index
        pairs = [(seconds_of(FetchEmailsAction(config=account), robot), seconds_of(read_with_standard_library, port))
                 for _ in range(repetitions)]
    robot.close()
    return tuple(min(column) for column in zip(*pairs))
