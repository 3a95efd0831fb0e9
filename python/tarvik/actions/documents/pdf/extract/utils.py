"""The functions behind the actions."""

from tarvik._documents import convert_pdf_to_images, extract_digital_texts, extract_ocr_texts, extract_pdf_data


def get_images_recursive(resources, _open_forms=()):
    """The images that a resource dictionary lists, those of its forms included. For dictionaries of any PDF library."""
    images = []
    for item in ((resources or {}).get("/XObject") or {}).values():
        kind = str(item.get("/Subtype"))
        if kind == "/Image":
            images.append(item)
        elif kind == "/Form" and not any(item is form for form in _open_forms):
            images += get_images_recursive(item.get("/Resources"), (*_open_forms, item))
    return images
