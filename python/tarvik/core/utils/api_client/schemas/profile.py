from tarvik._core.cloud import UserProfile
