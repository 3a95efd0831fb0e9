from tarvik._scenario import RDP_AUTO_FOLDER_VALUE, ServiceBuilder
