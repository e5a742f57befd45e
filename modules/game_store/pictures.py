"""The chest of the status box, and the banners that the practice world serves."""
import math

from frames import picture

FRAME, FRAMES = 108, 12


@picture("./images/chest", FRAME * FRAMES, FRAME)
def chest(b):
    """It shakes, springs open, and light comes out."""
    for frame in range(FRAMES):
        b.ctx.save()
        b.ctx.translate(frame * FRAME, 0)
        b.sunken(0, 0, FRAME, FRAME, "ground", 3)
        glow = max(frame - 3, 0) / 8
        for ray in range(12 if glow else 0):
            angle = ray * math.pi / 6 + frame * 0.04
            ends = [(54 + 50 * glow * math.cos(angle + side), 54 + 50 * glow * math.sin(angle + side))
                    for side in (-0.13, 0.13)]
            b.polygon([(54, 54)] + ends, "gold", 0.4)
        b.ctx.translate(54, 56)
        b.ctx.rotate((0, -0.09, 0.09, -0.05)[frame] if frame < 4 else 0)
        b.symbol("open-treasure-chest" if glow else "locked-chest", -34, -34, 68, 68, "gold", stroke=1.5)
        b.ctx.restore()


@picture("./images/home/premium", 520, 150, "gold", "imperial-crown", "laurel-crown")
@picture("./images/home/mounts", 520, 150, "skill", "mounted-knight", "horseshoe")
@picture("./images/home/potions", 520, 150, "shield", "cauldron", "round-potion")
def banner(b, color, middle, sides):
    b.shade(0, 0, 520, 150, color + "-55", color + "-88")
    b.ctx.rectangle(0, 0, 520, 150)
    b.ctx.fill()
    for ray in range(20):
        angle = ray * math.pi / 10
        b.polygon([(260, 75)] + [(260 + 400 * math.cos(a), 75 + 400 * math.sin(a)) for a in (angle, angle + 0.15)],
                  color, 0.09)
    b.symbol(middle, 202, 17, 116, 116, color + "+35", stroke=2)
    for x, size in ((40, 44), (108, 64), (348, 64), (436, 44)):
        b.symbol(sides, x, 75 - size / 2, size, size, color, stroke=1.2, alpha=0.85)
    b.line_box(0, 0, 520, 150, "ink")
    b.line_box(1, 1, 518, 148, "bronze")
