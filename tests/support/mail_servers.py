"""Mail servers for tests: dovecot for IMAP and aiosmtpd for SMTP, each in plain text, with STARTTLS and with TLS by an
authority of their own. They work in the folder given as argument, and end with the process that started them.

`ready.json` there tells the ports. Any user gets in with the password "secret", and ann with the access token "token".
What was sent is in `sent/`; recipients whose address begins with "refused" are refused."""
import base64
import grp
import json
import logging
import os
import pwd
import signal
import socket
import subprocess
import sys
import time
import warnings
from pathlib import Path

from aiosmtpd.controller import Controller
from aiosmtpd.smtp import AuthResult

from authority import make_certificates, server_context

FOLDER = Path(sys.argv[1])

DOVECOT = """
base_dir = {folder}/run
state_dir = {folder}/run
log_path = {folder}/dovecot.log
protocols = imap
listen = 127.0.0.1
ssl_cert = <{folder}/server.pem
ssl_key = <{folder}/server.key
disable_plaintext_auth = no
mail_location = maildir:{folder}/mail/%u
first_valid_uid = 1
auth_failure_delay = 0
mail_max_userip_connections = 100
{abilities}
{own_user}
passdb {{
  driver = static
  args = password=secret
}}
userdb {{
  driver = static
  args = uid={uid} gid={gid} home={folder}/home/%u
}}
service imap-login {{
  inet_listener imap {{
    port = {imap}
  }}
  inet_listener imaps {{
    port = {imaps}
  }}
}}
"""

# Who is not root can start it only as itself, and lock nothing in.
OWN_USER = """
default_internal_user = {user}
default_internal_group = {group}
default_login_user = {user}
service anvil {{
  chroot =
}}
service imap-login {{
  chroot =
}}
"""


def free_port():
    with socket.socket() as probe:
        probe.bind(("127.0.0.1", 0))
        return probe.getsockname()[1]


def start_dovecot(name, abilities=""):
    """The ports for plain text, which knows STARTTLS, and for TLS."""
    ports = {name: free_port(), name + "s": free_port()}
    user = pwd.getpwnam("mail") if os.geteuid() == 0 else pwd.getpwuid(os.geteuid())
    own_user = "" if os.geteuid() == 0 else OWN_USER.format(user=user.pw_name, group=grp.getgrgid(user.pw_gid).gr_name)
    home = FOLDER / name
    home.mkdir(mode=0o755)
    for file in ("server.pem", "server.key"):
        (home / file).write_bytes((FOLDER / file).read_bytes())
    (home / "mail").symlink_to(FOLDER / "mail")
    config = home / "dovecot.conf"
    config.write_text(DOVECOT.format(folder=home, abilities=abilities, own_user=own_user, uid=user.pw_uid, gid=user.pw_gid,
                                     imap=ports[name], imaps=ports[name + "s"]))
    program = subprocess.Popen(["/usr/sbin/dovecot", "-F", "-c", config])
    return ports, program


class Letterbox:
    """Keeps each mail with its envelope."""

    count = 0

    async def handle_RCPT(self, server, session, envelope, address, options):
        if address.startswith("refused"):
            return "550 Nobody here by that name"
        envelope.rcpt_tos.append(address)
        return "250 OK"

    async def handle_DATA(self, server, session, envelope):
        Letterbox.count += 1
        mail = {"from": envelope.mail_from, "to": envelope.rcpt_tos, "user": session.auth_data,
                "mime": envelope.content.decode("utf-8", "replace")}
        part = FOLDER / "sent" / f"{Letterbox.count:04}.part"
        part.write_text(json.dumps(mail))
        part.rename(part.with_suffix(".json"))
        return "250 Taken"

    async def auth_XOAUTH2(self, server, arguments):
        if base64.b64decode(arguments[1]) == b"user=ann\x01auth=Bearer token\x01\x01":
            return AuthResult(success=True, auth_data="ann")
        await server.challenge_auth(b'{"status":"400"}', encode_to_b64=True)
        return AuthResult(success=False, handled=False)


def check_password(server, session, envelope, mechanism, data):
    return AuthResult(success=data.password == b"secret", handled=False, auth_data=data.login.decode())


def start_smtp(**settings):
    controller = Controller(Letterbox(), hostname="127.0.0.1", port=free_port(), server_hostname="localhost", **settings)
    controller.start()
    return controller.port


def main():
    parent = os.getppid()
    warnings.simplefilter("ignore")
    logging.disable()  # it has much to say of passwords in plain text
    FOLDER.chmod(0o755)
    make_certificates(FOLDER)
    for name in ("mail", "sent"):
        (FOLDER / name).mkdir()
        (FOLDER / name).chmod(0o777)
    tls = server_context(FOLDER)

    ports, dovecot = start_dovecot("imap")
    simple_ports, simple_dovecot = start_dovecot("simple_imap", "imap_capability = IMAP4rev1")  # cannot move, for one
    ports |= simple_ports
    ports["smtp"] = start_smtp()
    ports["smtp_starttls"] = start_smtp(tls_context=tls, authenticator=check_password, auth_required=True)
    ports["smtps"] = start_smtp(ssl_context=tls, authenticator=check_password, auth_require_tls=False, auth_required=True)
    for port in ports.values():
        while True:
            try:
                socket.create_connection(("127.0.0.1", port)).close()
                break
            except ConnectionRefusedError:
                time.sleep(0.02)
    (FOLDER / "ready.part").write_text(json.dumps(ports))
    (FOLDER / "ready.part").rename(FOLDER / "ready.json")

    signal.signal(signal.SIGTERM, lambda *_: sys.exit())
    try:
        while os.getppid() == parent:
            time.sleep(0.2)
    finally:
        for program in (dovecot, simple_dovecot):
            program.terminate()
        for program in (dovecot, simple_dovecot):
            program.wait()


main()
