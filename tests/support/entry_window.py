"""A window with a field, where an Enter does what was typed: "add" takes it into a list, "close" closes the window, "page"
shows another page with a field at the same place, "keep" leaves the text there, and anything else does nothing. Ctrl+A is a command of its own.
A backspace deletes letters, but nothing that is marked.

It writes what happens into the file that the argument names.
"""
import sys
import tkinter
from tkinter import ttk


def main():
    log = open(sys.argv[1], "a", buffering=1)
    window = tkinter.Tk()
    window.geometry("400x250+400+0")
    text = tkinter.StringVar(window)
    text.trace_add("write", lambda *_: print("text", text.get(), file=log))
    label = ttk.Label(window, text="Article")
    label.place(x=30, y=62)
    field = ttk.Entry(window, textvariable=text)
    field.place(x=110, y=60, width=200, height=24)
    entries = tkinter.Listbox(window)
    entries.place(x=110, y=110, width=200, height=100)

    def enter(_):
        if text.get() == "add":
            entries.insert("end", "add")
            text.set("")
        elif text.get() == "keep":
            entries.insert("end", "keep")
        elif text.get() == "close":
            window.withdraw()
        elif text.get() == "page":
            label.configure(text="Street")
            text.set("")

    def take_all(_):
        print("all", file=log)
        return "break"

    def delete(_):
        if field.selection_present():
            field.selection_clear()
            return "break"

    field.bind("<Return>", enter)
    field.bind("<Control-a>", take_all)
    field.bind("<Control-slash>", take_all)
    field.bind("<BackSpace>", delete)
    window.update()
    window.focus_force()  # nobody else gives it the keys
    window.after(100, lambda: print("ready", file=log))
    window.mainloop()


main()
