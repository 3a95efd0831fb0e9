"""Makes a script out of what the blocks of a scenario say.

The editor writes the body of a scenario as Python, with calls in the places that only a look at the whole script can
fill:

    _expression("total * 2")    the user's own code, whose names are the scenario's variables
    _typed("total * 2")         a text that may be such code: its value as a text, or the text itself where it has none
    _imported("module", "x")    x, which the script imports
    _comment("text")            a line of comment; as the first line in a `with` block, the comment behind its head

A name of a support function stands for itself; the script carries its source.
"""
import ast
import contextlib
import gc
import re
import sys

import tarvik
from tarvik_editor import sandbox
from tarvik_editor.printer import printed
from tarvik_editor.support import FUNCTION_DATA, MODULES_OF_SCRIPTS, bound_name, source_of

EXPRESSION_MODULES = {"re", "math", "random", "datetime"}
ALWAYS_NEEDED = ("generate_default_variables", "RunContext", "Skip")
FORMATS = ("LOCALE_NAME", "LOCALE_FORMATS")
WRITERS = ("str", "as_text", "format_to_locale")  # which leave a text as it is
NO_ARGUMENTS = ast.arguments([], [], None, [], [], None, [])


class ExportValidationError(Exception):
    """A block is not complete enough to become code."""


class Contents:
    """What a script holds besides its statements."""

    def __init__(self):
        self.imports = set()  # of the statements themselves
        self.definitions = {}  # of support functions, by name, in the order of the script
        self.variables = set()  # that the scenario sets
        self.read = {}  # variables and secrets that it needs, with the runs that do so, as below
        self.runs = frozenset({True, False})  # that come to the present place: those in production, and tests
        self.commands = set()  # that the robot must know
        self.steps = set()  # methods of the run context

    def reads(self, name):
        self.read[name] = self.read.get(name, frozenset()) | self.runs

    def need(self, name):
        known = FUNCTION_DATA.get(name)
        if known is None or name in self.definitions:
            return known is not None
        for requirement in known.requirements:
            self.need(requirement)
        self.definitions[name] = known
        return True

    def support(self):
        """What the script carries with it: its lines, and what these import."""
        texts, imports = [], set()
        for kind in (ast.Assign, ast.ClassDef, ast.FunctionDef):
            for name, known in self.definitions.items():
                if isinstance(known.node, kind):
                    text = source_of(known.node, _unused_methods(known.node, self.steps) if name == "RunContext" else ())
                    used = {part.id for part in ast.walk(ast.parse(text)) if isinstance(part, ast.Name)}
                    imports.update(imported for imported in known.imports if bound_name(imported) in used)
                    texts.append(text)
        return texts, imports


def _unused_methods(definition, used):
    """Those of a class that nobody calls; `used` are the names that others call."""
    methods = {part.name: part for part in definition.body if isinstance(part, ast.FunctionDef)}
    kept, found = set(), {name for name in methods if name.startswith("__")} | used & methods.keys()
    while found:
        name = found.pop()
        kept.add(name)
        called = {part.attr for part in ast.walk(methods[name]) if isinstance(part, ast.Attribute)}
        found |= called & methods.keys() - kept
    return [method for name, method in methods.items() if name not in kept]


def _assigned(node):
    """The names that `:=` gives inside it."""
    return {part.target.id for part in ast.walk(node) if isinstance(part, ast.NamedExpr)}


class _Variables(ast.NodeTransformer):
    """Reads the names of the user's code from the scenario's variables, as the sandbox does."""

    def __init__(self, contents, local=frozenset()):
        self.contents = contents
        self.local = local

    def _known(self, name):
        """What the language itself calls so; None for any other name."""
        if name not in sandbox.SYMBOLS:
            return None
        if name in EXPRESSION_MODULES:
            self.contents.imports.add((name, "", None))
        elif name not in sandbox.BUILTINS and not self.contents.need(name):
            self.contents.imports.add(("math", "", None))
            return ast.Attribute(ast.Name("math", ast.Load()), name, ast.Load())
        return ast.Name(name, ast.Load())

    def visit_Name(self, node):
        if not isinstance(node.ctx, ast.Load) or node.id in self.local:
            return node
        self.contents.reads(node.id)
        return _variable(node.id) if node.id not in sandbox.SYMBOLS else self.with_default(node.id)

    def with_default(self, name):
        """The variable, if there is one, else what the language itself calls so."""
        known = self._known(name)
        get = ast.Attribute(ast.Name("variables", ast.Load()), "get", ast.Load())
        return ast.Call(get, [ast.Constant(name), *([known] if known else [])], [])

    def visit_Call(self, node):
        known = self._known(node.func.id) if isinstance(node.func, ast.Name) and node.func.id not in self.local else None
        if known is None:
            return self.generic_visit(node)
        function, node.func = known, ast.Constant(None)
        self.generic_visit(node)
        node.func = function
        return node

    def visit_Attribute(self, node):
        """`datetime.datetime` is that of the module unless the scenario has a variable of that name."""
        base = node.value
        if (isinstance(base, ast.Name) and base.id in EXPRESSION_MODULES
                and base.id not in self.local | self.contents.variables):
            node.value = self._known(base.id)
            return node
        return self.generic_visit(node)

    def visit_Lambda(self, node):
        node.args.defaults = [self.visit(default) for default in node.args.defaults]
        node.args.kw_defaults = [default and self.visit(default) for default in node.args.kw_defaults]
        outside = self.local
        self.local = outside.union((part.arg for part in ast.walk(node.args) if isinstance(part, ast.arg)), _assigned(node.body))
        node.body = self.visit(node.body)
        self.local = outside
        return node

    def _comprehension(self, node):
        # The first collection is still read outside.
        first = self.visit(node.generators[0].iter)
        outside = self.local
        self.local = outside.union(*(sandbox.local_names(clause.target) for clause in node.generators))
        node.generators[0].iter = ast.Constant(None)
        self.generic_visit(node)
        node.generators[0].iter = first
        self.local = outside
        return node

    visit_ListComp = visit_SetComp = visit_DictComp = visit_GeneratorExp = _comprehension


def _variable(name):
    return ast.Subscript(ast.Name("variables", ast.Load()), ast.Constant(name), ast.Load())


def rewritten(code, contents):
    """The user's expression as the script has it."""
    compile(code.strip(), "<expression>", "eval")  # finds mistakes that the parser leaves
    node = ast.parse(code.strip(), mode="eval").body
    names = sorted(_assigned(node))
    if not names:
        return _Variables(contents).visit(node)
    # What it assigns is gone behind it, and until then such a name means the variable.
    values = [_Variables(contents).with_default(name) for name in names]
    arguments = ast.arguments([], [ast.arg(name) for name in names], None, [], [], None, values)
    return ast.Call(ast.Lambda(arguments, _Variables(contents, frozenset(names)).visit(node)), [], [])


def _is_text(node):
    return isinstance(node, ast.JoinedStr) or isinstance(node, ast.Constant) and isinstance(node.value, str)


def typed(text, contents):
    """A title or a name as people type it, with an expression in it or not."""
    contents.reads(text)
    try:
        value = _variable(text) if text.isidentifier() else rewritten(text, contents)
    except SyntaxError:
        return ast.Constant(text)
    if _is_text(value):
        return value
    if text.startswith("sentence("):
        return ast.Call(ast.Name("str", ast.Load()), [value], [])
    contents.need("text_of")
    return ast.Call(ast.Name("text_of", ast.Load()), [ast.Lambda(NO_ARGUMENTS, value), ast.Constant(text)], [])


class _Statements(ast.NodeTransformer):
    """Fills the places that the editor left open."""

    def __init__(self, contents):
        self.contents = contents

    def visit_Call(self, node):
        if isinstance(node.func, ast.Name) and node.func.id == "_expression":
            code = node.args[0].value
            try:
                return rewritten(code, self.contents)
            except SyntaxError as error:
                raise ExportValidationError(f"'{code}' is no expression: {error.msg}") from None
        if isinstance(node.func, ast.Name) and node.func.id == "_typed":
            return typed(node.args[0].value, self.contents)
        if isinstance(node.func, ast.Name) and node.func.id == "_imported":
            module, name = (argument.value for argument in node.args)
            self.contents.imports.add((module, name, None))
            return ast.Name(name, ast.Load())
        if isinstance(node.func, ast.Name) and node.func.id in WRITERS:
            node.args = [self.visit(node.args[0])]
            if not _is_text(node.args[0]):
                self.visit(node.func)
                return node
            return node.args[0]  # which is one already
        return self.generic_visit(node)

    def visit_With(self, node):
        """A step may be for some runs only, which alone need its secrets."""
        head, outside = node.items[0].context_expr, self.contents.runs
        if isinstance(head, ast.Call) and isinstance(head.func, ast.Attribute):
            if head.func.attr == "run_never":
                self.contents.runs = frozenset()
            self.contents.runs = self.contents.runs.intersection(
                *({keyword.value.value} for keyword in head.keywords if keyword.arg == "is_production_run"))
        self.generic_visit(node)
        self.contents.runs = outside
        return node

    def visit_Subscript(self, node):
        if isinstance(node.value, ast.Name) and node.value.id == "secrets":
            self.contents.reads(node.slice.value)
        return self.generic_visit(node)

    def visit_Name(self, node):
        if node.id in MODULES_OF_SCRIPTS:
            self.contents.imports.add((node.id, "", None))
        self.contents.need(node.id)
        return node

    def visit_Attribute(self, node):
        if isinstance(node.value, ast.Name) and node.value.id == "robot":
            self.contents.commands.add(node.attr)
        elif isinstance(node.value, ast.Name) and node.value.id == "rc":
            self.contents.steps.add(node.attr)
        return self.generic_visit(node)


def _variables_set_in(body):
    """A look at the lines, of which each holds one statement, takes a tenth of the time of one at their tree."""
    target = r"""^\s*(?:for )?variables\[('(?:[^'\\]|\\.)*'|"(?:[^"\\]|\\.)*")\] (?:=|in) """
    return {ast.literal_eval(name) for name in re.findall(target, body, re.MULTILINE)}


def _module_order(path):
    return path.split(".")[0] not in sys.stdlib_module_names, path.lower()


def _import_statements(imports):
    plain = []
    names = {}
    for module, name, alias in imports:
        if module.startswith("tarvik_editor"):
            continue
        if name:
            names.setdefault(module, []).append((name, alias))
        else:
            plain.append((module, alias))
    for module, alias in sorted(set(plain), key=lambda entry: (_module_order(entry[0]), entry[1] or "")):
        yield ast.Import([ast.alias(module, alias)])
    for module in sorted(names, key=_module_order):
        listed = sorted(names[module], key=lambda entry: (entry[0].lower(), entry[0]))
        yield ast.ImportFrom(module, [ast.alias(*entry) for entry in listed], 0)


def _main_function(body, animation_timeout, implicit_wait_timeout):
    head = ["def main(robot: tarvik.DynamicRobot, input_variables: dict | None=None):",
            " _comment('Environment initialization')"]
    if implicit_wait_timeout:
        head.append(f" tarvik.user_config.implicit_wait = {int(implicit_wait_timeout)}")
    if animation_timeout:
        head.append(f" robot.set_animation_timeout({int(animation_timeout)})")
    head += [" variables = generate_default_variables()",
             " if input_variables:",
             "  variables.update(input_variables)"]
    if "temp_dir" in body:
        head += [" temp_dir_holder = _imported('tempfile', 'TemporaryDirectory')()",
                 " temp_dir = pathlib.Path(temp_dir_holder.name)"]
    head += [" _comment('Run context initialization')",
             " rc = RunContext(is_production_run=not tarvik.TARVIK_DEBUG_VALUE)",
             " _comment('Scenario execution')"]
    function = ast.parse("\n".join(head)).body[0]
    statements = ast.parse(body or "pass").body
    end = ast.parse("_comment('Trigger all previous exceptions if any')\nrc.raise_exceptions()").body
    if re.search(r"^\s*return$", body, re.MULTILINE):
        # A scenario that ends early must not hide what failed before.
        statements = [ast.Try(body=statements, handlers=[], orelse=[], finalbody=end)]
        end = []
    function.body += [*statements, *end]
    return function


def _load_secrets(contents, vault, secrets, vault_entries):
    """The line that ends a script before its first step where one is missing."""
    placeholders = {f"{{{{SECRET:{key}}}}}": user for key, user in secrets}
    placeholders = {name: user for name, user in placeholders.items() if contents.read.get(name)}
    entries = sorted(name for name in {*vault_entries} - contents.variables if contents.read.get(name))
    if not placeholders and not entries:
        return []
    contents.imports.add(("tarvik.modules.secrets", "load_secrets", None))
    more = f", variables, {entries!r}" if entries else ""
    for is_production, name in ((False, "only_in_tests"), (True, "only_in_production")):
        if needed := [secret for secret in (*placeholders, *entries) if contents.read[secret] == {is_production}]:
            more += f", {name}={needed!r}"
    return ast.parse(f"{'secrets = ' if placeholders else ''}load_secrets({vault!r}, {placeholders!r}{more})").body


def _start_by_itself(contents, robots):
    """Lets the script be run as a program, with the robot that has all its commands. It tells what it does, and leaves a
    log with pictures."""
    # The editor's browser has no window either; in one, the page would have another size.
    for robot, maker in ((tarvik.DesktopRobot, "create_desktop_robot("),
                         (tarvik.WebRobot, "create_web_robot(headless=True, ")):
        if robot.__name__ in robots and all(hasattr(robot, command) for command in contents.commands):
            which = ""
            break
    else:
        # On this desktop its commands would start here. An account is for whoever runs the script to tell.
        needed = ("This scenario works on a remote desktop. Write into the last lines of this script which one, behind "
                  "host=, username= and password=.")
        which = (" server = tarvik.RDPDeviceSpecsV2.Connection(host='', username='', password='')\n"
                 f" if not server.host:\n  raise SystemExit({needed!r})\n")
        robot, maker = tarvik.RDPRobot, "create_rdp_robot_v2(server=server, options=[], "
    contents.imports.add(("tarvik.core.utils.global_context", "GlobalContext", None))
    if robot is tarvik.DesktopRobot:  # an open editor shows the very texts that it looks for
        contents.imports.add(("os", "", None))
        which = " _comment('The robot neither sees nor clicks the editor')\n os.environ['TARVIK_BESIDE_EDITOR'] = '1'\n"
    return ast.parse(f"if __name__ == '__main__':\n{which} context = GlobalContext.new()\n"
                     " tarvik.init_logging(global_context=context)\n"
                     f" main(tarvik.{maker}global_context=context))").body


@contextlib.contextmanager
def _without_collector():
    """Python's collector would look through the tree of a long scenario again and again, in vain."""
    was_enabled = gc.isenabled()
    gc.disable()
    try:
        yield
    finally:
        if was_enabled:
            gc.enable()


@_without_collector()
def write_script(body, constants=(), code_modules=(), animation_timeout=0, implicit_wait_timeout=0,
                 robots=("DesktopRobot", "WebRobot"), formats=(None, None), vault="", secrets=(), vault_entries=()):
    """The whole script. `constants` are (name, file of numpy), `code_modules` are (name, code of the user), `formats` the
    name of a locale and how it writes numbers and dates, `secrets` are (key in the vault, block that needs it).
    Expressions may name the `vault_entries` as they do variables."""
    contents = Contents()
    for name in ALWAYS_NEEDED:
        contents.need(name)
    contents.variables = _variables_set_in(body)
    main = _Statements(contents).visit(_main_function(body, animation_timeout, implicit_wait_timeout))
    behind_variables = next(i for i, node in enumerate(main.body, 1) if isinstance(node, ast.If))
    main.body[behind_variables:behind_variables] = _load_secrets(contents, vault, secrets, vault_entries)

    data = []
    for name, code in code_modules:
        contents.need("import_from_string")
        data.append(ast.parse(f"{name} = import_from_string({name!r}, {code!r}, reload=True)").body[0])
    for name, file in constants:
        contents.imports.update({("numpy", "", "np"), ("io", "", None)})
        data.append(ast.parse(f"{name} = np.load(io.BytesIO({file!r}))").body[0])
    start = _start_by_itself(contents, robots)
    settings = [ast.parse(f"{name} = {value!r}").body[0]
                for name, value in zip(FORMATS, formats) if contents.definitions.pop(name, None)]
    support, imports = contents.support()
    support[0] = f"# What the scenario above uses\n\n{support[0]}"
    # Who opens the script sees first what it does.
    sections = [_import_statements(contents.imports | imports), settings, [main]]
    texts = [*map(_section, sections), *support, *map(_section, [data, start])]
    return "\n\n\n".join(filter(None, texts)) + "\n"


def _section(statements):
    return printed(ast.Module(list(statements), []))


def write_statements(body, vault="", secrets=(), vault_entries=()):
    """Only the statements, to be pasted into a script. That may have secrets of its own, which stay as they are."""
    contents = Contents()
    contents.variables = _variables_set_in(body)
    statements = _Statements(contents).visit(ast.parse(body)).body
    if loading := _load_secrets(contents, vault, secrets, vault_entries):
        statements = [ast.parse("from tarvik.modules.secrets import load_secrets").body[0], *loading, *statements]
    for node in ast.walk(ast.Module(statements, [])):
        if isinstance(node, ast.Name) and node.id == "secrets":
            node.id = "copied_secrets"
    return printed(ast.Module(statements, []))
