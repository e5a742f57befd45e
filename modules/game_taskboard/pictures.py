"""The task board's tabs, marks and the backdrops of its cards."""
import cairo
import settings
from frames import picture
from palette import darker, lighter, mix

IMAGES = "./assets/images/"


@picture(IMAGES + "icon-currency-bountypoints", 12, 12, settings.mark, "wax-seal", "health")
@picture(IMAGES + "icon-currency-taskpoints", 12, 12, settings.mark, "paw-print", "experience")
@picture(IMAGES + "icon-currency-soulseals", 12, 12, settings.mark, "spectre", "ice")
@picture(IMAGES + "icon-reroll-token", 12, 12, settings.mark, "clockwise-rotation", "good")
@picture(IMAGES + "icon-experience", 12, 12, settings.mark, "round-star", "gold")
@picture(IMAGES + "icon-kill-tracker", 12, 12, settings.mark, "paw-print", "good")
@picture(IMAGES + "icon-tab-bounty", 28, 28, settings.icon, "wanted-reward", "title-color")
@picture(IMAGES + "icon-tab-weekly", 28, 28, settings.icon, "calendar", "ice")
@picture(IMAGES + "icon-tab-shop", 28, 28, settings.icon, "swap-bag", "experience")
@picture(IMAGES + "icon-empty-slot", 32, 32, settings.icon, "paw-print", "text-disabled")
@picture(IMAGES + "icon-any-creature", 32, 32, settings.icon, "monster-grasp", "danger")
@picture(IMAGES + "icon-locked", 32, 32, settings.icon, "padlock", "bronze")
@picture(IMAGES + "icon-bountyring-damageagainstmonster", 40, 40, settings.tile, "sword-wound", "fire")
@picture(IMAGES + "icon-bountyring-lifeleech", 40, 40, settings.tile, "heart-drop", "health")
@picture(IMAGES + "icon-bountyring-moreloot", 40, 40, settings.tile, "open-treasure-chest", "experience")
@picture(IMAGES + "icon-bountyring-doublebestiarychance", 40, 40, settings.tile, "scroll-unfurled", "skill")
@picture(IMAGES + "icon_tasksystem_promotionpoint", 64, 64, settings.tile, "cartwheel", "shield")
@picture(IMAGES + "icon_tasksystem_expansion", 64, 64, settings.tile, "calendar", "ice")
def symbol(b, setting, name, color):
    setting(b, b.width, b.height, name, color)


def backdrop(b, color, glow_at, glow_radius):
    """A card with a coloured band for its title, and a glow behind its picture."""
    w, h, color = b.width, b.height, b.color(color)
    b.fill_box(0, 0, w, h, "ink", 1, 3)
    b.fill_box(1, 1, w - 2, h - 2, "panel+2", 1, 2)
    glow = cairo.RadialGradient(*glow_at, 0, *glow_at, glow_radius)
    glow.add_color_stop_rgba(0, *color, 0.38)
    glow.add_color_stop_rgba(1, *color, 0)
    b.ctx.set_source(glow)
    b.ctx.rectangle(1, 1, w - 2, h - 2)
    b.ctx.fill()
    band = mix(b.color("ground"), color, 0.36)
    b.shade(1, 1, w - 2, 24, band, darker(band, 0.4), 0)
    b.ctx.rectangle(1, 1, w - 2, 24)
    b.ctx.fill()
    b.fill_box(1, 25, w - 2, 1, "ink")
    b.line_box(1, 1, w - 2, h - 2, mix(b.color("edge"), color, 0.4), 1, 2)


@picture(IMAGES + "backdrop_tasksystem_normal_task", 254, 268, "bronze", 1)
@picture(IMAGES + "backdrop_tasksystem_silver_task", 254, 268, (0.72, 0.78, 0.86), 2)
@picture(IMAGES + "backdrop_tasksystem_gold_task", 254, 268, "gold", 3)
def bounty(b, color, stars):
    backdrop(b, color, (b.width / 2, 76), 84)
    for k in range(stars):
        b.symbol("round-star", 8, 33 + 15 * k, 13, 13, lighter(b.color(color), 0.1), stroke=0.75, flat=True)


@picture(IMAGES + "backdrop_huntingtaskpoint_shop_decoration", 249, 140, "bronze")
@picture(IMAGES + "backdrop_huntingtaskpoint_shop_Mount", 249, 140, "skill")
@picture(IMAGES + "backdrop_huntingtaskpoint_shop_outfit", 249, 140, "mana")
@picture(IMAGES + "backdrop_huntingtaskpoint_shop_boost", 249, 140, "shield")
def offer(b, color):
    backdrop(b, color, (41, 67), 56)
