/*
 * Small helpers that create widgets, connect clicks and set texts, tooltips and icon cells,
 * together with ModFrame, which draws one mod. The helpers keep no state between calls. Icons rest
 * on showCell, which clips a square from a sheet of one row; showSmallGem and socketCell work out
 * the number of that square from vocation, domain and quality. A ModFrame finds its parts once and
 * holds them, so it can rename and redraw them later.
 */
#include "modules/game_wheel/widgets.h"

#include "engine/toolkit/library/button.h"
#include "modules/game_wheel/mod_texts.h"

namespace qn::game_wheel {

namespace {
// The sheet of frames holds the tiers first and their hover forms from cell 4 on, so a tier must
// stay below 4.
constexpr int kFrameSide = 50, kFirstHoverCell = 4, kSmallGemSide = 32;
}

std::string numbered(std::string_view id, int number) { return std::string(id) + std::to_string(number); }

Ref<Widget> addWidget(std::string_view style, Widget& parent, std::string id) {
  const Ref<Widget> widget = Widget::createNeeded(style, &parent);
  widget->setId(std::move(id));
  return widget;
}

void onClick(Widget& widget, std::function<void()> action) {
  connect(&widget, widget.clicked, [action = std::move(action)] {
    action();
    return true;
  });
}

void onClickWithin(Widget& widget, const std::function<void()>& action) {
  // Phantoms and buttons get no handler themselves, but the walk still goes on into their
  // children.
  if (!widget.isPhantom() && !dynamic_cast<Button*>(&widget)) onClick(widget, action);
  for (const Ref<Widget>& child : widget.children()) onClickWithin(*child, action);
}

Ref<Image> wheelPicture(std::string_view name) { return Image::load("/images/game/wheel/" + std::string(name)); }

Color effectColor(bool isActive) { return isActive ? Color{0xc0, 0xc0, 0xc0} : Color{0x70, 0x70, 0x70}; }

void showText(Widget& label, const Value& text, bool isActive) {
  label.change(&ComputedStyle::color, effectColor(isActive));
  text.isList() ? label.setColoredText(text) : label.setText(text.text());
}

void showTooltip(Widget& widget, const Value& tooltip) {
  // Removed first, so that a plain tooltip never stays beside a coloured one, and an empty text
  // needs no step of its own.
  widget.removeTooltip();
  if (tooltip.isList())
    widget.setColoredTooltip(tooltip);
  else if (!tooltip.text().empty())
    widget.setTooltip(tooltip);
}

void showModText(Widget& label, const std::string& text) {
  label.setText(shortModText(text));
  // Compares with what the label now holds: if shortening changed nothing, the tooltip would
  // repeat the label and is left out.
  showTooltip(label, label.text() == text ? "" : text);
}

void showOffer(Widget& button, const Offer& offer) {
  button.setOn(offer.isLit);
  showTooltip(button, offer.tooltip);
}

void showGrey(Widget& widget, bool isGrey) {
  static const Name grey("image_black_white");
  // An empty name takes the shader off again.
  widget.change(&ComputedStyle::shader, isGrey ? grey : Name());
}

void showCell(Widget& widget, int cell, int side) {
  // Cell 3 of a sheet with side 34 starts at x = 102.
  widget.change(&ComputedStyle::imageClip, {cell * side, 0, side, side});
}

void showSmallGem(Widget& widget, Vocation vocation, const Gem& gem) {
  // Sorted by vocation, then domain, then quality. With 4 domains and, say, 3 qualities, vocation
  // 2, domain 1 and type 2 give (1 * 4 + 1) * 3 + 2 = 17.
  showCell(widget, ((static_cast<int>(vocation) - 1) * kDomains + gem.gemDomain) * kQualities + gem.gemType,
           kSmallGemSide);
}

int socketCell(int domain, int resonance, const Gem* gem) {
  if (resonance == 0) return 0;
  const bool matches = gem && gem->gemType + 1 == resonance;
  // Cell 0 is the socket without resonance, then come the matching cells and after them as many
  // for the rest. With 4 domains and, say, 3 qualities, domain 1 at resonance 2 gives 5 for a
  // match and 17 otherwise. A resonance above kQualities would run into the next domain's cells.
  return (matches ? 0 : kDomains * kQualities) + domain * kQualities + resonance;
}

// Looks the parts up by the layout's ids, so it has to run before name() changes them.
ModFrame::ModFrame(Widget& frame)
    : frame_(&frame),
      icon_(&frame.find("icon")),
      basic_(&frame.find("basicMod")),
      supreme_(&frame.find("supremeMod")),
      potential_(&frame.find("potential")),
      hover_(&frame.find("hover")) {}

void ModFrame::name(int number, std::string_view iconId) {
  frame_->setId(numbered("fragmentType", number));
  icon_->setId(numbered(iconId, number));
  basic_->setId(numbered("basicMod", number));
  supreme_->setId(numbered("supremeMod", number));
}

void ModFrame::show(const Mod* mod, int tier, int ownTier) const {
  showCell(*frame_, tier, kFrameSide);
  // With the default own tier of 0 the potential stays hidden.
  potential_->setVisible(ownTier > tier);
  if (ownTier > tier) showCell(*potential_, ownTier, kFrameSide);
  basic_->setVisible(mod && !mod->supreme);
  supreme_->setVisible(mod && mod->supreme);
  // Without a mod both icons are hidden above, and their old cell does not matter.
  if (mod) showCell(mod->supreme ? *supreme_ : *basic_, mod->id, mod->supreme ? kSupremeIconSide : kBasicIconSide);
}

void ModFrame::setGrey(bool isGrey) const {
  for (const Ref<Widget>& part : {frame_, basic_, supreme_}) showGrey(*part, isGrey);
}

void ModFrame::showHover(int tier, bool on) const {
  showCell(*hover_, kFirstHoverCell + tier, kFrameSide);
  hover_->setVisible(on);
}

}  // namespace qn::game_wheel
