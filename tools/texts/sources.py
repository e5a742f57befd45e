"""Finds the English texts that go through `tr` in the client's C++, layouts, templates and Lua."""
import html
import os
import re

ROOT = os.path.dirname(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
FOLDERS = ("client", "data", "engine", "mods", "modules", "rules")
# Not the client's own windows: tests, examples, the bot's script sets, and what runs on a server.
LEFT_OUT = re.compile(r"_(test|bench|fuzz)\.|/test_\w+\.\w+$|/(set_tests|default_configs|serverSIDE|docs|locales)/")
# No window asks for these, but players' scripts do.
FOR_SCRIPTS = ("%d of experience per hour",)

STRING = r'"(?:[^"\\\n]|\\.)*"'
CPP_TOKEN = re.compile(
    rf"""//.*|/\*[\s\S]*?\*/|R"(\w*)\([\s\S]*?\)\1"|{STRING}|\d[\w']*|'(?:[^'\\]|\\.)+'|\w+|[=!]=|\S""")
LUA_TOKEN = re.compile(rf"""--.*|{STRING}|'(?:[^'\\\n]|\\.)*'|\w+|[=~]=|\.\.|\S""")
CPP_ESCAPE = re.compile(r"\\(x[0-9a-fA-F]+|[0-7]{1,3}|.)")
LUA_ESCAPE = re.compile(r"\\(x[0-9a-fA-F]{2}|[0-9]{1,3}|.)")
CALL = re.compile(r"\b(?:tr|N_)\(")
# A layout's field that its widget passes through tr.
LAYOUT_FIELD = re.compile(r"^ *&?caption: *(.+?) *$", re.M)


def unescape(literal, is_cpp):
    """The text of a quoted literal."""
    def character(match):
        code = match[1]
        if code[0] == "x" or code.isdigit():
            byte = int(code[1:], 16) if code[0] == "x" else int(code, 8 if is_cpp else 10)
            return bytes([byte]).decode("cp1252", "replace")
        return {"n": "\n", "t": "\t", "r": "\r"}.get(code, code)
    return (CPP_ESCAPE if is_cpp else LUA_ESCAPE).sub(character, literal[1:-1])


def tokens(code, start, is_cpp):
    for match in (CPP_TOKEN if is_cpp else LUA_TOKEN).finditer(code, start):
        if not match[0].startswith(("//", "/*") if is_cpp else "--"):
            yield match


def first_argument(code, start, is_cpp):
    """The texts that the argument at `start` may be: one, or several in `tr(isOn ? "Hide" : "Show")`."""
    texts, depth, before = [], 0, ""
    quotes = '"' if is_cpp else "\"'"
    for match in tokens(code, start, is_cpp):
        token = match[0]
        depth += (token in "([{") - (token in ")]}")
        if depth < 0 or (depth == 0 and token == ","):
            break
        if token == "..":
            continue
        if depth == 0 and len(token) > 1 and token[0] in quotes and before not in ("==", "!=", "~="):
            if before and before[0] in quotes:
                texts[-1] += unescape(token, is_cpp)
            else:
                texts.append(unescape(token, is_cpp))
        before = token
    return texts


def texts_in(path, code):
    """Pairs of a position in the file and the text there."""
    kind = os.path.splitext(path)[1]
    is_cpp = kind in (".cpp", ".h")
    if kind == ".html":
        code = html.unescape(code)
    if kind == ".qnui":
        yield from ((match.start(), match[1]) for match in LAYOUT_FIELD.finditer(code))
    if not CALL.search(code):
        return
    if is_cpp:  # not those in comments
        calls = [match.end() + 1 for match in tokens(code, 0, True) if CALL.match(code, match.start())]
    else:
        calls = [match.end() for match in CALL.finditer(code)]
    for start in calls:
        yield from ((start, text) for text in first_argument(code, start, is_cpp))


def source_files():
    for folder in FOLDERS:
        for place, _, names in os.walk(os.path.join(ROOT, folder)):
            for name in names:
                path = os.path.relpath(os.path.join(place, name), ROOT)
                if name.endswith((".cpp", ".h", ".qnui", ".html", ".lua")) and not LEFT_OUT.search(path):
                    yield path


def gather():
    """From each text to the first file that asks for it, in the order of the sources."""
    found = dict.fromkeys(FOR_SCRIPTS, "scripts")
    for path in sorted(source_files()):
        with open(os.path.join(ROOT, path), encoding="cp1252", errors="replace") as file:
            for _, text in sorted(texts_in(path, file.read())):
                if re.search("[A-Za-z]", text):
                    found.setdefault(text, path)
    return found
