#pragma once

#include "modules/game_npctrade/trade_rules.h"
#include "modules/modulelib/controller.h"

namespace qn {

namespace game_npctrade {
class DialogSide;
class LegacyWindow;
class TradeSide;
}  // namespace game_npctrade

/// Talks and trade with NPCs. Each game gets one of two interfaces: the legacy trade window, or the NPC window with its
/// dialog side and its trade side. The operations here answer for whichever it is.
class NpcTrade : public Controller {
  OBJECT(NpcTrade)
 public:
  using TradeEntry = game_npctrade::TradeEntry;

  NpcTrade();
  ~NpcTrade() override;

  bool isTrading() const;
  /// What the NPC buys, and what he sells.
  const std::vector<TradeEntry>& getSellItems() const { return wares_.lists.sell; }
  const std::vector<TradeEntry>& getBuyItems() const { return wares_.lists.buy; }
  /// Without what is worn, unless the player has chosen to sell that too.
  std::int64_t getSellQuantity(const Item& item) const;
  /// On the tab that the window shows.
  bool canTradeItem(const TradeEntry& entry) const;
  /// Delayed, the NPC window sends one request every 1100 ms until nothing is left, or until stopSelling().
  void sellAll(bool delayed = false, const std::vector<std::uint16_t>& exceptions = {});
  void stopSelling();
  void closeNpcTrade();

  bool isLegacyMode() const { return isLegacy_; }

 protected:
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override;

 private:
  static Class withDialogSide(Class described);
  static Class withTradeSide(Class described);
  static Class withLegacyWindow(Class described);

  /// Loaded anew during a game, it shows again what was open.
  void resume();
  void onNpcChatWindow(const event::NpcChatWindow& data);
  void onOpenNpcTrade(const event::OpenNpcTrade& offer);
  void onPlayerGoods(const event::PlayerGoods& goods);
  void refreshPlayerGoods();
  /// The trade and the talk are over for this client; the server is not told.
  void onCloseNpcTrade();
  void startEquippedImbuementsTracking();
  void stopEquippedImbuementsTracking();

  // The NPC window
  void initNpcWindow(Creature* npc, const std::vector<event::NpcButton>& buttons);
  /// The player closes it, which the server is told.
  void leave();

  game_npctrade::TradeState wares_;
  bool isLegacy_ = false;
  std::unique_ptr<game_npctrade::LegacyWindow> legacy_;
  std::unique_ptr<game_npctrade::DialogSide> dialog_;
  std::unique_ptr<game_npctrade::TradeSide> trade_;
};

}  // namespace qn
