import sqlite3


def tables(tool):
    with sqlite3.connect(tool.home / "tarvik.db") as database:
        return {name for name, in database.execute("SELECT name FROM sqlite_master WHERE type = 'table'")}


def test_asks_before_it_changes_the_database(tool):
    for answer, status in ("n\n", 1), ("", 1), ("what\ny\n", 0):
        answered = tool("database", "upgrade", input=answer, status=status)
        assert ("Aborted!" in answered) == (status == 1)
        assert (tool.home / "tarvik.db").exists() == (status == 0)


def test_resets_the_database(tool):
    assert tool("database", "reset", "-y") == "Dropping database...\nCreating database...\n"
    tool("database", "downgrade", "--yes", "--revision", "base")
    assert "nonsense" in tool("database", "upgrade", "-y", "-r", "nonsense", status=1)
