// The marks on a minimap: how they are made, shown and kept.

#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/system/settings.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/popup_menu.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_minimap/minimap.h"

namespace qn::game_minimap {

namespace {

constexpr const char* kNode = "Minimap";
constexpr int kIcons = 20;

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

bool MinimapMark::onMouseRelease(Point point, MouseButton button) {
  auto* map = dynamic_cast<Minimap*>(parent());
  if (button == MouseButton::Left) return map && map->walkTo(data_.position);
  if (button != MouseButton::Right) return false;
  const auto menu = Widget::create<PopupMenu>("PopupMenu");
  menu->setGameMenu(true);
  menu->addOption(tr("Delete mark"), [self = Weak<MinimapMark>(this)] {
    if (self) self->destroy();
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

MinimapMark* Minimap::markAt(const Position& position) const {
  for (MinimapMark* mark : marks())
    if (mark->data().position == position) return mark;
  return nullptr;
}

void Minimap::removeMark(const Position& position) {
  if (MinimapMark* mark = markAt(position)) mark->destroy();
}

void Minimap::addMark(const Position& position, const Value& icon, const std::string& description, bool isTemporary) {
  if (!position.isOnMap() || icon.isNone() || markAt(position)) return;
  const auto mark = Widget::create<MinimapMark>("MinimapFlag");
  if (!mark) return;
  mark->data_ = {position, icon, description};
  mark->isTemporary_ = isTemporary;
  mark->change(&Looks::image, pictureOf(icon));
  mark->setTooltip(description);
  insertChild(0, mark);
  centerChild(*mark, position);
}

// In the settings

void Minimap::load() {
  const Record& kept = settings().node(kNode);
  for (const Value& entry : kept.get("flags").list()) {
    try {
      const auto mark = fromValue<MinimapMark::Data>(entry);
      addMark(mark.position, mark.icon, mark.description);
    } catch (const WrongKind& failure) {
      warning("A mark of the minimap cannot be read: {}", failure.what());
    }
  }
  if (!kept.has("zoom")) return;
  zooms_[false] = static_cast<int>(kept.get("zoom").whole());
  zooms_[true] = static_cast<int>((kept.has("zoomFull") ? kept.get("zoomFull") : kept.get("zoom")).whole());
  setZoom(zooms_[isFullView_]);
}

void Minimap::save() const {
  List flags;
  for (const MinimapMark* mark : marks())
    if (!mark->isTemporary()) flags.push_back(toValue(mark->data()));
  settings().set(kNode, Record{{"flags", std::move(flags)}, {"zoom", zooms_[false]}, {"zoomFull", zooms_[true]}});
}

// A new mark

void Minimap::openMarkWindow(const Position& position) {
  if (markWindow_) return;
  const auto window = loadLayout<WindowWidget>("/game_minimap/markwindow");
  markWindow_ = window.get();
  window->find("position").setText(fmt::format("{}, {}, {}", position.x, position.y, position.z));
  const Ref<RadioGroup> icons = make<RadioGroup>();
  for (int number = 0; number < kIcons; ++number) {
    const Ref<Widget> icon = Widget::createNeeded("MarkIcon", &window->find("icons"));
    icon->change(&Looks::image, pictureOf(number));
    icons->addWidget(*icon);
  }
  icons->selectWidget(icons->firstWidget());
  connect(this, window->destroyed, [icons] { icons->destroy(); });

  const auto add = [this, position, icons, window = window.get()] {
    const auto& row = window->find("icons");
    addMark(position, row.childPosition(icons->selectedWidget()), window->find("description").text());
    closeMarkWindow();
  };
  const auto close = [this] { closeMarkWindow(); };
  connect(this, window->enterPressed, add);
  connect(this, window->escapePressed, close);
  connect(this, window->find("okButton").clicked, add);
  connect(this, window->find("cancelButton").clicked, close);
  window->find("description").focus();
}

void Minimap::closeMarkWindow() {
  if (markWindow_) markWindow_->destroy();
}

}  // namespace qn::game_minimap
