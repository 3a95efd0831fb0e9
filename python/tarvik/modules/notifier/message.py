from tarvik._notifier import Item, Msg, Style
