"""Actions for tables, texts and documents."""
