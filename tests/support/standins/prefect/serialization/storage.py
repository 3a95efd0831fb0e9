from .. import storage


class StorageSchema:
    def load(self, description):
        return getattr(storage, description["type"])()
