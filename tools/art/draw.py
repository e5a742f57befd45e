#!/usr/bin/python3
"""Draws every picture of the client and gathers its fonts. See README.md beside this file."""
import argparse
import hashlib
import json
import os
import re
import sys
import time
from concurrent.futures import ProcessPoolExecutor

sys.dont_write_bytecode = True
HERE = os.path.dirname(os.path.abspath(__file__))
ROOT = os.path.dirname(os.path.dirname(HERE))
VARIABLES = os.path.join(ROOT, "data", "styles", "0-vars.qnui")
SYMBOLS_FILE = os.path.join(ROOT, "node_modules", "@iconify-json", "game-icons", "icons.json")
STAMP = ".pictures"


class Fault(Exception):
    """What stops the drawing, in one sentence for the person who started it."""


try:
    import background
    import fonts
    import frames
    import palette
    import settings
    import cursors, flags, minimap, weather  # they add their pictures to those of the frames
    from brush import Brush
    from symbols import Symbols
except ImportError as missing:
    sys.exit(f"The pictures need a package that is not installed (see tools/packages.txt): {missing}")


def table():
    """The groups of pictures.txt: file path -> (setting, cell width, cell height, cells)."""
    pictures, groups, opening = {}, [], False
    with open(os.path.join(HERE, "pictures.txt"), encoding="utf-8") as f:
        for number, line in enumerate(f, 1):
            line = line.strip()
            if not line or line.startswith("#"):
                continue
            head = re.fullmatch(r"\[(\w+) (\d+)x(\d+)\] (\S+?)( =)?", line)
            cell = re.fullmatch(r"([^:]*): (\S+) (\S+)(?: (\S+))?", line)
            if head:
                setting, width, height, path, strip = head.groups()
                groups = (groups if opening else []) + [(setting, int(width), int(height), path, strip)]
                opening = True
            elif cell and groups:
                opening = False
                name, *what = cell.groups(default="")
                for setting, width, height, path, strip in groups:
                    if setting == "graded":
                        for grade in range(3):
                            pictures[f"{path}{int(name) + grade}"] = (setting, width, height, [(*what[:2], str(grade + 1))])
                    else:
                        pictures.setdefault(path if strip else path + name, (setting, width, height, []))[3].append(what)
            else:
                raise Fault(f"Line {number} of tools/art/pictures.txt is neither a group nor a picture: {line}")
    return pictures


def file_of(name):
    """A name beginning with "/" belongs to a module, any other to the shared pictures."""
    return os.path.normpath("modules" + name if name.startswith("/") else "data/images/" + name)


def draw(job):
    """Draws one picture at both scales; runs in a process of its own."""
    name, out = job
    for scale in (1, 2):
        if name in TABLE:
            setting, width, height, cells = TABLE[name]
            b = Brush(width * len(cells), height, scale, COLORS, SYMBOLS)
            for k, cell in enumerate(cells):
                b.ctx.save()
                b.ctx.rectangle(k * width, 0, width, height)
                b.ctx.clip()
                b.ctx.translate(k * width, 0)
                getattr(settings, setting)(b, width, height, *cell)
                b.ctx.restore()
        else:
            width, height, paint, arguments = frames.PICTURES[name]
            b = Brush(width, height, scale, COLORS, SYMBOLS)
            paint(b, *arguments)
        path = os.path.join(out, file_of(name) + ("@2x" if scale == 2 else "") + ".png")
        os.makedirs(os.path.dirname(path), exist_ok=True)
        b.surface.write_to_png(path)


def prepare():
    """What every drawing process needs."""
    global TABLE, COLORS, SYMBOLS
    TABLE, COLORS, SYMBOLS = table(), palette.read(VARIABLES), Symbols(SYMBOLS_FILE)


def fingerprint(files):
    """One text that changes when any of the sources does."""
    h = hashlib.sha256()
    for file in sorted(files):
        with open(file, "rb") as f:
            h.update(hashlib.sha256(f.read()).digest())
    return h.hexdigest()


def run(options):
    began = time.monotonic()
    out = os.path.abspath(options.out)
    if not os.path.exists(SYMBOLS_FILE):
        raise Fault("The symbols are missing: run npm install in the project's folder.")
    sources = [os.path.join(HERE, f) for f in os.listdir(HERE) if f.endswith((".py", ".txt"))]
    print_of_sources = fingerprint(sources + [VARIABLES, SYMBOLS_FILE, *fonts.sources(Fault)])

    stamp = os.path.join(out, STAMP)
    before = {"sources": "", "files": []}
    if os.path.exists(stamp):
        with open(stamp, encoding="utf-8") as f:
            before = json.load(f)
    if before["sources"] == print_of_sources and all(os.path.exists(os.path.join(out, f)) for f in before["files"]):
        print(f"Pictures and fonts are up to date ({len(before['files'])} files).")
        return

    prepare()
    names = sorted({*TABLE, *frames.PICTURES})
    files = [file_of(name) + end for name in names for end in (".png", "@2x.png")]
    files += [background.FILE, *fonts.FILES]
    print(f"Drawing {len(names)} pictures at two scales, the login picture and {len(fonts.FILES)} fonts ...", flush=True)
    with ProcessPoolExecutor(initializer=prepare) as pool:
        others = [pool.submit(background.draw, os.path.join(out, background.FILE)), pool.submit(fonts.make, out)]
        for _ in pool.map(draw, [(name, out) for name in names], chunksize=8):
            pass
        for other in others:
            other.result()

    for old in set(before["files"]) - set(files):
        if os.path.exists(os.path.join(out, old)):
            os.remove(os.path.join(out, old))
    with open(stamp, "w", encoding="utf-8") as f:
        json.dump({"sources": print_of_sources, "files": files}, f, indent=0)
    print(f"{len(files)} files made in {time.monotonic() - began:.1f} s.")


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
    except (Fault, OSError, KeyError) as fault:
        sys.exit(f"Not all pictures were made: {fault.args[0] if isinstance(fault, KeyError) else fault}")


if __name__ == "__main__":
    main()
