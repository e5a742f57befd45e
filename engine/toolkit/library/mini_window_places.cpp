#include "engine/toolkit/interface.h"
#include "engine/toolkit/library/mini_window.h"
#include "engine/toolkit/library/mini_window_container.h"
#include "engine/toolkit/library/saved_windows.h"

// How a mini window keeps its place, and finds it again when the character comes back.

namespace qn {

void MiniWindow::setParent(Widget* parent, bool dontSave) {
  WindowWidget::setParent(parent);
  dontSave ? giveUpHome() : savePlace();
  fitInColumn();
}

MiniWindowContainer* MiniWindow::home() const {
  return placeAtHome_ ? dynamic_cast<MiniWindowContainer*>(placeAtHome_->parent()) : nullptr;
}

void MiniWindow::moveAsGuest(MiniWindowContainer& host) {
  if (&host == home()) return moveHome();
  if (MiniWindowContainer* column = this->column(); column && !home()) {
    const auto place = make<WindowPlace>();
    place->window = Weak<MiniWindow>(this);
    place->hide();
    column->insertChild(column->childPosition(this), place);
    placeAtHome_ = place;
  }
  // In the order in which they stand at home, whichever came first: the next login finds them alike.
  const auto isBehind = [this](const Ref<Widget>& child) {
    const auto* guest = dynamic_cast<const MiniWindow*>(child.get());
    return guest && guest != this && guest->home() && guest->home() == home() &&
           home()->childPosition(guest->placeAtHome_.get()) > home()->childPosition(placeAtHome_.get());
  };
  const auto& others = host.children();
  host.insertChild(static_cast<std::size_t>(std::ranges::find_if(others, isBehind) - others.begin()), this);
  fitInColumn();
}

void MiniWindow::moveHome() {
  MiniWindowContainer* home = this->home();
  if (!home) return;
  home->insertChild(home->childPosition(placeAtHome_.get()), this);
  giveUpHome();
  fitInColumn();
}

void MiniWindow::giveUpHome() {
  if (const Ref<Widget> place = std::exchange(placeAtHome_, {})) place->destroy();
}

void MiniWindow::savePlace() {
  giveUpHome();
  if (MiniWindowContainer* column = this->column()) return column->saveChildren();
  position();  // this lays out, and a handler may take the window away
  if (!parent()) return;
  leaveHere(surroundings(*parent()));
  savePosition(parent()->id(), left_.window.position());
}

void MiniWindow::savePosition(const std::string& parentId, Point position) {
  save({{"parentId", parentId},
        {"position", position.text()},
        {"size", left_.window.size().text()},
        {"room", left_.room.text()},
        {"screen", left_.screen.text()},
        {"onChat", left_.isOnChat}});
}

Surroundings MiniWindow::surroundings(const Widget& parent) {
  const Size screen = parent.size();
  if (!room || room->parent() != &parent) return {screen, {0, 0, screen.width, screen.height}, {}};
  return {screen, rectWithin(parent, *room.get()), chat ? rectWithin(parent, *chat.get()) : Rect()};
}

void MiniWindow::saveIndex(const std::string& column, int index) {
  index_ = index;
  save({{"parentId", column}, {"index", index}});
}

void MiniWindow::setupOnStart() {
  if (!SavedWindows::the().isInGame()) return;
  const Record saved = SavedWindows::the().entry(id());
  if (isUnasked_) close(true);
  isStarting_ = true;
  giveUpHome();
  index_ = 0;
  restoreOrder(saved);
  if (!parent()) Interface::refreshTexts(*this);  // the scale may have changed since it stood somewhere
  const bool isPlaced = restorePlace(saved);
  if (!saved.isEmpty()) restoreState(saved);
  if (isPlaced && parent() && !column()) {  // its height is known now
    restoreLeftPlace(saved);
    raise();
    for (const Ref<Widget>& other : std::vector(parent()->children()))
      if (auto* window = dynamic_cast<MiniWindow*>(other.get()); window && window->opened_ > opened_) window->raise();
  }
  if (!isPlaced && !parent()) goToNewColumn();
  isStarting_ = false;
  if (MiniWindowContainer* column = this->column()) column->orderSoon();
}

/// The saved position in a column that is not there is kept for the next time.
void MiniWindow::goToNewColumn() {
  if (!MiniWindowContainer::columnFor) return;
  const bool isNew = saved("parentId").isNone();
  MiniWindowContainer* column = MiniWindowContainer::columnFor(*this, false);
  // The first windows of a new character have room.
  if (isNew && column && column->freeHeight(true) < lowestHeight())
    column = MiniWindowContainer::columnFor(*this, true);
  if (!column) return;
  column->addChild(this);
  if (isNew) saveIndex(column->id(), SavedWindows::the().lastIndex(column->id()) + 1);
}

bool MiniWindow::restorePlace(const Record& saved) {
  const std::string& parentId = saved.get("parentId").text();
  Widget* place = parentId.empty() ? nullptr : root().descendantById(parentId);
  auto* column = dynamic_cast<MiniWindowContainer*>(place);
  if (column && saved.has("index")) {
    index_ = std::max(SavedWindows::number(saved.get("index")), 1);
    if (parent() == column) return true;
    // Not just at the end: to put them in order would then move the others around the bags.
    const auto isBehind = [this](const Ref<Widget>& child) {
      const auto* other = dynamic_cast<const MiniWindow*>(child.get());
      return other && other != this && !other->home() && other->index_ > index_;
    };
    const auto& others = column->children();
    column->insertChild(static_cast<std::size_t>(std::ranges::find_if(others, isBehind) - others.begin()), this);
    return true;
  }
  if (!place || column || !place->isVisible() || !saved.has("position")) return false;
  WindowWidget::setParent(place);
  return true;
}

void MiniWindow::restoreLeftPlace(const Record& saved) {
  setPosition(parent()->position() + Point::parse(saved.get("position").text()));
  const Surroundings now = surroundings(*parent());
  Surroundings then = now;
  if (const Rect room = Rect::parse(saved.get("room").text()); !room.isEmpty()) {
    // Older clients have stored no more: the chat was as high as it is now.
    then.screen.height += room.bottom() - now.room.bottom();
    then.room = room;
    then.chat = {room.x, room.bottom(), room.width, now.chat.height};
  }
  if (const Size screen = Size::parse(saved.get("screen").text()); !screen.isEmpty()) then.screen = screen;
  leaveHere(then);
  if (const int height = Size::parse(saved.get("size").text()).height; height > 0) left_.window.height = height;
  if (saved.has("onChat")) left_.isOnChat = saved.get("onChat").isTrue();
  followRoom(now, {});
}

void MiniWindow::restoreState(const Record& saved) {
  if (isMinimized()) maximize(true);  // as another character left it
  const int height = isResizeable() ? SavedWindows::number(saved.get("height")) : 0;
  height > 0 ? setHeight(height) : eraseSaved({"height"});
  if (saved.get("minimized").isTrue()) {
    minimize(true);
    if (height > 0) maximizedHeight_ = height;  // a hidden window still had its last one
  }
  if (saved.get("closed").isTrue()) return close(true);
  show();
  opened(*this);
}

}  // namespace qn
