#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_wheel/gem_offers.h"

// What the three menus do alike with their widgets, and the cells of the sheets that they share.

namespace qn::game_wheel {

/// "icon" and 3 give "icon3".
std::string numbered(std::string_view id, int number);
Ref<Widget> addWidget(std::string_view style, Widget& parent, std::string id);
void onClick(Widget& widget, std::function<void()> action);
/// Also on those of its parts that catch the mouse for their tooltips, but for the buttons.
void onClickWithin(Widget& widget, const std::function<void()>& action);
Ref<Image> wheelPicture(std::string_view name);

/// Light for what is in effect, dim for what is not yet.
Color effectColor(bool isActive);
/// A coloured list keeps its own colours.
void showText(Widget& label, const Value& text, bool isActive);
/// A text or a coloured list; an empty one takes it away.
void showTooltip(Widget& widget, const Value& tooltip);
/// In its short form, with the whole as the tooltip where that says more.
void showModText(Widget& label, const std::string& text);
void showOffer(Widget& button, const Offer& offer);
void showGrey(Widget& widget, bool isGrey);
/// A square cell of a sheet of one row.
void showCell(Widget& widget, int cell, int side);

inline constexpr int kPerkIconSide = 30, kBasicIconSide = 30, kSupremeIconSide = 35, kSocketSide = 34;
void showSmallGem(Widget& widget, Vocation vocation, const Gem& gem);
/// The cell of a vessel's socket. It shines when the resonance matches the gem.
int socketCell(int domain, int resonance, const Gem* gem);

/// A mod's icon in the frame of a tier: a widget of the style "ModFrame".
class ModFrame {
 public:
  explicit ModFrame(Widget& frame);
  Widget& frame() const { return *frame_; }
  /// Gives its parts their ids: `number` behind each, and a name of its own for what holds the icons.
  void name(int number, std::string_view iconId);
  /// An own tier above the one in effect shows as the potential. An unknown mod leaves the frame empty.
  void show(const Mod* mod, int tier, int ownTier = 0) const;
  void setGrey(bool isGrey) const;
  void showHover(int tier, bool on) const;

 private:
  Ref<Widget> frame_, icon_, basic_, supreme_, potential_, hover_;
};

}  // namespace qn::game_wheel
