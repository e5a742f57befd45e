/*
 * Connects the lists of displayed and available buttons with the toolbar of the running game. The
 * toolbar holds the data: a move calls one of its methods through moveSelected(), and showLists()
 * then fills both lists from it again. Outside a game the lists are empty, a notice is visible and
 * moves do nothing. Changes that come from elsewhere arrive as signals and refresh the lists
 * through a queued event.
 */
#include "modules/client_options_window/control_buttons_page.h"

#include "engine/toolkit/library/list_view.h"
#include "modules/game_mainpanel/toolbar.h"

namespace qn::client_options_window {

using game_mainpanel::ButtonEntry;

namespace {

using Move = void (Toolbar::*)(const std::string&);

ListView& displayed(Widget& page) { return page.find<ListView>("displayedButtonsList"); }
ListView& available(Widget& page) { return page.find<ListView>("availableButtonsList"); }

/// Outside a game most buttons are not there, and would be forgotten.
Toolbar* toolbarOfGame() { return session().isOnline() ? loaded<Toolbar>() : nullptr; }

void enableButtons(Widget& page) {
  const ListView::Index chosen = displayed(page).selectedIndex();
  page.find("moveToAvailable").setEnabled(chosen.has_value());
  page.find("moveButtonUp").setEnabled(chosen && *chosen > 0);
  // With three rows, index 2 gives 3 < 3, so the last row cannot move down.
  page.find("moveButtonDown").setEnabled(chosen && *chosen + 1 < displayed(page).count());
  page.find("moveToDisplayed").setEnabled(available(page).selectedIndex().has_value());
  page.find("reset").setEnabled(toolbarOfGame());
}

void showLists(Widget& page) {
  Toolbar* toolbar = toolbarOfGame();
  // A game has begun while the page is open.
  if (toolbar && toolbar->displayedButtons().empty() && toolbar->availableButtons().empty())
    toolbar->initControlButtons();
  const auto fill = [](Widget& row, const ButtonEntry& entry) {
    row.setId(entry.id);
    row.setText(entry.tooltip);
  };
  displayed(page).setItems(toolbar ? toolbar->displayedButtons() : std::vector<ButtonEntry>(), &ButtonEntry::id, fill);
  available(page).setItems(toolbar ? toolbar->availableButtons() : std::vector<ButtonEntry>(), &ButtonEntry::id, fill);
  page.find("offlineNotice").setVisible(!toolbar);
  enableButtons(page);
}

void moveSelected(Widget& page, ListView& list, Move move) {
  Toolbar* toolbar = toolbarOfGame();
  // Read before the move, since a button that leaves the list can take the selection with it. If
  // the last of four rows goes, index 3 becomes min(3, 2), which selects the new last row.
  const ListView::Index place = list.selectedIndex();
  if (!toolbar || !place) return;
  (toolbar->*move)(list.selectedKey().asText());
  showLists(page);
  // After one that has left the list, the next is at hand.
  if (list.count() > 0) list.select(list.selectedIndex().value_or(std::min(*place, list.count() - 1)));
}

}  // namespace

void setUpControlButtons(Widget& page) {
  const auto offer = [&page](auto& signal, ListView& list, Move move) {
    connect(&page, signal, [&page, &list, move] { moveSelected(page, list, move); });
  };
  offer(page.find("moveToAvailable").clicked, displayed(page), &Toolbar::moveToAvailable);
  // Activating a row takes the same path as the button that moves it to the other list.
  offer(displayed(page).activated, displayed(page), &Toolbar::moveToAvailable);
  offer(page.find("moveToDisplayed").clicked, available(page), &Toolbar::moveToDisplayed);
  offer(available(page).activated, available(page), &Toolbar::moveToDisplayed);
  offer(page.find("moveButtonUp").clicked, displayed(page), &Toolbar::moveButtonUp);
  offer(page.find("moveButtonDown").clicked, displayed(page), &Toolbar::moveButtonDown);
  connect(&page, page.find("reset").clicked, [&page] {
    if (Toolbar* toolbar = toolbarOfGame()) toolbar->reset();
    showLists(page);
  });
  for (ListView* list : {&displayed(page), &available(page)})
    connect(&page, list->selectionChanged, [&page] { enableButtons(page); });

  // The toolbar is looked up when the event runs, not when the signal comes, so the lists show the
  // state at that later time.
  const auto refreshSoon = [&page] { addEvent(&page, [&page] { showLists(page); }); };
  connect(&page, session().gameEnded, refreshSoon);
  if (auto* toolbar = loaded<Toolbar>()) connect(&page, toolbar->configurationChanged, refreshSoon);
}

void refreshControlButtons(Widget& page) {
  // Comes before showLists(), so that the lists are read from the buttons as set up here.
  if (Toolbar* toolbar = toolbarOfGame()) toolbar->initControlButtons();
  showLists(page);
}

}  // namespace qn::client_options_window
