"""The progression wheel, its corners and sockets, and the sheets of perks, mods and gems.

The slices' fills are painted by SectorView, between a vocation's backdrop and the frame. Which cell of a sheet shows
what is decided by wheel_view.cpp, widgets.cpp and rules/wheel_mod_table.cpp.
"""
import math
import os
import re
from contextlib import contextmanager

import cairo

from frames import picture
from palette import darker, lighter, mix, rgb

FOLDER = "game/wheel/"
TURN = 2 * math.pi


def found_in(file, pattern):
    """What the module's own files decide."""
    with open(os.path.join(os.path.dirname(found_in.__code__.co_filename), file), encoding="utf-8") as f:
        return re.search(pattern, f.read()).group(1)


RINGS = [(int(r), int(n)) for r, n in re.findall(r"(\d+), (\d+)", found_in("geometry.h", r"kRingShapes\S* = (.*)"))]
RADIUS = RINGS[-1][0]
DOMAINS = [rgb(text) for text in re.findall(r"#(\w+)", found_in("styles/wheelMenu.qnui", r"domain-colors: (.*)"))]
TAGS = ("TL", "TR", "BL", "BR")
QUARTERS = (2, 3, 1, 0)  # of the domains, clockwise from the bottom right
WHITE = (1, 1, 1)


# Strokes that all share

@contextmanager
def at(b, x, y, turn=0.0):
    b.ctx.save()
    b.ctx.translate(x, y)
    b.ctx.rotate(turn)
    b.ctx.new_path()
    yield b.ctx
    b.ctx.restore()


def radial(b, inner, outer, *stops, x=0, y=0):
    """Stops are (place, colour, alpha)."""
    g = cairo.RadialGradient(x, y, inner, 0, 0, outer)
    for place, color, alpha in stops:
        g.add_color_stop_rgba(place, *b.color(color), alpha)
    b.ctx.set_source(g)


def disc(b, radius):
    b.ctx.new_path()
    b.ctx.arc(0, 0, radius, 0, TURN)


def glow(b, inner, outer, color, alpha):
    disc(b, outer)
    radial(b, inner, outer, (0, color, alpha), (0.5, color, alpha * 0.3), (1, color, 0))
    b.ctx.fill()


def line(b, width, color, alpha=1.0):
    b.paint(color, alpha)
    b.ctx.set_line_width(width)
    b.ctx.stroke()


def metal(b, width, color, reach):
    """Strokes the path as a lit wire with dark edges."""
    b.paint("ink")
    b.ctx.set_line_width(width + 1.6)
    b.ctx.stroke_preserve()
    color = b.color(color)
    b.shade(-reach, -reach, 2 * reach, 2 * reach, lighter(color, 0.35), darker(color, 0.3), 0.6)
    b.ctx.set_line_width(width)
    b.ctx.stroke()


def star(points, outer, inner=None, turn=0.0):
    """The corners of a star, or without `inner` of a regular polygon. The first one points up."""
    radii = (outer, inner) if inner else (outer,)
    count = points * len(radii)
    return [(math.sin(turn + TURN * k / count) * radii[k % len(radii)],
             -math.cos(turn + TURN * k / count) * radii[k % len(radii)]) for k in range(count)]


def trace(b, corners):
    b.ctx.new_path()
    for corner in corners:
        b.ctx.line_to(*corner)
    b.ctx.close_path()


def hollow(b, radius, tint, share=0.3):
    """Fills the path as a dark bowl, and keeps it."""
    radial(b, 0, radius, (0, mix(b.color("ground"), b.color(tint), share), 1), (1, "ink", 1))
    b.ctx.fill_preserve()


def sign(b, name, side, color, x=0, y=0):
    b.symbol(name, x - side / 2, y - side / 2, side, side, color, stroke=0.7, bold=0.15)


def medal(b, side, name, color, rim="bronze"):
    disc(b, side / 2 - 1.6)
    hollow(b, side / 2, color)
    metal(b, 1.4, rim, side / 2)
    sign(b, name, side * 0.68, color)


def jewel(b, corners, color):
    """A cut stone: a table, and a facet for each edge that is the lighter the more it faces the light."""
    color = b.color(color)
    table = [(x * 0.52, y * 0.52) for x, y in corners]
    reach = max(math.hypot(*corner) for corner in corners)
    trace(b, corners)
    b.ctx.set_line_join(cairo.LINE_JOIN_ROUND)
    line(b, 1.6, "ink")
    b.polygon(corners, color)
    for k, corner in enumerate(corners):
        after = (k + 1) % len(corners)
        x, y = corner[0] + corners[after][0], corner[1] + corners[after][1]
        light = (-x * 0.55 - y * 0.83) / math.hypot(x, y)
        b.polygon([corner, corners[after], table[after], table[k]],
                  lighter(color, light * 0.6) if light > 0 else darker(color, -light * 0.6))
    trace(b, table)
    b.shade(-reach / 2, -reach / 2, reach, reach, lighter(color, 0.45), darker(color, 0.1), 0.8)
    b.ctx.fill_preserve()
    line(b, reach / 30, WHITE, 0.45)


def sheet(name, side, cells, draw, columns=None):
    """Square cells, each drawn around its middle by draw(b, *cell). None leaves one empty."""
    columns = columns or len(cells)

    @picture(FOLDER + name, side * columns, side * math.ceil(len(cells) / columns))
    def all_cells(b):
        for k, cell in enumerate(cells):
            if cell is not None:
                with at(b, (k % columns + 0.5) * side, (k // columns + 0.5) * side):
                    draw(b, *cell)


def single(name, side, draw, *arguments):
    sheet(name, side, [arguments], draw)


# The wheel

def quarter(b, domain, radius):
    b.ctx.new_path()
    b.ctx.move_to(0, 0)
    b.ctx.arc(0, 0, radius, QUARTERS[domain] * TURN / 4, (QUARTERS[domain] + 1) * TURN / 4)
    b.ctx.close_path()


def backdrop(b, emblem, ornaments, tint):
    disc(b, RADIUS - 1)
    radial(b, 0, RADIUS, (0, mix(b.color("panel"), b.color(tint), 0.12), 1), (1, "ground", 1))
    b.ctx.fill()
    for domain, color in enumerate(DOMAINS):
        quarter(b, domain, RADIUS - 1)
        b.paint(color, 0.055)
        b.ctx.fill()
    b.symbol(emblem, -190, -190, 380, 380, lighter(b.color(tint), 0.5), alpha=0.075, flat=True)
    # Engravings on the outer ring, which leave room for its icons.
    for k in range(32):
        if k % 8 not in (3, 4):
            with at(b, 0, 0, (k + 0.5) * TURN / 32):
                b.symbol(ornaments[k % 2], -12, -RADIUS + 12, 24, 24, lighter(b.color(tint), 0.5), alpha=0.2, flat=True)


for vocation, *looks in (("knight", "visored-helm", ("broadsword", "checked-shield"), "physical"),
                         ("paladin", "winged-emblem", ("bow-arrow", "sun"), "holy"),
                         ("sorcerer", "magic-swirl", ("flame", "power-lightning"), "energy"),
                         ("druid", "holy-oak", ("oak-leaf", "snowflake-2"), "earth"),
                         ("monk", "lotus", ("yin-yang", "fist"), "fire")):
    single("wheel-vocations/backdrop_skillwheel_" + vocation, 2 * RADIUS, backdrop, *looks)


def facets(b, inner, outer):
    """Cuts a ring into triangles of glass, which hardly show until a fill lights them from behind."""
    count = 24 * max(round(outer / 110), 1)
    high, low = star(count, outer), star(count, inner + 0.01, turn=TURN / count / 2)
    for k in range(count):
        after = (k + 1) % count
        b.polygon([high[k], high[after], low[k]], "ink", 0.05 if k % 2 else 0.0)
        b.polygon([low[k], high[after], low[after]], "ink", 0.24 if k % 2 else 0.15)


def frame(b):
    c = b.ctx
    inner = 0
    for outer, sectors in RINGS:
        # Each ring is a trough of glass: dark at its edges, with a gleam before the outer one.
        disc(b, outer)
        c.new_sub_path()
        c.arc_negative(0, 0, inner, TURN, 0)
        radial(b, inner, outer, (0, "ink", 0.72), (0.22, "ink", 0.34), (0.6, "ink", 0), (0.61, WHITE, 0),
               (0.83, WHITE, 0.09), (0.9, WHITE, 0), (0.91, "ink", 0), (1, "ink", 0.6))
        c.fill()
        facets(b, inner, outer)
        for k in range(sectors):
            x, y = math.cos(k * TURN / sectors), math.sin(k * TURN / sectors)
            c.move_to(x * inner, y * inner)
            c.line_to(x * (outer - 1), y * (outer - 1))
        metal(b, 1.4, "bronze", RADIUS)
        inner = outer
    for outer, _ in RINGS[:-1]:
        disc(b, outer)
        metal(b, 1.8, "bronze", RADIUS)
    for x, y in ((RADIUS - 2, 0), (0, RADIUS - 2)):
        c.move_to(-x, -y)
        c.line_to(x, y)
    metal(b, 3, "gold-18", RADIUS)
    disc(b, RADIUS - 3.3)
    metal(b, 5, "gold-18", RADIUS)
    for x, y in star(72, RADIUS - 3.3):
        b.fill_box(x - 0.8, y - 0.8, 1.6, 1.6, "ink", 0.55, 0.8)
    for radius in [outer for outer, _ in RINGS[:-1]] + [RADIUS - 7]:
        for x, y in star(4, radius):
            with at(b, x, y):
                jewel(b, star(4, 6.2 if radius > RINGS[-2][0] else 4.6), "gold")
    jewel(b, star(8, 7.5, turn=TURN / 16), "gold")


single("wheel-frame", 2 * RADIUS, frame)


# The corners: each is the top left one, mirrored. Their parts lie where WheelView puts the widgets.

CORNER, PERK, SOCKET = 160, (40, 40), (106, 20)
STAGES = ((20, 93), (14, 112), (9, 130))


def in_corner(b, domain, place):
    x, y = place
    return at(b, CORNER - x if domain % 2 else x, CORNER - y if domain // 2 else y)


def corner(b, domain, stage):
    color = DOMAINS[domain]
    with in_corner(b, domain, (0, 0)) as c:
        c.scale(-1 if domain % 2 else 1, -1 if domain // 2 else 1)
        c.rectangle(0, 0, CORNER, CORNER)
        c.new_sub_path()
        c.arc_negative(RADIUS, RADIUS, RADIUS, TURN, 0)
        c.clip()
        c.translate(*PERK)
        c.move_to(0, 0)
        c.curve_to(30, -8, 40, -20, SOCKET[0] - PERK[0], SOCKET[1] - PERK[1])
        c.move_to(0, 0)
        for x, y in STAGES:
            c.line_to(x - PERK[0], y - PERK[1])
        metal(b, 1.6, "gold-18" if stage else "edge", 90)
    with in_corner(b, domain, PERK):
        if stage:
            glow(b, 30, 40, color, 0.3 * stage)
            trace(b, star(4 * 2 ** (stage - 1), 39.5, 31 if stage > 1 else 27, TURN / 8))
            b.paint("gold-10")
            b.ctx.fill_preserve()
            line(b, 0.8, "ink")
        disc(b, 33)
        hollow(b, 33, color, 0.12 + 0.2 * stage)
        metal(b, 2, "gold" if stage else "bronze", 33)
        disc(b, 28.5)
        line(b, 5, darker(color, 0.8))
        disc(b, 25)
        metal(b, 1, "gold" if stage else "bronze", 25)
    for k, place in enumerate(STAGES):
        with in_corner(b, domain, place):
            if k < stage:
                glow(b, 3, 9, color, 0.7)
            jewel(b, star(4, 7), color if k < stage else "raised")


def socket_backdrop(b, domain, is_enabled):
    with in_corner(b, domain, SOCKET):
        trace(b, star(8, 19.5, turn=TURN / 16))
        hollow(b, 20, DOMAINS[domain], 0.8 if is_enabled else 0.1)
        metal(b, 1.2, DOMAINS[domain] if is_enabled else "edge", 20)


for number, tag in enumerate(TAGS):
    for reached in range(4):
        picture(f"{FOLDER}backdrop_skillwheel_largebonus_front{reached}_{tag}", CORNER, CORNER, number, reached)(corner)
    for word in ("disabled", "enabled"):
        picture(f"{FOLDER}backdrop_skillwheel_largebonus_socket{word}_{number}", CORNER, CORNER, number,
                word == "enabled")(socket_backdrop)


def socket(b, color="raised", resonance=0, matches=False):
    """A third of its rim is lit for each level of resonance."""
    disc(b, 15)
    hollow(b, 15, color, 0.9 if matches else 0.35)
    metal(b, 2, "gold" if matches else "bronze-20", 15)
    for k in range(resonance):
        b.ctx.arc(0, 0, 15, (k / 3 - 0.25) * TURN + 0.16, ((k + 1) / 3 - 0.25) * TURN - 0.16)
        line(b, 2, lighter(b.color(color), 0.55 if matches else 0.1))


def marker(b, radius):
    disc(b, radius)
    line(b, 4, "title-color", 0.25)
    disc(b, radius)
    line(b, 1.6, "title-color+60")


def vessels_backdrop(b):
    for domain, color in enumerate(DOMAINS):
        quarter(b, domain, 96)
        radial(b, 0, 96, (0, darker(color, 0.9), 1), (0.65, darker(color, 0.66), 1), (1, darker(color, 0.86), 1))
        b.ctx.fill_preserve()
        metal(b, 1.6, "bronze", 96)
    disc(b, 96)
    metal(b, 3.5, "gold-18", 96)
    jewel(b, star(8, 7.5, turn=TURN / 16), "gold")


single("backdrop_skillwheel_socket_inactive", 34, socket)
single("backdrop_skillwheel_socket_active", 34, socket, "gold")
sheet("icons-skillwheel-sockets", 34,
      [()] + [(color, level, matches) for matches in (True, False) for color in DOMAINS for level in (1, 2, 3)], socket)
single("marker-socket", 44, marker, 19.8)
single("marker-revelation", 80, marker, 35.5)
single("vessels-backdrop", 200, vessels_backdrop)


# Perks

def named(text):
    """"symbol colour, symbol colour" as pairs."""
    return [tuple(each.split()) for each in text.split(",")]


# Two special perks, then the spells 5, 4, 1, 2 and 3.
KNIGHT = named("battle-gear gold, healing-shield gold, enrage fire, bandage-roll healing, sword-slice physical,"
               "quake-stomp earth, shouting warning")
PALADIN = named("on-target gold, arrow-cluster gold, sun-radiations holy, wingfoot ice, bullseye danger,"
                "thrown-spear physical, sunbeams holy")
SORCERER = named("rune-stone gold, concentration-orb gold, fire-wave fire, lightning-arc energy, third-eye shield,"
                 "magic-shield ice, broken-bone physical")
DRUID = named("linked-rings gold, rune-stone gold, healing healing, thorny-vine earth, icicles-aura ice,"
              "three-friends healing, vine-leaf earth")
MONK = named("aura gold, temple-gate gold, high-kick physical, punch-blast fire, crossed-chains holy,"
             "prayer healing, open-palm energy")
PERKS = (named("high-shot skill+25, fairy-wand skill+25, fist skill+25") + [None] * 2
         + named("droplets mana+25, bleeding-heart health+15, crossed-swords skill+25") + KNIGHT + PALADIN + SORCERER
         + DRUID + [None] + [("cut-diamond", color) for color in DOMAINS] + MONK)
sheet("icons-skillwheel-mediumperks", 30, PERKS, lambda b, name, color: medal(b, 30, name, color))


def small_perk(b, *signs):
    disc(b, 7)
    b.paint("ink")
    b.ctx.fill_preserve()
    metal(b, 0.6, "bronze", 7)
    for k, (name, color) in enumerate(signs):
        side, x = (10, 0) if len(signs) == 1 else (7.5, 5 * k - 2.4)
        b.symbol(name, x - side / 2, -side / 2, side, side, color)


LIFE, MANA, CAPACITY = ("hearts", "health+12"), ("drop", "mana+20"), ("knapsack", "physical")
sheet("icons-skillwheel-smallperks", 16, [(LIFE,), (MANA,), (LIFE, MANA), (CAPACITY,), (("shield", "good"),)], small_perk)

# Gift of Life, then the three of each vocation. The druid's first two change places in the sheet.
REVELATIONS = ("angel-wings thrown-knife sword-clash black-knight-helm holy-hand-grenade holy-symbol angel-outfit "
               "laser-blast life-tap lightning-storm double-ringed-orb holy-oak stag-head bright-explosion meditation "
               "yin-yang").split()
sheet("icons-skillwheel-largeperks", 34, [(name,) for name in REVELATIONS],
      lambda b, name: sign(b, name, 34, "title-color"))


# Mods

ELEMENTS = named("flame fire, oak-leaf earth, snowflake-2 ice, power-lightning energy")
HOLY, DEATH = ("sun", "holy"), ("death-skull", "death+25")
BASIC_MODS = ([(("broadsword", "physical"),), (HOLY,), (DEATH,)] + [(each,) for each in ELEMENTS]
              + [(HOLY, DEATH, True), (DEATH, HOLY, True)]
              + [(one, other) for k, one in enumerate(ELEMENTS) for other in ELEMENTS[k + 1:]]
              + [(one, other, True) for one in ELEMENTS for other in ELEMENTS if one != other]
              + [(("droplets", "mana+25"),), (("bleeding-heart", "health+15"),), (LIFE, CAPACITY), (("shield", "good"),)]
              + [(each,) for each in (LIFE, MANA, CAPACITY)]
              + [(amount, each) for amount in (LIFE, MANA, CAPACITY) for each in ELEMENTS])


def basic_mod(b, first, second=None, is_loss=False):
    disc(b, 14)
    hollow(b, 15, first[1], 0.35)
    line(b, 1, "ink")
    if not second:
        return sign(b, first[0], 21, first[1])
    sign(b, first[0], 17, first[1], -3.5, -3.5)
    sign(b, second[0], 12 if is_loss else 15, second[1], 5, 5)
    if is_loss:
        b.fill_box(-8.5, 6.5, 8, 4, "ink")
        b.fill_box(-7.5, 7.5, 6, 2, "health+20")


sheet("icons-skillwheel-basicmods", 30, BASIC_MODS, basic_mod)

# What an augment does: its colour, and the small sign in its corner.
KINDS = {"cooldown": ("ice", "hourglass"), "damage": ("danger", "broadsword"), "critical": ("warning", "targeted"),
         "healing": ("healing", "health-normal"), "mastery": ("title-color", "barbed-sun")}


def augments(masteries, **symbols):
    return ([(name, *KINDS[kind]) for kind, names in symbols.items() for name in names.split()]
            + [(REVELATIONS[cell], DOMAINS[domain + 1], "barbed-sun") for domain, cell in enumerate(masteries)])


SUPREME_MODS = (
    named("dodging good, deadly-strike warning, bleeding-heart health+15, droplets mana+25")
    + [("heart-plus", *KINDS["healing"]), (REVELATIONS[0], DOMAINS[0], "barbed-sun")]
    + augments((1, 2, 3), cooldown="black-knight-helm thrown-knife battle-gear shouting",
               damage="sword-slice quake-stomp enrage hammer-drop sword-spin earth-crack",
               critical="flying-dagger spinning-sword axe-swing", healing="bandage-roll regeneration")
    + augments((4, 5, 6), cooldown="angel-outfit holy-symbol sunbeams wingfoot bullseye",
               damage="sun-radiations holy-hand-grenade striking-arrows spear-hook",
               critical="thrown-spear sun winged-arrow", healing="prayer holy-grail heart-plus")
    + augments((7, 8, 9), cooldown="lightning-storm broken-bone magic-shield",
               damage="lightning-arc fire-wave power-lightning meteor-impact sinusoidal-beam fireball death-skull",
               critical="tornado fire-ray lightning-helix flame")
    + augments((11, 10, 12), cooldown="stag-head vine-leaf double-ringed-orb",
               damage="icicles-aura thorny-vine ice-bolt earth-crack", critical="snowflake-1 earth-spit tree-branch",
               healing="healing three-friends shaking-hands flower-twirl")
    + augments((13, 14, 15), cooldown="yin-yang open-palm wind-slap lotus",
               damage="bright-explosion crossed-chains punch-blast fist palm",
               critical="whirlwind high-kick vortex comet-spark", healing="prayer healing"))


def supreme_mod(b, name, color, mark=None):
    trace(b, star(8, 17, turn=TURN / 16))
    hollow(b, 17, color, 0.45)
    metal(b, 1, "gold", 17)
    sign(b, name, 23, color)
    if mark:
        with at(b, 10.5, 10.5):
            disc(b, 6)
            b.paint("ink")
            b.ctx.fill_preserve()
            line(b, 0.7, "gold-20")
            b.symbol(mark, -4, -4, 8, 8, "text-color", flat=True)


assert (len(BASIC_MODS), len(SUPREME_MODS)) == (46, 94)
sheet("icons-skillwheel-suprememods", 35, SUPREME_MODS, supreme_mod)

TIER_METALS = ("edge+12", rgb("c07a48"), rgb("c4ccd8"), "gold")


def tier_points(b, tier):
    for k in range((0, 2, 4, 8)[tier]):
        with at(b, 0, 0, k * TURN / (0, 2, 4, 8)[tier] + (TURN / 8 if tier == 2 else 0)):
            trace(b, [(-4.5, -19), (0, -24.4), (4.5, -19)])
            b.paint(TIER_METALS[tier])
            b.ctx.fill_preserve()
            line(b, 0.7, "ink")


def tier_frame(b, tier, is_hover):
    if is_hover:
        return marker(b, 19.5)
    tier_points(b, tier)
    disc(b, 19)
    hollow(b, 19, TIER_METALS[tier], 0.3)
    metal(b, 2.4, TIER_METALS[tier], 19)


def tier_potential(b, tier):
    tier_points(b, tier)
    disc(b, 22)
    b.ctx.set_dash((3, 2.3))
    line(b, 1.6, TIER_METALS[tier])


sheet("tier-frames", 50, [(tier, is_hover) for is_hover in (False, True) for tier in range(4)], tier_frame)
sheet("tier-potentials", 50, [(tier,) for tier in range(4)], tier_potential)
single("grade-glow", 80, glow, 16, 40, "gold", 0.55)
single("mod-mark", 12, jewel, star(4, 5), "gold")


@picture(FOLDER + "grade-line", 4, 50)
def grade_line(b):
    b.fill_box(0, 0, 4, 50, "gold", 0.25)
    b.fill_box(1, 0, 2, 50, "gold")


# Gems: a cut for each vocation, a colour for each domain, a size and a setting for each quality

CUTS = ([(-0.8, -0.8), (0, -1), (0.8, -0.8), (0.8, 0.3), (0, 1), (-0.8, 0.3)], [(x * 0.8, y) for x, y in star(4, 1.08)],
        star(6, 1), [(0, -1.08), (0.55, -0.4), (0.75, 0.3), (0.42, 0.9), (-0.42, 0.9), (-0.75, 0.3), (-0.55, -0.4)],
        star(8, 1, turn=TURN / 16))


def gem(b, scale, cut, color, quality):
    b.ctx.scale(scale, scale)
    size = (8, 10.5, 11)[quality]
    glow(b, 4, 16, color, 0.25 + 0.2 * quality)
    if quality == 2:
        trace(b, [(x * 13, y * 13) for x, y in cut])
        metal(b, 1.8, "gold", 13)
    jewel(b, [(x * size, y * size) for x, y in cut], darker(color, 0.15))
    for x, y, reach in ((-4, -5, 4), (6, 5, 2.8))[:quality]:
        b.polygon([(x + u, y + v) for u, v in star(4, reach, reach / 5)], WHITE)


GEMS = [(cut, color, quality) for cut in CUTS for color in DOMAINS for quality in range(3)]
sheet("icons-gems", 32, [(1, *each) for each in GEMS], gem)
sheet("icons-gems-large", 64, [(2, *each) for each in GEMS], gem, 12)


def domain_badge(b, lit):
    for domain, color in enumerate(DOMAINS):
        quarter(b, domain, 11)
        b.paint(color if domain == lit else "ink")
        b.ctx.fill_preserve()
        line(b, 0.8, "bronze")
    disc(b, 11)
    metal(b, 1.4, "gold-18", 11)


sheet("domains", 26, [(domain,) for domain in range(4)], domain_badge)
sheet("fragments", 12, [("ice",), ("gold",)],
      lambda b, color: jewel(b, [(1.5, -5.2), (4.2, 0.5), (-0.5, 5.2), (-4.2, 1)], color), 1)


# Buttons and signs

def coin(b):
    disc(b, 4.6)
    b.paint("gold")
    b.ctx.fill_preserve()
    metal(b, 1, "gold-15", 5)
    b.fill_box(-0.6, -2.2, 1.2, 4.4, "gold-45")


single("gold", 12, coin)
single("warning", 16, sign, "hazard-sign", 16, "warning")
sheet("arrows", 12, [(-1,), (1,)], lambda b, way: b.polygon([(-2.5 * way, -5), (3.5 * way, 0), (-2.5 * way, 5)], "text-color"))
sheet("locks", 18, named("padlock-open text-dim, padlock gold"), lambda b, name, color: sign(b, name, 17, color))
sheet("tabs", 16, named("cartwheel gold, cut-diamond ice, anvil physical"), lambda b, name, color: sign(b, name, 16, color))


def page_tab(b, name):
    """The narrow one has its look under the pointer below."""
    for row in range(b.height // 34):
        if b.width > 34:
            b.sunken(0, 0, b.width, 34, "selection-color-30")
        else:
            b.raised(0, 34 * row, 34, 34, "raised+10" if row else "raised")
        sign(b, name, 20, "gold" if b.width > 34 else "text-dim", 17, 34 * row + 17)


for wide, narrow, symbol in (("informationSelection", "small_information_button", "info"),
                             ("manageSelect", "small_manage_button", "bookmarklet")):
    picture(FOLDER + wide, 174, 34, symbol)(page_tab)
    picture(FOLDER + narrow, 34, 68, symbol)(page_tab)
