"""What robots do."""
