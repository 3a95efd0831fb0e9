import tarvik


def test_a_secret_gives_its_text_only_when_asked():
    secret = tarvik.Secret("hunter2")
    assert "hunter2" not in f"{secret!r} {[secret]}"
    assert str(secret) == "hunter2"
    assert secret == tarvik.Secret(secret) and secret != "hunter2"


def test_a_subclass_shows_its_own_name():
    class VaultSecret(tarvik.Secret):
        pass

    assert repr(VaultSecret("x")) == "VaultSecret('********')"
