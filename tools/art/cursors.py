"""Cursors, and the crosshair over the map."""
import math

import cairo

from frames import picture
from palette import mix


@picture("game/crosshair/default", 32, 32, False, False)
@picture("game/crosshair/full", 32, 32, True, False)
@picture("game/crosshair/animation", 32, 32, False, True)
def crosshair(b, full, rays):
    for color, line, alpha in (("ink", 4, 0.55), ("text-color", 2, 0.95)):
        b.paint(color, alpha)
        b.ctx.set_line_width(line)
        if full:
            b.ctx.rectangle(2, 2, 28, 28)
        else:
            for x, y, dx, dy in ((2, 2, 8, 8), (30, 2, -8, 8), (2, 30, 8, -8), (30, 30, -8, -8)):
                b.ctx.move_to(x + dx, y)
                b.ctx.line_to(x, y)
                b.ctx.line_to(x, y + dy)
        if rays:
            for x, y, dx, dy in ((16, 4, 0, 6), (16, 28, 0, -6), (4, 16, 6, 0), (28, 16, -6, 0)):
                b.ctx.move_to(x, y)
                b.ctx.line_to(x + dx, y + dy)
        b.ctx.stroke()


def outlined(b, points, color="text-color"):
    b.ctx.new_path()
    for p in points:
        b.ctx.line_to(*p)
    b.ctx.close_path()
    b.ctx.set_line_join(cairo.LINE_JOIN_ROUND)
    b.paint("ink")
    b.ctx.set_line_width(3)
    b.ctx.stroke_preserve()
    b.paint(color)
    b.ctx.fill()


@picture("../cursors/vertical", 32, 32, 1)
@picture("../cursors/horizontal", 32, 32, 0)
def resize_cursor(b, quarter):
    b.ctx.translate(16, 16)
    b.ctx.rotate(quarter * math.pi / 2)
    outlined(b, ((-12, 0), (-6, -6), (-6, -2), (6, -2), (6, -6), (12, 0), (6, 6), (6, 2), (-6, 2), (-6, 6)))


@picture("../cursors/pointerbutton", 32 * 4, 32)
def pointer_cursor(b):
    """A hand's arrow whose tip glows: four frames."""
    for k, glow in enumerate((0, 0.35, 0.7, 0.35)):
        b.ctx.save()
        b.ctx.translate(32 * k, 0)
        outlined(b, ((3, 3), (3, 22), (8, 17.5), (11.5, 25), (15, 23.5), (11.5, 16), (18, 16)),
                 mix(b.color("text-color"), b.color("gold"), glow))
        b.ctx.restore()


@picture("../cursors/target", 32, 32)
def target_cursor(b):
    for color, line in (("ink", 4), ("danger", 2)):
        b.paint(color)
        b.ctx.set_line_width(line)
        b.ctx.new_path()
        b.ctx.arc(16, 16, 9, 0, 2 * math.pi)
        for x, y, dx, dy in ((16, 1, 0, 9), (16, 31, 0, -9), (1, 16, 9, 0), (31, 16, -9, 0)):
            b.ctx.move_to(x, y)
            b.ctx.line_to(x + dx, y + dy)
        b.ctx.stroke()
    b.fill_box(15, 15, 2, 2, "text-color")
