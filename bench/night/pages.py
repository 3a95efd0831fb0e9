"""A web server whose pages look different each time, answer late, and are away now and then."""
import http.server
import json
import random
import threading
import time

COLOURS = ("#1766c2", "#0b7a4b", "#8a3ab9", "#b3541e", "#37474f")
GREETINGS = ("Good evening", "Welcome back", "Nice to see you", "News: we moved", "Maintenance on Sunday")
PRODUCTS = ("Desk lamp", "Floor lamp", "Reading light", "Candle", "Torch", "Lantern")


def page(title, body, script=""):
    colour = random.choice(COLOURS)
    return f"""<!doctype html><html lang="en"><meta charset="utf-8"><title>{title}</title><style>
body {{ margin: {random.randrange(16, 90)}px; font: {random.randrange(17, 25)}px "DejaVu Sans", sans-serif }}
p, div {{ margin: {random.randrange(10, 26)}px 0 }}
input {{ font: inherit; width: 260px; padding: 8px; border: 1px solid #7d8a99 }}
button {{ font: inherit; padding: 8px 24px; border: 0; border-radius: 4px; background: {colour}; color: #fff }}
</style><h1>{title}</h1><p>{random.choice(GREETINGS)}</p>{body}<script>{script}</script></html>"""


def shop():
    products = random.sample(PRODUCTS, random.randrange(2, 5))
    return page("Lamp shop", "".join(f"<div>{name}: {random.randrange(9, 99)} EUR</div>" for name in products) +
                "<div id='basket'><button>Order</button></div>", """
        const basket = document.querySelector('#basket');
        basket.firstChild.onclick = () => setTimeout(() => basket.textContent = 'Thank you', 700)""")


def report():
    return page("Reports", "<div id='state'>Please wait</div>", f"""
        const state = document.querySelector('#state');
        setTimeout(() => state.innerHTML = 'The report is ready <button>Open</button>', {random.randrange(12_000)});
        state.onclick = click => click.target.tagName === 'BUTTON' && (state.textContent = 'Report opened')""")


def contracts():
    return page("Contracts", "".join(f"<div>Contract {number} <button>View {number}</button></div>"
                                     for number in range(100, 130 + random.randrange(20))), """
        document.body.onclick = click => {
            if (click.target.tagName !== 'BUTTON') return;
            document.querySelector('h1').textContent = click.target.textContent.replace('View', 'Opened');
            scrollTo(0, 0); }""")


def form():
    fields = ["<div>Name <input></div>", "<div>Amount <input></div>"]
    random.shuffle(fields)
    return page("New invoice", "".join(fields) + "<button>Save</button><div id='saved'></div>", """let saved = 0;
        document.querySelector('button').onclick = () => {
            document.querySelectorAll('input').forEach(field => field.value = '');
            document.querySelector('#saved').textContent = `Saved ${++saved}`; }""")


def stock():
    return page("Stock", f"<div>{random.choice(('Available today', 'Sold out'))}</div><button>Refresh</button>",
                "document.querySelector('button').onclick = () => location.reload()")


def prices():
    return json.dumps([{"product": random.choice(PRODUCTS), "price": random.random()} for _ in range(30_000)])


PAGES = {"/shop": shop, "/report": report, "/contracts": contracts, "/form": form, "/stock": stock, "/prices": prices}


class _Answer(http.server.BaseHTTPRequestHandler):
    def do_GET(self):
        time.sleep(random.random() ** 3 * 4)  # seldom long
        make = PAGES.get(self.path)
        text = make().encode() if make else b""
        self.send_response(200 if make else 404)
        self.send_header("Content-Type", "text/html; charset=utf-8")
        self.send_header("Content-Length", str(len(text)))
        self.end_headers()
        self.wfile.write(text)

    def log_message(self, *_):
        pass


class ChangingPages:
    def __init__(self):
        self._port = 0
        self.come_back()

    @property
    def url(self):
        return f"http://127.0.0.1:{self._port}"

    def vanish(self):
        self._server.shutdown()
        self._server.server_close()

    def come_back(self):
        self._server = http.server.ThreadingHTTPServer(("127.0.0.1", self._port), _Answer)
        self._port = self._server.server_port
        threading.Thread(target=self._server.serve_forever, daemon=True).start()
