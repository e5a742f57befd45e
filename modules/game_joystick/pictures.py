"""The joystick: a pad through which the map shows, and its knob."""
import math

from frames import picture


def ring(b, middle, radius, color, width):
    b.ctx.new_path()
    b.ctx.arc(middle, middle, radius, 0, 2 * math.pi)
    b.paint(color)
    b.ctx.set_line_width(width)
    b.ctx.stroke()


@picture("./images/pad", 150, 150)
def pad(b):
    """With a point for each of the eight directions."""
    b.fill_box(4, 4, 142, 142, "ink", 0.55, 71)
    for radius, color, width in ((70, "ink", 4), (70, "bronze", 1.5), (34, "edge", 1)):
        ring(b, 75, radius, color, width)
    for eighth in range(8):
        b.ctx.save()
        b.ctx.translate(75, 75)
        b.ctx.rotate(eighth * math.pi / 4)
        half, color = (6, "bronze") if eighth % 2 else (9, "title-color")
        b.polygon(((51, -half), (53 + half, 0), (51, half)), color, 0.9)
        b.ctx.restore()


@picture("./images/knob", 52, 52)
def knob(b):
    b.ctx.arc(26, 26, 24, 0, 2 * math.pi)
    b.shade(2, 2, 48, 48, "raised+25", "panel")
    b.ctx.fill()
    for radius, color, width in ((25, "ink", 1.5), (23.5, "gold", 1.5), (13, "edge", 1.5)):
        ring(b, 26, radius, color, width)
