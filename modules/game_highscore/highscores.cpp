/*
 * Shows the ranking window and turns its controls into requests to the server. show() makes the
 * window and asks for the first page; the boxes and the page buttons lead to later requests. They
 * all end in ask(), which disables the buttons, remembers the request and sends it, and onReply()
 * then fills the list and enables the buttons that still lead somewhere. The first reply also
 * fills the boxes, so first_ tells what they offer, while last_ tells which page is shown.
 */
#include "modules/game_highscore/highscores.h"

#include "engine/base/clock.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/game/known_messages.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/radio_group.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/players.h"

namespace qn {
namespace {

constexpr std::uint32_t kAllVocations = 0xFFFFFFFF;
constexpr std::uint8_t kEntriesPerPage = 20, kOwnPage = 1;
constexpr const char* kWorldTypes[] = {N_("Open Pvp"), N_("Optional Pvp"), N_("Hardcore Pvp"), N_("Retro Open Pvp"),
                                       N_("Retro Hardcore Pvp")};
constexpr const char* kButtons[] = {"next", "nextLast", "prev", "prevLast", "ownRankButton"};

// Takes any page number. Clamping comes before the cast, since 65536 would otherwise wrap to 0,
// and a step back from page 1 asks for page 1 again.
request::RequestHighscore requestFor(std::uint8_t type, std::uint8_t category, std::uint32_t vocation, int page) {
  return {type, category, vocation, "", 1, 1, static_cast<std::uint16_t>(std::clamp(page, 1, 0xFFFF)), kEntriesPerPage};
}

// An id that vocationName does not know is shown as "All Vocations", while 0 has a text of its
// own.
std::string vocationText(std::uint8_t id) {
  if (id == 0) return tr("None (vocation)");
  const std::string name = vocationName(static_cast<Vocation>(id));
  return tr(name == "Unknown Vocation" ? "All Vocations" : name);
}

// The largest unit that fits is used and rounded to a whole number: 7000 seconds are 1.94 hours
// and read as 2. A time slightly ahead of this computer's clock gives a negative age, which
// reaches the last line and loses its sign there.
std::string ageText(double seconds) {
  if (seconds >= 3600) return tr("Last Update: %.0f Hrs Ago", seconds / 3600);
  if (seconds >= 60) return tr("Last Update: %.0f minutes Ago", seconds / 60);
  return tr("Last Update: %.0f Second Ago", std::abs(seconds));
}

void fillRow(Widget& row, const event::HighscoreEntry& entry) {
  // There may be no local player yet, so that is checked before his name is compared. The result
  // is set on the cells of other players too, which turns the highlight off if a row is filled
  // again.
  const bool isOwn = session().localPlayer() && equalsIgnoringCase(entry.name, session().localPlayer()->name());
  const std::pair<const char*, std::string> cells[] = {
      {"rank", fmt::format("{}.", entry.rank)}, {"name", entry.name},
      {"voc", vocationText(entry.vocation)},    {"world", entry.worldName},
      {"level", groupThousands(entry.level)},   {"points", groupThousands(entry.points)}};
  for (const auto& [id, text] : cells) {
    row.find(id).setText(text);
    row.find(id).setOn(isOwn);
  }
}

}  // namespace

MODULE(game_highscore, Highscores, 1360)

Class& Highscores::type() {
  using Self = Highscores;
  // page() and pageCount() are 0 until a reply has come, so the paging operations then ask for
  // page 1 through the clamp in requestFor.
  static Class c = Class::of<Self>("Highscores", Controller::type())
                       .property("highscoreController", [](Self& self) { return &self; })
                       .operation("show", &Self::show)
                       .operation("hide", &Self::hide)
                       .operation("toggle", &Self::toggle)
                       .operation("requestInfo", &Self::requestInfo)
                       .operation("highscoreRequest", &Self::highscoreRequest)
                       .operation("submit", [](Self& self) { self.highscoreRequest(1); })
                       .operation("showOwnRank", [](Self& self) { self.highscoreRequest(1, kOwnPage); })
                       .operation("nextPage", [](Self& self) { self.turnTo(self.page() + 1); })
                       .operation("prevPage", [](Self& self) { self.turnTo(self.page() - 1); })
                       .operation("nextEndPage", [](Self& self) { self.turnTo(self.pageCount()); })
                       .operation("prevEndPage", [](Self& self) { self.turnTo(1); });
  return c;
}

void Highscores::onGameStart() {
  // Without the request in this game's protocol there is neither a button nor a listener, and
  // show() refuses as well.
  if (!gameKnows<request::RequestHighscore>()) return;
  if (auto* toolbar = loaded<Toolbar>())
    button_ = &toolbar->addToggleButton(
        phase(), {"highscore", tr("Highscores"), "/images/options/highscores", [this] { toggle(); }});
  connect(phase(), Session::heard<event::Highscores>(), [this](const event::Highscores& reply) { onReply(reply); });
}

void Highscores::show() {
  if (!session().isOnline() || !gameKnows<request::RequestHighscore>()) return;
  if (!hasUi()) {
    loadUi("/game_highscore/game_highscore");
    // A new window has empty boxes. Forgetting the replies makes onReply() fill them again, as it
    // does so only while first_ is empty.
    first_ = last_ = std::nullopt;
  }
  showOnTop(ui());
  if (button_) button_->setOn(true);
  requestInfo();
}

// The boxes have options only after a reply, so they are set back only then. Index 0 of the
// vocation box is "All Vocations", which matches the kAllVocations sent below.
void Highscores::requestInfo() {
  if (!hasUi()) return;
  // The boxes say what is asked for.
  for (const char* id : {"vocationBox", "categoryBox"})
    if (last_) ui().find<ComboBox>(id).setCurrentIndex(0);
  ask(requestFor(0, 0, kAllVocations, 1));
}

void Highscores::hide() {
  if (hasUi()) ui().hide();
  if (button_) button_->setOn(false);
}

void Highscores::highscoreRequest(int page, std::uint8_t type) {
  if (!hasUi()) return;
  // The boxes hold only texts, so the ids are looked up by name in the first reply, from which the
  // options came. "All Vocations" was added by fillFilters(), not taken from the reply's list;
  // without a match it keeps this default.
  std::uint32_t vocation = kAllVocations;
  std::uint8_t category = 0;
  if (first_) {
    for (const event::HighscoreVocation& each : first_->vocations)
      if (each.name == ui().find("vocationBox").text()) vocation = each.id;
    for (const event::HighscoreCategory& each : first_->categories)
      if (each.name == ui().find("categoryBox").text()) category = each.id;
  }
  ask(requestFor(type, category, vocation, page));
}

void Highscores::turnTo(int page) {
  // Takes the filters from asked_, not from the boxes, so paging stays in the same list after a
  // box was changed. The type is 0 even after the own rank was asked for: if that reply was page
  // 7, the next page is simply 8.
  if (hasUi()) ask(requestFor(0, asked_.category, asked_.vocation, page));
}

// Needs the window, which the callers check. The buttons stay disabled until onReply(), so a
// second click cannot send a request based on the old page.
void Highscores::ask(const request::RequestHighscore& wanted) {
  for (const char* id : kButtons) ui().find(id).setEnabled(false);
  asked_ = wanted;
  session().send(wanted);
}

// Appends to the boxes without clearing them, so it may run only once for each window; a second
// run would list every option twice.
void Highscores::fillFilters(const event::Highscores& reply) {
  const auto group = make<RadioGroup>();
  for (const char* name : kWorldTypes) {
    const Ref<Widget> row = Widget::createNeeded("WorldType", &ui().find("PanelWorld"));
    row->find("text").setText(tr(name));
    group->addWidget(row->find("enabled"));
  }
  // The local handle ends with this function; this field is how the group can be reached from the
  // panel afterwards.
  ui().find("PanelWorld").setField("group", group.get());

  const auto add = [this](const char* box, std::string text) { ui().find<ComboBox>(box).addOption(std::move(text)); };
  add("vocationBox", tr("All Vocations"));
  for (const event::HighscoreVocation& vocation : reply.vocations) add("vocationBox", vocation.name);
  for (const event::HighscoreCategory& category : reply.categories) add("categoryBox", category.name);
  add("BattlEyeBox", std::to_string(reply.antiCheatFilter));
  add("gameWorldBox", reply.worldName.empty() ? reply.serverName : reply.worldName);
}

void Highscores::onReply(const event::Highscores& reply) {
  if (!hasUi()) return;
  // The reply is stored before the boxes are filled, because highscoreRequest() looks up their
  // texts in first_.
  if (!first_) fillFilters(first_.emplace(reply));
  last_ = reply;
  // On page 1 of 3 only the forward buttons work, and on page 3 only the backward ones. An empty
  // ranking with 0 pages enables neither pair and shows no page text.
  for (const char* id : {"next", "nextLast"}) ui().find(id).setEnabled(reply.page < reply.pageCount);
  for (const char* id : {"prev", "prevLast"}) ui().find(id).setEnabled(reply.page > 1);
  ui().find("ownRankButton").setEnabled(true);
  ui().find("page").setText(reply.pageCount > 0 ? fmt::format("{} / {}", reply.page, reply.pageCount) : "");
  ui().find("last_update").setText(ageText(static_cast<double>(unixTime() - reply.time)));
  ui().find<ListView>("data").setItems(reply.entries, &event::HighscoreEntry::name, fillRow);
}

}  // namespace qn
