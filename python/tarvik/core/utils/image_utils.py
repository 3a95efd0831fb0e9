"""Pictures, and what is made of them."""

from tarvik._core import (
    ImageLine, ImageLineType, clamp_image_to_max_size, create_and_save_gif, create_and_save_mp4, crop_image,
    detect_lines, differences_as_bound_box, find_by_floodfill, get_color_in_image_likelihood, get_dominant_color,
    resize_image, sha1_hash_img,
)

__all__ = [
    "ImageLine", "ImageLineType", "clamp_image_to_max_size", "create_and_save_gif", "create_and_save_mp4",
    "crop_image", "detect_lines", "differences_as_bound_box", "find_by_floodfill", "get_color_in_image_likelihood",
    "get_dominant_color", "resize_image", "sha1_hash_img",
]
