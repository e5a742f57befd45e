#!/usr/bin/python3
"""Keeps data/locales in step with the sources; see README.md beside this file.

    texts.py check              what is missing, unused or has wrong placeholders; fails if there is any
    texts.py missing LANGUAGE   the rows that it lacks, to be filled in
    texts.py add LANGUAGE       takes filled rows from the standard input, and drops those that nobody asks for
    texts.py list FILE          for the build: writes the C++ list of all texts, and FILE.d with what it is made of
"""
import os
import re
import sys

sys.dont_write_bytecode = True
import sources

LOCALES = os.path.join(sources.ROOT, "data", "locales", "translations")
ROW = re.compile(rf"^ *\[({sources.STRING})\] = ({sources.STRING}|false),?$", re.M)
PLACEHOLDER = re.compile(r"%[-0+]*\d*(?:\.\d*)?([sdiuxXfeEgGc%])")  # as in engine/base/placeholders.cpp


def in_order(texts):
    return sorted(texts, key=lambda text: (text.lower(), text))


def quoted(text):
    """As both Lua and C++ read it."""
    return '"' + text.replace("\\", "\\\\").replace('"', '\\"').replace("\n", "\\n").replace("\t", "\\t") + '"'


def placeholders(text):
    return [kind for kind in PLACEHOLDER.findall(text) if kind != "%"]


def rows_in(code):
    """A row that is false or empty counts as none."""
    return {sources.unescape(english, False): sources.unescape(translated, False)
            for english, translated in ROW.findall(code) if translated not in ("false", '""')}


def read_locale(language):
    with open(os.path.join(LOCALES, language + ".lua"), encoding="cp1252") as file:
        return file.read()


def faults(language, rows, needed):
    if language != "en":
        yield from (f"missing: {quoted(text)} ({path})" for text, path in needed.items() if text not in rows)
    for text, translated in rows.items():
        if text not in needed:
            yield f"unused: {quoted(text)}"
        elif placeholders(text) != placeholders(translated):
            yield f"other placeholders: {quoted(text)} = {quoted(translated)}"


def check():
    needed = sources.gather()
    languages = sorted(name[:-4] for name in os.listdir(LOCALES) if name.endswith(".lua"))
    found = [f"{language}: {fault}" for language in languages
             for fault in faults(language, rows_in(read_locale(language)), needed)]
    if found:
        sys.exit("\n".join(found + ["tools/texts/README.md tells how to mend this."]))
    print(f"{len(needed)} texts in {', '.join(languages)}")


def missing(language):
    rows, last = rows_in(read_locale(language)), None
    for text, path in sources.gather().items():
        if text not in rows:
            if path != last:
                print("--", path)
            last = path
            print(f'[{quoted(text)}] = "",')


def add(language):
    code, needed = read_locale(language), sources.gather()
    rows = rows_in(code) | rows_in(sys.stdin.read())
    head = code[:code.index("return {")]
    table = "".join(f"  [{quoted(text)}] = {quoted(rows[text])},\n" for text in in_order(rows) if text in needed)
    try:
        content = f"{head}return {{\n{table}}}\n".encode("cp1252")
    except UnicodeEncodeError as failure:
        sys.exit(f"Windows-1252 has no {failure.object[failure.start]}. Nothing was written.")
    with open(os.path.join(LOCALES, language + ".lua"), "wb") as file:
        file.write(content)


def write_list(target):
    """An unchanged list is not written again, so that it is not compiled again."""
    texts = "".join(f"      {quoted(text)},\n" for text in in_order(sources.gather()))
    texts = "".join(chr(byte) if byte < 128 else f"\\{byte:o}" for byte in texts.encode("cp1252", "replace"))
    code = f"""#include "modules/client_locales/needed_translations.h"

std::span<const std::string_view> qn::client_locales::neededTranslations() {{
  static constexpr std::string_view texts[] = {{
{texts}  }};
  return texts;
}}
"""
    if not os.path.exists(target) or open(target).read() != code:
        with open(target, "w") as file:
            file.write(code)
    files = [os.path.join(sources.ROOT, path) for path in sources.source_files()]
    inputs = files + sorted(set(map(os.path.dirname, files)))  # a folder changes when a file is added to it
    with open(target + ".d", "w") as file:
        file.write(" ".join(path.replace(" ", "\\ ") for path in [target + ":"] + inputs) + "\n")


if __name__ == "__main__":
    match sys.argv[1:]:
        case ["check"]:
            check()
        case ["missing", language]:
            missing(language)
        case ["add", language]:
            add(language)
        case ["list", target]:
            write_list(target)
        case _:
            sys.exit(__doc__)
