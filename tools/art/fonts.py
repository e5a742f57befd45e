"""Gathers the client's fonts from installed packages and adds the game's own marks to them.

Texts are Windows-1252. Its four unused codes 81, 8D, 8F and 90 show the marks for grades 0 to 3, and the
replacement character U+FFFD is the marker of a stage.
"""
import os

from fontTools.pens.ttGlyphPen import TTGlyphPen
from fontTools.ttLib import TTFont

FOLDER = "/usr/share/fonts/truetype"
# File in data/fonts/ttf -> installed file, whether it gets the marks
FONTS = {
    "text.ttf": ("clear-sans/ClearSans-Regular.ttf", True),
    "text-bold.ttf": ("clear-sans/ClearSans-Bold.ttf", True),
    "heading.ttf": ("vollkorn/Vollkorn-SemiBold.ttf", False),
    "mono.ttf": ("hack/Hack-Regular.ttf", False),
}
FILES = [f"data/fonts/ttf/{name}" for name in FONTS]
GRADES = (0x81, 0x8D, 0x8F, 0x90)
STAGE = 0xFFFD


def sources(fault):
    """The installed files; raises `fault` with one sentence when a package is missing."""
    files = [os.path.join(FOLDER, source) for source, _ in FONTS.values()]
    for file in files:
        if not os.path.exists(file):
            raise fault(f"The font {os.path.basename(file)} is not installed: see tools/packages.txt.")
    return files


def polygon(pen, points):
    pen.moveTo(points[0])
    for p in points[1:]:
        pen.lineTo(p)
    pen.closePath()


def bar(pen, x, bottom, width, height):
    polygon(pen, ((x, bottom), (x, bottom + height), (x + width, bottom + height), (x + width, bottom)))


def grade_mark(pen, em, grade):
    """Three steps, the reached ones tall."""
    for step in range(3):
        bar(pen, em * (0.06 + 0.19 * step), 0, em * 0.13, em * ((0.3 + 0.19 * step) if step < grade else 0.09))


def stage_mark(pen, em):
    middle, r = (em * 0.3, em * 0.34), em * 0.24
    polygon(pen, ((middle[0] - r, middle[1]), (middle[0], middle[1] + r),
                  (middle[0] + r, middle[1]), (middle[0], middle[1] - r)))


def add_marks(font):
    em = font["head"].unitsPerEm
    for table in ("hdmx", "LTSH", "VDMX"):  # measures of the old glyphs only
        if table in font:
            del font[table]
    marks = {code: (f"grade{k}", lambda pen, k=k: grade_mark(pen, em, k)) for k, code in enumerate(GRADES)}
    marks[STAGE] = ("stage", lambda pen: stage_mark(pen, em))
    for code, (name, draw) in marks.items():
        pen = TTGlyphPen(None)
        draw(pen)
        font["glyf"][name] = pen.glyph()
        font["hmtx"][name] = (round(em * 0.64), round(em * 0.06))
        for cmap in font["cmap"].tables:
            if cmap.isUnicode():
                cmap.cmap[code] = name


def make(out):
    for name, (source, marked) in FONTS.items():
        font = TTFont(os.path.join(FOLDER, source), recalcTimestamp=False)
        if marked:
            add_marks(font)
        path = os.path.join(out, "data", "fonts", "ttf", name)
        os.makedirs(os.path.dirname(path), exist_ok=True)
        font.save(path)
