class Local:
    def __init__(self, add_default_labels=True):
        self.add_default_labels = add_default_labels


class Docker:
    pass
