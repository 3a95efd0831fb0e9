"""Configuration, logging, errors and what else every part of the runtime shares."""
