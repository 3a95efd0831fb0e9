"""The steps of a scenario."""

from .base import BaseStep, RootStep
from .function_step import FunctionStep, step
from .handler import StepsRunHandler
from .storage import StepRun, StepRunException, StepRunState
