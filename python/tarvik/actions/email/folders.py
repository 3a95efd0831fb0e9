from tarvik._mail import (
    CreateFolderAction, DeleteFolderAction, FolderExistsAction, GetFolderDelimiterAction, ListFoldersAction,
)
