"""A window with a dialog, to which it gives the focus back that a click brings it. Nothing else tells of this dialog.

It writes what happens into the file that the argument names.
"""
import sys
import tkinter


def main():
    log = open(sys.argv[1], "a", buffering=1)
    root = tkinter.Tk()
    root.geometry("300x150+20+250")
    dialog = tkinter.Toplevel(root)
    dialog.title("Question")
    dialog.transient(root)
    dialog.geometry("200x100+400+250")
    dialog.update()
    dialog.focus_force()
    root.bind("<FocusIn>", lambda event: event.widget is root and dialog.focus_force())
    root.after(500, lambda: print("ready", file=log))
    root.mainloop()


main()
