from tarvik._mail import CopyEmailAction, DeleteEmailAction, MoveEmailAction, SetEmailSeenAction
