#!/usr/bin/python3
"""Draws every picture of the client and gathers its fonts. See README.md beside this file."""
import argparse
import glob
import hashlib
import json
import os
import re
import sys
import time
from collections import namedtuple
from concurrent.futures import ProcessPoolExecutor
from functools import cache, partial
from importlib.machinery import SourceFileLoader
from types import ModuleType

sys.dont_write_bytecode = True
HERE = os.path.dirname(os.path.abspath(__file__))
ROOT = os.path.dirname(os.path.dirname(HERE))
VARIABLES = os.path.join(ROOT, "data", "styles", "0-vars.qnui")
SYMBOLS_FILE = os.path.join(ROOT, "node_modules", "@iconify-json", "game-icons", "icons.json")
# What every picture may depend on
TOOLS = [VARIABLES, SYMBOLS_FILE, *(os.path.join(HERE, f"{name}.py")
                                    for name in ("brush", "draw", "frames", "palette", "settings", "symbols"))]
STAMP = ".pictures"


class Fault(Exception):
    """What stops the drawing, in one sentence for the person who started it."""


try:
    import fonts
    import frames
    import palette
    import settings
    from brush import Brush
    from symbols import Symbols
except ImportError as missing:
    sys.exit(f"The pictures need a package that is not installed (see tools/packages.txt): {missing}")


# Files that are made together. They are made again when the recipe, a text that holds all they depend on, changes.
Job = namedtuple("Job", "source files recipe make")


def of_modules(name):
    """The files of this name in the modules' folders."""
    return sorted(file for top in ("modules", "mods") for file in glob.glob(os.path.join(glob.escape(ROOT), top, "*", name)))


def file_of(name, source):
    """Where a picture goes, without its ending: "./name" beside its source, "/folder/name" to that module, any other
    to the shared pictures."""
    if name.startswith("./"):
        return os.path.relpath(os.path.join(os.path.dirname(source), name), ROOT)
    return os.path.normpath("modules" + name if name.startswith("/") else "data/images/" + name)


def read_table(file):
    """The pictures of a pictures.txt: name -> (setting, cell width, cell height, cells)."""
    pictures, groups, opening = {}, [], False
    with open(file, encoding="utf-8") as f:
        for number, line in enumerate(f, 1):
            line = line.strip()
            if not line or line.startswith("#"):
                continue
            place = f"Line {number} of {os.path.relpath(file, ROOT)}"
            head = re.fullmatch(r"\[(\w+) (\d+)x(\d+)\] (\S+?)( =)?", line)
            cell = re.fullmatch(r"([^:]*): (\S+) (\S+)(?: (\S+))?", line)
            if head:
                setting, width, height, path, strip = head.groups()
                if not hasattr(settings, setting):
                    raise Fault(f"{place} names a setting that settings.py does not have: {setting}")
                groups = (groups if opening else []) + [(setting, int(width), int(height), path, strip)]
                opening = True
            elif cell and groups:
                opening = False
                name, *what = cell.groups(default="")
                for setting, width, height, path, strip in groups:
                    if setting == "graded":
                        for grade in range(3):
                            pictures[f"{path}{int(name) + grade}"] = (setting, width, height, [(*what[:2], str(grade + 1))])
                    elif not strip and path + name in pictures:
                        raise Fault(f"{place} names {path}{name} a second time.")
                    else:
                        pictures.setdefault(path if strip else path + name, (setting, width, height, []))[3].append(what)
            else:
                raise Fault(f"{place} is neither a group nor a picture: {line}")
    return pictures


def read_script(file):
    """The pictures that a script registers: name -> (width, height, function, arguments)."""
    if file != frames.__file__:  # which has registered its own by being imported
        SourceFileLoader("pictures", file).exec_module(ModuleType("pictures"))
    pictures = dict(frames.PICTURES)
    frames.PICTURES.clear()
    return pictures


@cache
def fingerprint(*files):
    """One text that changes when any of the files does."""
    h = hashlib.sha256()
    for file in files:
        with open(file, "rb") as f:
            h.update(hashlib.sha256(f.read()).digest())
    return h.hexdigest()[:16]


def at_both_scales(width, height, paint, out, file):
    for scale, ending in ((1, ".png"), (2, "@2x.png")):
        b = Brush(width, height, scale, colors(), symbols())
        paint(b)
        b.surface.write_to_png(os.path.join(out, file + ending))


def paint_cells(setting, width, height, cells, b):
    for k, cell in enumerate(cells):
        b.ctx.save()
        b.ctx.rectangle(k * width, 0, width, height)
        b.ctx.clip()
        b.ctx.translate(k * width, 0)
        getattr(settings, setting)(b, width, height, *cell)
        b.ctx.restore()


@cache
def colors():
    return palette.read(VARIABLES)


@cache
def symbols():
    return Symbols(SYMBOLS_FILE)


@cache
def jobs():
    """Everything that is made, by its name."""
    found = {"fonts": Job(fonts.__file__, fonts.FILES, fingerprint(fonts.__file__, *fonts.sources(Fault)), fonts.make)}

    def add(file, job):
        known = found.setdefault(file, job)
        if known.recipe != job.recipe:
            raise Fault(f"{file} is drawn by both {os.path.relpath(known.source, ROOT)} and "
                        f"{os.path.relpath(job.source, ROOT)}.")

    def add_picture(file, source, recipe, width, height, paint):
        add(file, Job(source, [file + ".png", file + "@2x.png"], f"{fingerprint(*TOOLS)} {recipe}",
                      partial(at_both_scales, width, height, paint, file=file)))

    for source in [os.path.join(HERE, "pictures.txt"), *of_modules("pictures.txt")]:
        for name, (setting, width, height, cells) in read_table(source).items():
            add_picture(file_of(name, source), source, (setting, width, height, cells), width * len(cells), height,
                        partial(paint_cells, setting, width, height, cells))
    for source in [frames.__file__, os.path.join(HERE, "cursors.py"), *of_modules("pictures.py")]:
        for name, (width, height, paint, arguments) in read_script(source).items():
            file = file_of(name, source)
            if width:
                add_picture(file, source, fingerprint(source), width, height,
                            lambda b, paint=paint, arguments=arguments: paint(b, *arguments))
            else:
                add(file, Job(source, [file + ".png"], fingerprint(source, palette.__file__),
                              lambda out, paint=paint, file=file: paint(os.path.join(out, file + ".png"))))
    return found


def make(out, name):
    """Runs in a process of its own."""
    job = jobs()[name]
    for file in job.files:
        os.makedirs(os.path.dirname(os.path.join(out, file)), exist_ok=True)
    try:
        job.make(out)
    except KeyError as missing:
        raise Fault(f"{name} of {os.path.relpath(job.source, ROOT)}: {missing.args[0]}") from None


def run(options):
    began = time.monotonic()
    out = os.path.abspath(options.out)
    if not os.path.exists(SYMBOLS_FILE):
        raise Fault("The symbols are missing: run npm install in the project's folder.")

    stamp = os.path.join(out, STAMP)
    before = {}
    if os.path.exists(stamp):
        with open(stamp, encoding="utf-8") as f:
            before = json.load(f)
    recipes = {file: job.recipe for job in jobs().values() for file in job.files}
    due = [name for name, job in jobs().items()
           if not all(before.get("recipes", {}).get(file) == job.recipe and os.path.exists(os.path.join(out, file))
                      for file in job.files)]

    def remember(made):
        os.makedirs(out, exist_ok=True)
        with open(stamp, "w", encoding="utf-8") as f:
            json.dump({"recipes": made}, f, indent=0)

    for old in before.get("recipes", {}).keys() - recipes.keys():
        if os.path.exists(os.path.join(out, old)):
            os.remove(os.path.join(out, old))
    # A run that fails leaves some of them drawn and others not.
    remember(recipes | {file: "" for name in due for file in jobs()[name].files})
    if due:
        with ProcessPoolExecutor(min(len(due), os.cpu_count())) as pool:
            list(pool.map(partial(make, out), due))
        remember(recipes)
    print(f"{len(due)} of {len(jobs())} pictures drawn in {time.monotonic() - began:.1f} s.")


def main():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("out", help="folder that receives data/ and modules/ with the pictures and fonts")
    parser.add_argument("--sheet", metavar="FILE.png", help="also put all pictures on one sheet, to look at them")
    options = parser.parse_args()
    try:
        run(options)
        if options.sheet:
            import sheet
            sheet.make(os.path.abspath(options.out), options.sheet)
    except (Fault, ImportError, OSError) as fault:
        sys.exit(f"Not all pictures were made: {fault}")


if __name__ == "__main__":
    main()
