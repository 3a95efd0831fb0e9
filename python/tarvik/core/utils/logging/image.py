"""Screenshots in the log, and the drawing of them after the run."""

from tarvik._core.logging import (
    Image, ImageHandler, ImageLogRecord, ImageMetadataLog, MethodArrowedLine, MethodDrawBoxes, MethodDrawPoint,
    compress_folder, construct_image_name, generate_image_logs_from_metadata, generate_metadata_image,
    get_datetime_from_metadata_file,
)


def count_newlines(path):
    """How many pictures a metadata file stands for: each has a line."""
    with open(path, "rb") as file:
        return sum(block.count(b"\n") for block in iter(lambda: file.read(65536), b""))
