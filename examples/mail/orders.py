"""Takes orders out of the mail, types them into a small web shop, and answers who sent them.

Orders come as a CSV file with the columns Name, Street, City and Product. The mailbox is that of MAIL_USER with
MAIL_PASSWORD at MAIL_SERVER. What is done moves to the folder Done; everything else stays for the next time."""

import os
from pathlib import Path

import tarvik
from tarvik import Button, Input, OnTheRight, Text
from tarvik.actions.documents import CSVTableReader
from tarvik.actions.email import (
    CreateFolderAction, FetchEmailsAction, FolderExistsAction, IMAPBasicConfig, MoveEmailAction, SendEmailAction,
    SMTPBasicConfig,
)
from tarvik.core.utils.global_context import GlobalContext

COLUMNS = ["Name", "Street", "City", "Product"]
account = {"server": os.environ["MAIL_SERVER"], "username": os.environ["MAIL_USER"], "password": os.environ["MAIL_PASSWORD"]}
reading = IMAPBasicConfig(**account, port=os.environ.get("IMAP_PORT"))
sending = SMTPBasicConfig(**account, port=os.environ.get("SMTP_PORT"))
shop = (Path(__file__).parents[1] / "pages/order.html").absolute().as_uri()


def saved_tables(mail, folder):
    for attachment in mail.file_attachments:
        if attachment.filename.lower().endswith(".csv"):
            path = folder / attachment.filename[-100:]  # file systems take no name of any length
            path.write_bytes(attachment.content)
            yield path


def send_order(robot, order):
    robot.go_to_url(shop, wait=2)
    with robot.set_animation_timeout(1), robot.set(working_area=tarvik.WorkingArea(tarvik.BoundaryArea(Text("Your order")))):
        for field in ("Name", "Street", "City"):
            robot.type_text(Input(field), order[field])
        robot.click(OnTheRight(Button("Add"), Text(order["Product"])))
        robot.click(Button("Send order"))
        return robot.wait_for(Text("Order 1042 received"), timeout=20).text


def process(mail, robot, folder):
    answers = []
    for path in saved_tables(mail, folder):
        table = CSVTableReader(path, expected_header=COLUMNS, encoding="utf-8-sig")()
        for order in table.dump_by_rows(use_normalized_keys=False)[1:]:  # the first row is the header
            answers.append(f"{order['Name']}: {send_order(robot, order)}")
    if answers:
        SendEmailAction(config=sending, recipients=mail.sender.as_tuple(), subject=f"RE: {mail.subject}",
                        message="\n".join(answers), reply_msg=mail)(robot=robot)
        MoveEmailAction(config=reading, message=mail, destination_folder="Done")(robot=robot)
    print(f"{mail.subject}: {len(answers)} orders")


context = GlobalContext.new()
tarvik.init_logging(global_context=context)
robot = tarvik.create_web_robot(headless="DISPLAY" not in os.environ, resolution=(1600, 1000), global_context=context)
if not FolderExistsAction(config=reading, folder_path="Done")(robot=robot):
    CreateFolderAction(config=reading, folder_path="Done")(robot=robot)
for mail in FetchEmailsAction(config=reading)(robot=robot):
    process(mail, robot, context.tmp_folders.unique_folder)
context.close()
