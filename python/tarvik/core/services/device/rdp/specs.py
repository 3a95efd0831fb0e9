from tarvik._core import RDPDeviceSpecsV2
