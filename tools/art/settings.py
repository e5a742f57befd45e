"""The settings in which the table of pictures shows its symbols. Each draws one cell at the origin."""
import math

from cairo import OPERATOR_ATOP

from frames import plate
from palette import darker, lighter, mix


def mark(b, w, h, symbol, color, sign=""):
    """A tiny sign on any ground: flat, bold, with a dark outline."""
    b.symbol(symbol, 0, 0, w, h, color, stroke=0.75, bold=0.35, flat=True)
    if sign:
        SIGNS[sign](b, w, h)


def darkmark(b, w, h, symbol, color, sign=""):
    """A mark so dark that only a light outline sets it off."""
    b.symbol(symbol, 0, 0, w, h, color, stroke=0.75, bold=0.35, flat=True, rim="text-dim")


def half(b, w, h):
    """The right half of what is there turns white."""
    b.ctx.save()
    b.ctx.set_operator(OPERATOR_ATOP)
    b.fill_box(w / 2, 0, w / 2, h * 0.92, "text-color", 0.9)
    b.ctx.restore()


def stroke(b, points, color):
    for width, paint in ((3, "ink"), (1.4, color)):
        b.ctx.new_path()
        for p in points:
            b.ctx.line_to(*p)
        b.paint(paint)
        b.ctx.set_line_width(width)
        b.ctx.stroke()


SIGNS = {
    "half": half,
    "tick": lambda b, w, h: stroke(b, ((w - 6, h - 4), (w - 4, h - 2), (w - 0.5, h - 7)), "text-color"),
    "bar": lambda b, w, h: stroke(b, ((1, h - 1), (w - 1, 1)), "text-color"),
}


def icon(b, w, h, symbol, color, sign=""):
    """A symbol alone, for a widget that has a face of its own."""
    edge = max(1, round(h / 10))
    b.symbol(symbol, edge, edge + 0.5, w - 2 * edge, h - 2 * edge, "ink", alpha=0.55, flat=True)
    b.symbol(symbol, edge, edge - 0.5, w - 2 * edge, h - 2 * edge, color)
    if sign:
        SIGNS[sign](b, w, h)


def toggle(b, w, h, symbol, color, sign=""):
    """A button of the toolbar: off above, pressed in and lit below."""
    for state, paint in (("normal", color), ("on", lighter(b.color(color), 0.25))):
        plate(b, w, h // 2, state)
        b.symbol(symbol, 3, 3, w - 6, h // 2 - 6, paint)
        b.ctx.translate(0, h // 2)


def tile(b, w, h, symbol, color, sign=""):
    """A small painting: a glowing ground of the symbol's colour in a thin frame."""
    color = b.color(color)
    deep = darker(mix(color, b.color("ground"), 0.35), 0.35)
    b.fill_box(0, 0, w, h, "ink")
    b.shade(1, 1, w - 2, h - 2, mix(deep, color, 0.32), darker(deep, 0.55))
    b.ctx.rectangle(1, 1, w - 2, h - 2)
    b.ctx.fill()
    b.rim(1, 1, w - 2, h - 2, mix(color, b.color("text-color"), 0.25), darker(color, 0.7))
    edge = max(2, round(w * 0.1))
    line = 1 if w < 40 else 1.5
    b.symbol(symbol, edge, edge, w - 2 * edge, h - 2 * edge, lighter(color, 0.5), stroke=line * 0.8)


def graded(b, w, h, symbol, color, sign="1"):
    """A painting with one to three pins for its grade."""
    tile(b, w, h, symbol, color)
    for k in range(int(sign)):
        x, y = w - 8 - 8 * k, h - 8
        for radius, paint in ((4, "ink"), (3, "gold")):
            b.ctx.arc(x, y, radius, 0, 2 * math.pi)
            b.paint(paint)
            b.ctx.fill()


def ghost(b, w, h, symbol, color, sign=""):
    """An empty place that shows what belongs there."""
    b.sunken(0, 0, w, h, "ground", 2)
    edge = round(w * 0.17)
    b.symbol(symbol, edge, edge + 1, w - 2 * edge, h - 2 * edge, "ink", flat=True)
    b.symbol(symbol, edge, edge, w - 2 * edge, h - 2 * edge, color, alpha=0.9)


def seal(b, w, h, symbol, color, sign=""):
    """The program's own emblem."""
    b.raised(0, 0, w, h, mix(b.color("panel"), b.color("health"), 0.35), 7)
    b.line_box(1, 1, w - 2, h - 2, "bronze", 1, 6)
    b.symbol(symbol, 4, 4, w - 8, h - 8, color, stroke=0.8)
