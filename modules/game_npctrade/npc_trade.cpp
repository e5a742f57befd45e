/*
 * Ties the server's talk and trade messages to one of two windows, chosen at game start through
 * isLegacy_: the separate trade window, or the NPC window with its dialog and trade sides. Both
 * work on wares_, the offered lists and the player's goods; a message changes these first, and
 * then the open trade is refreshed. A new talk closes the trade in the NPC window, so the talk has
 * to be opened before the trade.
 */
#include "modules/game_npctrade/npc_trade.h"

#include "engine/game/world.h"
#include "engine/html/binding_watch.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/hunting.h"
#include "modules/game_console/console.h"
#include "modules/game_imbuementtracker/imbuement_tracker.h"
#include "modules/game_npctrade/dialog_side.h"
#include "modules/game_npctrade/legacy_window.h"
#include "modules/game_npctrade/trade_side.h"
#include "modules/modulelib/handover.h"
#include "modules/modulelib/payments.h"

namespace qn {

using namespace game_npctrade;

namespace {
constexpr int kSellAllDelayMs = 1100;
constexpr const char* kSellAllStep = "sellAllWithDelayEvent";

/// What a change of language has interrupted.
struct LeftOpen {
  bool talk = false, trade = false;
};
}  // namespace

MODULE(game_npctrade, NpcTrade, 1120)

NpcTrade::NpcTrade()
    : legacy_(std::make_unique<LegacyWindow>(*this, wares_)),
      dialog_(std::make_unique<DialogSide>(*this)),
      trade_(std::make_unique<TradeSide>(*this, wares_)) {}

NpcTrade::~NpcTrade() = default;

void NpcTrade::onGameStart() {
  isLegacy_ = !session().hasFeature(Feature::GameNpcWindowRedesign);
  const auto close = [this] {
    stopEquippedImbuementsTracking();
    // Before the close, which destroys the window that holds the unfinished line.
    dialog_->moveLineToChat();
    onCloseNpcTrade();
  };
  connect(phase(), Session::heard<event::NpcChatWindowClosed>(), close);
  connect(phase(), Session::heard<event::CloseNpcTrade>(), close);
  connect(phase(), Session::heard<event::NpcChatWindow>(),
          [this](const event::NpcChatWindow& data) { onNpcChatWindow(data); });
  connect(phase(), Session::heard<event::OpenNpcTrade>(),
          [this](const event::OpenNpcTrade& offer) { onOpenNpcTrade(offer); });
  connect(phase(), Session::heard<event::PlayerGoods>(),
          [this](const event::PlayerGoods& goods) { onPlayerGoods(goods); });
  connect(phase(), payments().changed, [this] {
    if (isTrading()) isLegacy_ ? legacy_->showButtons() : trade_->showButton();
  });
  connect(phase(), Session::heard<event::UpdateImbuementTracker>(), [this](const event::UpdateImbuementTracker& worn) {
    wares_.goods.setImbued(worn.items);
    refreshPlayerGoods();
  });
  LocalPlayer& player = needed(session().localPlayer());
  connect(phase(), player.freeCapacityChanged, [this] { refreshPlayerGoods(); });
  connect(phase(), player.inventoryChanged, [this] { refreshPlayerGoods(); });
  if (!isLegacy_) {
    connect(phase(), Session::heard<event::Talk>(),
            [this](const event::Talk& talk) { dialog_->onNpcTalk(talk.name, talk.mode, talk.text); });
    if (auto* console = loaded<Console>())
      connect(phase(), console->saidToNpcs, [this](const std::string& text) {
        dialog_->onNpcTalk(session().characterName(), MessageMode::NpcTo, text);
        // Exactly this text, in lower case, closes the window at once, without waiting for the
        // server.
        if (text == "bye") onCloseNpcTrade();
      });
  }
  resume();
}

void NpcTrade::resume() {
  // With nothing handed over both flags are false, and the stored messages open nothing.
  const LeftOpen was = takeOver<LeftOpen>().value_or(LeftOpen());
  if (const auto* talk = session().latest<event::NpcChatWindow>(); talk && was.talk) onNpcChatWindow(*talk);
  const auto* offer = session().latest<event::OpenNpcTrade>();
  if (!offer || !was.trade) return;
  // After the talk, whose opening would close this trade again, and before the goods, which
  // refresh only a trade that is open.
  onOpenNpcTrade(*offer);
  if (const auto* goods = session().latest<event::PlayerGoods>()) onPlayerGoods(*goods);
}

void NpcTrade::onGameEnd() {
  // Read before the close below, which would make both false.
  handOver(LeftOpen{.talk = hasUi(), .trade = isTrading()});
  onCloseNpcTrade();
  // Closing the legacy window only hides it and leaves the lists, so they are emptied here, before
  // forgetItems() builds its rows from them.
  wares_ = {};
  legacy_->forgetItems();
}

void NpcTrade::onTerminate() {
  onCloseNpcTrade();
  legacy_->destroy();
}

// What the server says

void NpcTrade::onNpcChatWindow(const event::NpcChatWindow& data) {
  if (isLegacy_) return legacy_->show();
  // Of several ids the last one is taken. If the world does not know that creature, no window
  // opens.
  Creature* npc = data.npcIds.empty() ? nullptr : world().creature(data.npcIds.back());
  if (npc) initNpcWindow(npc, data.buttons);
}

void NpcTrade::onOpenNpcTrade(const event::OpenNpcTrade& offer) {
  // An offer can come without a talk. The window has to be there first, because initNpcWindow()
  // closes any trade.
  if (!isLegacy_ && (!hasUi() || !ui().isShown())) initNpcWindow(nullptr, {});
  const TradeLists before = std::exchange(wares_.lists, TradeLists(offer.rows, !isLegacy_));
  // He has asked twice, and may have chosen something already.
  if (isTrading() && wares_.lists.hasSameGoods(before)) {
    isLegacy_ ? legacy_->raise() : ui().raise();
    return refreshPlayerGoods();
  }
  startEquippedImbuementsTracking();
  if (isLegacy_) return legacy_->onOpenNpcTrade(offer);
  trade_->onOpenNpcTrade(offer.currencyId, offer.currencyName, before);
  BindingWatch::the().update();
}

void NpcTrade::onPlayerGoods(const event::PlayerGoods& goods) {
  wares_.goods.set(goods, !isLegacy_);
  refreshPlayerGoods();
}

void NpcTrade::refreshPlayerGoods() {
  if (isTrading()) isLegacy_ ? legacy_->refreshPlayerGoods() : trade_->refreshPlayerGoods();
}

// The legacy window is only hidden, and its lists stay for a later show(). With the NPC window
// everything goes, the delayed sale included, whose next step would otherwise still run after the
// trade.
void NpcTrade::onCloseNpcTrade() {
  if (isLegacy_) return legacy_->hide();
  destroyUi();
  trade_->close();
  stopSelling();
  wares_ = {};
}

void NpcTrade::startEquippedImbuementsTracking() {
  wares_.goods.forgetImbued();
  session().send(request::RequestImbuementDurations{true});
}

void NpcTrade::stopEquippedImbuementsTracking() {
  wares_.goods.forgetImbued();
  const auto* tracker = loaded<ImbuementTracker>();
  // The tracker lives on the same messages, so they go on as long as it is open.
  session().send(request::RequestImbuementDurations{tracker && tracker->isOpen()});
}

// The NPC window

void NpcTrade::initNpcWindow(Creature* npc, const std::vector<event::NpcButton>& buttons) {
  if (isLegacy_) return;
  trade_->close();
  stopSelling();  // it was meant for the last trader
  // A window on show is used again; otherwise it is loaded and connected anew. begin() fills its
  // widgets and therefore comes after this.
  if (!hasUi() || !ui().isShown()) {
    importRowStyles();
    loadHtml("/game_npctrade/templates/game_npctrader.html");
    dialog_->connectWindow();
    trade_->connectWindow();
  }
  dialog_->begin(npc, buttons);
  BindingWatch::the().update();
}

void NpcTrade::leave() {
  // Asked before onCloseNpcTrade(), which closes the trade side.
  if (trade_->isOpen()) session().send(request::CloseNpcTrade{});
  session().send(request::CloseNpcChannel{});
  onCloseNpcTrade();
}

// For other modules

bool NpcTrade::isTrading() const { return isLegacy_ ? legacy_->isShown() : trade_->isOpen(); }

std::int64_t NpcTrade::getSellQuantity(const Item& item) const {
  return wares_.goods.sellQuantity(item, isLegacy_ ? legacy_->ignoresEquipped() : trade_->flags().ignoreEquipped);
}

bool NpcTrade::canTradeItem(const TradeEntry& entry) const {
  return entry.ptr && (isLegacy_ ? legacy_->canTradeItem(entry) : trade_->canTradeItem(entry));
}

// Sells in portions of at most mostToSell(): if that were 100, 250 pieces would go as 100, 100 and
// 50. Without delay they are sent in one go. With it, a call sends one portion, schedules the next
// step and returns; that step starts again at the top of the list with the quantities as they are
// then. A delayed run still waiting is cancelled first.
void NpcTrade::sellAll(bool delayed, const std::vector<std::uint16_t>& exceptions) {
  if (isLegacy_) return legacy_->sellAll(exceptions);
  stopSelling();
  for (const TradeEntry& entry : wares_.lists.sell) {
    if (std::ranges::count(exceptions, entry.ptr->id()) > 0) continue;
    for (std::int64_t left = getSellQuantity(*entry.ptr); left > 0; left -= mostToSell()) {
      session().send(saleOf(*entry.ptr, std::min(left, mostToSell()), trade_->flags().ignoreEquipped));
      if (!delayed) continue;
      // The step has its own copies of the exceptions and the item, since the lists may be
      // replaced before it runs.
      const auto goOn = [this, exceptions = std::vector(exceptions), left, item = entry.ptr]() mutable {
        // If 250 were left and 250 still are, the id joins the exceptions, or the same portion
        // would be sent again and again. At 150 the sale goes on.
        if (getSellQuantity(*item) >= left) exceptions.push_back(static_cast<std::uint16_t>(item->id()));  // refused
        sellAll(true, exceptions);
      };
      scheduleNamed(kSellAllStep, goOn, kSellAllDelayMs);
      return;
    }
  }
}

void NpcTrade::stopSelling() { cancelNamed(kSellAllStep); }

// Tells the server and hides the legacy window at once. The NPC window stays until the server's
// own CloseNpcTrade is heard.
void NpcTrade::closeNpcTrade() {
  session().send(request::CloseNpcTrade{});
  if (isLegacy_) legacy_->hide();
}

}  // namespace qn
