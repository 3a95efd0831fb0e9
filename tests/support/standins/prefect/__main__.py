"""`python -m prefect execute flow-run` runs the flow of the file that the environment names."""

import os
import runpy
import sys

assert sys.argv[1:] == ["execute", "flow-run"]
runpy.run_path(os.environ["PREFECT__FLOW_FILE"])["flow"].run()
