"""A window that writes every key, click and text that it gets into the file that the argument names.

Its upper half is a field for a text; its lower half gets green with a left click there.
"""
import sys
import tkinter


def main():
    log = open(sys.argv[1], "a", buffering=1)

    def tell(*what):
        print(*what, file=log)

    def get_green(event):
        if event.widget is window:
            window.focus_set()
            window.configure(background="#00ff00")
            window.update_idletasks()
            tell("green")

    window = tkinter.Tk()
    window.geometry("400x200+0+0")
    window.configure(background="#102030")
    text = tkinter.StringVar(window)
    text.trace_add("write", lambda *_: tell("text", text.get()))
    field = tkinter.Entry(window, textvariable=text, insertofftime=0)  # no blinking
    field.place(x=0, y=0, width=400, height=100)
    window.bind("<ButtonRelease-1>", get_green)

    for own_meaning in "<Key-F10>", "<<NextWindow>>", "<<PrevWindow>>":
        window.unbind_all(own_meaning)
    for event, name in ("<KeyPress>", "press"), ("<KeyRelease>", "release"):
        window.bind_all(event, lambda event, name=name: tell(name, event.keysym))
    for event, name in ("<ButtonPress>", "down"), ("<ButtonRelease>", "up"), ("<Double-Button-1>", "double"):
        window.bind_all(event, lambda event, name=name: tell(name, event.num, event.x_root, event.y_root))
    window.bind_all("<Motion>", lambda event: tell("move", event.x_root, event.y_root))

    window.update()
    field.focus_force()
    window.after(100, lambda: tell("ready"))
    window.mainloop()


main()
