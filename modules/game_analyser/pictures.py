"""The gauge with its arrow, and the time axes of the graphs."""
import cairo

from frames import picture


@picture("./images/gauge", 149, 14, "danger", "good")
@picture("./images/gauge-costs", 149, 14, "good", "danger")
def gauge(b, below, above):
    """The target lies in its middle."""
    b.fill_box(2, 5, 145, 8, "ink", 1, 2)
    scale = cairo.LinearGradient(3, 0, 146, 0)
    for place, color in ((0, below), (0.5, "warning"), (1, above)):
        scale.add_color_stop_rgba(place, *b.color(color), 0.85)
    b.ctx.set_source(scale)
    b.box(3, 6, 143, 6, 1)
    b.ctx.fill()
    for x in (38, 110):
        b.fill_box(x, 9, 1, 3, "ink", 0.6)
    b.fill_box(74, 6, 1, 6, "ink")


@picture("./images/arrow", 7, 9)
def arrow(b):
    b.polygon(((-0.8, 0), (7.8, 0), (3.5, 9)), "ink")
    b.polygon(((0.5, 0.5), (6.5, 0.5), (3.5, 7)), "text-color")


@picture("game/analyzer/graphDpsHorizontal", 143, 4, 4, "edge")
@picture("game/analyzer/graphHorizontal", 143, 4, 6, "bronze")
def axis(b, parts, color):
    b.fill_box(0, 0, 143, 1, color)
    for mark in range(parts + 1):
        b.fill_box(round(142 * mark / parts), 0, 1, 4, color)
