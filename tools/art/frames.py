"""Frames, buttons, bars and slots, and the list of all pictures that are no symbols.

A nine-slice frame keeps its corners; the styles say how wide they are. Several states of one thing stand
below each other in one picture, always in the order of STATES.
"""
import math

import cairo

from palette import darker, lighter, mix

STATES = ("normal", "hover", "pressed", "disabled", "on")
PICTURES = {}


def picture(name, width, height, *arguments):
    """Registers a drawing function for a picture, with further arguments for it."""
    def register(draw):
        PICTURES[name] = (width, height, draw, arguments)
        return draw
    return register


def painting(name):
    """Registers a function that writes a picture itself, at one scale, to the path that it is given."""
    return picture(name, None, None)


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


@picture("ui/search", 12, 12)
def search(b):
    """The magnifying glass in a search field."""
    b.paint("text-dim")
    b.ctx.set_line_width(1.4)
    b.ctx.arc(5, 5, 3.7, 0, 6.3)
    b.ctx.move_to(7.7, 7.7)
    b.ctx.line_to(11.2, 11.2)
    b.ctx.stroke()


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
