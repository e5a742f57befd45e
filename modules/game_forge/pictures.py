"""The tabs, switches and arrows of the forge. Of two looks the chosen one is below."""
from frames import picture, plate


@picture("./images/tabs/fusion", 116, 68, "anvil-impact", "fire")
@picture("./images/tabs/transfer", 116, 68, "card-exchange", "ice")
@picture("./images/tabs/conversion", 116, 68, "floating-crystal", "shield")
@picture("./images/tabs/history", 118, 68, "scroll-unfurled", "title-color")
def tab(b, symbol, color):
    for state in ("normal", "on"):
        plate(b, b.width, 34, state)
        b.symbol(symbol, 10, 5, 24, 24, color)
        b.ctx.translate(0, 34)


@picture("./images/improve", 43, 40)
def improve(b):
    """An exalted core, with room for their number before it."""
    for state in ("normal", "on"):
        plate(b, 43, 20, state)
        b.symbol("cut-diamond", 23, 4, 13, 12, "fire", flat=True)
        b.ctx.translate(0, 20)


@picture("./images/arrows/icon-arrow-rightlarge", 20, 24, "edge", False)
@picture("./images/arrows/icon-arrow-rightlarge-filled", 20, 24, "gold", False)
@picture("./images/arrows/icon-arrow-down", 24, 20, "bronze", True)
def chevron(b, color, points_down):
    outline = ((2, 2), (9, 2), (18, 12), (9, 22), (2, 22), (10, 12))
    points = [(y, x) for x, y in outline] if points_down else outline
    b.polygon([(x + 0.5, y + 1) for x, y in points], "ink")
    b.polygon(points, color)
