"""The large buttons of the shrine."""
from frames import picture, plate
from palette import mix


@picture("./images/imbue_green", 128, 198, "rune-stone", "good")
@picture("./images/clear", 128, 198, "broom", "danger")
def action(b, symbol, color):
    """Plain, under the mouse and pressed, with room for a word below the symbol."""
    for state in ("normal", "hover", "pressed"):
        plate(b, 128, 66, state, mix(b.color("raised"), b.color(color), 0.18))
        b.symbol(symbol, 46, 7 + (state == "pressed"), 36, 36, color, stroke=1)
        b.ctx.translate(0, 66)


@picture("./images/imbue_empty", 128, 66)
def unavailable(b):
    plate(b, 128, 66, "disabled")
    b.symbol("rune-stone", 46, 7, 36, 36, "edge", flat=True)


@picture("./old_design/images/100percent", 132, 66, (("normal", "text-dim"), ("on", "good")))
@picture("./old_design/images/useprotection-disabled", 132, 66, (("disabled", "edge"), ("disabled", "edge")))
def protection(b, looks):
    """Off at the left, on at the right."""
    for state, color in looks:
        plate(b, 66, 66, state)
        b.symbol("clover", 11, 11, 44, 44, color, stroke=1)
        b.ctx.translate(66, 0)
