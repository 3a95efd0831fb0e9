"""Fixed names and values."""
