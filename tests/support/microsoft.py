"""A small Microsoft for tests: the identity platform and the mail of Graph, on one HTTPS server of this machine.

It keeps a few mailboxes in memory, notes every request, and can be told to fail."""
import base64
import json
import time
from email import message_from_bytes
from email.policy import default
from itertools import count
from urllib.parse import parse_qs, unquote, urlsplit

from authority import make_certificates, server_context
from background_server import BackgroundServer, Handler

SECRET = "application secret"
GRAPH = "/v1.0"


class Refusal(Exception):
    def __init__(self, status, **body):
        self.status, self.body = status, body


class Microsoft:
    def __init__(self, folder):
        make_certificates(folder)
        self.authority_file = folder / "authority.pem"
        self.requests = []  # "GET /v1.0/me/mailFolders/inbox"
        self.failures = []  # of the next requests to Graph: a status, or "hang" or "silence" behind the work
        self.folders = {}
        self.messages = {}
        self.sent = []
        self.tokens = set()
        self.refresh_tokens = set()
        self.signed_in = False  # whether the person has entered the code
        self._numbers = count(1)
        self.inbox = self.add_folder("Inbox", known_as="inbox")
        self._server = BackgroundServer(type("Answer", (Answer,), {"microsoft": self}), server_context(folder))
        self.url = f"https://localhost:{self._server.server_port}"
        self.authority = self.url + "/tenant"

    def close(self):
        self._server.close()

    # What it holds

    def new_id(self, kind):
        return f"{kind}#{next(self._numbers):04}="  # needs encoding in an address

    def add_folder(self, name, parent=None, known_as=None):
        folder = {"id": self.new_id("folder"), "displayName": name, "parentFolderId": parent}
        self.folders[folder["id"]] = folder
        if known_as:
            folder["known_as"] = known_as
        return folder["id"]

    def add_message(self, folder, **fields):
        message = {"id": self.new_id("mail"), "folder": folder, "isRead": False, "hasAttachments": False,
                   "sentDateTime": f"2024-05-01T10:00:{len(self.messages):02}Z", **fields}
        self.messages[message["id"]] = message
        return message["id"]

    def subjects(self, folder):
        return [message["subject"] for message in self.messages.values() if message["folder"] == folder]

    # The identity platform

    def sign_in(self, path, form):
        if path.endswith("openid-configuration"):
            return {"authorization_endpoint": self.authority + "/oauth2/v2.0/authorize",
                    "token_endpoint": self.authority + "/oauth2/v2.0/token",
                    "device_authorization_endpoint": self.authority + "/oauth2/v2.0/devicecode", "issuer": self.authority}
        if path.endswith("devicecode"):
            return {"user_code": "ABC", "device_code": "device", "verification_uri": self.url, "expires_in": 60,
                    "interval": 1, "message": "Enter the code ABC"}
        grant = form["grant_type"]
        if grant == "client_credentials":
            if form["client_secret"] != SECRET:
                raise Refusal(401, error="invalid_client", error_description="Wrong secret")
            return self.new_token()
        if grant == "refresh_token":
            if form["refresh_token"] not in self.refresh_tokens:
                raise Refusal(400, error="invalid_grant", error_description="Signed out")
        elif not self.signed_in:
            self.signed_in = True  # the next time
            raise Refusal(400, error="authorization_pending", error_description="Nobody has entered the code")
        refresh = self.new_id("refresh")
        self.refresh_tokens.add(refresh)
        claims = base64.urlsafe_b64encode(json.dumps({
            "preferred_username": "ann@example.com", "iss": self.authority, "aud": form["client_id"], "sub": "1",
            "exp": time.time() + 3600, "iat": time.time()}).encode()).decode().rstrip("=")
        info = base64.urlsafe_b64encode(b'{"uid":"1","utid":"tenant"}').decode()
        return {**self.new_token(), "refresh_token": refresh, "id_token": f"e30.{claims}.", "client_info": info}

    def new_token(self):
        token = self.new_id("token")
        self.tokens.add(token)
        return {"access_token": token, "expires_in": 3600, "token_type": "Bearer"}

    # Graph

    def find_folder(self, name):
        for folder in self.folders.values():
            if name in (folder["id"], folder.get("known_as")):
                return folder
        raise Refusal(404, error={"code": "ErrorItemNotFound"})

    def described(self, folder):
        children = [child for child in self.folders.values() if child["parentFolderId"] == folder["id"]]
        return {**folder, "childFolderCount": len(children)}

    def page(self, entries, path, query):
        start, size = int(query.get("$skip", 0)), int(query.get("$top", 10))
        answer = {"value": entries[start:start + size]}
        if start + size < len(entries):
            answer["@odata.nextLink"] = f"{self.url}{path}?$top={size}&$skip={start + size}"
        return answer

    def answer(self, method, path, query, body):
        parts = [unquote(part) for part in path[len(GRAPH) + 1:].split("/")]
        self.owner = parts.pop(0) if parts[0] == "me" else parts.pop(0) + "/" + parts.pop(0)
        if parts == ["sendMail"]:
            self.sent.append(message_from_bytes(base64.b64decode(body), policy=default))
            return None
        content = json.loads(body or "{}")
        if parts == ["mailFolders"] or parts[2:] == ["childFolders"]:
            parent = self.find_folder(parts[1])["id"] if len(parts) > 1 else None
            if method == "POST":
                return self.described(self.folders[self.add_folder(content["displayName"], parent)])
            children = [folder for folder in self.folders.values() if folder["parentFolderId"] == parent]
            return self.page([self.described(child) for child in children], path, query)
        folder = self.find_folder(parts[1])
        if len(parts) == 2:
            if method == "DELETE":
                del self.folders[folder["id"]]
                return None
            return self.described(folder)
        if len(parts) == 3:
            found = [message for message in reversed(self.messages.values()) if message["folder"] == folder["id"]]
            if "$filter" in query:
                found = [message for message in found if f"isRead eq {str(message['isRead']).lower()}" == query["$filter"]]
            return self.page([{name: value for name, value in message.items() if name != "files"} for message in found],
                             path, query)
        message = self.messages.get(parts[3], {})
        if message.get("folder") != folder["id"]:
            raise Refusal(404, error={"code": "ErrorItemNotFound"})
        return self.act(method, message, parts[4:], query, content)

    def act(self, method, message, rest, query, content):
        if rest == ["copy"]:
            target = self.find_folder(content["destinationId"])["id"]
            return self.messages[self.add_message(target, subject=message["subject"])]
        if rest == ["move"]:
            message["folder"] = self.find_folder(content["destinationId"])["id"]
        elif rest == ["attachments"]:
            return {"value": [{name: value for name, value in file.items() if name != "item"} for file in message["files"]]}
        elif rest:
            assert query["$expand"] == "microsoft.graph.itemattachment/item"
            return next(file for file in message["files"] if file.get("id") == rest[1])
        elif method == "DELETE":
            del self.messages[message["id"]]
            return None
        else:
            message.update(content)
        return message


class Answer(Handler):
    microsoft = None

    def do(self):
        address = urlsplit(self.path)
        query = {name: values[0] for name, values in parse_qs(address.query).items()}
        body = self.body().decode()
        self.microsoft.requests.append(f"{self.command} {unquote(self.path)}")
        try:
            if not address.path.startswith(GRAPH):
                return self.answer(200, self.microsoft.sign_in(address.path, {k: v[0] for k, v in parse_qs(body).items()}))
            failure = self.microsoft.failures.pop(0) if self.microsoft.failures else None
            if isinstance(failure, int):
                raise Refusal(failure, error={"code": "TestFailure"})
            if self.headers.get("Authorization", "").removeprefix("Bearer ") not in self.microsoft.tokens:
                raise Refusal(401, error={"code": "InvalidAuthenticationToken"})
            answer = self.microsoft.answer(self.command, address.path, query, body)
            if failure == "hang":
                time.sleep(3)
            if failure:
                self.close_connection = True
                return
            self.answer(200 if answer is not None else 202, answer)
        except Refusal as refusal:
            self.answer(refusal.status, refusal.body)

    do_GET = do_POST = do_PATCH = do_DELETE = do

    def answer(self, status, data):
        self.send(status, b"" if data is None else json.dumps(data).encode(), {"Content-Type": "application/json"})
