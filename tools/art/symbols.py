"""Vector symbols: read from the icon package, drawn in this game's one manner."""
import json

import cairo
from fontTools.pens.basePen import BasePen
from fontTools.svgLib.path import parse_path


class Symbols:
    """All symbols of the package; a path is parsed when it is first asked for."""

    def __init__(self, file):
        with open(file, encoding="utf-8") as f:
            self.bodies = {k: v["body"] for k, v in json.load(f)["icons"].items()}
        self.paths, self.sizes = {}, {}

    def extents(self, name):
        """The symbol's own edges: left, top, right, bottom."""
        if name not in self.sizes:
            ctx = cairo.Context(cairo.ImageSurface(cairo.FORMAT_A8, 1, 1))
            self.trace(ctx, name)
            self.sizes[name] = ctx.path_extents()
        return self.sizes[name]

    def trace(self, ctx, name):
        """Appends the symbol's outline to the context's path, in the package's measures."""
        if name not in self.paths:
            if name not in self.bodies:
                raise KeyError(f"there is no symbol named {name}")
            recorder = Recorder()
            parse_path(self.bodies[name].split(' d="', 1)[1].split('"', 1)[0], recorder)
            self.paths[name] = recorder.steps
        for step, points in self.paths[name]:
            getattr(ctx, step)(*points)


class Recorder(BasePen):
    """Keeps a path as calls of a drawing context."""

    def __init__(self):
        super().__init__(None)
        self.steps = []

    def _moveTo(self, p):
        self.steps.append(("move_to", p))

    def _lineTo(self, p):
        self.steps.append(("line_to", p))

    def _curveToOne(self, a, b, c):
        self.steps.append(("curve_to", (*a, *b, *c)))

    def _closePath(self):
        self.steps.append(("close_path", ()))

    def _endPath(self):
        pass
