"""The vocations' cards: a figure on a hill, before a sky in the vocation's colour."""
import math

import cairo

from frames import picture, plate
from palette import darker, lighter, mix

WIDTH, HEIGHT = 172, 277
PITCH = WIDTH + 8  # from card to card
SUN_X, SUN_Y = WIDTH / 2, 112


def sky(b, color):
    glow = cairo.RadialGradient(SUN_X, SUN_Y, 8, SUN_X, SUN_Y, 165)
    for stop, shade in ((0, mix(color, b.color("ground"), 0.2)), (0.5, darker(color, 0.62)), (1, darker(color, 0.88))):
        glow.add_color_stop_rgb(stop, *shade[:3])
    b.ctx.set_source(glow)
    b.ctx.paint()
    for ray in range(16):
        edges = [(ray + side) * math.pi / 8 for side in (-0.2, 0.2)]
        ends = [(SUN_X + 260 * math.cos(angle), SUN_Y + 260 * math.sin(angle)) for angle in edges]
        b.polygon([(SUN_X, SUN_Y)] + ends, lighter(color, 0.3), 0.06)
    for radius, line in ((72, 1.5), (77, 0.7)):
        b.ctx.arc(SUN_X, SUN_Y, radius, 0, 2 * math.pi)
        b.paint(lighter(color, 0.4), 0.35)
        b.ctx.set_line_width(line)
        b.ctx.stroke()


def ridge(b, top, swing, phase, color):
    line = [(x, top + swing * math.sin(x / 27 + phase) + swing / 3 * math.sin(x / 9 + 3 * phase)) for x in range(WIDTH + 1)]
    b.polygon(line + [(WIDTH, HEIGHT), (0, HEIGHT)], color)


@picture("./assets/images/card_knight", WIDTH, HEIGHT, "mounted-knight", "health", 0)
@picture("./assets/images/card_sorcerer", WIDTH, HEIGHT, "wizard-face", "energy", 1)
@picture("./assets/images/card_druid", WIDTH, HEIGHT, "holy-oak", "earth", 2)
@picture("./assets/images/card_paladin", WIDTH, HEIGHT, "bowman", "mana", 3)
@picture("./assets/images/card_monk", WIDTH, HEIGHT, "meditation", "experience", 4)
def card(b, symbol, color, place):
    """The hills run on from one card into the next."""
    color = b.color(color)
    sky(b, color)
    ridge(b, 186, 9, place * PITCH / 27, darker(color, 0.74))
    ridge(b, 206, 6, place * PITCH / 27 + 2, darker(color, 0.86))
    b.symbol(symbol, SUN_X - 58, SUN_Y - 58, 116, 116, lighter(color, 0.62), stroke=2)
    b.line_box(0, 0, WIDTH, HEIGHT, "ink")
    b.line_box(1, 1, WIDTH - 2, HEIGHT - 2, mix(color, b.color("bronze"), 0.6), 0.7)


@picture("./assets/images/highlight", 24, 24)
def highlight(b):
    for inset, alpha in enumerate((1, 0.75, 0.3, 0.16, 0.07)):
        b.line_box(inset, inset, 24 - 2 * inset, 24 - 2 * inset, "gold", alpha)


@picture("./assets/images/button_startplaying_idle", WIDTH, 30)
def start_button(b):
    plate(b, WIDTH, 30, "normal", "mana-62")
