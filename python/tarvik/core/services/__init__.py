"""What serves a robot or a scenario."""
