/*
 * Shows one action of a slot and limits how often it may be triggered. New content clears the rate
 * limit, picks the sub-action to show and redraws; an event set for the next cooldown's end
 * repeats that pick later. Drawing goes through parts(), which gives nothing until standFor has
 * supplied a Readiness and the widget is on show. Calls on a hidden slot therefore only store
 * state, and becoming visible draws all of it.
 */
#include "modules/game_actionbar/slot_button.h"

#include "engine/base/clock.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/toolkit/input_router.h"
#include "engine/view/action_slot.h"
#include "engine/view/countdown.h"
#include "modules/client_options/options.h"
#include "modules/game_actionbar/slot_tooltip.h"
#include "modules/game_hotkeys/key_actions.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/item_worth.h"

namespace qn::game_actionbar {
namespace {

// Milliseconds.
constexpr int kAfterClick = 150, kBeforeRepeats = 500, kBetweenRepeats = 600;
constexpr int kAfterCooldown = 100;  // by then it is over on the server too

constexpr std::size_t kLongestText = 15, kLines = 3, kLinesBelowKey = 2, kLongestParameter = 4;
constexpr int kIconSize = 32;

/// Ends in dots where a word is longer than a line, which would break it anywhere.
std::string withoutBrokenWords(std::string caption, const Ref<Font>& font, int lineWidth) {
  const auto fits = [&](const std::string& word) { return TextLayout(word, font).size().width <= lineWidth; };
  for (std::size_t start = 0; start < caption.size();) {
    // The last word has no blank after it, so the caption's size stands in for npos. In "ab cde"
    // the words span 0 to 2 and 3 to 6; start then becomes 7 and the loop ends.
    const std::size_t end = std::min(caption.find(' ', start), caption.size());
    std::string word = caption.substr(start, end - start);
    // Dots at its end may stand on a line of their own.
    if (!fits(word.ends_with("...") ? word.substr(0, word.size() - 3) : word)) {
      while (!word.empty() && !fits(word + "...")) word.pop_back();
      // The rest of the caption is dropped with the cut word, so nothing follows the dots.
      return caption.substr(0, start) + word + "...";
    }
    start = end + 1;
  }
  return caption;
}

/// Ends in dots after the last word that has a line.
std::string withinLines(std::string caption, const Ref<Font>& font, int lineWidth, std::size_t lines) {
  // Each round drops the last word, as the added dots hold no blank: "one two three" becomes "one
  // two...", then "one...". A single word is left as it is, even if it takes too many lines.
  while (TextLayout(caption, font, lineWidth).lines().size() > lines) {
    const std::size_t end = caption.rfind(' ');
    if (end == std::string::npos) break;
    caption = caption.substr(0, end) + "...";
  }
  return caption;
}

/// What it says in the place of a picture.
std::string captionOf(const Action& action, const Ref<Font>& font, int lineWidth, std::size_t lines) {
  // Spells and known special actions get no caption, because pictureOf() finds an image for them.
  // A special action that is not known shows its id instead.
  const std::string whole = action.spell || specialActionNamed(action.special) ? "" : action.text + action.special;
  std::string caption = shortText(whole, kLongestText);
  // A text that was not shortened and fits the lines stays whole, even where the layout has to
  // break a long word.
  if (caption == whole && TextLayout(whole, font, lineWidth).lines().size() <= lines) return whole;
  // After a blank, the dots would take a third line, for which there is no room.
  if (caption != whole && caption.ends_with(" ...")) caption.erase(caption.size() - 4, 1);
  // Words are cut first, since a broken word would take up extra lines and distort the count that
  // withinLines() goes by.
  return withinLines(withoutBrokenWords(caption, font, lineWidth), font, lineWidth, lines);
}

struct Picture {
  Ref<Image> image;
  Rect clip;
};

// The first match wins: spell, passive ability, then special action. Otherwise the picture is
// empty, which in redraw() clears the one of the former content.
Picture pictureOf(const Action& action) {
  if (action.spell) {
    const SpellProfile& spells = defaultSpellProfile();
    return {Image::load(spells.iconFile), spells.imageClip(action.spell->clientId)};
  }
  // The icons lie in one row, so cell 2 starts at x = 64. Special actions count from 1, which is
  // why the third one uses cell 2.
  const auto cell = [](int number) { return Rect{number * kIconSize, 0, kIconSize, kIconSize}; };
  if (const PassiveAbility* passive = passiveAbility(action.passive)) return {Image::load(passive->icon), cell(0)};
  if (const SpecialAction* special = specialActionNamed(action.special))
    return {Image::load("/images/game/actionbar/special-actions"), cell(special->number - 1)};
  return {};
}

}  // namespace

// The child widgets, looked up once. They must exist by then, so parts() sees to the style before
// it builds this.
struct SlotButton::Parts {
  explicit Parts(const Widget& slot)
      : item(&slot.find<ActionSlot>("item")),
        cooldown(&slot.find<Countdown>("cooldown")),
        text(&item->find("text")),
        textGray(&text->find("gray")),
        itemGray(&needed(item->childById("gray"))),
        hotkeyLabel(&slot.find("hotkeyLabel")),
        parameterText(&slot.find("parameterText")),
        multiIcon(&slot.find("multiIcon")) {}

  // Members are initialised in the order declared here: item has to precede text and itemGray, and
  // text has to precede textGray, because each is looked up inside the earlier one.
  Ref<ActionSlot> item;
  Ref<Countdown> cooldown;
  Ref<Widget> text, textGray, itemGray, hotkeyLabel, parameterText, multiIcon;
};

Class& SlotButton::type() {
  static Class c = Class::of<SlotButton>("UIActionButton", Widget::type()).property("cache", &SlotButton::cache);
  return c;
}

SlotButton::SlotButton() = default;
SlotButton::~SlotButton() = default;

// Call this before setContent(). Without a Readiness, choose() settles on position 0 and nothing
// is drawn.
void SlotButton::standFor(Place place, std::shared_ptr<const Readiness> readiness) {
  place_ = place;
  readiness_ = std::move(readiness);
}

SlotButton::Parts* SlotButton::parts() {
  if (!isShown() || !readiness_ || isDestroyed()) return nullptr;
  if (parts_) return parts_.get();
  // A slot that already has a style keeps it; a bare one gets the style for its bar's side.
  if (styleName().empty()) applyStyle(sideOf(place_.slot.bar) == Side::Bottom ? "ActionButton" : "SideActionButton");
  parts_ = std::make_unique<Parts>(*this);
  return parts_.get();
}

void SlotButton::setContent(SlotContent content) {
  content_ = std::move(content);
  // New content may run at once, whatever the old one was waiting for.
  lastClick_ = nextDownKey_ = 0;
  // This has to precede the drawing, as action() reads the content at chosen_, which still holds a
  // position in the old content.
  choose();
  redraw();
}

void SlotButton::setHotkey(const std::string& combo) {
  // Setting the same key again changes nothing, so SlotKeys can hand every slot its key at each
  // rebinding.
  if (std::exchange(hotkey_, combo) == combo) return;
  if (Parts* parts = this->parts()) drawHotkey(*parts);
  updateTooltip();
}

// Returns whether the position changed. At most one event is pending, since the former one is
// cancelled before another is set.
bool SlotButton::choose() {
  if (nextChoice_) std::exchange(nextChoice_, nullptr)->cancel();
  const Action* next = readiness_ ? readiness_->findNextAvailableAction(content_.subs) : nullptr;
  // The event comes a little after the earliest end: with 2000 ms left, it runs after 2100 ms.
  if (const auto end = next ? readiness_->nextEndAmong(content_.subs) : std::nullopt)
    nextChoice_ = scheduleEvent(
        this, [this] { chooseSubAction(); }, *end - clockMillis() + kAfterCooldown);
  // The pointer must lead into content_.subs itself for this subtraction to work. The third
  // sub-action has index 2 and so position 3, while 0 stands for the slot's own action.
  const int position = next ? static_cast<int>(next - content_.subs.data()) + 1 : 0;
  return std::exchange(chosen_, position) != position;
}

void SlotButton::chooseSubAction() {
  // A slot that shows its own action is left alone, and an unchanged choice costs no redraw.
  if (chosen_ > 0 && choose()) redraw();
}

bool SlotButton::takeTurn(bool isRepeat) {
  const std::int64_t now = clockMillis();
  // Both fields hold the end of a block, not the time of a click. A press at 1000 blocks
  // everything until 1150 and repeats until 1500; a repeat granted at 1500 blocks further repeats
  // until 2100, but not a new press.
  if (now < lastClick_ || (isRepeat && now < nextDownKey_)) return false;
  nextDownKey_ = now + (isRepeat ? kBetweenRepeats : kBeforeRepeats);
  if (!isRepeat) lastClick_ = now + kAfterClick;
  return true;
}

// Drawing

void SlotButton::onVisibilityChange(bool visible) {
  if (visible) return redraw();
  // Forgetting the end makes the next updateCooldown() see a change and start the countdown again
  // with the time that is then left.
  cooldownEnd_ = 0;
  // The member is read directly, because parts() gives nothing for a hidden slot.
  if (parts_) parts_->cooldown->setPercent(100);
}

void SlotButton::onHoverChange(bool hovered) {
  if (hovered) updateTooltip();
}

void SlotButton::redraw() {
  Parts* parts = this->parts();
  if (!parts) return;
  const Action shown = action();
  setDraggable(!shown.isEmpty());
  parts->item->setItemId(shown.itemId);
  parts->item->setOn(!shown.isEmpty());
  showTier(*parts->item, shown.tier);
  // This follows showTier() so that it has the last word: no badge where the tier in the game is
  // 0.
  if (Widget* badge = parts->item->childById("tier"); badge && tierInGame(shown) == 0) badge->hide();

  const Picture picture = pictureOf(shown);
  parts->text->change(&ComputedStyle::image, picture.image);
  parts->text->change(&ComputedStyle::imageClip, picture.clip);
  parts->parameterText->setText(shown.castParam.value_or("").substr(0, kLongestParameter));
  parts->parameterText->setVisible(shown.castParam && options().showSpellParameters);
  parts->multiIcon->setVisible(content_.subCount() >= 2);
  parts->cooldown->setTimeShown(options().cooldownSecond);
  parts->cooldown->setProgressShown(options().graphicalCooldown);
  drawHotkey(*parts);
  updateState();
  updateCooldown();
  updateTooltip();
}

void SlotButton::drawHotkey(Parts& parts) {
  const bool isShown = !hotkey_.empty() && options().showAssignedHKButton;
  parts.hotkeyLabel->setText(translateDisplayHotkey(hotkey_));
  parts.hotkeyLabel->setVisible(isShown);
  // The on state records that the key label takes up room. updateCaption() reads it to choose
  // between two and three lines, so it must be set first.
  parts.text->setOn(isShown);
  updateCaption();
}

void SlotButton::updateCaption() {
  Parts* parts = this->parts();
  if (!parts) return;
  const Widget& text = *parts->text;
  const std::size_t lines = text.isOn() ? kLinesBelowKey : kLines;
  parts->text->setText(captionOf(action(), text.looks().font, text.width(), lines));
}

void SlotButton::updateState() {
  Parts* parts = this->parts();
  const LocalPlayer* player = session().localPlayer();
  if (!parts || !player) return;
  const Action& shown = action();
  const std::uint32_t count = shown.isItem() ? carriedCount(shown) : 0;
  // An item is dimmed when it is used up, or when it is a rune that the player's vocation cannot
  // use.
  const bool isMissing = isUsedUp(shown) || (shown.rune && !shown.rune->isFor(player->vocation()));
  const bool isUnusable = shown.spell ? !readiness_->playerCanUseSpell(*shown.spell)
                                      : shown.type == UseType::PassiveAbility && !readiness_->hasPassive;
  parts->item->setAmount(options().showHKObjectsBars ? count : 0);
  parts->item->setChecked(isWorn(shown));
  parts->itemGray->setVisible(isMissing);
  parts->textGray->setVisible(isUnusable);
}

void SlotButton::updateCooldown() {
  Parts* parts = this->parts();
  if (!parts) return;
  const bool isWanted = options().graphicalCooldown || options().cooldownSecond;
  const std::int64_t end = isWanted ? readiness_->shownEndOf(action()) : 0;
  // With the same end the countdown is already running, and starting it again would reset its
  // progress.
  if (std::exchange(cooldownEnd_, end) == end) return;
  // The limit keeps a very distant end within int for the cast below.
  const std::int64_t left = std::min<std::int64_t>(end - clockMillis(), std::numeric_limits<int>::max() / 2);
  // An end of 0, for no cooldown or none wanted, comes out negative here and shows the finished
  // state.
  if (left <= 0) return parts->cooldown->setPercent(100);
  parts->cooldown->setDuration(static_cast<int>(left));
  parts->cooldown->start();
}

void SlotButton::updateTooltip() {
  if (!parts() || !session().isOnline()) return;
  // With the option off, an empty value replaces any earlier tooltip.
  setTooltip(options().actionTooltip ? Value(slotTooltip(place_.slot, action(), hotkey_, *readiness_)) : Value());
}

// Read through the "cache" property and built anew each time. The single fields describe the
// action on show, while multiActions lists all sub-actions.
Record SlotButton::cache() const {
  const Action& shown = action();
  List subs;
  for (const Action& sub : content_.subs) subs.emplace_back(sub.subRecord());
  return {{"actionType", static_cast<int>(shown.type)},
          {"itemId", shown.itemId},
          {"upgradeTier", shown.tier},
          {"smartMode", shown.smartMode},
          {"param", shown.text},
          {"sendAutomatic", shown.sendAutomatically},
          {"isSpell", shown.spell != nullptr},
          {"isRuneSpell", shown.rune != nullptr},
          {"spellID", shown.spell ? shown.spell->id : 0},
          {"castParam", toValue(shown.castParam)},
          {"isPassive", shown.type == UseType::PassiveAbility},
          {"specialAction", shown.special.empty() ? Value() : shown.special},
          {"hotkey", hotkey_.empty() ? Value() : hotkey_},
          {"multiActions", subs}};
}

// The cast gives null when the widget at that point is something other than a slot.
SlotButton* slotAt(Point point) { return dynamic_cast<SlotButton*>(InputRouter::widgetAt(root(), point)); }

}  // namespace qn::game_actionbar
