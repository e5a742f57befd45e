"""The bars of kills, the ground behind creatures, the borders of charms, and the map's arrows."""
import math

import cairo

from frames import picture


@picture("./images/bestiary/fill", 8, 12, "good-38")
@picture("./images/bestiary/progressbar-orange-small", 8, 12, "fire-25")
def kills(b, color):
    b.box(0, 0, 8, 12)
    b.shade(0, 0, 8, 12, b.color(color), tuple(part * 0.65 for part in b.color(color)), 0)
    b.ctx.fill()


@picture("./images/bestiary/backdrop", 70, 70)
def backdrop(b):
    b.sunken(0, 0, 70, 70, "raised")
    glow = cairo.RadialGradient(35, 38, 4, 35, 38, 32)
    glow.add_color_stop_rgba(0, *b.color("bronze"), 0.6)
    glow.add_color_stop_rgba(1, *b.color("bronze"), 0)
    b.ctx.set_source(glow)
    b.box(3, 3, 64, 64)
    b.ctx.fill()


@picture("./images/charms/border/backdrop_charmgrade1", 44, 44, 1, "fire-15")
@picture("./images/charms/border/backdrop_charmgrade2", 44, 44, 2, "text-color")
@picture("./images/charms/border/backdrop_charmgrade3", 44, 44, 3, "gold")
def charm_border(b, tier, color):
    """A frame with a pin for each tier."""
    b.line_box(3, 3, 38, 38, "ink", 1, 4, 4)
    b.line_box(4, 4, 36, 36, color, 1, 3, 2)
    for pin in range(tier):
        x = 22 + 9 * (pin - (tier - 1) / 2)
        for reach, paint in ((5, "ink"), (3.5, color)):
            b.polygon(((x - reach, 39), (x, 39 - reach), (x + reach, 39), (x, 39 + reach)), paint)


def arrow(b, eighths):
    b.ctx.translate(7, 7)
    b.ctx.rotate(eighths * math.pi / 4)
    for size, color in ((1.35, "ink"), (1, "text-color")):
        b.polygon([(x * size, y * size) for x, y in ((0, -4.5), (3.8, 3.5), (0, 1.6), (-3.8, 3.5))], color)


for turn, name in enumerate(("n", "ne", "e", "se", "s", "sw", "w", "nw")):
    picture(f"./images/map/{name}", 14, 14, turn)(arrow)
