"""The signs on the buttons that shrink the toolbar and bring it back."""
import cairo

from frames import picture


@picture("./images/shrink", 12, 12, -1)
@picture("./images/expand", 12, 12, 1)
def chevrons(b, down):
    b.ctx.set_line_cap(cairo.LINE_CAP_ROUND)
    for middle in (4, 8):
        for x, y in ((2.5, -1.5), (6, 1.5), (9.5, -1.5)):
            b.ctx.line_to(x, middle + down * y)
        b.paint("text-dim")
        b.ctx.set_line_width(1.5)
        b.ctx.stroke()
