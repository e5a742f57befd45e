/*
 * Keeps the account's characters as records and turns them into rows of a window, from which the
 * player picks one to play. create() loads the window, wires its signals and calls fill(). A
 * change of sorting, pinning or hiding is written to the settings first, and fill() then rebuilds
 * the rows from the kept records and those settings. Each row carries its record in the field
 * "characterInfo", from which the choice and the looks are read back. What the player wants is
 * passed on as signals such as confirmed and cancelled, so the window starts no login itself.
 */
#include "modules/client_entergame/character_list.h"

#include <filesystem>
#include <source_location>

#include "engine/base/log.h"
#include "engine/base/ownership.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/modules/application.h"
#include "engine/system/settings.h"
#include "engine/system/system.h"
#include "engine/toolkit/keyboard.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/message_box.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/view/creature_view.h"
#include "modules/client_options/options.h"
#include "modules/corelib/login_state.h"
#include "modules/gamelib/players.h"

namespace qn::client_entergame {

namespace {

// Apart from kLayout these are keys of the settings, so changing one loses what players have
// stored under it.
constexpr const char *kLayout = "characterlist", *kPinned = "characterlist-pinned-characters",
                     *kShowHidden = "characterlist-show-hidden", *kColumn = "characterlist-sort-column",
                     *kAscending = "characterlist-sort-ascending", *kReconnect = "autoReconnect";

// Ties the id of each header button to its column, both for the clicks wired in create() and for
// the marks set in showOrder().
constexpr std::pair<const char*, CharacterColumn> kHeader[] = {{"characterSort", CharacterColumn::Name},
                                                               {"statusSort", CharacterColumn::Status},
                                                               {"levelSort", CharacterColumn::Level},
                                                               {"vocationSort", CharacterColumn::Vocation},
                                                               {"worldSort", CharacterColumn::World}};

CharacterOrder keptOrder() {
  // The number comes from the settings and may be anything, so it is checked before the cast: 3
  // becomes Level, while 0 or 6 falls back to Name.
  const int column = settings().get(kColumn, 1);
  return {column >= 1 && column <= 5 ? static_cast<CharacterColumn>(column) : CharacterColumn::Name,
          settings().get(kAscending, true)};
}

void openPremiumPage(Widget& window) {
  // An address that is set is opened and ends the function; the message below is for clients where
  // none is configured.
  const std::string address = Application::the().service("getCoinsUrl");
  if (!address.empty()) {
    SystemServices::the().openWebAddress(address);
    return;
  }
  // current() yields the place of this very statement, so the message names this source file and
  // this line. Moving the statement changes the number shown.
  const auto here = std::source_location::current();  // for the administrator
  endWith(&window,
          *displayInfoBox(tr("Information"),
                          fmt::format("[{}:{} - onPremiumButtonClick] Premium URL not configured. Please "
                                      "contact the server administrator.",
                                      std::filesystem::path(here.file_name()).filename().string(), here.line())));
}

}  // namespace

// Makes the list usable from scripts. Several operations only raise a signal, such as showAsked,
// and leave the decision to whoever is connected. The optional arguments get their defaults here.
Class& CharacterList::type() {
  static Class c =
      Class::of<CharacterList>("CharacterList", Object::type())
          .nameSpace()
          .operation("doLogin", &CharacterList::doLogin)
          .operation("create",
                     [](CharacterList& list, const List& characters, const Record& account,
                        std::optional<std::string> layout) {
                       // A layout that the script leaves out becomes an empty text, which create()
                       // accepts without a warning.
                       list.create({characters, account, layout.value_or("")});
                     })
          .operation("rebuildCharactersList", &CharacterList::fill)
          .operation("show", [](CharacterList& list) { list.showAsked(); })
          .operation("showAgain", [](CharacterList& list) { list.showAgainAsked(); })
          .operation("cancelWait", [](CharacterList& list) { list.cancelWaitAsked(); })
          .operation("destroyLoadBox", [](CharacterList& list) { list.destroyLoadBoxAsked(); })
          .operation("hide",
                     [](CharacterList& list, std::optional<bool> showLogin) { list.hide(showLogin.value_or(false)); })
          .operation("updateCharactersAppearance",
                     [](CharacterList&, Widget& row, const Record& character, std::optional<bool> outfits) {
                       // Rows of older versions come from another widget style, so they are left
                       // alone here, just as addRow() stops before it sets their appearance.
                       if (showsMore()) showAppearance(row, character, outfits);
                     })
          .operation("updateCharactersAppearances", &CharacterList::showAppearances)
          .operation("destroy", &CharacterList::close)
          .operation("isVisible", &CharacterList::isVisible);
  return c;
}

// Read from the settings at every call, so a click on the button counts from the next question on.
bool reconnectsByItself() { return settings().get(kReconnect, false); }

bool CharacterList::showsMore() { return session().hasFeature(Feature::GameEnterGameShowAppearance); }

void CharacterList::destroy() {
  if (window_) window_->destroy();
  Object::destroy();
}

// Replaces the window as a whole, so nothing of an earlier list's rows is kept. The new one stays
// hidden until show(). With no row focused yet, the first fill() chooses the character stored as
// last used, if it is listed.
void CharacterList::create(const AccountCharacters& characters) {
  // A server may name the window's layout, but only one that was made for it.
  if (!characters.layout.empty() && characters.layout != kLayout)
    warning("There is no list of characters called {}.", characters.layout);
  if (window_) window_->destroy();
  window_ = loadLayout<WindowWidget>("/modules/client_entergame/characterlist");
  window_->hide();
  window_->setOn(showsMore());
  characters_ = characters.characters;
  account_ = characters.account;
  // The login state gets the same records because EnterGameModule rebuilds this list from them
  // when the modules are loaded again.
  loginState().characters = characters_;
  loginState().characterAccount = account_;

  connect(this, window_->enterPressed, [this] { confirmed(); });
  // Escape and the cancel button do the same: hide(true) also raises cancelled, which brings back
  // the login window.
  connect(this, window_->escapePressed, [this] { hide(true); });
  connect(this, part("buttonOk").clicked, [this] { confirmed(); });
  connect(this, part("buttonCancel").clicked, [this] { hide(true); });
  // Both keys share one handler and differ in the step alone: -1 for up, 1 for down. They are
  // bound to this window.
  for (const auto& [key, step] : {std::pair("Up", -1), std::pair("Down", 1)})
    keyboard().bindKeyPress(
        this, key, [this, step = step] { return moveChoice(step), true; }, *window_);
  window_->setField("characters", &part("characters"));  // scripts take it for a child of the window
  // Clicks and the mouse wheel count as use even when the choice stays as it was.
  connect(this, window_->mousePressed, [this] { used(); });
  connect(
      this, part("characters").mouseWheeled, [this] { used(); }, Order::First);
  connect(this, part("autoReconnect").clicked, [this] { toggleReconnection(); });
  connect(this, part("premiumButton").clicked, [this] { openPremiumPage(*window_); });
  for (const auto& [id, column] : kHeader) connect(this, part(id).clicked, [this, column = column] { sortBy(column); });
  Widget& hidden = part("checkBoxHidden");
  // The stored state is set before the handler is connected, so setting up the box neither writes
  // the setting nor fills the list too early.
  hidden.setChecked(settings().get(kShowHidden, true));
  connect(this, hidden.checkChanged, [this](bool on) {
    settings().set(kShowHidden, on);
    fill();
  });

  Widget& outfits = part("checkBoxOutfit");
  connect(this, outfits.checkChanged, [this](bool on) {
    // showAppearances() checks this box itself while the flag is up. Without the test, that change
    // would be written to the option as if the player had made it.
    if (!isShowingOutfits_) setOption(&Options::showOutfitsOnList, on);
  });

  showAccount();
  fill();
  // Connected after the rows exist. A change of the option, from this box or from elsewhere,
  // reaches the rows through showAppearances().
  followOption(window_.get(), &Options::showOutfitsOnList, [this](bool on) { showAppearances(on); });
}

void CharacterList::show() {
  // There is no window before create() and after close().
  if (!window_) return;
  showReconnection();
  auto& list = part<ScrollArea>("characters");
  showOnTop(*window_, &list);
  // Scrolls to the chosen row once the window is shown, since the choice may lie outside the
  // visible part of a long list.
  list.ensureChildVisible(list.focusedChild());
}

// The window is hidden before cancelled is raised, because EnterGameModule answers that signal
// with show(), which does nothing while this list is visible. The signal hidden is raised even if
// there is no window.
void CharacterList::hide(bool showLogin) {
  if (window_) window_->hide();
  hidden();
  if (showLogin) cancelled();
}

void CharacterList::close() {
  hide(true);
  // window_ is emptied before the window is destroyed, so code that runs during the destruction
  // already finds no list.
  if (window_) std::exchange(window_, nullptr)->destroy();
}

bool CharacterList::isEmpty() const { return !window_ || part("characters").children().empty(); }

// Reads the record that addRow() stored in the focused row, not the texts on screen, which may be
// decorated. A port that is missing or not a number becomes 0.
std::optional<CharacterEntry> CharacterList::chosen() const {
  const Widget* row = window_ ? part("characters").focusedChild() : nullptr;
  if (!row) return std::nullopt;
  const Record& character = row->field("characterInfo").record();
  return CharacterEntry{textOf(character, "name"), textOf(character, "worldName"), textOf(character, "worldIp"),
                        static_cast<std::uint16_t>(toNumber(textOf(character, "worldPort")).value_or(0))};
}

void CharacterList::moveChoice(int step) {
  // Raised before the focus moves, so a key press at the end of the list counts as use too.
  used();
  Widget& list = part("characters");
  step > 0 ? list.focusNextChild(FocusReason::Keyboard) : list.focusPreviousChild(FocusReason::Keyboard);
}

// Filters, sorts and rebuilds the rows from characters_, which itself keeps the server's order. It
// is the common last step of each change to the list, and it keeps the player's choice where that
// character is still listed.
void CharacterList::fill() {
  if (!window_) return;
  const bool more = showsMore();
  std::vector<Record> shown;
  // A hidden character is left out only where the window has the check box for it and the player
  // has cleared that box.
  for (const Value& character : characters_)
    if (!more || settings().get(kShowHidden, true) || !character.record().get("hidden").isTrue())
      shown.push_back(character.record());
  // Older versions get an empty set of pins, so stored ones have no effect there.
  const PinnedCharacters pinned(more ? settings().value(kPinned) : Value());
  if (more) sortCharacters(shown, keptOrder(), pinned);
  showOrder();

  // Must be read before the rows are destroyed, since the choice exists only as the focused row.
  auto focused = chosen();
  if (!focused)
    focused = CharacterEntry{settings().get("last-used-character", ""), settings().get("last-used-world", "")};
  auto& list = part<ScrollArea>("characters");
  list.destroyChildren();
  for (const Record& character : shown) addRow(character, pinned);
  // The first row is a fallback. If the earlier choice has just been filtered out, choose() finds
  // nothing and this focus stays.
  if (!list.children().empty()) list.focusChild(list.children().front().get(), FocusReason::Keyboard);
  choose(*focused);
}

// Writes the played character's present level, vocation and look into the kept record, so the list
// is up to date without a new login.
void CharacterList::takeProgress(const CharacterEntry& played, const LocalPlayer& player) {
  if (!window_ || !showsMore()) return;
  for (Value& each : characters_) {
    // Name and world must both match, as the same name may occur in two worlds.
    if (each.record().get("name") != Value(played.name) || each.record().get("worldName") != Value(played.worldName))
      continue;
    Record& character = each.changeRecord();
    character.set("level", player.values().level);
    // Without a vocation the one that the server named at login stays.
    if (player.vocation() != Vocation::None) character.set("vocation", vocationName(player.vocation()));
    const Outfit& look = player.outfit();
    // Level and vocation are already set at this point; only the look keeps its earlier values.
    if (look.type == 0) continue;  // an item or nobody, by a spell
    const std::pair<const char*, int> parts[] = {{"outfitid", look.type},    {"headcolor", look.head},
                                                 {"torsocolor", look.body},  {"legscolor", look.legs},
                                                 {"detailcolor", look.feet}, {"addonsflags", look.addons}};
    for (const auto& [name, value] : parts) character.set(name, value);
  }
  // A new level can change the order, so the list is sorted again and not just relabelled.
  fill();
}

void CharacterList::choose(const CharacterEntry& character) {
  if (!window_) return;
  Widget& list = part("characters");
  const auto& rows = list.children();
  const auto row = std::ranges::find_if(rows, [&](const Ref<Widget>& each) {
    const Record& info = each->field("characterInfo").record();
    return info.get("name") == Value(character.name) && info.get("worldName") == Value(character.worldName);
  });
  // Without a match the focus stays where it was, which fill() relies on.
  if (row != rows.end()) list.focusChild(row->get(), FocusReason::Keyboard);
}

// Builds one row under the list. The first part works for both row styles; what follows the test
// of showsMore() needs children that the detailed style has.
void CharacterList::addRow(const Record& character, const PinnedCharacters& pinned) {
  const Ref<Widget> row =
      Widget::create(showsMore() ? "DetailedCharacterWidget" : "CharacterWidget", &part("characters"));
  if (!row) throw std::runtime_error(Widget::failure());
  // The row's own copy of the facts: chosen(), choose() and showAppearances() read it from here.
  row->setField("characterInfo", character);
  for (const auto& [field, name] : {std::pair("characterName", "name"),
                                    {"worldName", "worldName"},
                                    {"worldHost", "worldIp"},
                                    {"worldPort", "worldPort"}})
    row->setField(field, character.get(name));
  connect(row.get(), row->doubleClicked, [this] { return confirmed(), true; });
  // Whatever the server tells and the row has room for.
  for (const auto& [name, value] : character)
    if (Widget* child = row->childById(name)) child->setText(textOf(character, name.c_str()));
  if (!showsMore()) return;

  // Must follow the loop above, which put the bare world name into the same child. With "pvptype"
  // 0, world "A" now reads "A" and below it "(Open PvP)".
  row->find("worldName").setText(worldLabel(character));
  row->find("vocation").setText(tr(textOf(character, "vocation")));
  showAppearance(*row, character, std::nullopt);
  Widget& pinBox = row->find("pin");
  // Checked before the handler is connected. Otherwise a pinned row would call pin() while it is
  // built, which would start fill() again from within fill().
  pinBox.setChecked(pinned.has(character));
  // The handler holds its own copy of the record, because the one passed in belongs to a list
  // local to fill().
  connect(row.get(), pinBox.checkChanged, [this, character](bool on) { pin(character, on); });
}

void CharacterList::showAppearance(Widget& row, const Record& character, std::optional<bool> showOutfits) {
  const bool on = showOutfits.value_or(options().showOutfitsOnList);
  // Colours and addons are bytes; a field that is missing or not a number counts as 0.
  const auto number = [&](const char* name) {
    return static_cast<std::uint8_t>(toNumber(textOf(character, name)).value_or(0));
  };
  auto& view = row.find<CreatureView>("outfitCreatureBox");
  view.setVisible(on);
  // With outfits off the view is merely hidden and keeps whatever outfit it had.
  if (on)
    view.setOutfit({.type = static_cast<std::uint16_t>(toNumber(textOf(character, "outfitid")).value_or(0)),
                    .head = number("headcolor"),
                    .body = number("torsocolor"),
                    .legs = number("legscolor"),
                    .feet = number("detailcolor"),
                    .addons = number("addonsflags")});
  // The name moves right to make room for the outfit box, and the row grows with it: margin 65 and
  // height 64 with outfits, 5 and 29 without.
  row.find("name").setMargin({.left = on ? 65 : 5});
  row.setHeight(on ? 64 : 29);
  row.find("mainCharacter").setVisible(character.get("main").isTrue());
  row.find("statusHidden").setVisible(character.get("hidden").isTrue());
  row.find("statusDailyReward").setOn(isDailyRewardCollected(character));
}

void CharacterList::showAppearances(std::optional<bool> showOutfits) {
  if (!window_ || !showsMore()) return;
  // Decided once, so that the check box and the rows agree.
  const bool on = showOutfits.value_or(options().showOutfitsOnList);
  // Raised just around the change of the box, so that its handler in create() ignores it.
  isShowingOutfits_ = true;
  part("checkBoxOutfit").setChecked(on);
  isShowingOutfits_ = false;
  for (const Ref<Widget>& row : part("characters").children())
    showAppearance(*row, row->field("characterInfo").record(), on);
}

// The label is filled in every version. The icon, the table header and the check boxes appear only
// in newer ones, and the premium offer only there for accounts without premium.
void CharacterList::showAccount() {
  const bool more = showsMore();
  Widget& label = part("accountStatusLabel");
  label.setText(accountLabel(account_));
  label.setOn(endsSoon(account_));
  Widget& icon = part("accountStatusIcon");
  icon.setVisible(more);
  icon.setOn(isPremium(account_));
  for (const char* id : {"premiumBenefitsPanel", "premiumButton"}) part(id).setVisible(more && !isPremium(account_));
  for (const char* id : {"characterTable", "checkBoxHidden", "checkBoxOutfit"}) part(id).setVisible(more);
}

void CharacterList::showOrder() {
  const CharacterOrder order = keptOrder();
  for (const auto& [id, column] : kHeader) {
    // "On" marks the column that sorts, "checked" that it ascends. The other columns get neither.
    part(id).setOn(column == order.column);
    part(id).setChecked(column == order.column && order.isAscending);
  }
}

void CharacterList::sortBy(CharacterColumn column) {
  // Has to be read before the settings change, as the new direction depends on the old column.
  // With Level ascending, a click on Level makes it descend; a click on World then starts
  // ascending again.
  const CharacterOrder before = keptOrder();
  settings().set(kColumn, static_cast<int>(column));
  settings().set(kAscending, column != before.column || !before.isAscending);
  fill();
}

void CharacterList::pin(const Record& character, bool on) {
  // The pins are read afresh from the settings, changed and written back, so the list holds no
  // second copy that could differ.
  PinnedCharacters pinned(settings().value(kPinned));
  pinned.set(character, on);
  settings().set(kPinned, pinned.stored());
  fill();
}

void CharacterList::toggleReconnection() {
  settings().set(kReconnect, !reconnectsByItself());
  showReconnection(true);
}

void CharacterList::showReconnection(bool isClicked) {
  Widget& button = part("autoReconnect");
  const bool on = reconnectsByItself();
  button.setOn(on);
  // Right after a click the word is written small, otherwise with a capital. These are two
  // separate texts for the translation.
  const std::string off = isClicked ? tr("off") : tr("Off");
  button.setText(tr("Auto reconnect:") + " " + (on ? tr("On") : off));
}

}  // namespace qn::client_entergame
