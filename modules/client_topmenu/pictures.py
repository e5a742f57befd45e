"""How good the line to the server is."""
from frames import picture


@picture("ui/high_ping", 12, 12, 1, "danger")
@picture("ui/medium_ping", 12, 12, 2, "warning")
@picture("ui/low_ping", 12, 12, 3, "good")
def ping(b, bars, color):
    """The quicker the answer, the more bars."""
    for k in range(3):
        b.fill_box(4 * k, 8 - 4 * k, 4, 4 + 4 * k, "ink")
        b.fill_box(4 * k + 1, 9 - 4 * k, 2, 2 + 4 * k, color if k < bars else "edge")
