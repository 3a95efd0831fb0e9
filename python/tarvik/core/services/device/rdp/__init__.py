"""Remote desktops."""
