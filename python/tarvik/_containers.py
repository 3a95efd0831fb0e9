"""Lists and mappings that belong to a field of a record: a change of theirs is a change of the record."""


def _writing_back(base, names):
    def changing(name):
        change = getattr(base, name)

        def method(self, *args, **keywords):
            if not hasattr(self, "_owner"):  # a copy, as dataclasses.asdict makes them
                return change(self, *args, **keywords)
            before = base(self)
            result = change(self, *args, **keywords)
            try:
                setattr(self._owner, self._field, base(self))
            except Exception:
                # What the record refuses does not stay in the list either.
                base.clear(self)
                (base.extend if base is list else base.update)(self, before)
                raise
            return self if name.startswith("__i") else result

        method.__name__ = name
        method.__doc__ = change.__doc__
        return method

    def plain(self, protocol):  # for pickle and copy, whose results belong to nobody
        return base, (base(self),)

    return {name: changing(name) for name in names} | {"__slots__": ("_owner", "_field"), "__reduce_ex__": plain}


_List = type("list", (list,), _writing_back(list, [
    "append", "clear", "extend", "insert", "pop", "remove", "reverse", "sort",
    "__delitem__", "__iadd__", "__imul__", "__setitem__"]))
_Dict = type("dict", (dict,), _writing_back(dict, [
    "clear", "pop", "popitem", "setdefault", "update", "__delitem__", "__ior__", "__setitem__"]))


def owned(container, owner, field):
    result = (_List if isinstance(container, list) else _Dict)(container)
    result._owner = owner
    result._field = field
    return result
