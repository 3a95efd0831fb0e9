from tarvik._core import DeviceConstants
