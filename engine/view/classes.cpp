/*
 * Makes the view widgets known by class, brings up the stores that listen to the server, and adds
 * script operations to creatures, squares and other owners. One call does it all.
 */
#include "engine/view/classes.h"

#include "engine/toolkit/classes.h"
#include "engine/view/action_slot.h"
#include "engine/view/attached_effect.h"
#include "engine/view/countdown.h"
#include "engine/view/creature_marks.h"
#include "engine/view/creature_view.h"
#include "engine/view/item_view.h"
#include "engine/view/line_graph.h"
#include "engine/view/map_view.h"
#include "engine/view/minimap_view.h"
#include "engine/view/outlined_label.h"
#include "engine/view/particle_view.h"
#include "engine/view/square_marks.h"

namespace qn {

void addViewClasses() {
  // A view missing from this list is not passed to addWidgetClass.
  for (Class* type : {&ItemView::type(), &ActionSlot::type(), &CreatureView::type(), &MapView::type(),
                      &MinimapView::type(), &ProgressOverlay::type(), &ProgressRing::type(), &Countdown::type(),
                      &LineGraph::type(), &OutlinedLabel::type(), &ParticleView::type()})
    addWidgetClass(*type);
  // They hear what the server says from the beginning.
  MapEffects::the();
  // The results here are dropped; the calls matter for what the first access sets up.
  AttachedEffects::the();
  MinimapStore::explored();
  CreatureMarks::publish();
  SquareMarks::publish();
  Attachments::publish();
  Paperdolls::publish();
  publishPassingClasses();
}

}  // namespace qn
