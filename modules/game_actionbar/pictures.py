"""The arrows of the action bars, and the marks of their slots."""
from frames import picture


@picture("game/actionbar/arrows", 88, 11)
def arrows(b):
    """One step and all the way: to the left, to the right, up and down."""
    turns = (lambda x, y: (x, y), lambda x, y: (11 - x, y), lambda x, y: (y, x), lambda x, y: (y, 11 - x))
    step = [((3, 5.5), (7.5, 1.5), (7.5, 9.5))]
    to_end = [((4, 5.5), (9, 1.5), (9, 9.5)), ((2, 2), (4, 2), (4, 9), (2, 9))]
    for cell in range(8):
        for shape in to_end if cell % 2 else step:
            points = [turns[cell // 2](x, y) for x, y in shape]
            b.polygon([(cell * 11 + x, y) for x, y in points], "title-color")


@picture("game/actionbar/multi", 11, 11)
def multi(b):
    """Three actions above each other."""
    b.fill_box(0, 0, 11, 11, "ink", 0.85, 2)
    for y in (2, 5, 8):
        b.fill_box(2, y - 0.5, 7, 2, "gold")


@picture("game/actionbar/multi-panel", 24, 24)
def multi_panel(b):
    b.fill_box(0, 0, 24, 24, "ink", 1, 4)
    b.fill_box(1, 1, 22, 22, "panel", 1, 3)
    b.line_box(1, 1, 22, 22, "bronze", 1, 3)


@picture("game/actionbar/active-spell", 34, 34)
def active_spell(b):
    b.line_box(0, 0, 34, 34, "gold", 1, 2)
    b.line_box(1, 1, 32, 32, "gold", 0.45, 1)
