"""Effects that are pictures. The catalogue shrinks them to their size on the map."""
import math

from frames import picture


def ring(b, x, y, radius, color, line, alpha=1.0):
    b.paint(color, alpha)
    b.ctx.set_line_width(line)
    b.ctx.new_path()
    b.ctx.arc(x, y, radius, 0, 2 * math.pi)
    b.ctx.stroke()


def around(x, y, radius, turn):
    return x + radius * math.sin(2 * math.pi * turn), y - radius * math.cos(2 * math.pi * turn)


@picture("game/effects/rune_circle", 64, 32)
def rune_circle(b):
    b.ctx.scale(1, 0.5)
    ring(b, 32, 32, 28, "energy", 7, 0.35)
    ring(b, 32, 32, 28, "energy+40", 3)
    for corner in range(6):
        b.ctx.move_to(*around(32, 32, 27, corner / 6))
        b.ctx.line_to(*around(32, 32, 27, (corner + 2) / 6))
    b.ctx.set_line_width(2)
    b.ctx.stroke()


@picture("game/effects/halo", 32, 16)
def halo(b):
    b.ctx.scale(1, 0.5)
    ring(b, 16, 16, 12, "gold", 8, 0.4)
    ring(b, 16, 16, 12, "holy+30", 4)


@picture("game/effects/star", 32, 32)
def star(b):
    for size, color, alpha in ((16, "gold", 0.6), (13, "holy", 1), (7, "holy+70", 1)):
        b.polygon([around(16, 16, size * (0.36 if point % 2 else 1), point / 8) for point in range(8)], color, alpha)
