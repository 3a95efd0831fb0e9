import bisect

from tarvik._core import RunContext, TemporaryFileStorage

__all__ = ["RunContext", "TemporaryFileStorage", "UniquePriorityQueue"]


class UniquePriorityQueue:
    """Values in ascending order of priority, each only once.

    `pop()` gives the one of the highest priority and, among equal ones, the first that was added.
    """

    def __init__(self):
        self._values = []
        self._priorities = []

    def add(self, value, priority=0):
        if value in self._values:
            if self._priorities[self._values.index(value)] != priority:
                raise ValueError(f"Value {value!r} is already registered with different priority")
            return
        place = bisect.bisect_left(self._priorities, priority)
        self._values.insert(place, value)
        self._priorities.insert(place, priority)

    def remove(self, value):
        if value not in self._values:
            raise ValueError(f"Value {value!r} is not registered")
        self.pop(self._values.index(value))

    def pop(self, index=-1):
        if not self._values:
            raise IndexError("pop from empty UniquePriorityQueue")
        self._priorities.pop(index)
        return self._values.pop(index)

    def __len__(self):
        return len(self._values)
