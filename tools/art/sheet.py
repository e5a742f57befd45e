"""Puts all made pictures on one sheet, each as drawn for 100 % and for 200 %, with its name."""
import os

from PIL import Image, ImageDraw, ImageFont

GROUND, TEXT = (35, 31, 26), (190, 179, 161)


def make(out, file, width=1900):
    font = ImageFont.truetype(os.path.join(out, "data/fonts/ttf/text.ttf"), 11)
    cells = []
    for folder, _, names in sorted(os.walk(out)):
        for name in sorted(names):
            if name.endswith("@2x.png"):
                path = os.path.join(folder, name)
                large = Image.open(path).convert("RGBA")
                small = Image.open(path.replace("@2x", "")).convert("RGBA")
                room = width - 12
                large, small = (p.crop((0, 0, min(p.width, room), p.height)) for p in (large, small))
                label = os.path.relpath(path, out).removeprefix("data/images/").replace("@2x.png", "")
                cells.append((folder, label, small, large))
    places, x, y, line, last = [], 6, 6, 0, ""
    for folder, label, small, large in cells:
        beside = small.width + large.width + 6 < width - 12
        across = small.width + large.width + 6 if beside else large.width
        down = max(small.height, large.height) if beside else small.height + large.height + 4
        text = label if folder != last else label.rsplit("/", 1)[-1]
        across = max(across, int(font.getlength(text)))
        if x + across > width or folder != last:
            x, y, line = 6, y + line + (14 if folder != last else 6), 0
        places.append((x, y, text, small, large, beside))
        x, line, last = x + across + 14, max(line, down + 18), folder

    sheet = Image.new("RGB", (width, y + line + 6), GROUND)
    pen = ImageDraw.Draw(sheet)
    for x, y, text, small, large, beside in places:
        pen.text((x, y), text, TEXT, font)
        sheet.paste(small, (x, y + 15), small)
        sheet.paste(large, (x + small.width + 6, y + 15) if beside else (x, y + 19 + small.height), large)
    sheet.save(file)
    print(f"Sheet of {len(cells)} pictures: {file}")
