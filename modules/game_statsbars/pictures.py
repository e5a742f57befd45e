"""The slots of a monk's harmony."""
from frames import picture


@picture("./images/harmony-on", 12, 12, True)
@picture("./images/harmony-off", 12, 12, False)
def harmony(b, is_filled):
    b.fill_box(0, 0, 12, 12, "gold" if is_filled else "bronze-20", 1, 6)
    b.fill_box(1, 1, 10, 10, "ink", 1, 5)
    if is_filled:
        b.box(1.5, 1.5, 9, 9, 4.5)
        b.shade(1, 1, 10, 10, "holy", "fire")
        b.ctx.fill()
