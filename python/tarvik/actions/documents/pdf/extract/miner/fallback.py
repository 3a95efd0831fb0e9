from tarvik._documents import (
    CharFallbackStrategy, CharmapFallbackStrategy, HaltCharFallbackStrategy, SinkCharFallbackStrategy,
)
