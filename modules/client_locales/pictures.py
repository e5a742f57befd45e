"""Flags of the languages, in their countries' colours."""
from frames import picture
from palette import rgb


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
