"""The frame around a slot while the adventurer's blessing lasts."""
from frames import picture


@picture("./images/adventurer", 36, 36)
def adventurer(b):
    b.line_box(0, 0, 36, 36, "gold", 0.9, 3, 1.5)
