import ast

import pytest

from tarvik_editor.printer import printed


def test_keeps_comments_and_the_lines_of_long_texts():
    code = printed(ast.parse("""_comment('Orders\\n\\nof today')
with opened(file) as rows:
    _comment('Read\\nthem')
    if rows:
        _comment('')
        write('Dear Ann,\\n\\tyour order is there.')
"""))
    assert code == '''# Orders
#
# of today
with opened(file) as rows:  # Read them
    if rows:
        #
        write("""Dear Ann,
\tyour order is there.""")'''


@pytest.mark.parametrize("text", ["a\nb", "\n", "'\n", '"\n"', "\"\"\"\n'''", "\\n\n\\", "a\r\n\0é\u2028", "\n\0text 0\0"])
def test_prints_texts_that_read_the_same(text):
    assert ast.literal_eval(printed(ast.Constant(text))) == text
    assert eval(printed(ast.parse(f"f'{{x}}' + f({text!r})")), {"x": 1, "f": str}) == f"1{text}"
