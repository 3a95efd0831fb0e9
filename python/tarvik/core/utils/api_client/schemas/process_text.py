"""Data taken out of a text."""

from tarvik._core.cloud import ProcessTextContext, ProcessTextExample, ProcessTextResponse
