// The windows that add and edit friends and groups.

#include "engine/base/text.h"
#include "engine/system/settings.h"
#include "engine/toolkit/library/radio_group.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"
#include "modules/game_viplist/vip_list.h"

namespace qn {

using namespace game_viplist;

namespace {

constexpr std::uint8_t kCreateGroup = 1, kRenameGroup = 2;
// The icon numbers run from 0 to 10, which kLastIcon in vip_list.cpp must match.
constexpr int kIcons = 11, kIconSize = 12;

/// Enter and Escape stand for the two buttons.
void wire(Object* owner, Widget& dialog, const char* ok, const char* cancel, const std::function<void()>& accept) {
  // Throws std::bad_cast if the root of the layout is no WindowWidget.
  auto& window = dynamic_cast<WindowWidget&>(dialog);
  const auto close = [&window] { window.destroy(); };
  // Accepting does not close the window by itself: the callback decides, so it can leave the
  // window open when the name is empty.
  connect(owner, window.find(ok).clicked, accept);
  connect(owner, window.enterPressed, accept);
  connect(owner, window.find(cancel).clicked, close);
  connect(owner, window.escapePressed, close);
}

// A dialog that is gone reads like an empty name, so callers need a single check for both.
std::string nameIn(const Weak<Widget>& dialog) { return dialog ? std::string(trim(dialog->find("name").text())) : ""; }

}  // namespace

Ref<Widget> VipList::askForName(Weak<Widget>& slot, const char* layout, std::function<void()> accept) {
  // One dialog per slot: a new one replaces the old. Adding and renaming a group share a slot, so
  // they exclude each other.
  if (slot) slot->destroy();
  const Ref<Widget> dialog = openLayoutModal(layout);
  if (!dialog) throw std::runtime_error(Widget::failure());
  // The callbacks read the name through the slot, so it must be filled before they can run.
  slot = dialog;
  wire(this, *dialog, "buttonOk", "closeButton", accept);
  dialog->find("name").focus();
  return dialog;
}

void VipList::createAddWindow() {
  askForName(addWindow_, "addvip", [this] {
    addVip();
    // addVip() closes the window only after sending. An empty name leaves it open, and this closes
    // it then.
    if (addWindow_) addWindow_->destroy();
  });
}

void VipList::addVip() {
  // Scripts can call this without a window; the empty name then ends it before the slot is used.
  if (nameIn(addWindow_).empty()) return;
  session().send(request::AddVip{nameIn(addWindow_)});
  addWindow_->destroy();
}

void VipList::createAddGroupWindow() {
  // Refuses only on a count that the server has told. Before the first group message the dialog
  // opens.
  if (const auto* latest = session().latest<event::VipGroupChange>(); latest && latest->groupsLeft < 1) {
    tell(tr("Maximum of User-Created Groups Reached"),
         tr("You have already reached the maximum of groups you can create yourself."));
    return;
  }
  askForName(groupWindow_, "addgroup", [this] { addGroup(); });
}

void VipList::addGroup() {
  if (nameIn(groupWindow_).empty()) return;
  session().send(request::EditVipGroup{kCreateGroup, 0, nameIn(groupWindow_)});
  groupWindow_->destroy();
}

void VipList::createEditGroupWindow(const std::string& name, std::uint8_t id) {
  const Ref<Widget> dialog = askForName(groupWindow_, "addgroup", [this, id] {
    // An empty name sends nothing, yet the window closes all the same.
    if (!nameIn(groupWindow_).empty()) session().send(request::EditVipGroup{kRenameGroup, id, nameIn(groupWindow_)});
    groupWindow_->destroy();
  });
  // The layout is that of adding a group, so the title and the present name are put in afterwards.
  dialog->setText(tr("Edit VIP Group"));
  dialog->find("name").setText(name);
}

void VipList::createEditWindow(std::uint32_t id) {
  // A window that is already open stays, even if it belongs to another friend.
  if (editWindow_) return;
  settings().mergeFromDisk();  // he may have been edited in another client
  // Looked up only after the merge: if that sets off refresh(), the list is built anew and an
  // earlier pointer would dangle.
  const Friend* entry = friends_.find(id);
  if (!entry) return;
  const Ref<Widget> dialog = openLayoutModal("editvip");
  if (!dialog) return;
  editWindow_ = dialog;
  dialog->find("nameLabel").setText(entry->playerName);
  dialog->find("checkBoxNotify").setChecked(entry->hasNotify);
  auto& description = dialog->find<TextEdit>("descriptionText");
  description.setText(entry->vipDesc);
  description.moveCursorToEnd();
  description.focus();

  const auto icons = make<RadioGroup>();
  for (int number = 0; number < kIcons; ++number) {
    const Ref<Widget> choice = Widget::createNeeded("VipIconChoice", &dialog->find("icons"));
    choice->setId(fmt::format("icon{}", number));
    choice->change(&ComputedStyle::imageClip, {number * kIconSize, 0, kIconSize, kIconSize});
    icons->addWidget(*choice);
    // The first icon is selected at once and gives way when the loop reaches the friend's own.
    // With icon 4 the selection goes from 0 to 4; a number outside the range leaves it at 0.
    if (number == 0 || number == entry->icon) icons->selectWidget(choice.get());
  }

  std::vector<event::VipGroup> offered = groups();
  // Sorts a copy, the highest id first; groups() refers to the session's own list.
  std::ranges::sort(offered, std::greater(), &event::VipGroup::id);
  dialog->find("groupsLabel").setVisible(!offered.empty());
  dialog->find("groups").setVisible(!offered.empty());
  for (const event::VipGroup& group : offered) {
    const Ref<Widget> box = Widget::createNeeded("VipGroupBox", &dialog->find("groups"));
    box->setText(group.name);
    box->setChecked(entry->isIn(group.id));
    box->setField("groupId", group.id);
  }

  // Capturing the radio group keeps it alive beyond this function, as the selection is read only
  // on acceptance.
  wire(this, *dialog, "buttonOK", "buttonCancel", [this, id, icons, &window = *dialog] {
    // As he is by now: he may have come or gone meanwhile.
    if (const Friend* now = friends_.find(id)) {
      Friend edited = *now;
      edited.vipDesc = window.find("descriptionText").text();
      // The position equals the icon number because the choices were created in ascending order.
      // Another child in "icons" would shift it.
      edited.icon = static_cast<int>(window.find("icons").childPosition(icons->selectedWidget()));
      edited.hasNotify = window.find("checkBoxNotify").isChecked();
      // Built anew from the boxes, so ids of groups that were not offered drop out.
      edited.vipGroups.clear();
      for (const Ref<Widget>& box : window.find("groups").children())
        if (box->isChecked()) edited.vipGroups.push_back(fromValue<std::uint8_t>(box->field("groupId")));
      saveEdit(edited);
    }
    // Closes also when the friend is gone by now, in which case nothing is saved.
    window.destroy();
  });
}

}  // namespace qn
