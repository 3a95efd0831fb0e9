"""Enumerations whose members are combined by naming one after the other.

`BaseKey.LEFT_CONTROL.KEY_C` is a chain in order, `FindMethod.EQUAL.EXCLUSIVE` a set of options.
"""

import difflib
import enum

__all__ = ["CumulativeEnum", "CumulativeFlag"]


class _Member:
    """Read from the class it is the member; read from a member or chain it is the next link."""

    def __init__(self, member):
        self.member = member

    def __get__(self, chain, owner):
        return self.member if chain is None else chain + self.member


def _has_letters(text, letters):
    rest = iter(text)
    return all(letter in rest for letter in letters)


class _ChainType(type):
    def __new__(mcs, name, bases, body):
        values = {key: value for key, value in body.items()
                  if not key.startswith("_") and not callable(value) and not hasattr(value, "__get__")}
        cls = super().__new__(mcs, name, bases, {key: value for key, value in body.items() if key not in values})
        cls._chains = {}
        cls.__members__ = {}
        for key, value in values.items():
            member = cls._chain((key,), (value,))  # a second name means the member that has the value already
            cls.__members__[key] = member
            type.__setattr__(cls, key, _Member(member))
        return cls

    def __call__(cls, value):
        values = cls._flat(value)
        names = tuple(cls._chains[(single,)].name[0] for single in values)
        return cls._chain(names, values)

    def __iter__(cls):
        return (member for name, member in cls.__members__.items() if member.name == (name,))

    def __len__(cls):
        return sum(1 for _ in cls)

    def __getitem__(cls, name):
        return cls.__members__[name]

    def __contains__(cls, item):
        return isinstance(item, cls)

    def __getattr__(cls, name):
        raise AttributeError(cls._missing(name), name=name, obj=cls)

    def _missing(cls, name):
        """Names the members that may be meant, as ESCAPE, LEFT_CONTROL and PAGE_DOWN for ESC, CTRL and PAGEDOWN."""
        wanted, known = name.upper(), sorted(cls.__members__, key=len)
        near = ([one for one in known if any(word.startswith(wanted) for word in one.split("_"))]
                or [one for one in known if _has_letters(one, wanted.replace("_", ""))]
                or difflib.get_close_matches(wanted, known, cutoff=0.7))
        advice = f"Is it {' or '.join(near[:3])}?" if near else "Its help() names all that there are."
        return f"{cls.__name__} has no {name}. {advice}"

    def _flat(cls, value):
        if isinstance(value, cls):
            return value.value
        if isinstance(value, (list, tuple)) and value:
            return tuple(single for item in value for single in cls._flat(item))
        if isinstance(value, (list, tuple)) or (value,) not in cls._chains:
            raise ValueError(f"{value!r} is not a valid {cls.__name__}")
        return (value,)

    def _chain(cls, names, values):
        chain = cls._chains.get(values)
        if chain is None:
            chain = object.__new__(cls)
            object.__setattr__(chain, "name", names)
            object.__setattr__(chain, "value", values)
            chain = cls._chains.setdefault(values, chain)
        return chain


class CumulativeEnum(metaclass=_ChainType):
    """Members in an order, repeats included: keys that are pressed one after the other."""

    __slots__ = ("name", "value")

    def __setattr__(self, name, value):
        raise AttributeError(f"{self} cannot be changed")

    def __getattr__(self, name):
        raise AttributeError(type(self)._missing(name), name=name, obj=self)

    def __add__(self, other):
        if type(other) is not type(self):
            return NotImplemented
        return type(self)._chain(self.name + other.name, self.value + other.value)

    def __iter__(self):
        return (type(self).__members__[name] for name in self.name)

    def __len__(self):
        return len(self.name)

    def __eq__(self, other):
        return type(other) is type(self) and self.value == other.value

    def __hash__(self):
        return hash((type(self).__name__, self.name))

    def __str__(self):
        return ".".join((type(self).__name__, *self.name))

    def __repr__(self):
        return f"<{self}: {'.'.join(map(repr, self.value))}>"

    def __reduce__(self):
        return type(self), (self.value,)

    def __copy__(self):
        return self

    def __deepcopy__(self, memo):
        return self


class CumulativeFlag(enum.Flag):
    """Options that are on or off."""

    def __getattribute__(self, name):
        if name[0] != "_" and name in type(self).__members__:
            return self | type(self).__members__[name]
        return super().__getattribute__(name)

    def __len__(self):
        return self.value.bit_count()
