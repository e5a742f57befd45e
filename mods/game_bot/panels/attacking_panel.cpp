// The attacking panel: target lists, and the rules of the active one.

#include "engine/base/event_loop.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "mods/game_bot/panels/attacker.h"
#include "mods/game_bot/panels/config_list_panel.h"
#include "mods/game_bot/panels/monster_editor.h"

namespace qn::game_bot {
namespace {

// The stored text is the source of everything here: refresh() in the base class calls show(),
// which parses the text into targets_ and hands the rules to attacker_. Edits go the other way,
// from a changed list through setConfig() into the text, and the refresh that follows brings them
// back.
class AttackingPanel : public ConfigListPanel {
 public:
  AttackingPanel(ScriptSet& set, Widget& parent)
      : ConfigListPanel(set, parent,
                        {"AttackingPanel", "attacking", N_("Target list editor"), "name:Config name",
                         tr("Do you want to remove current attacking config?"), Hunt::Role::Fights}),
        list_(&ui_->find("list")),
        attacker_(set) {
    onClick("mAdd", [this] { editRule(std::nullopt); });
    onClick("mEdit", [this] {
      if (const auto key = selectedKey()) editRule(key);
    });
    onClick("mRemove", [this] {
      // The empty name makes this a plain removal.
      if (const auto key = selectedKey()) replaceRule(active(), key, "", {});
    });
  }

  void run() {
    if (isEnabled()) attacker_.run();
  }

  void onCreatureDisappear(const Creature& creature) {
    // Asked at once, while the creature is at hand. The event takes a copy of its position only,
    // since the reference need not outlast this call.
    if (!attacker_.wantsLootOf(creature)) return;
    // Some servers tell of the corpse right after the creature has gone.
    scheduleEvent(
        this, [this, at = creature.position()] { attacker_.corpses().add(at); }, 0);
  }

  void onContainerOpen(Container& container, const Container* previous) {
    attacker_.corpses().onContainerOpen(container, previous, isEnabled());
  }

 private:
  void show(const std::string& config, bool) override {
    targets_ = TargetList::read(config);
    attacker_.setRules(TargetRules(targets_));
    list_->destroyChildren();
    for (const auto& [key, rule] : targets_.rules) Widget::createNeeded("CaveBotLabel", list_.get())->setText(key);
    for (const TargetList::Unreadable& entry : targets_.unreadable)
      set_.error("Invalid monster config: " + toLower(entry.key) + ", error: " + entry.error);
  }

  std::optional<std::string> selectedKey() const {
    const Widget* entry = list_->focusedChild();
    // The label's text is the rule's key, so it must stay exactly as show() has set it.
    return entry && targets_.rules.contains(entry->text()) ? std::optional(entry->text()) : std::nullopt;
  }

  /// Without a key, a new one.
  void editRule(const std::optional<std::string>& key) {
    // The editor may be answered much later. By then config holds the list's current position, or
    // 0 if it was removed, in which case setConfig() drops the answer.
    openMonsterEditor(key.value_or(""), key ? targets_.rules[*key].record() : Record(),
                      [self = Weak(this), config = followActive(), key](const std::string& name, const Record& rule) {
                        if (self) self->replaceRule(*config, key, name, rule);
                      });
  }

  /// An empty name adds nothing.
  void replaceRule(int list, const std::optional<std::string>& oldKey, const std::string& name, const Record& rule) {
    // Parsed anew from the stored text, as targets_ may belong to another list by now. The old key
    // goes first, so renaming "rat" to "wolf" leaves only "wolf".
    TargetList changed = TargetList::read(config(list).value_or(""));
    if (oldKey) changed.rules.erase(*oldKey);
    if (!name.empty()) changed.setRule(name, rule);
    setConfig(list, changed.text());
  }

  const Ref<Widget> list_;
  TargetList targets_;
  Attacker attacker_;
};

}  // namespace

void buildAttacking(ScriptSet& set, Widget& parent) {
  const auto panel = make<AttackingPanel>(set, parent);
  // Cannot be done by the base constructor, where the show() of this class is not yet in effect.
  panel->refresh();
  set.on("onCreatureDisappear", [panel](Creature& creature) { panel->onCreatureDisappear(creature); });
  set.on("onContainerOpen",
         [panel](Container& container, Container* previous) { panel->onContainerOpen(container, previous); });
  set.macro(200, "", [panel] { panel->run(); });
}

}  // namespace qn::game_bot
