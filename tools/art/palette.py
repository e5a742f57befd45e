"""The colours of the styles, for pictures too."""
import re


def read(file):
    """Colours by name from the variables of the styles, as (red, green, blue) from 0 to 1."""
    with open(file, encoding="utf-8") as f:
        rows = re.findall(r"^([\w-]+): #(\w\w)(\w\w)(\w\w)\s*$", f.read(), re.M)
    return {name: tuple(int(part, 16) / 255 for part in parts) for name, *parts in rows}


def mix(a, b, share):
    """The colour that is `share` of the way from a to b."""
    return tuple(x + (y - x) * share for x, y in zip(a, b))


def lighter(color, share):
    return mix(color, (1, 0.97, 0.9), share)


def darker(color, share):
    return mix(color, (0.03, 0.02, 0.02), share)
