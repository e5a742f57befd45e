/*
 * Docks a window for the bounty and weekly slots and gives it a toggle button on the toolbar. The
 * slot objects live as long as the tracker; only their window is replaced, so those who hold them
 * need not notice a rebuild. Each game start runs init, which keeps a complete window and then
 * adds the button if it is missing.
 */
#include "modules/game_taskboard/kill_tracker.h"

#include "engine/base/translation_marker.h"
#include "modules/game_mainpanel/docked_window.h"
#include "modules/game_mainpanel/toolbar.h"

namespace qn::game_taskboard {

KillTracker::KillTracker(TaskBoardController& board) : BoardPart(board) {}

KillTracker::~KillTracker() = default;

void KillTracker::init() {
  Widget* window = bounty_->window.get();
  // A window that lacks either of these widgets counts as incomplete and is built anew.
  if (!window || !window->descendantById("bslot1") || !window->descendantById("weeklyTasksLabel")) {
    terminate();
    docked_ = DockedWindow::create(
        this, {.layout = "/game_taskboard/trackers/styles/kill_tracker", .keyName = N_("Show/Hide kill tracker")});
    bounty_->window = weekly_->window = &docked_->window();
    connect(docked_.get(), docked_->openChanged, [this](bool isOpen) {
      if (button_) button_->setOn(isOpen);
    });
    reset();
  }
  addButton();
}

/// It stands in the place of the prey tracker's.
void KillTracker::addButton() {
  // Scripts can call this again, so it does nothing while a button exists, and also without a
  // toolbar, a window or the feature.
  auto* toolbar = loaded<Toolbar>();
  if (!toolbar || !docked_ || button_ || !session().hasFeature(Feature::GamePrey)) return;
  button_ = &toolbar->addToggleButton(docked_.get(), {"taskboardTrackerButton", tr("Kill Tracker"),
                                                      "/images/options/button_prey", [this] { docked_->toggle(); }, 9});
  // The connection in init reports only later changes, so the present state is set here.
  button_->setOn(docked_->isOpen());
}

void KillTracker::terminate() {
  // The local reference keeps the window alive until destroy returns, while docked_ is already
  // empty.
  if (const Ref<DockedWindow> docked = std::exchange(docked_, nullptr)) docked->destroy();
}

void KillTracker::reset() {
  bounty_->setInactive();
  weekly_->clearAll();
}

Class& KillTracker::type() {
  static Class c = Class::of<KillTracker>("KillTracker", Object::type())
                       .operation("initTracker", &KillTracker::init)
                       .operation("terminateTracker", &KillTracker::terminate)
                       .operation("checkTracker", &KillTracker::addButton)
                       .operation("toggleTracker", [](KillTracker& self) {
                         if (self.docked_) self.docked_->toggle();
                       });
  return c;
}

}  // namespace qn::game_taskboard
