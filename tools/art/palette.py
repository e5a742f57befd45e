"""The colours of the styles, for pictures too."""
import re


def rgb(text):
    """The colour "rrggbb" as (red, green, blue) from 0 to 1."""
    return tuple(int(text[k:k + 2], 16) / 255 for k in (0, 2, 4))


def read(file):
    """Colours by name from the variables of the styles."""
    with open(file, encoding="utf-8") as f:
        return {name: rgb(text) for name, text in re.findall(r"^([\w-]+): #(\w{6})\s*$", f.read(), re.M)}


def mix(a, b, share):
    """The colour that is `share` of the way from a to b."""
    return tuple(x + (y - x) * share for x, y in zip(a, b))


def lighter(color, share):
    return mix(color, (1, 0.97, 0.9), share)


def darker(color, share):
    return mix(color, (0.03, 0.02, 0.02), share)
