"""The preview's floor and the arrows that turn the figure."""
import math

from frames import picture


@picture("./images/floor", 64, 64)
def floor(b):
    """Flagstones in two courses, which go on in the next tile."""
    b.fill_box(0, 0, 64, 64, "raised")
    for x, y, shade in ((0, 0, "edge"), (32, 0, "edge+6"), (-16, 32, "edge-8"), (16, 32, "edge+3"), (48, 32, "edge-8")):
        b.fill_box(x + 1, y + 1, 30, 30, shade, 1, 3)
        b.fill_box(x + 3, y + 1, 26, 1, "bronze", 0.45)


@picture("./images/turn_left", 16, 16, -1)
@picture("./images/turn_right", 16, 16, 1)
def turn(b, side):
    b.ctx.translate(8, 8)
    b.ctx.scale(side, 1)
    b.paint("title-color")
    b.ctx.set_line_width(2)
    b.ctx.arc(-0.5, 0.5, 5, 0.35 * math.pi, 1.8 * math.pi)
    b.ctx.stroke()
    b.polygon([(6.5, -6), (6.5, 0.5), (0, 0.5)], "title-color")
