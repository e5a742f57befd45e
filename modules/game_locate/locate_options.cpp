/*
 * Shows and sends the player's rules on who may locate the character. The last known rules are
 * kept apart from the window: the server's message replaces them, fill copies them into the
 * widgets, and apply reads the widgets back, works out which names were removed and sends the
 * result. The window is built when it is opened and destroyed when it is closed, so edits that
 * were not applied are lost.
 */
#include "engine/protocol/messages/chat.h"
#include "engine/toolkit/library/radio_group.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_console/console.h"

namespace qn::game_locate {

namespace {

using Options = request::SendLocateOptions;
// For each of the two lists by itself.
constexpr std::size_t kMostNames = 200;

// Pairs a check box with the flag it stands for, so that fill and apply go through the same table
// and cannot disagree. A new flag with a box belongs here.
constexpr std::pair<const char*, bool Options::*> kBoxes[] = {
    {"membersOfGuildCheckBox", &Options::allowGuildMember},
    {"membersOfPartyCheckBox", &Options::allowPartyMember},
    {"allVipCheckBox", &Options::allowVipList},
    {"charWhiteListCheckBox", &Options::allowCharacterWhiteList},
    {"guildWhiteListCheckBox", &Options::allowGuildWhiteList},
};

/// As they are typed; only empty lines are dropped.
std::vector<std::string> namesIn(const std::string& text) {
  std::vector<std::string> names;
  // A line ending of "\r\n" becomes two breaks, and the empty line between them is dropped below.
  const std::string lines = replaceAll(text, "\r", "\n");
  for (std::string_view line : split(lines, '\n'))
    if (!line.empty()) names.emplace_back(line);
  return names;
}

std::vector<std::string> without(std::vector<std::string> names, const std::vector<std::string>& others) {
  // Compares letter by letter, so a name typed again in other case counts as removed and as new.
  std::erase_if(names, [&](const std::string& name) { return std::ranges::count(others, name) > 0; });
  return names;
}

}  // namespace

/// Who may find the character by the locate spell. The server keeps that; the chat has the button.
class LocateOptions : public Controller {
  OBJECT(LocateOptions)
 public:
  void openWindow() {
    if (!session().isOnline()) return;
    // An open window is kept as it is, with what has been typed; it is only raised.
    if (!hasUi()) build();
    showOnTop(ui());
  }
  void closeWindow() { destroyUi(); }
  void toggle() { hasUi() ? closeWindow() : openWindow(); }

  /// False when a list is too long, which the player is told.
  bool apply() {
    // Needs the window, since all values come from its widgets. Both lists are checked before
    // known_ is touched, so a refusal changes nothing and sends nothing.
    Options now;
    now.characterWhiteList = namesIn(ui().find("charWhiteListTextEdit").text());
    now.guildWhiteList = namesIn(ui().find("guildWhiteListTextEdit").text());
    if (now.characterWhiteList.size() > kMostNames)
      return tell(tr("Error"), tr("Character whitelist exceeds the maximum allowed 200 lines.")), false;
    if (now.guildWhiteList.size() > kMostNames)
      return tell(tr("Error"), tr("Guild whitelist exceeds the maximum allowed 200 lines.")), false;
    // The request carries the names that were dropped besides the whole list. With A and B known
    // and B and C typed, A is to be removed.
    now.removeCharacter = without(known_.characterWhiteList, now.characterWhiteList);
    now.removeGuild = without(known_.guildWhiteList, now.guildWhiteList);
    now.allowAll = ui().find("allowAllCheckBox").isChecked();
    for (const auto& [id, field] : kBoxes) now.*field = ui().find(id).isChecked();
    // From here on this is what the next removal is measured against, without waiting for the
    // server to answer.
    known_ = now;
    return session().send(now);
  }

 protected:
  void onInit() override {
    if (auto* console = loaded<Console>()) connect(this, console->locateClicked, [this] { toggle(); });
  }
  void onGameStart() override {
    follow<event::LocateOptions>([this](const event::LocateOptions& options) {
      known_ = fromValue<Options>(toValue(options));
      // An open window is filled anew, which overwrites what the player was typing.
      if (hasUi()) fill();
    });
  }
  void onGameEnd() override {
    closeWindow();
    // The next character must not start with the rules of this one.
    known_ = {};
  }

 private:
  void build() {
    loadHtml("locate.html");
    choice_ = make<RadioGroup>();
    for (const char* id : {"allowAllCheckBox", "allowOnlyCheckBox"}) choice_->addWidget(ui().find(id));
    // The groups can be used only while "allow only" is chosen. It is connected before fill, so
    // that the first selection also sets their state.
    connect(this, choice_->selectionChanged, [this] {
      for (Widget* control : findWidgets("#groups *"))
        control->setEnabled(choice_->selectedWidget() == &ui().find("allowOnlyCheckBox"));
    });
    for (const auto& [list, box] : {std::pair("charWhiteListTextEdit", "charWhiteListCheckBox"),
                                    std::pair("guildWhiteListTextEdit", "guildWhiteListCheckBox")})
      connect(this, ui().find(list).textChanged,
              [&use = ui().find(box)](const std::string& now, const std::string& before) {
                // Adding a name ticks the list's box, since a list that is filled but off would
                // have no effect. Going from one name to two ticks it; correcting a letter or
                // deleting a line leaves it alone.
                if (namesIn(now).size() > namesIn(before).size()) use.setChecked(true);
              });
    fill();
  }

  void fill() {
    choice_->selectWidget(&ui().find(known_.allowAll ? "allowAllCheckBox" : "allowOnlyCheckBox"));
    ui().find("charWhiteListTextEdit").setText(join(known_.characterWhiteList, "\n"));
    ui().find("guildWhiteListTextEdit").setText(join(known_.guildWhiteList, "\n"));
    for (const auto& [id, field] : kBoxes) ui().find(id).setChecked(known_.*field);  // last: new names tick theirs
  }

  Options known_;  // as last heard or sent
  Ref<RadioGroup> choice_;
};

Class& LocateOptions::type() {
  static Class c = Class::of<LocateOptions>("LocateOptions", Controller::type())
                       .operation("openWindow", &LocateOptions::openWindow)
                       .operation("onRequestExivaOptions", &LocateOptions::openWindow)
                       .operation("closeWindowExiva", &LocateOptions::closeWindow)
                       .operation("toggle", &LocateOptions::toggle)
                       .operation("onApply", &LocateOptions::apply)
                       .operation("onOkay", [](LocateOptions& options) {
                         // The window stays open when a list was too long, so that the player can
                         // shorten it.
                         if (options.apply()) options.closeWindow();
                       });
  return c;
}

MODULE(game_locate, LocateOptions, 1180)

}  // namespace qn::game_locate
