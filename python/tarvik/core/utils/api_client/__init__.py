"""The cloud API."""

from .base import CloudClient, CloudClientOptions
from .schemas.actions import ActionsResponse
from .schemas.common import Variable
from .schemas.expressions import ExpressionsResponse
from .schemas.invoice import *
from .schemas.metrics import MetricsRequest
from .schemas.process_text import ProcessTextResponse
from .schemas.profile import UserProfile
from .schemas.recognition import UIRecognition, UIRecognitionRequest, UIRecognitionRequestExtra
from .schemas.report import ReportRequest, ReportResponse
