/*
 * Describes what the client asks of the forge and what it gets back. OpenForge supplies the items
 * that can be used, ForgeData the prices, chances and limits, SendForgeAction asks for one
 * operation, and ForgeResult tells how a fusion or transfer ended. The history is separate and
 * paged: RequestForgeHistory names a page and ForgeHistory brings its entries. Convergence has its
 * own item lists, prices and dust amounts beside the normal ones, so code that picks one must pick
 * the matching set throughout.
 */
#pragma once

#include "engine/protocol/records.h"

// The forge, where items gain tiers.

namespace qn::request {

struct RequestPortableForge {};
DESCRIBE(RequestPortableForge)

/// 0 fuses, 1 transfers; 2 to 4 change dust and cores and need nothing more.
struct SendForgeAction {
  // Must stay above the For fields, because their types take a pointer to this member and can only
  // name members already declared.
  std::uint8_t action = 0;
  // The numbers after the type are the actions for which the field exists. Action 1 therefore has
  // all six fields below, while action 3 consists of the action alone. A new action that needs an
  // item must be added to each of these lists.
  For<&SendForgeAction::action, bool, 0, 1> convergence;
  For<&SendForgeAction::action, std::uint16_t, 0, 1> firstItemId;
  For<&SendForgeAction::action, std::uint8_t, 0, 1> firstItemTier;
  For<&SendForgeAction::action, std::uint16_t, 0, 1> secondItemId;
  For<&SendForgeAction::action, bool, 0, 1> improveChance, reduceTierLoss;
};
DESCRIBE(SendForgeAction, action, convergence, firstItemId, firstItemTier, secondItemId, improveChance, reduceTierLoss)

struct RequestForgeHistory {
  std::uint16_t page = 0;
};
DESCRIBE(RequestForgeHistory, page)

}  // namespace qn::request

namespace qn::event {

struct ForgeItem {
  std::uint16_t id = 0;
  std::uint8_t tier = 0;
  std::uint16_t count = 0;
};
DESCRIBE(ForgeItem, id, tier, count)

struct ForgeTransfer {
  // Used for both transfers and convergenceTransfers in OpenForge; donors and receivers are
  // separate lists and need not be of equal length.
  std::vector<ForgeItem> donors, receivers;
};
DESCRIBE(ForgeTransfer, donors, receivers)

struct OpenForge {
  std::uint16_t dustLevel = 0;
  std::vector<ForgeItem> fusionItems;
  Ordered<std::uint16_t, std::vector<ForgeItem>> convergenceFusion;
  Ordered<std::uint16_t, ForgeTransfer> transfers, convergenceTransfers;
};
DESCRIBE(OpenForge, dustLevel, fusionItems, convergenceFusion, transfers, convergenceTransfers)

struct TierPrice {
  std::uint8_t tier = 0;
  // Needs 64 bits, as a price may pass 4,294,967,295, the most that 32 bits hold.
  std::uint64_t price = 0;
};
DESCRIBE(TierPrice, tier, price)

struct ClassPrices {
  std::uint8_t classId = 0;
  std::vector<TierPrice> tiers;
};
DESCRIBE(ClassPrices, classId, tiers)

struct FusionGrade {
  std::uint8_t tier = 0, exaltedCores = 0;
};
DESCRIBE(FusionGrade, tier, exaltedCores)

struct ForgeData {
  std::vector<ClassPrices> classPrices;
  // Convergence prices depend on the tier alone, whereas classPrices holds a list of tiers for
  // each item class.
  std::vector<TierPrice> convergenceFusionPrices, convergenceTransferPrices;
  std::vector<FusionGrade> fusionGrades;
  // The defaults here and below stand for whatever a sender leaves unset. Dust amounts held in one
  // byte cannot go beyond 255.
  std::uint8_t normalDustFusion = 100, convergenceFusionDust = 130;
  std::uint8_t fusionChanceBase = 50;      // percent
  std::uint8_t fusionChanceImproved = 15;  // percent
  std::uint8_t fusionReduceTierLoss = 50;  // percent
  bool hasConvergence = false;
  std::uint8_t normalDustTransfer = 100, convergenceDustTransfer = 160, dustToSilver = 3, sliverToCore = 50;
  std::uint16_t maxDustCap = 225, maxDustLevel = 100;
};
DESCRIBE(ForgeData, classPrices, convergenceFusionPrices, convergenceTransferPrices, fusionGrades, normalDustFusion,
         convergenceFusionDust, fusionChanceBase, fusionChanceImproved, fusionReduceTierLoss, hasConvergence,
         normalDustTransfer, convergenceDustTransfer, dustToSilver, sliverToCore, maxDustCap, maxDustLevel)

struct ForgeResult {
  std::uint16_t leftItemId = 0;
  std::uint8_t leftTier = 0;
  std::uint16_t rightItemId = 0;
  std::uint8_t rightTier = 0;
  // Read together with bonus: a bonus of 4 means the item survives with one tier less.
  bool success = false;
  std::uint8_t bonus = 0;  // 0 none, 1 dust, 2 cores, 3 gold kept, 4 one tier lost instead of the item
  std::uint8_t coreCount = 0;
};
DESCRIBE(ForgeResult, leftItemId, leftTier, rightItemId, rightTier, success, bonus, coreCount)

struct ForgeHistoryEntry {
  std::uint32_t createdAt = 0;
  std::uint8_t actionType = 0;
  std::string description;
};
DESCRIBE(ForgeHistoryEntry, createdAt, actionType, description)

struct ForgeHistory {
  std::uint16_t page = 0, lastPage = 0;
  // Nothing here ties count to entries.size(), so loops over the entries should be bounded by the
  // vector.
  std::uint8_t count = 0;
  std::vector<ForgeHistoryEntry> entries;
};
DESCRIBE(ForgeHistory, page, lastPage, count, entries)

}  // namespace qn::event
