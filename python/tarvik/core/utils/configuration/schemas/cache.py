from tarvik._core import CacheConfig
