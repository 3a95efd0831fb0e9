"""An X server for measurements, and where its pointer is."""

import ctypes
import os
import subprocess


class Display:
    """An X server without a real screen. DISPLAY names it until its end."""

    def __init__(self, size):
        self._size = size

    def __enter__(self):
        self._server = subprocess.Popen(
            ["Xvfb", "-displayfd", "1", "-screen", "0", self._size, "-noreset", "-nolisten", "tcp"],
            stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True)
        self._before = os.environ.get("DISPLAY")
        os.environ["DISPLAY"] = ":" + self._server.stdout.readline().strip()

    def __exit__(self, *error):
        if self._before is None:
            del os.environ["DISPLAY"]
        else:
            os.environ["DISPLAY"] = self._before
        self._server.terminate()
        self._server.wait()


class Pointer:
    def __init__(self):
        x11 = ctypes.CDLL("libX11.so.6")
        x11.XOpenDisplay.restype = ctypes.c_void_p
        x11.XDefaultRootWindow.restype = ctypes.c_ulong
        display = ctypes.c_void_p(x11.XOpenDisplay(None))
        root = ctypes.c_ulong(x11.XDefaultRootWindow(display))
        self._windows = [ctypes.c_ulong() for _ in range(2)]
        self._numbers = [ctypes.c_int() for _ in range(5)]  # on the screen, in the window, buttons
        arguments = [display, root, *map(ctypes.byref, self._windows + self._numbers)]
        self._ask = lambda: x11.XQueryPointer(*arguments)

    def position(self):
        self._ask()
        return self._numbers[0].value, self._numbers[1].value
