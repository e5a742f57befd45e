// The marks on a minimap: how they are made, shown and kept.

#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/system/settings.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_minimap/minimap.h"
#include "modules/modulelib/game_menu.h"

namespace qn::game_minimap {

namespace {

constexpr const char* kNode = "Minimap";
constexpr int kIcons = 20;
constexpr int kStoreAfterMs = 1000;  // a server sends many marks at once

// An icon that reads as a number names a built-in picture, so 3 gives
// "/images/game/minimap/flag3"; other text is taken as the path itself.
Ref<Image> pictureOf(const Value& icon) {
  const std::string name = icon.asText();
  return Image::load(toNumber(name) ? "/images/game/minimap/flag" + name : name);
}

}  // namespace

Class& MinimapMark::type() {
  static Class c = Class::of<MinimapMark>("UIMinimapMark", Widget::type())
                       .property("pos", [](MinimapMark& mark) { return mark.data().position; })
                       .property("icon", [](MinimapMark& mark) { return mark.data().icon; })
                       .property("description", [](MinimapMark& mark) { return mark.data().description; })
                       .property("temporary", &MinimapMark::isTemporary);
  return c;
}

// A left click walks to the mark, but not at the end of a drag. The menu may outlive both mark and
// map, so its action holds a weak map and a copy of the position.
bool MinimapMark::onMouseRelease(Point point, MouseButton button) {
  auto* map = dynamic_cast<Minimap*>(parent());
  if (button == MouseButton::Left) return map && !map->isDragging() && map->walkTo(data_.position);
  if (button != MouseButton::Right) return false;
  const auto menu = createGameMenu();
  menu->addOption(tr("Delete mark"), [map = Weak<Minimap>(map), at = data_.position] {
    if (map) map->removeMark(at);
  });
  menu->display(point);
  return true;
}

std::vector<MinimapMark*> Minimap::marks() const {
  std::vector<MinimapMark*> marks;
  for (const Ref<Widget>& child : children())
    if (auto* mark = dynamic_cast<MinimapMark*>(child.get())) marks.push_back(mark);
  std::ranges::reverse(marks);  // each new one lies below the others
  return marks;
}

// An entry whose widget is gone or has left this map counts as no mark. The cast holds because
// addMark enters nothing but a MinimapMark.
MinimapMark* Minimap::markAt(const Position& position) const {
  const auto found = marksByPosition_.find(position);
  Widget* mark = found == marksByPosition_.end() ? nullptr : found->second.get();
  return mark && mark->parent() == this ? static_cast<MinimapMark*>(mark) : nullptr;
}

// The entry goes before the widget, so markAt finds nothing when handlers run. The position is
// still read after destroy(), so it must not refer to the mark's own data.
void Minimap::removeMark(const Position& position) {
  MinimapMark* mark = markAt(position);
  if (!mark) return;
  marksByPosition_.erase(position);
  mark->destroy();
  markRemoved(position);
}

// Takes over the other's marks, then passes additions and removals both ways. The echo ends by
// itself: addMark ignores a taken position, and removeMark one without a mark.
void Minimap::shareMarksWith(Minimap& other) {
  const auto copy = [](Minimap* to, const MinimapMark& mark) {
    if (to) to->addMark(mark.data().position, mark.data().icon, mark.data().description, mark.isTemporary());
  };
  for (const MinimapMark* mark : other.marks()) copy(this, *mark);
  for (const auto& [from, to] : {std::pair(this, &other), {&other, this}}) {
    connect(this, from->markAdded, [copy, to = Weak<Minimap>(to)](MinimapMark& mark) { copy(to.get(), mark); });
    connect(this, from->markRemoved, [to = Weak<Minimap>(to)](const Position& position) {
      if (to) to->removeMark(position);
    });
  }
}

// Ignored without an icon, off the map, or where a mark already is: the first one stays.
void Minimap::addMark(const Position& position, const Value& icon, const std::string& description, bool isTemporary) {
  if (!position.isOnMap() || icon.isNone() || markAt(position)) return;
  const auto mark = Widget::create<MinimapMark>("MinimapFlag");
  if (!mark) return;
  mark->data_ = {position, icon, description};
  mark->isTemporary_ = isTemporary;
  mark->change(&ComputedStyle::image, pictureOf(icon));
  mark->setTooltip(description);
  insertChild(0, mark);
  centerChild(*mark, position);
  // Must come before markAdded: a map that shares marks adds its copy and answers with its own
  // markAdded, which has to find this position taken.
  marksByPosition_[position] = mark.get();
  markAdded(*mark);
  if (isTemporary) return;
  connect(this, mark->destroyed, [this, position] { noteChange(position); });
  noteChange(position);
}

// In the settings

void Minimap::takeStoredMarks() {
  // While storedMarks_ is unset noteChange does nothing, so marks added or removed here are not
  // stored again. With {A, B} before and {B, C} now, A is removed, C added and B left alone.
  const auto before = std::exchange(storedMarks_, std::nullopt).value_or(std::unordered_set<Position>());
  std::unordered_set<Position> now;
  for (const Value& entry : List(settings().node(kNode).get("flags").list())) {
    try {
      const auto mark = fromValue<MinimapMark::Data>(entry);
      now.insert(mark.position);
      // One known before but missing on the map was deleted here and is not saved yet; it must not
      // come back.
      if (!before.contains(mark.position)) addMark(mark.position, mark.icon, mark.description);
    } catch (const WrongKind& failure) {
      warning("A mark of the minimap cannot be read: {}", failure.what());
    }
  }
  for (const Position& position : before)
    if (!now.contains(position)) removeMark(position);
  storedMarks_ = std::move(now);
}

void Minimap::load() {
  settings().mergeFromDisk();
  takeStoredMarks();
  const Record& kept = settings().node(kNode);
  if (kept.has("zoom")) {
    zooms_[false] = static_cast<int>(kept.get("zoom").whole());
    zooms_[true] = static_cast<int>((kept.has("zoomFull") ? kept.get("zoomFull") : kept.get("zoom")).whole());
  }
  storedZooms_ = zooms_;
  setZoom(zooms_[isFullView_]);
}

// Only the position is noted; storeMarks looks up what is there by then. A new mark that is added
// and removed within the delay therefore leaves no entry.
void Minimap::noteChange(const Position& position) {
  if (!storedMarks_) return;
  changedMarks_.insert(position);
  saveSoon();
}

// The first change starts the delay, and later ones join it without prolonging it.
void Minimap::saveSoon() {
  if (storedMarks_ && !saving_)
    saving_ = scheduleEvent(
        this, [this] { save(); }, kStoreAfterMs);
}

void Minimap::save() {
  // Cleared also when the event itself has called, so that the next change can schedule a new
  // save.
  if (saving_) std::exchange(saving_, nullptr)->cancel();
  // Marks that another client has stored are taken in first, or the list written below would drop
  // them.
  if (settings().mergeFromDisk()) takeStoredMarks();
  storeMarks();
  // An unchanged zoom is not written, which leaves another client's value in place.
  if (std::exchange(storedZooms_, zooms_) != zooms_)
    settings().merge(kNode, {{"zoom", zooms_[false]}, {"zoomFull", zooms_[true]}});
}

/// Only what has changed: players have thousands.
void Minimap::storeMarks() {
  if (changedMarks_.empty()) return;
  List flags = settings().node(kNode).get("flags").list();
  const auto isChanged = [this](const Value& entry) {
    const Record& at = entry.record().get("position").record();
    return changedMarks_.contains({static_cast<std::uint16_t>(at.get("x").whole()),
                                   static_cast<std::uint16_t>(at.get("y").whole()),
                                   static_cast<std::uint8_t>(at.get("z").whole())});
  };
  // New positions alone need no search through the list. storedMarks_ is set here, since
  // noteChange records nothing without it.
  if (std::ranges::any_of(changedMarks_, [this](const Position& at) { return storedMarks_->contains(at); }))
    std::erase_if(flags, isChanged);
  for (const Position& position : std::exchange(changedMarks_, {})) {
    // Stored {A, B} with B deleted and C new becomes {A, C}: B was erased above and finds no mark,
    // C is appended.
    storedMarks_->erase(position);
    const MinimapMark* mark = markAt(position);
    if (!mark || mark->isTemporary()) continue;
    flags.push_back(toValue(mark->data()));
    storedMarks_->insert(position);
  }
  settings().merge(kNode, {{"flags", std::move(flags)}});
}

// A new mark

void Minimap::openMarkWindow(const Position& position) {
  // A window still open is reused: it keeps its text and icon and takes the new position.
  newMark_ = position;
  if (!markWindow_) buildMarkWindow();
  markWindow_->find("position").setText(fmt::format("{}, {}, {}", position.x, position.y, position.z));
  markWindow_->find("description").focus();
}

void Minimap::buildMarkWindow() {
  const auto window = loadLayout<WindowWidget>("/game_minimap/markwindow");
  markWindow_ = window.get();
  const Ref<RadioGroup> icons = make<RadioGroup>();
  for (int number = 0; number < kIcons; ++number) {
    const Ref<Widget> icon = Widget::createNeeded("MarkIcon", &window->find("icons"));
    icon->setId("flag" + std::to_string(number));
    icon->change(&ComputedStyle::image, pictureOf(number));
    icons->addWidget(*icon);
  }
  icons->selectWidget(icons->firstWidget());
  connect(this, window->destroyed, [icons] { icons->destroy(); });

  const auto add = [this, icons, window = window.get()] {
    const auto& row = window->find("icons");
    // The loop above makes the icons in order from 0, so a place in the row is the icon's number.
    addMark(newMark_, row.childPosition(icons->selectedWidget()), window->find("description").text());
    closeMarkWindow();
  };
  const auto close = [this] { closeMarkWindow(); };
  connect(this, window->enterPressed, add);
  connect(this, window->escapePressed, close);
  connect(this, window->find("okButton").clicked, add);
  connect(this, window->find("cancelButton").clicked, close);
}

void Minimap::closeMarkWindow() {
  if (markWindow_) markWindow_->destroy();
}

}  // namespace qn::game_minimap
