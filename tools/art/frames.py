"""Frames, bars, slots and every other picture that is no symbol.

A nine-slice frame keeps its corners; the styles say how wide they are. Several states of one thing stand
below each other in one picture, always in the order of STATES.
"""
import math

import cairo

from palette import darker, lighter, mix, rgb

STATES = ("normal", "hover", "pressed", "disabled", "on")
PICTURES = {}


def picture(name, width, height, *arguments):
    """Registers a drawing function for a picture, with further arguments for it."""
    def register(draw):
        PICTURES[name] = (width, height, draw, arguments)
        return draw
    return register


def each_state(b, height, draw):
    for k, state in enumerate(STATES):
        b.ctx.save()
        b.ctx.rectangle(0, k * height, b.width, height)
        b.ctx.clip()
        b.ctx.translate(0, k * height)
        draw(state)
        b.ctx.restore()


# Windows and panels

@picture("ui/window", 32, 48, 25)
@picture("ui/miniwindow", 24, 32, 17)
def window(b, title):
    """A window with its title bar; corners 6 wide, title and line above the content."""
    w, h = b.width, b.height
    radius = 4 if title > 20 else 3
    b.fill_box(0, 0, w, h, "ink", 1, radius)
    b.line_box(1, 1, w - 2, h - 2, "bronze-25" if title > 20 else "edge", 1, radius - 1)
    b.fill_box(2, 2, w - 4, h - 4, "panel", 1, radius - 2)
    b.shade(0, 2, 1, title - 2, "raised+5", "panel+2", 0)
    b.box(2, 2, w - 4, title - 2, radius - 2)
    b.ctx.fill()
    b.fill_box(3, 2, w - 6, 1, "bronze", 0.55)
    b.fill_box(2, title, w - 4, 1, "ink")
    b.fill_box(2, title + 1, w - 4, 1, "edge", 0.35)


@picture("ui/panel", 16, 16)
def panel(b):
    b.sunken(0, 0, b.width, b.height, "ground", 2)


@picture("ui/card", 16, 16)
def card(b):
    """A group of things on a panel: barely raised."""
    b.fill_box(0, 0, 16, 16, "ink", 0.8, 2)
    b.fill_box(1, 1, 14, 14, "panel+3", 1, 1)
    b.fill_box(1, 1, 14, 1, "edge", 0.6)


@picture("ui/menu", 16, 16)
def menu(b):
    b.fill_box(0, 0, 16, 16, "ink", 1, 3)
    b.line_box(1, 1, 14, 14, "bronze-25", 1, 2)
    b.fill_box(2, 2, 12, 12, "panel-10", 1, 1)


@picture("ui/3pixel_frame_borderimage", 32, 32)
def frame(b):
    b.line_box(0, 0, 32, 32, "ink")
    b.line_box(1, 1, 30, 30, "edge")
    b.line_box(2, 2, 28, 28, "ink")


@picture("ui/background_dark", 32, 32, "ground")
@picture("ui/actionbar/actionbar_background-light", 32, 32, "raised-25")
def ground(b, color):
    """A ground to be tiled: nearly plain, with the faintest weave."""
    b.fill_box(0, 0, 32, 32, color)
    for k in range(-32, 32, 4):
        b.ctx.move_to(k, 0)
        b.ctx.line_to(k + 32, 32)
    b.paint("text-color", 0.014)
    b.ctx.set_line_width(1.4)
    b.ctx.stroke()


# Controls

def plate(b, w, h, state, face="raised", radius=3):
    if state in ("pressed", "on"):
        base = b.color(face)
        b.sunken(0, 0, w, h, mix(base, b.color("ground"), 0.6) if state == "pressed" else
                 mix(b.color("ground"), b.color("gold"), 0.18), radius, "bronze" if state == "on" else None)
    elif state == "disabled":
        b.fill_box(0, 0, w, h, "ink", 0.8, radius)
        b.fill_box(1, 1, w - 2, h - 2, mix(b.color(face), b.color("panel"), 0.75), 1, radius - 1)
    else:
        b.raised(0, 0, w, h, lighter(b.color(face), 0.08) if state == "hover" else face, radius,
                 "bronze" if state == "hover" else None)


@picture("ui/button", 24, 22 * 5, "raised")
@picture("ui/button-gold", 24, 22 * 5, "bronze-45")
@picture("ui/button-blue", 24, 22 * 5, "mana-62")
def button(b, face):
    each_state(b, 22, lambda state: plate(b, 24, 22, state, face))


@picture("ui/button-blue-qt", 108, 20, "mana-62")
@picture("options/blue_large", 108, 60, "mana-62")
@picture("options/store_large", 108, 60, "bronze-45")
def large_button(b, face):
    """A wide button; where there is room, pressed and under the mouse below it."""
    for state in ("normal", "pressed", "hover")[:b.height // 20]:
        plate(b, 108, 20, state, face)
        b.ctx.translate(0, 20)


def arrow(b, x, y, size, direction, color, alpha=1.0):
    """A triangle in a box of the given size; direction in quarter turns from right, clockwise."""
    c = b.ctx
    c.save()
    c.translate(x + size / 2, y + size / 2)
    c.rotate(direction * math.pi / 2)
    r = size / 2
    b.polygon(((-r * 0.45, -r), (r * 0.55, 0), (-r * 0.45, r)), color, alpha)
    c.restore()


@picture("ui/icon-arrow7x7-right", 7, 7, 0)
@picture("ui/icon-arrow7x7-down", 7, 7, 1)
def small_arrow(b, direction):
    arrow(b, 0, 0, 7, direction, "text-color")


@picture("ui/combobox", 32, 22 * 5)
def combobox(b):
    """A button with an arrow in its right 20 px."""
    def draw(state):
        plate(b, 32, 22, "pressed" if state == "on" else state, "raised-15")
        b.fill_box(13, 4, 1, 14, "ink", 0.6)
        b.fill_box(14, 4, 1, 14, "edge", 0.5)
        arrow(b, 19, 8, 7, 3 if state == "on" else 1,
              {"disabled": "text-disabled", "normal": "text-dim"}.get(state, "gold"))
    each_state(b, 22, draw)


@picture("ui/textedit", 16, 22 * 2)
def textedit(b):
    """A field to write in; below, the one that has the focus."""
    b.sunken(0, 0, 16, 22, "ground", 2)
    b.ctx.translate(0, 22)
    b.sunken(0, 0, 16, 22, "ground", 2, "bronze+10")


@picture("ui/checkbox", 14, 14 * 5, False)
@picture("ui/radio", 14, 14 * 5, True)
def checkbox(b, round_one):
    """Off, off under the mouse, on, on under the mouse, off and disabled."""
    for k, (color, checked) in enumerate((("edge", 0), ("bronze", 0), ("bronze", 1), ("gold", 1), ("edge-40", 0))):
        y = 14 * k
        radius = 6 if round_one else 2
        b.fill_box(1, y + 1, 12, 12, "ink", 1, radius)
        b.fill_box(2, y + 2, 10, 10, "ground", 1, radius - 1)
        b.line_box(1, y + 1, 12, 12, color, 1, radius)
        if checked and round_one:
            b.fill_box(4, y + 4, 6, 6, "gold", 1, 3)
        elif checked:
            b.ctx.move_to(3.8, y + 7.2)
            b.ctx.line_to(6.2, y + 9.6)
            b.ctx.line_to(10.4, y + 4.4)
            b.paint("gold" if k == 2 else "gold+30")
            b.ctx.set_line_width(2)
            b.ctx.stroke()


@picture("ui/tab", 24, 22 * 5)
def tab(b):
    """A tab that stands on the line of its content; its row "on" asks for attention."""
    def draw(state):
        lit = state == "pressed"  # the chosen tab
        top = 0 if lit else 2
        face = b.color("panel+6") if lit else b.color("ground" if state != "hover" else "panel+4")
        b.fill_box(0, top, 24, 26, "ink", 1, 3)
        b.fill_box(1, top + 1, 22, 25, "edge", 0.9 if lit else 0.5, 2)
        b.fill_box(2, top + 2, 20, 24, face, 1, 1)
        if lit or state == "on":
            b.fill_box(2, top + 1, 20, 2, "gold" if lit else "danger", 1, 1)
    each_state(b, 22, draw)


# Scroll bars: a track, a slider, four arrow buttons

@picture("ui/scroll-track", 12, 12)
def scroll_track(b):
    b.fill_box(0, 0, 12, 12, "ink", 0.9, 2)
    b.fill_box(1, 1, 10, 10, "ground-15", 1, 1)


@picture("ui/scroll-slider", 12, 13 * 3)
def scroll_slider(b):
    """Normal, under the mouse, pressed."""
    for k, face in enumerate(("edge-10", "bronze-20", "bronze")):
        b.raised(1, 13 * k, 10, 13, face, 3)


@picture("ui/scroll-buttons", 12 * 4, 12 * 4)
def scroll_buttons(b):
    """Up, down, left, right; normal, under the mouse, pressed, disabled."""
    for row, (face, color) in enumerate((("raised", "text-dim"), ("edge", "text-color"),
                                         ("panel", "gold"), ("panel", "text-disabled"))):
        for column, direction in enumerate((3, 1, 2, 0)):
            b.raised(12 * column, 12 * row, 12, 12, face, 2)
            arrow(b, 12 * column + 3, 12 * row + 3, 6, direction, color)


@picture("ui/spin-buttons", 14 * 2, 9 * 4)
def spin_buttons(b):
    """Up, down; normal, under the mouse, pressed, disabled."""
    for row, (face, color) in enumerate((("raised", "text-dim"), ("edge", "text-color"),
                                         ("panel", "gold"), ("panel", "edge"))):
        for column, direction in enumerate((3, 1)):
            b.raised(14 * column, 9 * row, 14, 9, face, 1)
            arrow(b, 14 * column + 4.5, 9 * row + 2, 5, direction, color)


@picture("ui/window-buttons", 12 * 8, 12 * 3)
def window_buttons(b):
    """Buttons of title bars: close, minimise, restore, lock, unlock, menu, filter, new window."""
    signs = ("cross", "minimise", "restore", "padlock-open", "plain-padlock", "menu", "funnel", "new")
    for row, (face, color) in enumerate((("panel+6", "text-dim"), ("edge", "text-color"), ("ground", "gold"))):
        for column, sign in enumerate(signs):
            b.ctx.save()
            b.ctx.translate(12 * column, 12 * row)
            b.raised(0, 0, 12, 12, face, 2)
            paint = "danger" if sign == "cross" and row else "gold" if sign == "plain-padlock" else color
            if sign == "cross":
                for x in (3.5, 8.5):
                    b.ctx.move_to(x, 3.5)
                    b.ctx.line_to(12 - x, 8.5)
                b.paint(paint)
                b.ctx.set_line_width(1.5)
                b.ctx.stroke()
            elif sign in ("minimise", "restore"):
                arrow(b, 3, 3, 6, 3 if sign == "minimise" else 1, paint)
            elif sign == "menu":
                for y in (3, 5, 7):
                    b.fill_box(3, y, 6, 1, paint)
            elif sign == "new":
                b.fill_box(3, 5, 6, 2, paint)
                b.fill_box(5, 3, 2, 6, paint)
            else:
                b.symbol(sign, 2, 2, 8, 8, paint, flat=True)
            b.ctx.restore()


@picture("ui/separator-horizontal", 4, 2, 4, 1)
@picture("ui/separator-vertical", 2, 4, 1, 4)
def separator(b, w, h):
    b.fill_box(0, 0, w, h, "ink")
    b.fill_box(b.width - w, b.height - h, w, h, "edge", 0.6)


@picture("ui/grip", 24, 4)
def grip(b):
    """The handle of a border that can be dragged: a line that may be of any length."""
    b.fill_box(0, 0, 24, 4, "bronze", 0.35)
    b.fill_box(3, 1, 18, 2, "gold", 0.8)


# Bars

def gloss(b, w, h, color, vertical=False):
    """A filled bar: lit along its upper or left side, whole across its length."""
    color = b.color(color)
    across, down = (w, 0) if vertical else (0, h)
    g = cairo.LinearGradient(0, 0, across, down)
    g.add_color_stop_rgb(0, *lighter(color, 0.22))
    g.add_color_stop_rgb(1, *darker(color, 0.3))
    b.ctx.set_source(g)
    b.ctx.rectangle(0, 0, w, h)
    b.ctx.fill()
    b.fill_box(0, 0, 1 if vertical else w, h if vertical else 1, lighter(color, 0.5), 0.6)


# The lower the health, the darker and warmer its colour: it reads without seeing red or green. All are dark enough for
# the light text that lies over them.
FILLS = {"health_progressbar_{}_100": "healing-38", "health_progressbar_{}_95": "healing-45",
         "health_progressbar_{}_60": "warning-42", "health_progressbar_{}_30": "fire-25",
         "health_progressbar_{}_10": "health-10", "health_progressbar_{}_4": "health-45",
         "mana_progressbar_{}": "mana-12", "manashield_progressbar_{}": "shield-25",
         "experience_progressbar_{}": "experience-32", "skill_progressbar_{}": "skill-20"}
for size in ("large", "default", "parallel", "compact"):
    for pattern, fill in FILLS.items():
        for way in ("horizontal", "vertical"):
            picture(f"bars/{way}_{pattern.format(size)}", 16, 16, fill, way == "vertical")(
                lambda b, color, vertical: gloss(b, 16, 16, color, vertical))


@picture("ui/progress", 12, 12)
def progress(b):
    """Lies over a bar that a plain colour fills: the frame and the light of the other bars."""
    g = cairo.LinearGradient(0, 1, 0, 11)
    for place, alpha in ((0, 0.1), (1, 0.5)):
        g.add_color_stop_rgba(place, *b.color("ink"), alpha)
    b.ctx.set_source(g)
    b.ctx.rectangle(1, 1, 10, 10)
    b.ctx.fill()
    b.fill_box(1, 1, 10, 1, "text-color", 0.25)
    b.line_box(0, 0, 12, 12, "edge")


@picture("/game_cyclopedia/images/ui/mosnter-bar", 160, 12)
def wide_bar(b):
    gloss(b, 160, 12, "experience")


for name, color in (("green", "good-25"), ("yellow", "warning-10"), ("red", "health")):
    @picture(f"ui/unjustified-points-bar-texture-{name}", 8, 8, color)
    def points_bar(b, color):
        b.fill_box(0, 0, 8, 8, "ink")
        b.ctx.translate(1, 1)
        gloss(b, 6, 6, color)


@picture("ui/high_ping", 12, 12, 1, "danger")
@picture("ui/medium_ping", 12, 12, 2, "warning")
@picture("ui/low_ping", 12, 12, 3, "good")
def ping(b, bars, color):
    """The quicker the answer, the more bars."""
    for k in range(3):
        b.fill_box(4 * k, 8 - 4 * k, 4, 4 + 4 * k, "ink")
        b.fill_box(4 * k + 1, 9 - 4 * k, 2, 2 + 4 * k, color if k < bars else "edge")


# Slots of items

RARITIES = {"grey": "text-disabled", "green": "good-20", "blue": "mana+10", "purple": "shield", "yellow": "gold"}


def slot(b, x=0, size=32, edge=None, corners=False):
    b.ctx.save()
    b.ctx.translate(x, 0)
    b.sunken(0, 0, size, size, "ground+3", 2)
    if edge and corners:
        for cx, cy, dx, dy in ((1, 1, 1, 1), (size - 1, 1, -1, 1), (1, size - 1, 1, -1), (size - 1, size - 1, -1, -1)):
            b.polygon(((cx, cy), (cx + 7 * dx, cy), (cx, cy + 7 * dy)), edge)
    elif edge:
        glow = b.color(edge)
        b.fill_box(1, 1, size - 2, size - 2, glow, 0.16)
        b.line_box(1, 1, size - 2, size - 2, glow, 1, 1)
        b.line_box(2, 2, size - 4, size - 4, glow, 0.35)
    b.ctx.restore()


@picture("ui/toggle", 20, 40)
def toggle(b):
    """The face of a square button that shows a symbol: off above, on below."""
    plate(b, 20, 20, "normal")
    b.ctx.translate(0, 20)
    plate(b, 20, 20, "on")


@picture("ui/glow", 20, 20)
def glow(b):
    """Laid over a button that has news."""
    b.line_box(0, 0, 20, 20, "gold", 1, 3)
    b.line_box(1, 1, 18, 18, "gold", 0.55, 2)
    b.line_box(2, 2, 16, 16, "gold", 0.2, 1)


@picture("ui/item", 32, 32)
@picture("game/actionbar/actionbarslot", 34, 34)
def item(b):
    slot(b, 0, b.width)


for name, rarity in (("gold", "yellow"), ("purple", "purple"), ("blue", "blue"), ("green", "green")):
    picture(f"ui/rarity_{name}", 32, 32, RARITIES[rarity])(lambda b, edge: slot(b, 0, 32, edge))


@picture("ui/rarity_frames", 160, 32, False)
@picture("ui/containerslot-coloredges", 160, 32, True)
def rarity_strip(b, corners):
    for k, color in enumerate(RARITIES.values()):
        slot(b, 32 * k, 32, color, corners)


# Digits of 3 by 5 cells, one number for each row of a digit
DIGITS = ("75557", "26227", "71747", "71717", "55711", "74717", "74757", "71111", "75757", "75717")


def number(b, value, x, y, cell, color):
    """Writes a number in plain cells and returns the place behind it."""
    for digit in str(value):
        for row, bits in enumerate(DIGITS[int(digit)]):
            for column in range(3):
                if int(bits) >> (2 - column) & 1:
                    b.fill_box(x + column * cell, y + row * cell, cell, cell, color)
        x += 4 * cell
    return x


@picture("inventory/tiers-strip", 91, 9, 10, 9, 9, 0, 1)
@picture("inventory/tiers-strip-big", 325, 16, 18, 18, 16, 1, 2)
def tiers(b, count, pitch, height, start, cell):
    """Badges with the tier's number; higher tiers are warmer."""
    for tier in range(1, count + 1):
        x = start + pitch * (tier - 1)
        metal = ("text-dim", "mana+10", "shield", "gold", "fire")[min(4, (tier - 1) * 5 // 10)]
        b.fill_box(x, 0, pitch, height, "ink", 0.9, 2)
        if cell > 1:
            b.line_box(x + 1, 1, pitch - 2, height - 2, metal, 0.6, 1)
        wide = len(str(tier)) * 4 * cell - cell
        number(b, tier, x + (pitch - wide) / 2, (height - 5 * cell) / 2, cell, metal)


# Beside the minimap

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


# Over the map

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


# Cursors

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


# Flags of the languages, in their countries' colours

def stripes(b, colors, upright=False):
    start = 0
    for color, share in colors:
        color = rgb(color)
        if upright:
            b.fill_box(start * 36, 0, share * 36, 24, color)
        else:
            b.fill_box(0, start * 24, 36, share * 24, color)
        start += share


def union(b):
    b.fill_box(0, 0, 36, 24, rgb("1f2f6b"))
    for color, line in (("f2f2f2", 5), ("c8202f", 1.8)):
        b.paint(rgb(color))
        b.ctx.set_line_width(line)
        for x in (0, 36):
            b.ctx.move_to(x, 0)
            b.ctx.line_to(36 - x, 24)
        b.ctx.stroke()
    for color, line in (("f2f2f2", 8), ("c8202f", 5)):
        b.fill_box(18 - line / 2, 0, line, 24, rgb(color))
        b.fill_box(0, 12 - line / 2, 36, line, rgb(color))


def nordic(b):
    b.fill_box(0, 0, 36, 24, rgb("1a5a9c"))
    b.fill_box(11, 0, 5, 24, rgb("f5cb3a"))
    b.fill_box(0, 9.5, 36, 5, rgb("f5cb3a"))


def arms(b, x, color):
    b.fill_box(x - 3, 8, 6, 8, rgb(color), 1, 2)
    b.fill_box(x - 1.5, 10, 3, 4, rgb("f2f2f2"), 1, 1)


FLAGS = {
    "de": lambda b: stripes(b, (("1c1c1c", 1 / 3), ("cf2a27", 1 / 3), ("f2c230", 1 / 3))),
    "en": union,
    "es": lambda b: (stripes(b, (("b92b2b", 0.25), ("f0c030", 0.5), ("b92b2b", 0.25))), arms(b, 11, "b92b2b")),
    "pl": lambda b: stripes(b, (("f2f2f2", 0.5), ("cf2a3f", 0.5))),
    "pt": lambda b: (stripes(b, (("1f7a3a", 0.4), ("cf2a27", 0.6)), True), arms(b, 14.4, "f0c030")),
    "sv": nordic,
}


def flag(b, code):
    FLAGS[code](b)
    b.line_box(0, 0, 36, 24, "ink", 0.9)
    b.line_box(1, 1, 34, 22, "text-color", 0.22)


for code in FLAGS:
    picture(f"flags/{code}", 36, 24, code)(flag)
