#include "bind.h"

#include "python/border/direct_action.h"
#include "tarvik/mail/actions.h"

namespace tarvik::python {

void bind_mail_actions(py::module_& module)
{
    bind_direct_action<FetchEmailsAction>(
        module, "The mails of a folder, newest first. They count as read afterwards.");
    bind_direct_action<ListFoldersAction>(module, "Every folder of the mailbox.");
    bind_direct_action<CreateFolderAction>(module, "Creates a folder.");
    bind_direct_action<DeleteFolderAction>(module, "Deletes a folder with all its mails.");
    bind_direct_action<FolderExistsAction>(module, "Whether there is such a folder.");
    bind_direct_action<GetFolderDelimiterAction>(module, "What stands between the names of folders.");
    bind_direct_action<MoveEmailAction>(module, "Moves a mail to another folder.");
    bind_direct_action<CopyEmailAction>(module, "Copies a mail to another folder.");
    bind_direct_action<DeleteEmailAction>(module, "Deletes a mail.");
    bind_direct_action<SetEmailSeenAction>(module, "Marks a mail as read or unread.");
    bind_direct_action<SendEmailAction>(module, "Sends a mail.");
}

}
