"""What shaders lay over the map: pictures without an edge, which repeat in both directions."""
import math
import random

import cairo

from frames import picture


def everywhere(b, x, y, radius, light):
    """A soft spot, also where it reaches over an edge and comes in at the other side."""
    for dx in (-b.width, 0, b.width):
        for dy in (-b.height, 0, b.height):
            if abs(x + dx - b.width / 2) > b.width / 2 + radius or abs(y + dy - b.height / 2) > b.height / 2 + radius:
                continue
            spot = cairo.RadialGradient(x + dx, y + dy, 0, x + dx, y + dy, radius)
            for place in range(6):
                spot.add_color_stop_rgba(place / 5, 1, 1, 1, light * (0.5 + 0.5 * math.cos(math.pi * place / 5)))
            b.ctx.set_source(spot)
            b.ctx.arc(x + dx, y + dy, radius, 0, 2 * math.pi)
            b.ctx.fill()


def black(b):
    b.ctx.set_source_rgb(0, 0, 0)
    b.ctx.paint()


@picture("./images/clouds", 256, 256)
def clouds(b):
    black(b)
    chance = random.Random(5)
    for radius, light, count in ((110, 0.22, 14), (60, 0.16, 36), (28, 0.10, 90), (12, 0.07, 160)):
        for _ in range(count):
            everywhere(b, chance.uniform(0, b.width), chance.uniform(0, b.height), radius * chance.uniform(0.7, 1.2),
                       light)


@picture("./images/snow", 256, 256)
def snow(b):
    black(b)
    chance = random.Random(9)
    for _ in range(90):
        everywhere(b, chance.uniform(0, b.width), chance.uniform(0, b.height), chance.uniform(1.2, 3.4),
                   chance.uniform(0.5, 1))
