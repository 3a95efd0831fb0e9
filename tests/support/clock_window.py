"""A clock with seconds at the desktop's lower right corner. A click right beside it is answered 2 seconds later.

The argument names the file that tells of the answer, as desktop_window.py does.
"""
import sys
import time
import tkinter


def main():
    log = open(sys.argv[1], "a", buffering=1)

    def tick():
        clock.configure(text=time.strftime("%H:%M:%S"))
        window.after(1000 - int(time.time() * 1000) % 1000, tick)

    def answer():
        button.configure(text="Sent" if button["text"] != "Sent" else "Again")
        window.update()
        print("answered", file=log)

    window = tkinter.Tk()
    window.overrideredirect(True)
    window.geometry("200x24+600+576")
    button = tkinter.Label(window, text="Send", width=10)
    button.pack(side="left")
    button.bind("<ButtonRelease-1>", lambda _: window.after(2000, answer))
    clock = tkinter.Label(window, font=("monospace", 10))
    clock.pack(side="right")
    tick()
    window.after(100, lambda: print("ready", file=log))
    window.mainloop()


main()
