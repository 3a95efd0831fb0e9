import codecs
import json
import logging
import os
import re
from pathlib import Path

from tarvik.core.constants.utils_constants import LoggingConstants

from . import _platform

_FRAME = re.compile(re.escape(LoggingConstants.MSG_PREFIX) + "(.+?)" + re.escape(LoggingConstants.MSG_SUFFIX))


def get_docker_repo_folder():
    """The folder of the scenarios on the machine that runs the flow."""
    folder = os.environ.get("DOCKER_REPO_PATH")
    if not folder:
        raise RuntimeError("Environment variable DOCKER_REPO_PATH was not set.")
    return Path(folder)


class MarkdownArtifact:
    """What the page of a run shows: reports and errors. Published once."""

    def __init__(self):
        self._info = self._errors = ""
        self._is_published = False

    def add_info_content(self, text):
        self._info += text + "\n"

    def add_error_content(self, text, timestamp="<timestamp>"):
        self._errors += f"[{timestamp}] {text}\n"

    def publish(self):
        if self._is_published or not (self._info or self._errors):
            return
        markdown = f"# Report\n{self._info}\n" if self._info else ""
        if self._errors:
            markdown += f"# Error\n```python\n{self._errors}```\n"
        _platform.create_markdown(markdown)
        self._is_published = True


def _log_text(log, text):
    if text:
        log(text)


def _publish_msg(message, logger, artifact):
    """Handles one frame of the runtime: a text for the run's page, or a record of its log."""
    try:
        content = json.loads(message)
    except ValueError:
        content = None
    if not isinstance(content, dict) or not content.keys() & {LoggingConstants.MARKDOWN_KEY, LoggingConstants.LOG_KEY}:
        logger.error("Invalid message: " + message)
    elif LoggingConstants.MARKDOWN_KEY in content:
        artifact.add_info_content(content[LoggingConstants.MARKDOWN_KEY])
    else:
        record = logging.makeLogRecord({**content[LoggingConstants.LOG_KEY], "name": logger.name})
        logger.handle(record)
        if record.levelname == "ERROR":
            lines = filter(None, (record.getMessage(), record.exc_text))
            artifact.add_error_content("\n".join(lines), getattr(record, "asctime", "<timestamp>"))


def _beginning_of_frame(text):
    """Where the text ends in what may become a frame; its length when it does not."""
    line = text.rfind("\n") + 1  # a frame stands on one line
    prefix = LoggingConstants.MSG_PREFIX
    if prefix in text[line:]:
        return 0  # keeps what stands before it, too
    parts = (len(text) - length for length in range(len(prefix) - 1, 0, -1) if text.endswith(prefix[:length]))
    return next(parts, len(text))


def _process_stderr_msg(text, frame_pattern, logger, artifact):
    """Handles the frames of a text, logs what stands between them, and returns what is not complete yet."""
    while frame := frame_pattern.search(text):
        _log_text(logger.error, text[:frame.start()].strip())
        _publish_msg(frame.group(1), logger, artifact)
        text = text[frame.end():]
    beginning = _beginning_of_frame(text)
    _log_text(logger.error, text[:beginning].strip())
    return text[beginning:]


class _Stream:
    """A file that a child writes and this process reads."""

    def __init__(self, path):
        self.writer = open(path, "wb")
        self._reader = open(path, "rb")
        self._decoder = codecs.getincrementaldecoder("utf-8")("replace")

    def new_text(self):
        return self._decoder.decode(self._reader.read())

    def close(self):
        self.writer.close()
        self._reader.close()


class ProcessStreamHandler:
    """Takes what a child process prints into the log of a task, and its messages to the page of the run.

        with ProcessStreamHandler(logger, folder) as (errors, output, streams):
            ...  # start the process with the two files
            streams.handle_streams()
    """

    def __init__(self, logger, folder):
        self._logger = logger
        self._folder = Path(folder)
        self._errors = self._output = None
        self._rest = ""
        self._artifact = MarkdownArtifact()

    def __enter__(self):
        self._errors = _Stream(self._folder / "stderr.txt")
        self._output = _Stream(self._folder / "stdout.txt")
        return self._errors.writer, self._output.writer, self

    def handle_streams(self):
        """Handles what is new."""
        text = self._rest + self._errors.new_text()
        self._rest = _process_stderr_msg(text, _FRAME, self._logger, self._artifact)
        _log_text(self._logger.info, self._output.new_text().rstrip())

    def __exit__(self, *failure):
        try:
            _log_text(self._logger.error, self._rest.strip())  # of a child that died in the middle of a message
            self._artifact.publish()
        finally:
            self._errors.close()
            self._output.close()
