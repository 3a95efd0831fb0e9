"""What stands on a picture."""

from tarvik._core.cloud import (
    IconBox, IconResponse, UIRecognition, UIRecognitionRequest, UIRecognitionRequestExtra,
)
