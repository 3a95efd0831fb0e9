"""What a robot acts on."""
