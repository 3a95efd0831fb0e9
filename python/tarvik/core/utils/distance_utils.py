"""How far points are apart."""

from tarvik._core import calculate_distance, calculate_normalized_distance
