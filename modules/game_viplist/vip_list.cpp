/*
 * Runs the window of friends: it takes them from the session, keeps them in friends_ and draws
 * them as a flat or grouped list. Messages, edits and settings change friends_ or the stored
 * options and then call showRowsSoon(), which gathers many changes into one showRows(). Notes,
 * icons and login notices live on the server if it has the feature for them, otherwise in the
 * settings under the friend's name. Scripts use the same methods through the operations registered
 * in type().
 */
#include "modules/game_viplist/vip_list.h"

#include "engine/base/translation_marker.h"
#include "engine/protocol/messages/chat.h"
#include "engine/system/settings.h"
#include "engine/toolkit/library/list_view.h"
#include "modules/game_textmessage/text_messages.h"

namespace qn {

using namespace game_viplist;

namespace {

constexpr const char* kNode = "VipList";
constexpr int kIconSize = 12, kLastIcon = 10, kLeastContentHeight = 38;
// Compared with size(), which counts bytes, so letters that take several bytes reach it sooner.
constexpr std::size_t kLongName = 18;

const Value& stored(const char* key) { return settings().node(kNode).get(key); }
void store(const char* key, Value value) { settings().merge(kNode, {{key, std::move(value)}}); }

bool serverKeepsDetails() { return session().hasFeature(Feature::GameAdditionalVipInfo); }

/// The latest first.
std::vector<std::string> storedSortOrder() {
  // Numbers as keys put the entries in numeric order; as texts "10" would come before "2". A key
  // that is no number counts as 0.
  std::map<double, std::string> numbered;
  for (const auto& [number, key] : stored("vipSortOrder").record()) numbered[toNumber(number).value_or(0)] = key.text();
  std::vector<std::string> keys;
  for (const auto& [number, key] : numbered) keys.push_back(key);
  // The setting may also be a plain list, whose order is kept.
  for (const Value& key : stored("vipSortOrder").list()) keys.push_back(key.text());
  return keys;
}

Color colorOf(VipState state) {
  return state == VipState::Online    ? Color{0x5f, 0xf7, 0x5f}
         : state == VipState::Pending ? Color{0xff, 0xca, 0x38}
                                      : Color{0xf7, 0x5f, 0x5f};
}

/// A long name may be cut, so it stands above the note.
Value tooltipFor(const std::string& name, const std::string& note) {
  // A short name is not repeated: "Bob" with the note "guild" shows just "guild", and without a
  // note there is no tooltip. A name of 18 bytes or more always has one.
  if (name.size() < kLongName) return note.empty() ? Value() : Value(note);
  return note.empty() ? name : name + "\n" + note;
}

void fillRow(Widget& widget, const Row& row) {
  Widget &icon = widget.find("icon"), &heading = widget.find("group");
  // Friends and headings share one kind of widget, so the visibility of both parts is set each
  // time.
  icon.setVisible(row.entry != nullptr);
  heading.setVisible(!row.entry);
  if (!row.entry) {
    const std::string& name = row.group->name;
    // Id 0 stands for the friends without a group, whose heading has no name of its own.
    widget.setId(row.group->id ? fmt::format("group-{}", row.group->id) : "group");
    widget.setText("");
    heading.setText(row.group->id ? name : tr("No group"));
    widget.setTooltip(tooltipFor(name, ""));
    return;
  }
  const Friend& entry = *row.entry;
  // friendIn() reads the player's id back from this text, so the two must agree.
  widget.setId(fmt::format("vip{}", entry.playerId));
  widget.setText(entry.playerName);
  widget.change(&ComputedStyle::color, colorOf(entry.vipState));
  widget.setTooltip(tooltipFor(entry.playerName, entry.vipDesc));
  widget.setField("vipState", toValue(entry.vipState));
  widget.setField("iconId", entry.icon);
  widget.setField("notifyLogin", entry.hasNotify);
  // An unknown icon number shows the first picture, while the field above keeps the number itself.
  // Icon 3 starts at x = 36.
  const int cell = entry.icon >= 0 && entry.icon <= kLastIcon ? entry.icon : 0;
  icon.change(&ComputedStyle::imageClip, {cell * kIconSize, 0, kIconSize, kIconSize});
}

/// Scripts name a friend, or give his row.
const Friend* friendIn(const FriendList& friends, const Value& given) {
  const auto* row = dynamic_cast<Widget*>(given.object());
  if (!row) return friends.findByName(given.text());
  // The row "vip1234" gives the id 1234. A heading such as "group-5" lacks the prefix and yields
  // nobody.
  const auto id = row->id().starts_with("vip") ? toNumber(row->id().substr(3)) : std::nullopt;
  return id ? friends.find(static_cast<std::uint32_t>(*id)) : nullptr;
}

}  // namespace

Class& VipList::type() {
  static Class c =
      Class::of<VipList>("VipList", SideWindow::type())
          .operation("refresh", &VipList::refresh)
          .operation("clear", &VipList::clear)
          .operation("hideOffline", &VipList::hideOffline)
          .operation("sortBy", &VipList::sortBy)
          .operation("getSortedBy", &VipList::getSortedBy)
          .operation("showGroups", [](VipList& list) { list.setGrouped(true); })
          .operation("removeVip",
                     [](VipList& list, const Value& who) {
                       // Somebody who is not on the list is passed over silently. Only the id is
                       // handed on, so removeVip() does not depend on the entry that it deletes.
                       if (const Friend* entry = friendIn(list.friends_, who)) list.removeVip(entry->playerId);
                     })
          .operation("getPlayersByGroup", [](VipList& list, std::uint8_t id) { return list.friends_.inGroup(id); })
          .operation("getPlayersNoGroup", [](VipList& list) { return list.friends_.inGroup({}); })
          .operation("searchPlayerbyId",
                     [](VipList& list, std::uint32_t id) {
                       return list.friends_.find(id) ? toValue(*list.friends_.find(id)) : Value();
                     })
          .operation("checkPlayerGroup",
                     [](VipList& list, const std::string& name, std::uint8_t group) {
                       const Friend* entry = list.friends_.findByName(name);
                       // findByName() ignores case, so the comparison here makes the match exact.
                       return entry && entry->playerName == name && entry->isIn(group);
                     })
          .operation("createAddWindow", &VipList::createAddWindow)
          .operation("addVip", &VipList::addVip)
          .operation("destroyAddWindow",
                     [](VipList& list) {
                       if (list.addWindow_) list.addWindow_->destroy();
                     })
          .operation("createEditWindow",
                     [](VipList& list, const Value& who) {
                       if (const Friend* entry = friendIn(list.friends_, who)) list.createEditWindow(entry->playerId);
                     })
          .operation("createAddGroupWindow", &VipList::createAddGroupWindow)
          .operation("addGroup", &VipList::addGroup)
          .operation("destroyAddGroupWindow",
                     [](VipList& list) {
                       if (list.groupWindow_) list.groupWindow_->destroy();
                     })
          .operation("createEditGroupWindow", &VipList::createEditGroupWindow);
  return c;
}

MODULE(game_viplist, VipList, 1130)

void VipList::onInit() {
  loadWindow({.layout = "viplist",
              .buttonId = "vipListButton",
              .tooltip = tr("VIP List"),
              .icon = "/images/options/button_vip",
              .index = 3,
              .keyName = N_("Show/hide VIP list"),
              .key = "Ctrl+P"});
  window().setContentMinimumHeight(kLeastContentHeight);
  window().find("miniwindowScrollBar").destroy();
  window().find("miniwindowTitle").setText(tr("VIP List"));
  window().find("miniwindowIcon").change(&ComputedStyle::image, Image::load("images/title"));
  addTitleButton(TitleButton::Menu, [this](Point at) { showListMenu(at); });

  auto& list = window().find<ListView>("list");
  connect(this, list.activated, [&list] {
    // Headings have no entry and open no channel.
    if (const Row* row = list.selected<Row>(); row && row->entry)
      session().send(request::OpenPrivateChannel{row->entry->playerName});
  });
  connect(this, list.menuRequested, [this, &list](Point at) {
    // Passes a copy, since the list may get new rows while the menu is open.
    if (const Row* row = list.selected<Row>()) showRowMenu(Row(*row), at);
  });
  connect(this, window().find("contentsPanel").mouseReleased,
          [this](Point at, MouseButton button) { return button == MouseButton::Right && (showListMenu(at), true); });

  connect(this, Session::heard<event::AddVip>(), [this](const event::AddVip& vip) { add(vip); });
  connect(this, Session::heard<event::VipStateChange>(),
          [this](const event::VipStateChange& change) { changeState(change); });
  // Groups are not kept here. showRows() asks the session for them, so drawing again is enough.
  connect(this, Session::heard<event::VipGroupChange>(), [this] { showRowsSoon(); });
  // A full refresh, because details, sort order and display options can all come from the
  // settings.
  connect(this, settings().othersChanged, [this] { refresh(); });
}

void VipList::onGameStart() { refresh(); }

// The friends

void VipList::refresh() {
  friends_.clear();
  // Before the friends are added, so that put() can insert each one at his sorted place.
  applySortKeys();
  for (const auto& [id, vip] : session().vips()) add(vip);
  // add() asks for this too, but with no friends at all it would never run and the old rows would
  // stay.
  showRowsSoon();
}

void VipList::clear() {
  friends_.clear();
  for (const Weak<Widget>& dialog : {addWindow_, editWindow_, groupWindow_})
    if (dialog) dialog->destroy();
  showRowsSoon();
}

void VipList::add(const event::AddVip& vip) {
  Friend entry{vip.id, vip.name, vip.state, *vip.description, *vip.icon, *vip.notify, *vip.groups};
  // Without the feature the stored details replace those of the message. They are filed by name
  // and not by id.
  if (!serverKeepsDetails()) {
    const Record& details = stored("VipInfo").record().get(vip.name).record();
    entry.vipDesc = details.get("description").isNone() ? "" : details.get("description").asText();
    entry.icon = static_cast<int>(details.get("iconId").whole());
    entry.hasNotify = Config::asFlag(details.get("notifyLogin"));
  }
  friends_.put(std::move(entry));
  showRowsSoon();
}

void VipList::changeState(const event::VipStateChange& change) {
  const Friend* known = friends_.find(change.id);
  if (!known) return;
  // Entries are immutable, so the change is made on a copy that put() then swaps in.
  Friend entry = *known;
  entry.vipState = change.state;
  entry.vipGroups = *change.groups;
  friends_.put(entry);
  showRowsSoon();
  // Pending is not announced. Of the rest, only Online reads as a login.
  if (auto* messages = loaded<TextMessages>(); messages && entry.hasNotify && change.state != VipState::Pending)
    messages->display(MessageMode::Login, change.state == VipState::Online
                                              ? tr("%s has logged in.", entry.playerName)
                                              : tr("%s has logged out.", entry.playerName));
}

void VipList::saveEdit(const Friend& edited) {
  if (serverKeepsDetails()) {
    request::EditVip edit{edited.playerId};
    edit.description = edited.vipDesc;
    edit.icon = static_cast<std::uint8_t>(edited.icon);
    edit.notify = edited.hasNotify;
    edit.groups = edited.vipGroups;
    session().send(edit);
  } else {
    // Defaults are left out: they would replace what another client has chosen meanwhile.
    Record details;
    if (!edited.vipDesc.empty()) details.set("description", edited.vipDesc);
    if (edited.icon > 0) details.set("iconId", edited.icon);
    if (edited.hasNotify) details.set("notifyLogin", true);
    Record all = stored("VipInfo").record();
    // A friend whose details are all defaults loses his record: no note, icon 0 and no notice
    // leave nothing to keep.
    details.isEmpty() ? void(all.remove(edited.playerName)) : all.set(edited.playerName, std::move(details));
    store("VipInfo", std::move(all));
  }
  // Shown at once, without waiting for an answer from the server.
  friends_.put(edited);
  showRowsSoon();
}

void VipList::removeVip(std::uint32_t id) {
  session().send(request::RemoveVip{id});
  // Gone from the list at once, too; the request above needs just the id.
  friends_.remove(id);
  showRowsSoon();
}

const std::vector<event::VipGroup>& VipList::groups() const {
  // Static, so that a reference can be returned even before the first group message.
  static const std::vector<event::VipGroup> none;
  const auto* latest = session().latest<event::VipGroupChange>();
  return latest ? latest->groups : none;
}

// How they are shown

std::optional<std::string> VipList::getSortedBy() const {
  // Without server details the key has a setting of its own and falls back to "status". With them
  // it is the first of the stored order, or none if that is empty.
  if (!serverKeepsDetails()) return stored("sortedBy").isText() ? stored("sortedBy").text() : "status";
  const auto keys = storedSortOrder();
  return keys.empty() ? std::nullopt : std::optional(keys.front());
}

void VipList::sortBy(const std::string& key) {
  // Checked before anything is stored, so a wrong key leaves the settings untouched.
  if (!sortKeyNamed(key)) throw std::runtime_error("there is no sort key " + key);
  if (!serverKeepsDetails()) store("sortedBy", key);
  // The new key goes first and the earlier ones move down. With "status" and "name" stored,
  // "byName" gives 1 "byName" and 2 "status", since both spellings of a key count as one.
  std::map<int, std::string> order{{1, key}};
  for (const std::string& earlier : storedSortOrder())
    if (sortKeyNamed(earlier) != sortKeyNamed(key)) order.emplace(order.size() + 1, earlier);
  store("vipSortOrder", toValue(order));
  applySortKeys();
  showRowsSoon();
}

void VipList::applySortKeys() {
  std::vector<std::string> names = storedSortOrder();
  // The leading key may occur again further down. That does no harm: two friends who tie on it the
  // first time tie on it again. Unknown or empty names are dropped below.
  names.insert(names.begin(), getSortedBy().value_or(""));
  std::vector<SortKey> keys;
  for (const std::string& name : names)
    if (const auto key = sortKeyNamed(name)) keys.push_back(*key);
  friends_.sortBy(std::move(keys));
}

bool VipList::hidesOffline() const { return Config::asFlag(stored("OfflineVips")); }

void VipList::hideOffline(bool on) {
  store("OfflineVips", on);
  showRowsSoon();
}

bool VipList::isGrouped() const {
  // The stored wish remains while the server lacks groups, but it has no effect then.
  return session().hasFeature(Feature::GameVipGroups) && Config::asFlag(stored("Grouped"));
}

void VipList::setGrouped(bool on) {
  store("Grouped", on);
  showRowsSoon();
}

/// Once for all that a message brings.
void VipList::showRowsSoon() {
  // A closed window returns before the flag is touched, so no draw is left marked as due. With an
  // open one, a hundred friends added in a row set off a single draw.
  if (!isOpen() || std::exchange(areRowsDue_, true)) return;
  addEvent(this, [this] { showRows(); });
}

void VipList::showRows() {
  // Cleared first, so that a change during the drawing can ask for another one.
  areRowsDue_ = false;
  const auto keyOf = [](const Row& row) {
    // The same friend can stand under several groups, so his id alone is not unique. Player 5 in
    // group 3 gives 5 * 256 + 3 = 1283, in the flat view 1280, and the heading of group 3 gives 3.
    // The 64 bits keep the upper part of a large id from being shifted out.
    return (row.entry ? std::int64_t{row.entry->playerId} << 8 : 0) | (row.group ? row.group->id : 0);
  };
  window().find<ListView>("list").setItems(
      isGrouped() ? friends_.groupedRows(groups(), !hidesOffline()) : friends_.flatRows(!hidesOffline()), keyOf,
      fillRow, isGrouped(), hidesOffline(), getSortedBy());
}

}  // namespace qn
