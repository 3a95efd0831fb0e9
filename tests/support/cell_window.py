"""A dialog with a cell of a table. It takes a pasted text as it is. Keys begin to edit it, and then an Enter ends that;
otherwise it goes to the dialog, which closes.

It writes what happens into the file that the argument names.
"""
import sys
import tkinter


def main():
    log = open(sys.argv[1], "a", buffering=1)
    root = tkinter.Tk()
    dialog = tkinter.Toplevel(root)
    dialog.transient(root)
    dialog.geometry("300x120+450+50")
    cell = tkinter.Label(dialog, anchor="w", relief="solid", background="white", takefocus=True)
    cell.place(x=10, y=10, width=200, height=24)
    editor = tkinter.Entry(dialog)

    def edit(event):
        if event.char.isprintable() and event.char and not event.state & 4:  # with Ctrl
            editor.insert("end", event.char)
            editor.place(x=10, y=10, width=200, height=24)
            editor.focus_set()

    def end(_):
        cell.configure(text=editor.get())
        editor.place_forget()
        print("text", editor.get(), file=log)
        return "break"

    cell.bind("<Button>", lambda _: cell.focus_set())
    cell.bind("<Key>", edit)
    cell.bind("<Control-v>", lambda _: cell.configure(text=dialog.clipboard_get()))
    cell.bind("<Return>", lambda _: (print("closed", file=log), dialog.destroy()))
    editor.bind("<Return>", end)
    dialog.update()
    dialog.focus_force()
    root.after(500, lambda: print("ready", file=log))
    root.mainloop()


main()
