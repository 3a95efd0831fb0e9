from tarvik._core import MetricsNames, metric_names_translation

__all__ = ["MetricsNames", "MetricsNamesTranslation"]


class MetricsNamesTranslation:
    """The names of metrics in the user's language: `MetricsNamesTranslation.email_sent`"""

    @classmethod
    def items(cls):
        return metric_names_translation()


for _name, _text in metric_names_translation().items():
    setattr(MetricsNamesTranslation, _name, _text)
