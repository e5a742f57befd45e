"""The button to a container's parent, and the signs on those that turn its pages."""
from frames import picture


@picture("./images/up", 12, 12 * 3)
def up(b):
    """Like the other buttons of a title bar: plain, under the mouse, pressed."""
    for face, color in (("panel+6", "text-dim"), ("edge", "text-color"), ("ground", "gold")):
        b.raised(0, 0, 12, 12, face, 2)
        b.polygon(((6, 2), (9.5, 6), (7, 6), (7, 10), (5, 10), (5, 6), (2.5, 6)), color)
        b.ctx.translate(0, 12)


@picture("./images/previous", 12, 12, -1)
@picture("./images/next", 12, 12, 1)
def page(b, way):
    b.polygon(((6 - 2.5 * way, 2), (6 + 3 * way, 6), (6 - 2.5 * way, 10)), "text-color")
