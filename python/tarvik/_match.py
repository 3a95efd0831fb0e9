"""What a pattern found on the screen, to be used like a match of the standard module `re`."""


class Pattern:
    __slots__ = ("pattern", "groupindex", "groups")

    def __init__(self, pattern, groupindex, groups):
        self.pattern = pattern
        self.groupindex = groupindex
        self.groups = groups

    def __repr__(self):
        return f"re.compile({self.pattern!r})"


class Match:
    __slots__ = ("string", "re", "_spans")

    def __init__(self, string, pattern, names, spans):
        self.string = string
        self.re = Pattern(pattern, names, len(spans) - 1)
        self._spans = spans

    def _number(self, group):
        if isinstance(group, str) and group in self.re.groupindex:
            return self.re.groupindex[group]
        if isinstance(group, int) and 0 <= group < len(self._spans):
            return group
        raise IndexError("no such group")

    def __getitem__(self, group):
        start, end = self._spans[self._number(group)]
        return None if start < 0 else self.string[start:end]

    def group(self, *groups):
        if len(groups) > 1:
            return tuple(self[group] for group in groups)
        return self[groups[0] if groups else 0]

    def groups(self, default=None):
        return tuple(default if self[group] is None else self[group] for group in range(1, len(self._spans)))

    def groupdict(self, default=None):
        return {name: default if self[name] is None else self[name] for name in self.re.groupindex}

    def span(self, group=0):
        return self._spans[self._number(group)]

    def start(self, group=0):
        return self.span(group)[0]

    def end(self, group=0):
        return self.span(group)[1]

    @property
    def lastindex(self):
        matched = [group for group in range(1, len(self._spans)) if self[group] is not None]
        return max(matched, key=self.end) if matched else None

    def __repr__(self):
        return f"<re.Match object; span={self.span()}, match={self[0]!r}>"
