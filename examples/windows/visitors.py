"""A small window for the examples: the list of visitors at a reception."""

import tkinter
from tkinter import ttk


def save():
    visitors.insert("end", f"{name.get()}, {company.get()}")
    name.delete(0, "end")
    company.delete(0, "end")


window = tkinter.Tk()
window.title("Visitors")
window.option_add("*Font", "{DejaVu Sans} 12")
ttk.Style().theme_use("clam")
ttk.Style().configure(".", font="{DejaVu Sans} 12")

form = ttk.Frame(window, padding=30)
form.pack()
name, company = ttk.Entry(form, width=30), ttk.Entry(form, width=30)
for row, (text, field) in enumerate({"Name": name, "Company": company}.items()):
    ttk.Label(form, text=text).grid(row=row, column=0, sticky="w", padx=(0, 30))
    field.grid(row=row, column=1, sticky="ew", pady=8, ipady=4)
ttk.Button(form, text="Save", command=save).grid(row=2, column=1, sticky="w", pady=8)
visitors = tkinter.Listbox(form, height=8, width=44, relief="flat", borderwidth=8)
visitors.grid(row=3, column=0, columnspan=2, pady=(20, 0))
window.mainloop()
