"""A small form in the middle of the desktop: a name, a button, and a line that tells what was saved."""
import tkinter


def main():
    window = tkinter.Tk()
    window.title("Customer")
    window.geometry("600x400+100+100")
    window.configure(background="white")
    font = ("DejaVu Sans", 12)
    tkinter.Label(window, text="Name", font=font, background="white").place(x=40, y=62)
    name = tkinter.Entry(window, font=font, relief="solid", borderwidth=1)
    name.place(x=120, y=60, width=300, height=32)
    saved = tkinter.Label(window, font=font, background="white")
    saved.place(x=40, y=240)
    tkinter.Button(window, text="Save", font=font, background="#1f5fbf", foreground="white", relief="flat",
                   command=lambda: saved.configure(text=f"Saved {name.get()}")).place(x=120, y=140, width=110, height=36)
    window.mainloop()


main()
