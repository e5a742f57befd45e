"""The frames of the days, the arrows between them, and the marks of the streak."""
from frames import picture


@picture("./images/container-bonus-inactive", 66, 66)
def inactive(b):
    b.sunken(0, 0, 66, 66, "ground", 3)


@picture("./images/container-bonus-active", 132, 66)
def active(b):
    """As it waits, and pressed."""
    b.raised(0, 0, 66, 66, "selection-color+12", 3)
    b.sunken(66, 0, 66, 66, "selection-color", 3)
    for x in (0, 66):
        b.line_box(x + 1, 1, 64, 64, "gold", 1, 2, 1.5)


@picture("./images/arrow", 10, 7)
def arrow(b):
    """Towards a day to come, and passed."""
    for x, color in ((0, "edge+20"), (5, "good")):
        b.polygon([(x, 0), (x + 5, 3.5), (x, 7)], color)


@picture("./images/banner", 20, 24)
def banner(b):
    b.polygon([(0, 0), (20, 0), (20, 24), (10, 18), (0, 24)], "ink")
    b.polygon([(1, 0), (19, 0), (19, 22), (10, 16.7), (1, 22)], "health-30")


@picture("./images/icon-rewardstreak-default", 66, 66, "skill")
@picture("./images/icon-rewardstreak-bronze", 66, 66, "fire-20")
@picture("./images/icon-rewardstreak-silver", 66, 66, "physical+30")
@picture("./images/icon-rewardstreak-gold", 66, 66, "gold")
def streak(b, color):
    """A wreath around the place of the number."""
    b.fill_box(15, 15, 36, 36, "ink", 0.8, 18)
    b.symbol("laurels", 1, 1, 64, 64, color, stroke=1)
