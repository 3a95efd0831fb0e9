"""A window with a field, one that is disabled, one that is read-only, and a text area, below each other.
Beside them stands the head of a table, which a click changes without the focus.

Whenever one changes, it writes what all of them hold into the file that the argument names.
"""
import sys
import tkinter
from tkinter import ttk


def main():
    log = open(sys.argv[1], "a", buffering=1)
    window = tkinter.Tk()
    window.geometry("400x250+400+0")
    texts = []
    for row, (text, state) in enumerate({"Ann": "normal", "shut": "disabled", "fixed": "readonly"}.items()):
        texts.append(tkinter.StringVar(window, text))
        ttk.Entry(window, textvariable=texts[-1], state=state).place(x=10, y=10 + 40 * row, width=300, height=24)
    area = tkinter.Text(window)
    area.insert("1.0", "one\ntwo")
    area.place(x=10, y=130, width=300, height=100)

    head = ttk.Label(window, text="Title")
    head.place(x=330, y=10)
    head.bind("<Button>", lambda _: head.configure(text="Title v"))

    def tell(last=None):
        held = "|".join([text.get() for text in texts] + [area.get("1.0", "end-1c").replace("\n", "/")])
        if held != last:
            print(held if last else "ready", file=log)
        window.after(20, tell, held)

    window.update()
    window.focus_force()  # nobody else gives it the keys
    tell()
    window.mainloop()


main()
