"""What stands beside the minimap: the rose of directions, the hour of the day, the floors."""
import math

import cairo

from frames import picture
from palette import mix


@picture("game/minimap/rose", 51, 51)
def rose(b):
    """A ring with a point for each direction; the sky shows through it."""
    c = b.ctx
    c.arc(25.5, 25.5, 25, 0, 2 * math.pi)
    b.shade(0, 0, 51, 51, "raised+12", "panel-10")
    c.fill()
    for quarter in range(8):
        c.save()
        c.translate(25.5, 25.5)
        c.rotate(quarter * math.pi / 4)
        long = quarter % 2 == 0
        b.polygon(((16, -4.5), (24.5 if long else 22.5, 0), (16, 4.5)), "bronze" if long else "edge")
        c.restore()
    for radius, color in ((25, "ink"), (24, "edge"), (16.2, "ink")):
        c.arc(25.5, 25.5, radius, 0, 2 * math.pi)
        b.paint(color)
        c.set_line_width(1)
        c.stroke()
    c.set_operator(cairo.OPERATOR_CLEAR)
    c.arc(25.5, 25.5, 15.5, 0, 2 * math.pi)
    c.fill()
    c.set_operator(cairo.OPERATOR_OVER)


@picture("game/minimap/rose-lit", 11, 11)
def rose_lit(b):
    """Lies over the point under the mouse."""
    b.fill_box(0, 0, 11, 11, "gold", 0.35, 5.5)


@picture("game/minimap/zoom-in", 14, 14, True)
@picture("game/minimap/zoom-out", 14, 14, False)
def zoom_sign(b, more):
    for grow, color in ((1, "ink"), (0, "text-color")):
        b.fill_box(3 - grow, 6 - grow, 8 + 2 * grow, 2 + 2 * grow, color)
        if more:
            b.fill_box(6 - grow, 3 - grow, 2 + 2 * grow, 8 + 2 * grow, color)
    b.fill_box(3, 6, 8, 2, "text-color")


# The sky's colours at the zenith and at the horizon, by the hour
SKY = ((0, "mana-80", "mana-68"), (4.5, "mana-72", "death-45"), (6, "mana-35", "fire"), (7.5, "mana", "warning-5"),
       (12, "mana+12", "ice+15"), (16.5, "mana", "ice"), (18, "mana-45", "fire-10"), (19.5, "mana-70", "death-40"),
       (24, "mana-80", "mana-68"))


@picture("game/minimap/day", 124, 31)
def day(b):
    """The sky of a whole day. Its part that begins at midnight has the sky of midnight in its middle."""
    for x in range(124):
        hour = (x - 15) % 124 * 24 / 124
        k = next(k for k in range(len(SKY) - 1) if SKY[k][0] <= hour <= SKY[k + 1][0])
        (start, *before), (end, *after) = SKY[k], SKY[k + 1]
        top, low = (mix(b.color(x1), b.color(x2), (hour - start) / (end - start)) for x1, x2 in zip(before, after))
        g = cairo.LinearGradient(0, 0, 0, 31)
        g.add_color_stop_rgb(0, *top)
        g.add_color_stop_rgb(1, *low)
        b.ctx.set_source(g)
        b.ctx.rectangle(x, 0, 1, 31)
        b.ctx.fill()
    for x, y in ((2, 9), (7, 17), (22, 6), (27, 14), (24, 21), (5, 23), (112, 8), (118, 18), (121, 5)):
        b.fill_box(x, y, 1, 1, "text-color", 0.8)
    for x, color, glow in ((15.5, "text-color", 0.12), (77.5, "holy", 0.25)):
        for radius, alpha in ((8, glow), (5, 1)):
            b.ctx.arc(x, 13, radius, 0, 2 * math.pi)
            b.paint(color, alpha)
            b.ctx.fill()
    b.ctx.arc(17.5, 11.5, 4.2, 0, 2 * math.pi)  # the moon is a crescent
    b.paint("mana-78")
    b.ctx.fill()
    for k in range(31):  # hills, which meet themselves at the ends
        height = 5 + 2 * math.sin(k * 2 * math.pi * 3 / 31) + 1.2 * math.sin(k * 2 * math.pi * 5 / 31)
        b.fill_box(4 * k, 31 - height, 4, height, "ink", 0.85)


@picture("game/minimap/floors", 14 * 16, 67)
def floors(b):
    """The floors above each other, one picture for each that is shown. The eighth is the ground."""
    for shown in range(16):
        for floor in range(16):
            y = 1 + 4 * floor
            color = "gold" if floor == shown else "good-30" if floor == 7 else "mana-30" if floor < 7 else "edge"
            b.fill_box(14 * shown + 2, y, 10, 3, "ink", 0.8)
            b.fill_box(14 * shown + 3, y, 8, 2, color, 1 if floor == shown else 0.75)
