import shutil
import subprocess

from conftest import BUILD


def test_the_installed_package_works_from_its_place(script, tmp_path):
    place = tmp_path / "usr"
    subprocess.run([shutil.which("cmake"), "--install", BUILD, "--prefix", place], check=True, stdout=subprocess.DEVNULL)
    package, = place.glob("lib/python3.*/dist-packages")
    run = script("""
import tarvik
from tarvik.core.utils.configuration import DEFAULT_CONFIG, load_default_config
from tarvik.core.utils.localization import LOCALE_ROOT, gettext

library = next(line.split()[-1] for line in open("/proc/self/maps") if "libtarvik.so" in line)
for path in (tarvik.__file__, library, DEFAULT_CONFIG, LOCALE_ROOT):
    print(path)
load_default_config()
print(gettext("word_days"))
""", PYTHONPATH=str(package), TARVIK__LOCALE="en_US")
    *places, days = run.out.splitlines()
    assert run.returncode == 0, run.err
    assert all(path.startswith(str(place)) for path in places) and days == "d"
