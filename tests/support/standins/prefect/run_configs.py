class LocalRun:
    def __init__(self, labels=(), env=None, working_dir=None):
        self.labels, self.env, self.working_dir = labels, env, working_dir
