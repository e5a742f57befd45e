"""The ring around the character: its arcs, a monk's marks, and the bar of condition icons.

What the client colours is drawn in white. All arcs are parts of circles around the character, who stands NEAR pixels
from the inner edge of their pictures.
"""
import math

import cairo

from frames import picture

THIN, BROAD, NEAR = 60, 200, 90
SPAN = math.radians(40)  # to each side of an arc's middle
WHITE = (1, 1, 1)
WIDE, OUTER, INNER = (142, 13), (145, 7.5), (138, 7.5)  # radius and width of a band
ANGLES = {"right": 0, "bottom": 90, "left": 180, "top": 270}


def face(b, side):
    """Moves the origin to the character and turns the x axis towards the picture."""
    b.ctx.translate(b.width / 2, b.height / 2)
    b.ctx.rotate(math.radians(ANGLES[side]))
    b.ctx.translate(-NEAR - min(b.width, b.height) / 2, 0)


def stroke(b, radius, width):
    b.ctx.arc(0, 0, radius, -SPAN, SPAN)
    b.ctx.set_line_cap(cairo.LINE_CAP_ROUND)
    b.ctx.set_line_width(width)
    b.ctx.stroke()


def band(b, side, shape, is_full):
    radius, width = shape
    face(b, side)
    b.paint("ink")
    stroke(b, radius, width)
    if is_full:
        shine = cairo.RadialGradient(0, 0, radius - width / 2, 0, 0, radius + width / 2)
        for place, light in ((0, 0.7), (0.45, 1), (0.7, 1), (1, 0.8)):
            shine.add_color_stop_rgb(place, light, light, light)
        b.ctx.set_source(shine)
        stroke(b, radius, width - 2.5)
    else:
        b.paint("bronze")
        stroke(b, radius, width - 2)
        b.ctx.set_operator(cairo.OPERATOR_SOURCE)
        b.paint("ink", 0.7)
        stroke(b, radius, width - 3.5)
        b.ctx.set_operator(cairo.OPERATOR_OVER)


for state in ("empty", "full"):
    for name, size, side, shape in (("left", (THIN, BROAD), "left", WIDE),
                                    ("right", (THIN, BROAD), "right", WIDE),
                                    ("right_tiny", (THIN, BROAD), "right", OUTER),
                                    ("right_extra", (52, BROAD - 14), "right", INNER),
                                    ("top", (BROAD, THIN), "top", WIDE),
                                    ("bottom", (BROAD, THIN), "bottom", WIDE)):
        picture(f"game/healthcircle/{name}_{state}", *size, side, shape, state == "full")(band)


# A monk's marks stand inside the health arc; the first slot is the lowest.

SERENE = (106, 0, 8)


def slot_place(number):
    angle = math.radians((number - 3) * 8)
    return 125 * math.cos(angle), 125 * math.sin(angle), 6.5


def disc(b, place, inset, color, alpha=1.0):
    x, y, radius = place
    b.ctx.arc(x, y, radius - inset, 0, 2 * math.pi)
    b.paint(color, alpha)
    b.ctx.fill()


@picture("game/healthcircle/left/default-background-monk", THIN, BROAD)
def monk_background(b):
    band(b, "left", WIDE, False)
    for place in [SERENE] + [slot_place(number) for number in range(1, 6)]:
        for inset, color in ((0, "ink"), (1, "bronze"), (1.8, "ink")):
            disc(b, place, inset, color)


def monk_light(b, place):
    face(b, "left")
    disc(b, place, -2, WHITE, 0.35)
    disc(b, place, 0, "ink")
    disc(b, place, 1.1, WHITE)


picture("game/healthcircle/left/default-circle-monk", THIN, BROAD, SERENE)(monk_light)
for slot in range(1, 6):
    picture(f"game/healthcircle/left/default-slot-{slot}-monk", THIN, BROAD, slot_place(slot))(monk_light)


@picture("./images/icon-bar", 24, 30)
def icon_bar(b):
    b.fill_box(0, 0, 24, 30, "ink", 0.8, 12)
    b.line_box(0, 0, 24, 30, "bronze", 0.8, 12)


@picture("./images/icon-bar-top", 24, 10, 6)
@picture("./images/icon-bar-bottom", 24, 10, 4)
def cap(b, y):
    b.polygon([(12, y - 2.5), (14.5, y), (12, y + 2.5), (9.5, y)], "gold", 0.85)
