"""What goes beyond one robot: scenarios, their configuration and their reports."""
