class State:
    def __init__(self, message=""):
        self.message = message

    def __str__(self):
        return f"<{type(self).__name__}: {self.message}>"


class Running(State):
    pass


class Success(State):
    pass


class Failed(State):
    pass


class TriggerFailed(Failed):
    pass
