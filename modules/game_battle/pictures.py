"""The stroke across a filter whose creatures are hidden."""
from frames import picture
from settings import stroke


@picture("game/battle/crossed-out", 16, 16)
def crossed_out(b):
    stroke(b, ((1.5, 14.5), (14.5, 1.5)), "health+20")
