"""Actions that need no screen: mail, tables, documents."""
