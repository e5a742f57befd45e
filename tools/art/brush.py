"""The hand that draws everything: one light from the top left, one dark stroke around things."""
import math

import cairo

from palette import darker, lighter, mix


class Brush:
    """Draws on one picture. All measures are in pixels at 100 %; a larger scale only adds detail."""

    def __init__(self, width, height, scale, colors, symbols):
        self.width, self.height, self.scale = width, height, scale
        self.colors, self.symbols = colors, symbols
        self.surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, width * scale, height * scale)
        self.ctx = cairo.Context(self.surface)
        self.ctx.scale(scale, scale)

    def color(self, name):
        """A colour of the palette by name; "name+20" is lighter by 20 %, "name-20" darker."""
        if not isinstance(name, str):
            return name
        for sign, change in (("+", lighter), ("-", darker)):
            base, found, percent = name.rpartition(sign)
            if found and percent.isdigit():
                return change(self.colors[base], int(percent) / 100)
        if name not in self.colors:
            raise KeyError(f"there is no colour named {name}")
        return self.colors[name]

    def paint(self, color, alpha=1.0):
        self.ctx.set_source_rgba(*self.color(color), alpha)

    def shade(self, x, y, w, h, top, bottom, slant=0.35):
        """Paints with a gradient from the lit top left to the bottom right."""
        g = cairo.LinearGradient(x, y, x + w * slant, y + h)
        g.add_color_stop_rgba(0, *self.color(top), 1)
        g.add_color_stop_rgba(1, *self.color(bottom), 1)
        self.ctx.set_source(g)

    # Shapes

    def box(self, x, y, w, h, radius=0.0):
        c = self.ctx
        if radius <= 0:
            c.rectangle(x, y, w, h)
            return
        c.new_sub_path()
        for i, (cx, cy) in enumerate(((x + w - radius, y + radius), (x + w - radius, y + h - radius),
                                      (x + radius, y + h - radius), (x + radius, y + radius))):
            c.arc(cx, cy, radius, (i - 1) * math.pi / 2, i * math.pi / 2)
        c.close_path()

    def fill_box(self, x, y, w, h, color, alpha=1.0, radius=0.0):
        self.box(x, y, w, h, radius)
        self.paint(color, alpha)
        self.ctx.fill()

    def line_box(self, x, y, w, h, color, alpha=1.0, radius=0.0, line=1.0):
        """A frame of the given line width whose outer edge is the box."""
        half = line / 2
        self.box(x + half, y + half, w - line, h - line, max(0, radius - half))
        self.paint(color, alpha)
        self.ctx.set_line_width(line)
        self.ctx.stroke()

    def polygon(self, points, color, alpha=1.0):
        self.ctx.new_path()
        for p in points:
            self.ctx.line_to(*p)
        self.ctx.close_path()
        self.paint(color, alpha)
        self.ctx.fill()

    def raised(self, x, y, w, h, face, radius=2.0, glow=None):
        """A raised plate: dark outline, shaded face, a lit edge at the top left."""
        face = self.color(face)
        self.fill_box(x, y, w, h, "ink", 1, radius)
        self.box(x + 1, y + 1, w - 2, h - 2, radius - 1)
        self.shade(x, y, w, h, lighter(face, 0.07), darker(face, 0.22), 0)
        self.ctx.fill()
        self.rim(x + 1, y + 1, w - 2, h - 2, lighter(face, 0.26), darker(face, 0.38), radius - 1)
        if glow:
            self.line_box(x + 1, y + 1, w - 2, h - 2, glow, 0.75, radius - 1)

    def sunken(self, x, y, w, h, floor, radius=2.0, glow=None):
        """A carved hollow: shadow at the top left, a lit lower edge."""
        floor = self.color(floor)
        self.fill_box(x, y, w, h, mix(floor, self.color("edge"), 0.55), 1, radius)
        self.fill_box(x, y, w, h - 1, "ink", 1, radius)
        self.box(x + 1, y + 1, w - 2, h - 2, radius - 1)
        self.shade(x, y, w, h, darker(floor, 0.3), floor, 0)
        self.ctx.fill()
        self.fill_box(x + 1, y + 1, w - 2, 1, "ink", 0.35)
        if glow:
            self.line_box(x, y, w, h, glow, 0.9, radius)

    def rim(self, x, y, w, h, light, dark, radius=0.0):
        """One line along the edge: light above and left, dark below and right."""
        g = cairo.LinearGradient(x, y, x + min(w, h) * 0.4, y + h)
        g.add_color_stop_rgba(0, *light, 1)
        g.add_color_stop_rgba(0.45, *light, 0.25)
        g.add_color_stop_rgba(0.55, *dark, 0.3)
        g.add_color_stop_rgba(1, *dark, 1)
        self.box(x + 0.5, y + 0.5, w - 1, h - 1, max(0, radius - 0.5))
        self.ctx.set_source(g)
        self.ctx.set_line_width(1)
        self.ctx.stroke()

    # Symbols

    def symbol(self, name, x, y, w, h, color, stroke=0.0, bold=0.0, alpha=1.0, flat=False, rim="ink"):
        """Draws a symbol as large as the box allows. `stroke` is the dark outline's width, `bold` thickens
        what would be too fine. "name<" is mirrored, "name^", "name>", "name_" and "name/" are turned."""
        c = self.ctx
        turn = name[-1] if name[-1] in "<^>/_" else ""
        name = name.rstrip("<^>/_")
        x, y, w, h = (x + stroke, y + stroke, w - 2 * stroke, h - 2 * stroke)
        c.save()
        c.new_path()
        c.translate(x + w / 2, y + h / 2)
        angle = {"^": -math.pi / 2, ">": math.pi / 2, "/": math.pi / 4, "_": math.pi}.get(turn, 0)
        c.rotate(angle)
        if turn == "<":
            c.scale(-1, 1)
        left, top, right, bottom = self.symbols.extents(name)
        across, down = right - left, bottom - top
        if turn in ("^", ">"):
            w, h = h, w
        size = min((w - bold) / across, (h - bold) / down)
        c.scale(size, size)
        c.translate(-(left + right) / 2, -(top + bottom) / 2)
        self.symbols.trace(c, name)
        c.restore()
        c.set_line_join(cairo.LINE_JOIN_ROUND)
        if stroke:
            self.paint(rim, alpha)
            c.set_line_width(2 * stroke + bold)
            c.stroke_preserve()
        color = self.color(color)
        if flat:
            self.paint(color, alpha)
        else:
            g = cairo.LinearGradient(x, y, x + w * 0.4, y + h)
            g.add_color_stop_rgba(0, *lighter(color, 0.3), alpha)
            g.add_color_stop_rgba(1, *darker(color, 0.18), alpha)
            c.set_source(g)
        if bold:
            c.set_line_width(bold)
            c.stroke_preserve()
        c.fill()
