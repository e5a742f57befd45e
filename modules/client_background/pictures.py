"""The picture behind the login window: dusk over hills, and a town with lit windows."""
import math

import cairo
import numpy as np
from PIL import Image, ImageFilter

import palette
from frames import painting

W, H = 1920, 1080
HORIZON = 610
SUN = (1290, 600)


def smooth_noise(random, width, height, across, down, octaves=4):
    """Clouds of values from 0 to 1: ever finer grids, each half as strong, drawn together."""
    total, strength = np.zeros((height, width)), 1.0
    for k in range(octaves):
        grid = random.random((max(2, down * 2 ** k), max(2, across * 2 ** k))).astype(np.float32)
        total += strength * np.asarray(Image.fromarray(grid).resize((width, height), Image.BICUBIC))
        strength /= 2
    return (total - total.min()) / (total.max() - total.min())


def blend(picture, color, share):
    """Lays a colour, or a picture, over a picture by a share for each pixel."""
    picture += (np.asarray(color, dtype=np.float64) - picture) * share[..., None]


def rgb(text):
    return np.array(palette.rgb(text))


def ramp(stops, values):
    """Colours along a ramp of (place, "rrggbb")."""
    places = [p for p, _ in stops]
    colors = np.array([rgb(c) for _, c in stops])
    return np.stack([np.interp(values, places, colors[:, k]) for k in range(3)], axis=-1)


SKY = ((0, "0f1430"), (0.28, "262850"), (0.5, "563f66"), (0.7, "9c5a62"), (0.86, "dc8a5a"), (1, "f6c07a"))


def sky(random):
    y, x = np.mgrid[0:H, 0:W].astype(np.float64)
    near = np.hypot((x - SUN[0]) / 1.9, (y - SUN[1]) * 1.15)
    picture = ramp(SKY, np.clip(y / HORIZON - 0.16 * np.clip(np.abs(x - SUN[0]) / 1300, 0, 1), 0, 1))
    blend(picture, rgb("ffdc9a"), 0.75 * np.exp(-(near / 210) ** 1.3))

    for _ in range(260):
        sx, sy, light = random.integers(0, W), random.integers(0, 380), random.random()
        share = light * max(0, 1 - sy / 380)
        picture[sy, sx] += (rgb("fff4e0") - picture[sy, sx]) * share
        if light > 0.9:
            picture[sy, sx - 1:sx + 2] += 0.18 * share
            picture[max(0, sy - 1):sy + 2, sx] += 0.18 * share

    veil = smooth_noise(random, W, H, 3, 12, 5)
    veil = np.clip((veil - 0.5) * 3.2, 0, 1) * np.clip(1.15 - np.abs(y - 330) / 330, 0, 1)
    light = np.clip(np.exp(-near / 620) * 1.5, 0, 1)
    under = np.clip((np.roll(veil, -9, 0) - veil) * -7, 0, 1)
    cloud = rgb("3b2f52") + (rgb("ef9a68") - rgb("3b2f52")) * (light * (0.35 + 0.65 * under))[..., None]
    blend(picture, cloud, veil * 0.72)
    return picture


def ridge(random, base, height, rough, lift=None):
    """The upper edge of a hill for each column."""
    x = np.arange(W)
    edge = np.full(W, float(base))
    for k in range(7):
        points = random.random(3 + int(rough * 2 ** k))
        wave = np.interp(x, np.linspace(0, W, len(points)), points) if k > 2 else \
            np.asarray(Image.fromarray(points[None].astype(np.float32)).resize((W, 1), Image.BICUBIC))[0]
        edge -= (wave - 0.5) * height / 1.75 ** k
    if lift:
        middle, width, by = lift
        edge -= by * np.exp(-((x - middle) / width) ** 2)
    return edge


def hill(picture, edge, top, bottom, depth=170):
    """Fills below an edge, hazier towards its foot."""
    y = np.arange(H)[:, None]
    share = np.clip(y - edge[None], 0, 1)
    blend(picture, ramp(((0, top), (1, bottom)), np.clip((y - edge[None]) / depth, 0, 1)), share)


def layer():
    surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, W, H)
    return surface, cairo.Context(surface)


def lay(picture, surface, glow=0):
    """Puts a drawn layer on the picture; with a glow, its blurred light is added as well."""
    pixels = np.ndarray((H, W, 4), np.uint8, surface.get_data()).astype(np.float64) / 255
    color, alpha = pixels[..., 2::-1], pixels[..., 3:]
    picture *= 1 - alpha
    picture += color
    if glow:
        light = Image.fromarray((color * 255).astype(np.uint8))
        for radius, strength in ((glow * 0.35, 0.9), (glow, 1.3)):
            picture += strength * np.asarray(light.filter(ImageFilter.GaussianBlur(radius))) / 255 * (1 - picture)


def house(c, lamps, random, x, y, width, height, tone, lit):
    """A gabled house whose foot is at (x, y); its side towards the sun catches some light."""
    wall, roof = [tuple(rgb(t) * tone) for t in ("6a4a48", "43303e")]
    peak = width * random.uniform(0.42, 0.62)
    c.set_source_rgb(*wall)
    c.rectangle(x, y - height, width, height + 5)
    c.fill()
    c.set_source_rgb(*roof)
    for point in ((x - 3, y - height + 1), (x + width * 0.5, y - height - peak), (x + width + 3, y - height + 1)):
        c.line_to(*point)
    c.fill()
    c.set_source_rgba(1, 0.72, 0.46, 0.32 * tone)
    side = 1 if x < SUN[0] else 0
    c.set_line_width(1.4)
    c.move_to(x + width * 0.5, y - height - peak)
    c.line_to(x + (width + 3 if side else -3), y - height + 1)
    c.stroke()
    if random.random() < 0.45:
        c.set_source_rgb(*roof)
        c.rectangle(x + width * random.choice((0.2, 0.7)), y - height - peak * 0.95, 4, peak * 0.7)
        c.fill()
    size = 3.2 if width < 34 else 4.4
    columns = int((width - 6) // (size * 2.4))
    for row in range(int((height - 4) // (size * 2.7)) + 1):
        for column in range(columns):
            if random.random() < lit:
                wx = x + 5 + column * size * 2.4
                wy = y - height + 5 + row * size * 2.7
                lamps.set_source_rgb(1, random.uniform(0.7, 0.84), random.uniform(0.32, 0.5))
                lamps.rectangle(wx, wy, size, size * 1.35)
                lamps.fill()


def tower(c, lamps, x, y, width, height, tone, pointed):
    """A tower of the castle: battlements or a pointed roof, and a few narrow lights."""
    wall, roof = [tuple(rgb(t) * tone) for t in ("5b4350", "382a40")]
    c.set_source_rgb(*wall)
    c.rectangle(x, y - height, width, height + 60)
    c.fill()
    c.rectangle(x - 2, y - height, width + 4, 6)
    c.fill()
    if pointed:
        c.set_source_rgb(*roof)
        for point in ((x - 4, y - height), (x + width / 2, y - height - width * 1.7), (x + width + 4, y - height)):
            c.line_to(*point)
        c.fill()
    else:
        for k in range(int(width // 7) + 1):
            c.rectangle(x - 2 + k * 7, y - height - 5, 4, 6)
        c.fill()
    c.set_source_rgba(1, 0.72, 0.46, 0.3 * tone)
    c.rectangle(x + (width - 1.5 if x < SUN[0] else 0), y - height + 6, 1.5, height - 8)
    c.fill()
    lamps.set_source_rgb(1, 0.8, 0.45)
    for k in range(int(height // 46)):
        lamps.rectangle(x + width * 0.5 - 1.5, y - height + 16 + 44 * k, 3, 8)
    lamps.fill()


def town(picture, random, edge, near):
    """The castle on its hill, and rows of houses down to the nearer hill; the nearer, the larger and darker."""
    surface, c = layer()
    lamp_surface, lamps = layer()
    top = int(np.argmin(edge[1150:1700])) + 1150
    for dx, width, height, pointed in ((-74, 22, 74, True), (-46, 74, 44, False), (-18, 30, 122, True),
                                       (30, 20, 88, True), (54, 52, 34, False), (100, 18, 62, True)):
        tower(c, lamps, top + dx, edge[top] + 12, width, height, 0.86, pointed)
    for share, scale, tone, spread in ((0.14, 0.6, 0.86, 190), (0.28, 0.7, 0.77, 260), (0.44, 0.82, 0.68, 320),
                                       (0.62, 0.95, 0.59, 370), (0.8, 1.08, 0.5, 400), (1, 1.2, 0.42, 430)):
        x = top - spread + random.uniform(0, 30)
        while x < top + spread:
            width = random.uniform(26, 46) * scale
            at = int(np.clip(x + width / 2, 0, W - 1))
            foot = edge[at] + (near[at] + 5 - edge[at]) * share + random.uniform(-5, 5) * (share < 1)
            foot = max(foot, edge[top] + 30)
            if random.random() < 0.3:
                c.set_source_rgb(*(rgb("3d3040") * tone))
                c.arc(x + width * random.random(), foot - 5 * scale, 10 * scale, 0, 2 * math.pi)
                c.fill()
            if random.random() < 0.88:
                house(c, lamps, random, x, foot, width, random.uniform(16, 30) * scale, tone, 0.5)
            x += width * random.uniform(0.92, 1.35)
    lay(picture, surface)
    lay(picture, lamp_surface, 14)


def pine(c, random, x, foot, height):
    """A fir as a stack of ragged skirts."""
    c.rectangle(x - height * 0.012, foot - height * 0.2, height * 0.024, height * 0.25)
    c.fill()
    levels = 13
    for side in (-1, 1):
        c.move_to(x, foot - height)
        for k in range(1, levels + 1):
            share = k / levels
            reach = height * 0.2 * share ** 0.9 * random.uniform(0.8, 1.15)
            c.line_to(x + side * reach, foot - height * (1 - share * 0.9) + height * 0.018)
            c.line_to(x + side * reach * 0.5, foot - height * (1 - share * 0.9) - height * 0.004)
        c.line_to(x, foot - height * 0.08)
        c.fill()


def lake(picture, random, near):
    """Still water in the valley, up to the nearer hill: it keeps the light of the sky."""
    y, x = np.mgrid[0:H, 0:W].astype(np.float64)
    shore = ridge(random, 810, 12, 4)
    shore += 60 * np.clip((np.arange(W) - 800) / 260, 0, 1) ** 2 + 26 * np.clip((240 - np.arange(W)) / 240, 0, 1)
    inside = np.clip((y - shore[None]) / 1.5, 0, 1) * (y < near[None] + 4)
    depth = np.clip((y - 806) / 110, 0, 1)
    water = ramp(((0, "d08c66"), (0.3, "8f5a66"), (1, "3a3050")), depth)
    lines = np.asarray(Image.fromarray(random.random((220, 9)).astype(np.float32)).resize((W, H), Image.BICUBIC))
    water *= (0.86 + 0.28 * lines)[..., None]
    blend(water, rgb("ffd08a"), 0.5 * np.exp(-((x - 860) / 150) ** 2) * (0.35 + lines * 0.65) * (1 - depth * 0.6))
    blend(picture, water, inside * 0.92)


def road(t, gate):
    """The way from the viewer (t = 0) to the gate (t = 1): middle and width."""
    bend = 1 - t
    return (gate[0] - 330 * bend ** 1.5 + 165 * math.sin(t * 6.0) * bend,
            gate[1] + (H + 12 - gate[1]) * bend ** 1.45, 190 * bend ** 1.9 + 9)


def foreground(picture, random, near):
    surface, c = layer()
    lamp_surface, lamps = layer()
    gate = (1180, near[1180] + 1)
    steps = [road(k / 120, gate) for k in range(121)]
    g = cairo.LinearGradient(0, 830, 0, H)
    g.add_color_stop_rgba(0, 0.66, 0.46, 0.4, 0.9)
    g.add_color_stop_rgba(1, 0.24, 0.17, 0.2, 0.9)
    c.set_source(g)
    for x, y, width in steps:
        c.line_to(x - width / 2, y)
    for x, y, width in reversed(steps):
        c.line_to(x + width / 2, y)
    c.fill()
    for t, side in ((0.16, 1), (0.33, -1), (0.5, 1), (0.66, -1), (0.82, 1)):
        x, y, width = road(t, gate)
        size = 0.22 + 1.15 * (1 - t) ** 1.5
        x += side * (width / 2 + 14 * size)
        c.set_source_rgb(0.07, 0.05, 0.07)
        c.rectangle(x - 2 * size, y - 78 * size, 4 * size, 80 * size)
        c.fill()
        lamps.set_source_rgb(1, 0.78, 0.42)
        lamps.arc(x, y - 82 * size, 5.5 * size, 0, 2 * math.pi)
        lamps.fill()
    lay(picture, surface)
    lay(picture, lamp_surface, 26)


def wood(picture, random, rise, reach, tone, tall):
    """Firs on the slopes at both sides, standing on ground of their own."""
    x = np.arange(W)
    slope = H + 60 - (rise + 60) * (np.exp(-(x / reach) ** 2) + np.exp(-((W - x) / (reach * 0.9)) ** 2))
    surface, c = layer()
    c.set_source_rgb(*rgb(tone))
    for side in (0, 1):
        for out in sorted(random.uniform(0, 1.25, 24)):
            at = out * reach if side == 0 else W - out * reach * 0.9
            foot = slope[int(np.clip(at, 0, W - 1))] + 10
            pine(c, random, at, foot, tall * random.uniform(0.55, 1.1) * (1.15 - 0.45 * out))
    lay(picture, surface)
    hill(picture, slope, tone, "0a080e", 160)


def mist(picture, random, middle, height, color, strength):
    y = np.arange(H)[:, None]
    veil = smooth_noise(random, W, H, 4, 7, 3) * np.exp(-((y - middle) / height) ** 2)
    blend(picture, rgb(color), veil * strength)


@painting("./images/background")
def draw(path):
    random = np.random.default_rng(20)
    picture = sky(random)
    hill(picture, ridge(random, 560, 190, 2), "8a5a68", "c88468", 120)
    hill(picture, ridge(random, 610, 150, 2), "6b4a62", "a86c66", 130)
    mist(picture, random, 640, 46, "f0b080", 0.55)
    hill(picture, ridge(random, 690, 120, 2), "4a3852", "7c5260", 150)
    mist(picture, random, 720, 40, "d89478", 0.4)
    edge = ridge(random, 745, 50, 1, (1440, 270, 135))
    hill(picture, edge, "3a2c42", "4c3546", 200)
    near = ridge(random, 890, 44, 1, (1380, 420, 36))
    lake(picture, random, near)
    town(picture, random, edge, near)
    mist(picture, random, 845, 30, "c08070", 0.28)
    hill(picture, near, "2c2334", "15101a", 210)
    wood(picture, random, 250, 330, "1d1826", 330)
    foreground(picture, random, near)
    wood(picture, random, 130, 250, "110d17", 470)
    y, x = np.mgrid[0:H, 0:W]
    picture *= 1 - 0.42 * np.clip(np.hypot((x - W / 2) / W, (y - H / 2) / H) - 0.32, 0, 1)[..., None] * 1.6
    picture += (random.random((H, W, 1)) - 0.5) / 160  # keeps the sky free of bands
    Image.fromarray((np.clip(picture, 0, 1) * 255).astype(np.uint8)).save(path, optimize=False, compress_level=6)
