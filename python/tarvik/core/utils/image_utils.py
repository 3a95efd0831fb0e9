"""Pictures, and what is made of them."""

from tarvik._core import clamp_image_to_max_size, create_and_save_gif, create_and_save_mp4

__all__ = ["clamp_image_to_max_size", "create_and_save_gif", "create_and_save_mp4"]
