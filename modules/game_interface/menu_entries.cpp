/*
 * Writes the menu for the things under the mouse, and works out what one player can offer another
 * about a party. A MenuWriter goes through its sections in a fixed order, and each adds the
 * entries that the features, client version, attributes and present state allow. Actions run
 * later, when an entry is chosen, so they carry their own references or copies, and those acting
 * on a thing check again that it is in place. Other modules and scripts take part through
 * ThingMenu, as suppliers of known entries or as hooks with their own conditions.
 */
#include "modules/game_interface/menu_entries.h"

#include "engine/base/translate.h"
#include "engine/game/known_messages.h"
#include "engine/modules/module_loader.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/inspection.h"
#include "engine/protocol/messages/loot.h"
#include "engine/protocol/messages/outfits.h"
#include "engine/protocol/messages/party.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/thing_requests.h"
#include "modules/gamelib/players.h"
#include "modules/modulelib/game_menu.h"

namespace qn::game_interface {
namespace {

using Action = PopupMenu::Action;

// Client versions from which an entry appears or, for customising, has another text.
constexpr int kCustomisingSince = 1000, kCyclopediaSince = 1310, kProficiencySince = 1511;

bool isSince(int version) { return session().clientVersion() >= version; }

/// Does something to a thing, wherever it lies by then; nothing when it has gone.
template <class T, class F>
Action on(const Ref<T>& thing, F action) {
  // The check runs when the entry is chosen, not when the menu is built, because the world goes on
  // changing while the menu is open.
  return [thing, action] {
    if (session().isInPlace(*thing)) action(*thing);
  };
}

// The reference is taken when the entry is chosen, so the request describes the thing as it is
// then. A request handed to sendAction directly is filled in while the menu is being built.
template <class Request>
Action sendActionFor(const Ref<Thing>& thing) {
  return on(thing, [](const Thing& thing) { session().send(Request{thing.reference()}); });
}

// The screen is looked up at the moment of choosing, so the entry does nothing if its module is no
// longer loaded.
Action onScreen(void (GameInterface::*operation)(Item&), const Ref<Item>& item) {
  return on(item, [operation](Item& item) {
    if (auto* screen = loaded<GameInterface>()) (screen->*operation)(item);
  });
}

// Lives for a single write() and merely refers to the menu, the things and the additions. An
// action outlives it, so it must copy what it needs and never capture this.
class MenuWriter {
 public:
  MenuWriter(PopupMenu& menu, const MenuThings& things, const ThingMenu& additions)
      : menu_(menu), things_(things), additions_(additions) {
    // On phones and with classic control the key hints stay empty. With smartLeftClick just the
    // hint for looking is left out.
    if (isOnPhone() || options().classicControl) return;
    if (!options().smartLeftClick) lookKey_ = "(Shift)";
    useKey_ = "(Ctrl)";
    attackKey_ = "(Alt)";
  }

  void write() {
    // Null when the thing looked at is a creature or there is none, which skips the sections on
    // moving, looting and stowing.
    const Ref<Item> seen = dynamic_cast<Item*>(things_.look.get());
    if (things_.look) looking(things_.look);
    if (things_.use) handling(things_.use);
    if (seen) moving(seen);
    if (things_.creature) meeting(things_.creature);
    hooked();
    if (things_.use && !things_.use->isCreature() && ModuleLoader::the().find("game_bot")) {
      const std::string id = std::to_string(things_.use->id());
      separate();
      add("ID: " + id, copyAction(id));
    }
    if (seen) looting(*seen), stowing(seen);
  }

 private:
  // The due separator is used up even when the menu is still empty, so a separate() before the
  // first entry leaves no line at the top. The screen is looked up only after the action has run,
  // as it may no longer be loaded by then.
  void add(const std::string& text, Action action, const std::string& key = {}) {
    if (std::exchange(isSeparatorDue_, false) && !menu_.children().empty()) menu_.addSeparator();
    menu_.addOption(
        text,
        [action = std::move(action)] {
          action();
          if (auto* screen = loaded<GameInterface>()) screen->noteHand();
        },
        key);
  }
  /// Separators are only inserted between two entries.
  void separate() { isSeparatorDue_ = true; }

  // False as well when nobody supplies the entry or the supplier gave no such test, so callers
  // need not check first.
  bool holds(MenuEntry entry) const {
    const auto supply = additions_.supplied(entry);
    return supply && supply->holds && supply->holds(things_);
  }
  // Adds nothing when the entry has no supplier. The things are copied into the action, since the
  // writer and what it refers to may be gone when the player chooses.
  void addSupplied(MenuEntry entry, const std::string& text) {
    if (!additions_.supplied(entry)) return;
    // Its module may have gone while the menu was open.
    const auto choose = [entry, things = things_] {
      auto* screen = loaded<GameInterface>();
      const auto supply = screen ? screen->thingMenu().supplied(entry) : std::nullopt;
      if (supply && supply->chosen) supply->chosen(things);
    };
    add(text, choose);
  }

  void looking(const Ref<Thing>& thing) {
    add(tr("Look"), sendActionFor<request::Look>(thing), lookKey_);
    if (gameKnows<request::InspectObject>() && (thing->isCreature() || isPortable(*thing)) &&
        ModuleLoader::the().find("game_inspect"))
      add(tr("Inspect"), inspecting(*thing));
    if (thing->isCreature()) return;
    const ThingType& type = thing->thingType();
    if (isSince(kCyclopediaSince) && isPortable(*thing) && type.record().cyclopediaType > 0)
      addSupplied(MenuEntry::Cyclopedia, tr("Cyclopedia"));
    if (isSince(kProficiencySince) && type.equipment().proficiencyId > 0)
      addSupplied(MenuEntry::WeaponProficiency, tr("Weapon Proficiency"));
  }

  // A creature is named by its id, a thing with a valid position by that position, and one without
  // by its item id alone. All this is settled while the menu is built.
  static Action inspecting(const Thing& thing) {
    if (thing.isCreature())
      return sendAction(request::InspectCharacter{InspectionType::Creature, thing.reference().creatureId});
    if (thing.position().isValid()) return sendAction(request::InspectNormalObject{thing.position()});
    return sendAction(request::InspectObject{InspectionType::Cyclopedia, thing.id()});
  }

  void handling(const Ref<Thing>& thing) {
    auto* item = dynamic_cast<Item*>(thing.get());
    // The first match decides, so a container that also has MultiUse is offered to be opened, not
    // to be used with something.
    if (thing->has(ThingAttribute::Container)) {
      add(tr("Open"), on(thing, openInPlace), useKey_);
      if (containerAround(*thing)) add(tr("Open in new window"), on(thing, openInNewWindow));
    } else if (item && item->has(ThingAttribute::MultiUse)) {
      add(tr("Use with ..."), onScreen(&GameInterface::startUseWith, item), useKey_);
    } else {
      add(tr("Use"), sendActionFor<request::Use>(thing), useKey_);
    }
    if (thing->has(ThingAttribute::Rotateable)) add(tr("Rotate"), sendActionFor<request::Rotate>(thing));
    if (thing->has(ThingAttribute::Wrapable)) add(tr("Wrap"), sendActionFor<request::Wrap>(thing));
    // Wrapping and unwrapping send the same request; only the text differs.
    if (thing->has(ThingAttribute::Unwrapable)) add(tr("Unwrap"), sendActionFor<request::Wrap>(thing));
    // The entries below concern things lying on the map, so anything in a container or an
    // equipment slot is done here.
    if (!thing->position().isOnMap()) return;
    if (session().hasFeature(Feature::GameBrowseField))
      add(tr("Browse Field"), sendAction(request::BrowseField{thing->position()}));
    if (thing->has(ThingAttribute::LyingCorpse) && canQuickLoot()) add(tr("Loot corpse"), on(thing, quickLoot));
  }

  void moving(const Ref<Item>& item) {
    if (isPortable(*item)) {
      separate();
      add(tr("Trade with ..."), onScreen(&GameInterface::startTradeWith, item));
    }
    // Needs an item inside a container that itself has a parent. The count is read when the entry
    // is chosen, so a stack that has changed meanwhile is moved with its present size.
    if (item->container() && item->container()->hasParent())
      add(tr("Move up"), on(item, [](const Item& item) {
            session().send(request::MoveToParentContainer{item.reference(), static_cast<std::uint16_t>(item.count())});
          }));
  }

  void meeting(const Ref<Creature>& creature) {
    const LocalPlayer& player = needed(session().localPlayer());
    separate();
    if (creature->isLocalPlayer()) {
      oneself(player);
    } else {
      // Talking, attacking and following are offered on the player's own floor only: from z 7, a
      // creature at z 6 gets none of them. A player there can still be written to or invited.
      if (creature->position().z == player.position().z) approaching(creature);
      if (creature->isPlayer()) writingTo(creature->name()), party(player, *creature);
    }
    // If the next entry is left out, the second separate() finds the flag still set, so one line
    // is drawn and not two.
    separate();
    if (creature->isPlayer() && holds(MenuEntry::RuleViolation))
      addSupplied(MenuEntry::RuleViolation, tr("Rule Violation"));
    separate();
    add(tr("Copy Name"), copyAction(creature->name()));
  }

  void oneself(const LocalPlayer& player) {
    add(isSince(kCustomisingSince) ? tr("Customise Character") : tr("Set Outfit"),
        sendAction(request::RequestOutfit{}));
    if (session().hasFeature(Feature::GamePrey)) addSupplied(MenuEntry::PreyDialog, tr("Prey Dialog"));
    // The state is read once for both text and request: a mounted player sees "Dismount", which
    // sends SetMounted with false.
    if (session().hasFeature(Feature::GamePlayerMounts))
      add(isMounted(player) ? tr("Dismount") : tr("Mount"), sendAction(request::SetMounted{!isMounted(player)}));
    if (isPartyLeader(player)) {
      const bool isShared = isPartySharedExperienceActive(player);
      add(isShared ? tr("Disable Shared Experience") : tr("Enable Shared Experience"),
          sendAction(request::SharePartyExperience{!isShared}));
    }
    if (isPartyMember(player)) add(tr("Leave Party"), sendAction(request::LeaveParty{}));
  }

  void approaching(const Ref<Creature>& creature) {
    if (creature->isNpc()) add(tr("Talk"), sayHi);
    // Stopping passes null and does not go through on(), so it does not depend on the creature
    // still being in place.
    if (session().attackedCreature() == creature.get())
      add(
          tr("Stop Attack"), [] { session().attack(nullptr); }, attackKey_);
    else
      add(tr("Attack"), on(creature, [](Creature& creature) { session().attack(&creature); }), attackKey_);
    if (session().followedCreature() == creature.get())
      add(tr("Stop Follow"), [] { session().follow(nullptr); });
    else
      add(tr("Follow"), on(creature, [](Creature& creature) { session().follow(&creature); }));
  }

  void writingTo(const std::string& name) {
    separate();
    add(tr("Message to %s", name), sendAction(request::OpenPrivateChannel{name}));
    // Here the supplier serves as a condition alone: its own action is not called, and both
    // entries send their requests directly.
    if (holds(MenuEntry::PrivateChat)) {
      add(tr("Invite to private chat"), sendAction(request::InviteToOwnChannel{name}));
      add(tr("Exclude from private chat"), sendAction(request::ExcludeFromOwnChannel{name}));
    }
    if (!hasVip(name)) add(tr("Add to VIP list"), sendAction(request::AddVip{name}));
    addSupplied(MenuEntry::Ignore, tr(holds(MenuEntry::Ignore) ? "Unignore %s" : "Ignore %s", name));
  }

  void party(const LocalPlayer& player, const Creature& other) {
    const std::uint32_t id = other.creatureId();
    // The offer is worked out from the shields as they are while the menu is built; the entry
    // keeps the creature's id and not the creature.
    switch (partyOffer(player.shield(), other.shield())) {
      case PartyOffer::None:
        return;
      case PartyOffer::Join:
        return add(tr("Join %s's Party", other.name()), sendAction(request::JoinParty{id}));
      case PartyOffer::Invite:
        return add(tr("Invite to Party"), sendAction(request::InviteToParty{id}));
      case PartyOffer::Revoke:
        return add(tr("Revoke %s's Invitation", other.name()), sendAction(request::RevokePartyInvitation{id}));
      case PartyOffer::PassLeadership:
        return add(tr("Pass Leadership to %s", other.name()), sendAction(request::PassPartyLeadership{id}));
    }
  }

  void hooked() {
    std::vector<MenuHook> hooks = additions_.hooks();
    // Brings the hooks of one category together, while the stable sort keeps the order in which
    // hooks() gave them within it.
    std::ranges::stable_sort(hooks, {}, &MenuHook::category);
    for (std::size_t i = 0; i < hooks.size(); ++i) {
      MenuHook& hook = hooks[i];
      // The separator stays due when the first hook of a category is not wanted, so it appears
      // before the next one that is. Only the callback is moved out of a hook below, because the
      // next round still reads this one's category.
      if (i == 0 || hook.category != hooks[i - 1].category) separate();
      if (isWanted(hook))
        add(
            hook.name, [callback = std::move(hook.callback), things = things_] { callback(things); }, hook.shortcut);
    }
  }

  /// An error in a script's hook must not keep the menu from opening.
  bool isWanted(const MenuHook& hook) const {
    try {
      // Runs while the menu is being built, so a slow condition delays its opening. After a
      // failure this one hook is left out and the others go on.
      return hook.condition(things_);
    } catch (const std::exception& failure) {
      reportFailure(hook.name.c_str(), failure);
      return false;
    }
  }

  void looting(const Item& item) {
    if (!session().hasFeature(Feature::GameThingQuickLoot) || !item.has(ThingAttribute::Pickupable)) return;
    separate();
    if (item.has(ThingAttribute::Container)) addSupplied(MenuEntry::LootContainers, tr("Manage Loot Containers"));
    addSupplied(MenuEntry::LootList,
                tr(holds(MenuEntry::LootList) ? "Skip when Quick Looting" : "Loot when Quick Looting"));
  }

  void stowing(const Ref<Item>& item) {
    // Items with a tier above 0 get no stowing entries, whatever else they allow.
    if (!gameKnows<request::StowInStash>() || !isPortable(*item) || !session().isStashAvailable() || item->tier() > 0)
      return;
    separate();
    add(tr("Stow"), onScreen(&GameInterface::stashItem, item));
    // Capturing by reference is fine for the outer function, which is called only within this
    // method. The action it returns holds its own copy of the choice and its own reference to the
    // item.
    const auto stowing = [&](Stowing what) { return on(item, [what](const Item& item) { stow(item, what); }); };
    add(tr("Stow all items of this type"), stowing(Stowing::AllOfType));
    if (item->has(ThingAttribute::Container)) add(tr("Stow container's content"), stowing(Stowing::Content));
  }

  PopupMenu& menu_;
  const MenuThings& things_;
  const ThingMenu& additions_;
  std::string lookKey_, useKey_, attackKey_;  // the clicks that do the same without the menu
  bool isSeparatorDue_ = false;
};

}  // namespace

void addMenuEntries(PopupMenu& menu, const MenuThings& things, const ThingMenu& additions) {
  MenuWriter(menu, things, additions).write();
}

// Compares the two shields from the first player's side. Own Yellow with other Blue gives
// PassLeadership, with other WhiteBlue Revoke, and with other None Invite; own Blue gives None for
// all of these.
PartyOffer partyOffer(Shield own, Shield other) {
  using enum Shield;
  const auto isAmong = [](Shield shield, std::initializer_list<Shield> all) {
    return std::ranges::count(all, shield) > 0;
  };
  // Without a party of one's own, a WhiteYellow shield on the other gives Join and every other
  // shield gives Invite.
  if (own == None || own == WhiteBlue) return other == WhiteYellow ? PartyOffer::Join : PartyOffer::Invite;
  const bool leads = isAmong(own, {Yellow, YellowSharedExp, YellowNoSharedExpBlink, YellowNoSharedExp});
  // Must come before the test of leads: an own WhiteYellow is not in that list and would otherwise
  // end as None, with no way to revoke.
  if (other == WhiteBlue && (leads || own == WhiteYellow)) return PartyOffer::Revoke;
  if (!leads) return PartyOffer::None;
  const bool isMember = isAmong(other, {Blue, BlueSharedExp, BlueNoSharedExpBlink, BlueNoSharedExp});
  return isMember ? PartyOffer::PassLeadership : PartyOffer::Invite;
}

}  // namespace qn::game_interface
