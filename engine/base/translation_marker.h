#pragma once

namespace qn {

/// Marks an English text that reaches `tr` later, through a variable, so that tools/texts finds it. It does nothing.
///
///     constexpr const char* kRarities[] = {N_("Common"), N_("Rare")};
///     title.setText(tr(kRarities[rarity]));
constexpr const char* N_(const char* text) { return text; }

}  // namespace qn
