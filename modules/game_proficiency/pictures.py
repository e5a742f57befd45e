"""The sheets of perks, whose cells are in the order of the tables of perks.cpp, and the badges of levels."""
import math
from pathlib import Path

import settings
from frames import picture

GREY = "text-disabled-25"


def cells(text):
    return [tuple(cell.split()) for cell in text.split(",")]


PERKS = cells("""broadsword danger, shield mana, sword-clash ice, biceps skill, magic-swirl shield, spell-book shield,
    paw-print bronze, crowned-skull gold, on-target warning, on-target fire, rune-stone warning, crossed-swords warning,
    deadly-strike danger, deadly-strike fire, rune-stone danger, sword-wound danger, magic-swirl mana, fangs health,
    water-drop mana, heart-plus health, skull-crack mana, skull-crack health, archery-target good, bullseye skill,
    high-shot skill, sword-brandish skill, magic-palm skill, healing skill, cracked-shield physical, pierced-body fire,
    sword-spin good, chopped-skull health""")
ELEMENTS = cells("fist physical, flame fire, heavy-lightning energy, thorny-vine earth, snowflake-2 ice, death-skull death, sun holy")
SKILLS = cells("""magic-swirl shield, broadsword skill, spiked-mace skill, battle-axe skill, fist skill, pocket-bow skill,
    shield skill, fishing-pole skill""")
CREATURES = cells("""paw-print bronze, tropical-fish mana, eagle-head ice, rock-golem physical, daemon-skull health,
    dragon-head fire, fire-silhouette warning, fairy good, giant bronze, person title-color, orc-head earth,
    crystal-ball energy, wolf-head experience, carnivorous-plant healing, snake skill, slime earth, death-skull death,
    spider-alt danger""")
AUGMENTS = cells("""broadsword danger, heart-plus healing, crossed-chains energy, hourglass ice, fangs health,
    water-drop mana, deadly-strike danger, on-target warning""")


def disc(b, x, y, radius, color, alpha=1.0):
    b.ctx.new_path()
    b.ctx.arc(x, y, radius, 0, 2 * math.pi)
    b.paint(color, alpha)
    b.ctx.fill()


def medal(b, x, y, symbol, color):
    """A small round sign around this point."""
    for radius, paint in ((13, "ink"), (12, color), (11, "ground")):
        disc(b, x, y, radius, paint)
    b.symbol(symbol, x - 8, y - 8, 16, 16, color, bold=0.3)


def cell(b, column, row, symbol, color, sign=None):
    b.ctx.save()
    b.ctx.translate(column * 64, row * 64)
    settings.tile(b, 64, 64, symbol, color)
    if sign:
        medal(b, 50, 50, sign, "text-dim" if color == GREY else "text-color")
    b.ctx.restore()


def sheet(b, perks, sign):
    """In colour above, grey below."""
    for column, (symbol, color) in enumerate(perks):
        cell(b, column, 0, symbol, color, sign)
        cell(b, column, 1, symbol, GREY, sign)


for name, perks, sign in (("0", PERKS, None), ("bestiary", CREATURES, None), ("skills", SKILLS, "upgrade"),
                          ("skill-blows", SKILLS, "crossed-swords"), ("skill-spells", SKILLS, "magic-palm"),
                          ("skill-healing", SKILLS, "heart-plus"), ("magic", ELEMENTS, "upgrade"),
                          ("chance", ELEMENTS, "on-target"), ("damage", ELEMENTS, "deadly-strike"),
                          ("pierce", ELEMENTS, "arrowhead")):
    picture(f"./images/icons-{name}", 64 * len(perks), 128, perks, sign)(sheet)


def spell_symbols():
    """Those of the spells' own icons, cell by cell."""
    table = Path(settings.__file__).with_name("pictures.txt").read_text()
    strip = table.partition("spell-icons-20x20 =\n")[2].partition("\n\n")[0]
    return [tuple(line.split()[1:3]) for line in strip.splitlines() if line[0].isdigit()]


SPELLS = spell_symbols()


@picture("./images/icons-spells", 1024, 64 * math.ceil(len(SPELLS) / 16), SPELLS, False)
@picture("./images/icons-spells-off", 1024, 64 * math.ceil(len(SPELLS) / 16), SPELLS, True)
def spells(b, symbols, is_grey):
    for k, (symbol, color) in enumerate(symbols):
        cell(b, k % 16, k // 16, symbol, GREY if is_grey else color)


@picture("./images/icons-augments", 32 * len(AUGMENTS), 64)
def augments(b):
    for k, (symbol, color) in enumerate(AUGMENTS):
        medal(b, k * 32 + 16, 16, symbol, color)
        medal(b, k * 32 + 16, 48, symbol, "text-dim")


@picture("./images/border-weaponmasterytreeicons-active", 70, 70, "gold")
@picture("./images/border-weaponmasterytreeicons-inactive", 70, 70, "edge")
def border(b, color):
    b.line_box(0, 0, 70, 70, "ink", 1, 4)
    b.line_box(1, 1, 68, 68, color, 1, 3, 2)


@picture("./images/highlight", 86, 86)
def highlight(b):
    for inset in range(8):
        b.fill_box(inset, inset, 86 - 2 * inset, 86 - 2 * inset, "gold", 0.06, 12 - inset)


def studs(count):
    """The places of the first few of seven, around the rim from its lower left."""
    angles = (math.radians(135 + 45 * k) for k in range(count))
    return [(48 + 41 * math.cos(angle), 48 + 41 * math.sin(angle)) for angle in angles]


def plaque(b, level):
    """What lies behind the weapon; it warms with the level."""
    for radius, color in ((45, "ink"), (44, "bronze" if level else "edge"), (38, "ink"), (37, "raised")):
        disc(b, 48, 48, radius, color)
    disc(b, 48, 48, 37, "gold", level * 0.03)
    for x, y in studs(7):
        disc(b, x, y, 2.5, "ink")


def stars(b, level, metal):
    for x, y in studs(level):
        b.symbol("round-star", x - 7, y - 7, 14, 14, metal, stroke=1)


for level in range(8):
    picture(f"./images/icon-masterylevel-{level}", 96, 96, level)(plaque)
for level in range(1, 8):
    for name, metal in (("gold", "warning"), ("silver", "text-color")):
        picture(f"./images/icon-masterylevel-{level}-{name}", 96, 96, level, metal)(stars)
