#pragma once

#include "engine/game/session.h"
#include "engine/protocol/messages/character.h"
#include "engine/toolkit/widget.h"

// The pages of the character tab. Each function connects a page that has just been created from its layout: for as long
// as it exists, the page then shows the server's answers.

namespace qn::game_cyclopedia {

void setUpOverview(Widget& page);
void setUpCharacterStats(Widget& page);
void setUpCombatStats(Widget& page);
void setUpOffenceStats(Widget& page);
void setUpDefenceStats(Widget& page);
void setUpMiscStats(Widget& page);
void setUpRecentDeaths(Widget& page);
void setUpRecentKills(Widget& page);
void setUpAchievements(Widget& page);
void setUpItemSummary(Widget& page);
void setUpAppearances(Widget& page);
void setUpStoreSummary(Widget& page);

template <class Answer>
void showAnswers(Widget& page, void (*load)(Widget& page, const Answer& answer)) {
  connect(&page, Session::heard<Answer>(), [&page, load](const Answer& answer) { load(page, answer); });
}

}  // namespace qn::game_cyclopedia
