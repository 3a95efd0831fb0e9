from tarvik._core import HttpResponse
from tarvik._core.cloud import CloudClient, CloudClientOptions
