#pragma once

#include "modules/game_forge/item_tabs.h"

// How the forge tells the player what he lacks: by the colours of amounts, and in its help line. The template names
// both by keys.

namespace qn::game_forge {

inline constexpr const char *kGreen = "#44ad25", *kRed = "#d33c3c", *kGrey = "#c0c0c0";

/// The four pages, with the server's prices.
struct Tabs {
  Ref<Terms> terms = make<Terms>();
  Ref<FusionTab> fusion = make<FusionTab>(terms);
  Ref<TransferTab> transfer = make<TransferTab>(terms);
  Ref<ConversionTab> conversion = make<ConversionTab>(terms);
  Ref<HistoryTab> history = make<HistoryTab>(terms);

  ItemTab& itemTab(bool isTransfer) const { return isTransfer ? static_cast<ItemTab&>(*transfer) : *fusion; }
  /// Of the pick on the page that is on show.
  std::uint64_t price() const { return itemTab(transfer->isCurrent).price(); }
};

/// Grey for an unknown key.
const char* colorOf(const Tabs& tabs, std::string_view key);
/// Empty for an unknown key.
std::string descriptionOf(const Tabs& tabs, std::string_view key);

}  // namespace qn::game_forge
