"""The banner: a dark cloth with golden hems, the roll from which it unwinds, and the medallion for its icon."""
import math

import cairo

from frames import picture

FOLDER = "./assets/images/infobanner/"
TOP, BOTTOM, FRAMES = 6, 82, 8


def cloth(b, inset):
    """From below the medallion to a swallow's tail."""
    right, notch = b.width - 1 - inset * 1.5, b.width - 12 - inset
    b.ctx.new_path()
    for point in ((40, TOP + inset), (right, TOP + inset), (notch, b.height / 2), (right, BOTTOM - inset),
                  (40, BOTTOM - inset)):
        b.ctx.line_to(*point)
    b.ctx.close_path()


@picture(FOLDER + "backdrop-infobanner", 289, 88)
def paper(b):
    b.ctx.translate(0, 2)
    cloth(b, 0)
    b.paint("ink", 0.4)
    b.ctx.fill()
    b.ctx.translate(0, -2)
    cloth(b, 0.5)
    b.shade(0, TOP, 0, BOTTOM - TOP, "raised", "ground")
    b.ctx.fill_preserve()
    b.paint("ink")
    b.ctx.set_line_width(1)
    b.ctx.stroke()
    cloth(b, 2.5)
    b.shade(0, TOP, 0, BOTTOM - TOP, "gold", "bronze")
    b.ctx.stroke()


@picture(FOLDER + "medallion", 88, 88)
def medallion(b):
    for radius, top, bottom in ((42, "ink", "ink"), (41, "gold+25", "bronze-25"), (38, "ink", "ink")):
        b.ctx.arc(44, 44, radius, 0, 2 * math.pi)
        b.shade(2, 2, 84, 84, top, bottom)
        b.ctx.fill()
    glow = cairo.RadialGradient(44, 40, 2, 44, 44, 37)
    glow.add_color_stop_rgb(0, *b.color("edge"))
    glow.add_color_stop_rgb(1, *b.color("ground"))
    b.ctx.arc(44, 44, 37, 0, 2 * math.pi)
    b.ctx.set_source(glow)
    b.ctx.fill()


for frame in range(FRAMES):
    @picture(f"{FOLDER}backdrop-infobanner-anim{frame}", 20, 88, frame)
    def roll(b, frame):
        """It grows thinner as it unwinds."""
        width = 18 - frame
        left = 10 - width / 2
        b.raised(7, 0, 6, 88, "gold", 3)
        b.fill_box(left, TOP - 1, width, BOTTOM - TOP + 2, "ink", 1, 2)
        for top, height, color in ((TOP, BOTTOM - TOP, "edge"), (TOP + 2, 1, "gold"), (BOTTOM - 3, 1, "gold")):
            round_ = cairo.LinearGradient(left, 0, left + width, 0)
            for place, shade in ((0, "-45"), (0.35, "+15"), (1, "-65")):
                round_.add_color_stop_rgb(place, *b.color(color + shade))
            b.ctx.rectangle(left + 1, top, width - 2, height)
            b.ctx.set_source(round_)
            b.ctx.fill()
