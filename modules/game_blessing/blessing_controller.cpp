/*
 * Shows which blessings the character has, both on the inventory's blessings buttons and in a
 * dialog. A message about them from the server updates the buttons at once; when the set is new
 * and the dialog is open, the dialog's data is requested again. Opening the dialog loads its page
 * and sends the request, and the answer fills it in onUpdate, so it stands without that data until
 * then. The dialog has two views, the record with its panels and the history, and showView
 * switches between them.
 */
#include "modules/game_blessing/blessing_controller.h"

#include "engine/base/clock.h"
#include "engine/base/translation_marker.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/list_view.h"
#include "modules/game_inventory/inventory.h"
#include "modules/game_store/store.h"

namespace qn {
namespace {

// The order counts: an entry's index is its position in the server's record, with the adventurer's
// at 0 outside it. Position 1 is Twist of Fate and position 8 Blood of the Mountain. The names are
// just marked for translation here and translated where they are shown.
constexpr std::pair<Blessing, const char*> BLESSINGS_LIST[] = {
    {Blessing::Adventurer, N_("Adventurer's Blessing")},      {Blessing::TwistOfFate, N_("Twist of Fate")},
    {Blessing::WisdomOfSolitude, N_("Wisdom of Solitude")},   {Blessing::SparkOfPhoenix, N_("Spark of the Phoenix")},
    {Blessing::FireOfSuns, N_("Fire of the Suns")},           {Blessing::SpiritualShielding, N_("Spiritual Shielding")},
    {Blessing::EmbraceOfQuend, N_("Embrace of Quend")},       {Blessing::HeartOfMountain, N_("Heart of the Mountain")},
    {Blessing::BloodOfMountain, N_("Blood of the Mountain")},
};
/// The record leaves out the adventurer's.
constexpr std::size_t kInRecord = std::size(BLESSINGS_LIST) - 1;

/// By the visual state, from 1.
constexpr const char* VISUAL_STATE_IMAGES[] = {"/images/inventory/button_blessings_grey",
                                               "/images/inventory/button_blessings_gold",
                                               "/images/inventory/button_blessings_green"};

bool holds(int blessings, Blessing blessing) { return blessings & static_cast<int>(blessing); }

std::string tooltipOf(int blessings) {
  if (blessings == 0) return tr("You are currently not protected by any blessing.");
  std::string text = tr("You are protected by the following blessings:");
  for (const auto& [blessing, name] : BLESSINGS_LIST)
    if (holds(blessings, blessing)) text += fmt::format("\n- {}", tr(name));
  return text;
}

// The doubled braces come out as single ones, so 30 gives "{30%, #f75f5f}", the form in which
// setColoredText gets a coloured part.
std::string stressed(int percent) { return fmt::format("{{{}%, #f75f5f}}", percent); }

void addRecordEntry(Widget& panel, std::size_t position, const event::BlessingCount& count) {
  Widget& entry = *Widget::createNeeded("blessingTEST", &panel);
  entry.find("text").setText(fmt::format("{} ({})", count.playerBlessCount, count.store));
  // Positions past 8 have no name in the table; such an entry keeps its counts but gets no image
  // or tooltip.
  if (position > kInRecord) return;
  // One blessing from either count lights the image: position 3 with counts 0 and 1 loads 3_on,
  // with 0 and 0 plain 3.
  const char* look = count.playerBlessCount + count.store >= 1 ? "_on" : "";
  entry.find("enabled").change(&ComputedStyle::image,
                               Image::load(fmt::format("/game_blessing/images/{}{}", position, look)));
  entry.setTooltip(tr(BLESSINGS_LIST[position].second));
}

void fillHistoryRow(Widget& row, const event::BlessingLog& log) {
  row.find("rank").setText(formatLocalTime(log.timestamp, "%Y-%m-%d, %H:%M:%S").value_or(""));
  row.find("name").setText(log.historyMessage);
}

}  // namespace

MODULE(game_blessing, BlessingController, 1320)

Class& BlessingController::type() {
  using Self = BlessingController;
  static Class c =
      Class::of<Self>("BlessingController", Controller::type())
          .property("BlessingController", [](Self& self) { return &self; })
          .operation("toggle", &Self::toggle)
          .operation("show", &Self::show)
          .operation("hide", &Self::hide)
          .operation("close", &Self::hide)
          .operation("showHistory", [](Self& self) { self.showView(!self.isHistoryShown_); })
          .operation("setBlessingView", [](Self& self) { self.showView(false); })
          .operation("setHistoryView", [](Self& self) { self.showView(true); })
          .operation("onClickSendStore",
                     [](Self&) {
                       if (auto* store = loaded<Store>()) store->showCategory("Consumables", "Blessings");
                     })
          .property("historyButtonText", [](Self& self) { return self.isHistoryShown_ ? N_("Back") : N_("History"); });
  return c;
}

void BlessingController::onInit() { LayoutLoader::the().importStyle("style"); }

void BlessingController::onGameStart() {
  // Nothing of the last character stays on the button.
  showBlessings({0, 1});
  follow<event::BlessingsChange>([this](const event::BlessingsChange& change) {
    showBlessings(change);
    // exchange hands back the old set while storing the new one, so a repeated message with the
    // same blessings sends no request.
    const bool isNew = std::exchange(blessings_, change.blessings) != change.blessings;
    if (isNew && hasUi() && ui().isShown()) session().send(request::RequestBlessings());  // the window shows them too
  });
  connect(phase(), Session::heard<event::BlessingsDialog>(), [this](const event::BlessingsDialog& d) { onUpdate(d); });
  if (auto* inventory = loaded<Inventory>()) connect(phase(), inventory->blessingsClicked, [this] { toggle(); });
}

void BlessingController::showBlessings(const event::BlessingsChange& change) {
  const auto [blessings, visualState] = change;
  auto* inventory = loaded<Inventory>();
  if (!inventory || !inventory->hasUi()) return;
  inventory->toggleAdventurerStyle(holds(blessings, Blessing::Adventurer));
  for (Widget* button : inventory->blessingsButtons()) {
    button->setTooltip(tooltipOf(blessings));
    // States 1 to 3 pick images 0 to 2. Any other state, such as 0, leaves the icon as it was,
    // while the tooltip is still renewed.
    if (visualState >= 1 && visualState <= std::ssize(VISUAL_STATE_IMAGES))
      button->change(&ComputedStyle::icon, Image::load(VISUAL_STATE_IMAGES[visualState - 1]));
  }
}

// Does nothing while offline. The page has to be loaded before showView, which looks up its
// panels.
void BlessingController::show() {
  if (!session().isOnline()) return;
  Widget& dialog = loadHtml("/game_blessing/blessing.html");
  session().send(request::RequestBlessings());
  dialog.raise();
  showView(false);
}

void BlessingController::hide() {
  if (hasUi()) unloadHtml();
}

// Needs a loaded dialog, since it looks up the panels by id. The flag also decides the text of
// historyButtonText and the view that showHistory switches to.
void BlessingController::showView(bool isHistory) {
  isHistoryShown_ = isHistory;
  for (const char* id : {"blessingsRecordPanel", "promotionPanel", "deathPenaltyPanel"})
    ui().find(id).setVisible(!isHistory);
  ui().find("historyPanel").setVisible(isHistory);
}

void BlessingController::onUpdate(const event::BlessingsDialog& dialog) {
  // The answer can come after the dialog was closed; it is dropped then, and the next opening asks
  // again.
  if (!hasUi()) return;
  Widget& record = ui().find("blessingsRecordPanel");
  // The entries are built anew from the answer; without this the old ones would stay beside them.
  record.destroyChildren();
  for (std::size_t i = 0; i < dialog.blesses.size(); ++i) addRecordEntry(record, i + 1, dialog.blesses[i]);

  // The height is fitted after the text is set, as it depends on it.
  const auto write = [this](const char* id, const std::string& text) {
    ui().find(id).setColoredText(text);
    ui().find(id).fitHeightToText();
  };
  const std::string promotion = stressed(30), least = stressed(dialog.pvpMinXpLoss),
                    most = stressed(dialog.pvpMaxXpLoss);
  write("promotionStatusLabel",
        dialog.promotion ? tr("Your character is promoted and your account has Premium\nstatus. As a result, your XP "
                              "loss is reduced by %s.",
                              promotion)
                         : tr("A promoted character whose account has Premium\nstatus loses %s less XP.", promotion));
  // With equal bounds, say 60 and 60, one number is named instead of a range.
  write("fightRulesLabel",
        least == most ? tr("- You will lose %s less XP and skill points upon your next PvP death.", least)
                      : tr("- Depending on the fair fight rules, you will lose between %s and %s less XP and skill "
                           "points \nupon your next PvP death.",
                           least, most));
  write("expLossLabel",
        tr("- You will lose %s less XP and skill points upon your next PvE death.", stressed(dialog.pveExpLoss)));
  write("containerLossLabel",
        tr("- There is a %s chance that you will lose your equipped container on your next death.",
           stressed(dialog.equipPvpLoss)));
  write("equipmentLossLabel",
        tr("- There is a %s chance that you will lose items upon your next death.", stressed(dialog.equipPveLoss)));
  auto& history = ui().find<ListView>("historyScrollArea");
  history.setItems(dialog.logs, &event::BlessingLog::timestamp, fillHistoryRow);
  history.find("empty").setVisible(dialog.logs.empty());
}

}  // namespace qn
