"""The class that scenarios are made of."""

from tarvik.core.utils.steps import step

from .base_scenario import BaseScenario
