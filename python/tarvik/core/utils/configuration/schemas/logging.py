from tarvik._core import (
    LoggingBufferConfig, LoggingConfig, LoggingGenerateImageConfig, LoggingStatsConfig, LoggingUploadServerConfig,
)
