published = []  # what a test looks at


def create_markdown(markdown):
    published.append(markdown)
