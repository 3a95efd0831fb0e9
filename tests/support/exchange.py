"""A small Exchange server for tests: the web service of one mailbox, over HTTPS with a password or a token.

It keeps the mailbox in memory, notes every operation, and can be told to fail."""
import base64
import time
import xml.etree.ElementTree as ET
from email.message import EmailMessage
from itertools import count
from xml.sax.saxutils import escape, quoteattr

from authority import make_certificates, server_context
from background_server import BackgroundServer, Handler

TYPES = "{http://schemas.microsoft.com/exchange/services/2006/types}"
MESSAGES = "{http://schemas.microsoft.com/exchange/services/2006/messages}"
ENVELOPE = """<?xml version="1.0" encoding="utf-8"?>
<s:Envelope xmlns:s="http://schemas.xmlsoap.org/soap/envelope/"
 xmlns:t="http://schemas.microsoft.com/exchange/services/2006/types"
 xmlns:m="http://schemas.microsoft.com/exchange/services/2006/messages">
<s:Header><t:ServerVersionInfo MajorVersion="15" MinorVersion="1" MajorBuildNumber="2507" MinorBuildNumber="6"/></s:Header>
<s:Body><m:{0}Response><m:ResponseMessages>{1}</m:ResponseMessages></m:{0}Response></s:Body></s:Envelope>"""
KNOWN = {"root": None, "msgfolderroot": "Top of Information Store", "inbox": "Inbox", "sentitems": "Sent Items",
         "deleteditems": "Deleted Items", "drafts": "Drafts"}


class Refusal(Exception):
    pass


class Exchange:
    user, password = "FIRM\\ann", "secret"

    def __init__(self, folder, tokens=()):
        make_certificates(folder)
        self.authority_file = folder / "authority.pem"
        self.operations = []
        self.failures = []  # of the next operations: "busy", or "hang" and "silence" behind the work
        self.impersonated = None
        self.tokens = tokens
        self.folders = {}  # id: (name, parent)
        self.mails = {}  # id: dict
        self.sent = []
        self._numbers = count(1)
        for known, name in KNOWN.items():
            self.folders[known] = (name or "root", {"root": None, "msgfolderroot": "root"}.get(known, "msgfolderroot"))
        self._server = BackgroundServer(type("Answer", (Answer,), {"exchange": self}), server_context(folder))
        self.endpoint = f"https://localhost:{self._server.server_port}/EWS/Exchange.asmx"

    def close(self):
        self._server.close()

    def add_mail(self, subject, folder="inbox", mime=None):
        if mime is None:
            mail = EmailMessage()
            mail["Subject"], mail["From"], mail["Date"] = subject, "Jan <jan@example.com>", "Wed, 01 May 2024 10:20:30 +0000"
            mail.set_content("Hello")
            mail.add_attachment(b"A", maintype="application", subtype="pdf", filename="a.pdf")
            mime = mail.as_bytes()
        key = f"mail<{next(self._numbers):04}>="
        self.mails[key] = {"subject": subject, "folder": folder, "read": False, "mime": mime}
        return key

    def subjects(self, folder):
        return [mail["subject"] for mail in self.mails.values() if mail["folder"] == folder]

    # One function for each operation. It gives the contents of the answer, one for each thing that was asked for.

    def folder_xml(self, key):
        name, parent = self.folders[key]
        children = sum(above == key for _, above in self.folders.values())
        return (f"<t:Folder><t:FolderId Id={quoteattr(key)} ChangeKey='c'/><t:ParentFolderId Id={quoteattr(parent or 'x')}/>"
                f"<t:FolderClass>IPF.Note</t:FolderClass><t:DisplayName>{escape(name)}</t:DisplayName><t:TotalCount>0</t:TotalCount>"
                f"<t:ChildFolderCount>{children}</t:ChildFolderCount></t:Folder>")

    def folder_of(self, place):
        for element in place.iter():
            if element.tag in (TYPES + "FolderId", TYPES + "DistinguishedFolderId"):
                if element.get("Id") not in self.folders:
                    raise Refusal("ErrorFolderNotFound")
                return element.get("Id")

    def mails_in(self, request):
        for item in request.iter(TYPES + "ItemId"):
            yield item.get("Id")

    def mail(self, key):
        if key not in self.mails:
            raise Refusal("ErrorItemNotFound")
        return self.mails[key]

    def get_folder(self, request):
        return [lambda place=place: f"<m:Folders>{self.folder_xml(self.folder_of(place))}</m:Folders>"
                for place in request.find(MESSAGES + "FolderIds")]

    def find_folder(self, request):
        parent = self.folder_of(request.find(MESSAGES + "ParentFolderIds"))
        found, level = [], [parent]
        while level:
            level = [key for key, (_, above) in self.folders.items() if above in level]
            found += level
            level = level if request.get("Traversal") == "Deep" else []
        wanted = request.find(f".//{TYPES}Constant")
        if wanted is not None:
            found = [key for key in found if self.folders[key][0] == wanted.get("Value")]
        return [lambda: self.page("Folders", [self.folder_xml(key) for key in found], request)]

    def find_item(self, request):
        folder = self.folder_of(request.find(MESSAGES + "ParentFolderIds"))
        found = [key for key, mail in reversed(self.mails.items()) if mail["folder"] == folder]
        wanted = request.find(f".//{TYPES}Constant")
        if wanted is not None:
            found = [key for key in found if self.mails[key]["read"] == (wanted.get("Value").lower() in ("true", "1"))]
        entries = [f"<t:Message><t:ItemId Id={quoteattr(key)} ChangeKey='c'/></t:Message>" for key in found]
        return [lambda: self.page("Items", entries, request)]

    def page(self, kind, entries, request):
        view = next((element for element in request if "IndexedPage" in element.tag), None)
        start = int(view.get("Offset")) if view is not None else 0
        size = min(int(view.get("MaxEntriesReturned", 10**6)), 3) if view is not None else len(entries)
        is_last = str(start + size >= len(entries)).lower()
        return (f"<m:RootFolder IndexedPagingOffset='{start + size}' TotalItemsInView='{len(entries)}' "
                f"IncludesLastItemInRange='{is_last}'><t:{kind}>{''.join(entries[start:start + size])}</t:{kind}></m:RootFolder>")

    def get_item(self, request):
        def content(key):
            mail = self.mail(key)
            return (f"<m:Items><t:Message><t:MimeContent CharacterSet='UTF-8'>{base64.b64encode(mail['mime']).decode()}</t:MimeContent>"
                    f"<t:ItemId Id={quoteattr(key)} ChangeKey='c'/><t:Subject>{escape(mail['subject'])}</t:Subject>"
                    f"<t:DateTimeCreated>2024-05-01T00:00:00Z</t:DateTimeCreated><t:IsRead>{str(mail['read']).lower()}</t:IsRead>"
                    "</t:Message></m:Items>")
        return [lambda key=key: content(key) for key in self.mails_in(request)]

    def create_item(self, request):
        message = request.find(f"{MESSAGES}Items/{TYPES}Message")

        def addresses(kind):
            return [address.text for address in message.findall(f"{TYPES}{kind}//{TYPES}EmailAddress")]

        files = {file.find(TYPES + "Name").text: base64.b64decode(file.find(TYPES + "Content").text)
                 for file in message.iter(TYPES + "FileAttachment")}
        mail = {"subject": message.findtext(TYPES + "Subject"), "body": message.findtext(TYPES + "Body"), "files": files,
                "from": addresses("From"), "to": addresses("ToRecipients"), "cc": addresses("CcRecipients"),
                "bcc": addresses("BccRecipients"), "kept in": self.folder_of(request.find(MESSAGES + "SavedItemFolderId"))}
        assert request.get("MessageDisposition") == "SendAndSaveCopy"
        self.sent.append(mail)
        return [lambda: "<m:Items/>"]

    def update_item(self, request):
        self.mail(next(self.mails_in(request)))["read"] = request.findtext(f".//{TYPES}IsRead") in ("true", "1")
        return [lambda: f"<m:Items><t:Message><t:ItemId Id={quoteattr(next(self.mails_in(request)))} ChangeKey='d'/></t:Message></m:Items>"]

    def move_item(self, request):
        self.mail(next(self.mails_in(request)))["folder"] = self.folder_of(request.find(MESSAGES + "ToFolderId"))
        return [lambda: "<m:Items/>"]

    def copy_item(self, request):
        mail = self.mail(next(self.mails_in(request)))
        self.add_mail(mail["subject"], self.folder_of(request.find(MESSAGES + "ToFolderId")), mail["mime"])
        return [lambda: "<m:Items/>"]

    def delete_item(self, request):
        assert request.get("DeleteType") == "MoveToDeletedItems"
        self.mail(next(self.mails_in(request)))["folder"] = "deleteditems"
        return [lambda: ""]

    def create_folder(self, request):
        key = f"folder<{next(self._numbers):04}>="
        self.folders[key] = (request.findtext(f".//{TYPES}DisplayName"), self.folder_of(request.find(MESSAGES + "ParentFolderId")))
        return [lambda: f"<m:Folders><t:Folder><t:FolderId Id={quoteattr(key)} ChangeKey='c'/></t:Folder></m:Folders>"]

    def delete_folder(self, request):
        del self.folders[self.folder_of(request)]
        return [lambda: ""]

    def answer(self, request):
        name = request.tag.removeprefix(MESSAGES)
        self.operations.append(name)
        operation = getattr(self, "".join("_" * (i > 0) + c.lower() if c.isupper() else c for i, c in enumerate(name)))
        answers = []
        try:
            contents = operation(request)
        except Refusal as refusal:
            contents = [lambda refusal=refusal: (_ for _ in ()).throw(refusal)]
        for content in contents:
            try:
                answers.append(f"<m:{name}ResponseMessage ResponseClass='Success'><m:ResponseCode>NoError</m:ResponseCode>"
                               f"{content()}</m:{name}ResponseMessage>")
            except Refusal as refusal:
                answers.append(f"<m:{name}ResponseMessage ResponseClass='Error'><m:MessageText>No such thing</m:MessageText>"
                               f"<m:ResponseCode>{refusal}</m:ResponseCode></m:{name}ResponseMessage>")
        return ENVELOPE.format(name, "".join(answers))


class Answer(Handler):
    exchange = None

    def do_POST(self):
        envelope = ET.fromstring(self.body() or b"<x/>")
        kind, _, credentials = self.headers.get("Authorization", "none").partition(" ")
        own = f"{self.exchange.user}:{self.exchange.password}".encode()
        if not (kind == "Basic" and base64.b64decode(credentials) == own or kind == "Bearer" and credentials in self.exchange.tokens):
            return self.answer(401, "")
        self.exchange.impersonated = envelope.findtext(f".//{TYPES}PrimarySmtpAddress")
        failure = self.exchange.failures.pop(0) if self.exchange.failures else None
        request = next(element for element in envelope.iter() if element.tag.startswith(MESSAGES))
        if failure == "busy":
            name = request.tag.removeprefix(MESSAGES)
            return self.answer(200, ENVELOPE.format(name, f"<m:{name}ResponseMessage ResponseClass='Error'><m:ResponseCode>"
                                                          f"ErrorServerBusy</m:ResponseCode></m:{name}ResponseMessage>"))
        answer = self.exchange.answer(request)
        if failure == "hang":
            time.sleep(3)
        if failure:
            self.close_connection = True
            return
        self.answer(200, answer)

    def answer(self, status, text):
        headers = {"Content-Type": "text/xml; charset=utf-8"}
        if status == 401:
            headers["WWW-Authenticate"] = 'Basic realm="Exchange"'
        self.send(status, text.encode(), headers)
