"""Defaults, limits and names that services share."""

from tarvik._core import (
    DesktopDeviceConstants, DeviceConstants, HDF5CacheServiceConstants, ImageCollectorConstants,
    MappingServiceConstants, RDPDeviceConstants, RunnerServiceConstants,
)
