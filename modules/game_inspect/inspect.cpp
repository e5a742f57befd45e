// The window that shows an item or a character in detail. Nobody opens it but the server's answers.

#include "engine/base/log.h"
#include "engine/graphics/window.h"
#include "engine/html/binding_watch.h"
#include "engine/toolkit/library/scroll_area.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/view/creature_view.h"
#include "engine/view/item_view.h"
#include "modules/game_cyclopedia/cyclopedia.h"
#include "modules/game_inspect/inspection.h"
#include "modules/game_proficiency/proficiency.h"
#include "modules/game_wheel/wheel.h"
#include "modules/gamelib/item_worth.h"

namespace qn::game_inspect {
namespace {

/// The widgets of the slots, from the head on, and what they show while they are empty.
constexpr std::pair<const char*, const char*> kSlots[] = {
    {"headSlot", "head"},        {"amuletSlot", "neck"},    {"BagSlot", "back"},  {"armorSlot", "torso"},
    {"RightSlot", "right_hand"}, {"LeftSlot", "left_hand"}, {"legsSlot", "legs"}, {"feetSlot", "feet"},
    {"RingSlot", "finger"},      {"ammoSlot", "hip"}};

// The header draws no more pictures than this; of an answer with five imbuements, the first three
// are shown.
constexpr std::size_t kImbuementSlots = 3;

/// An answer as scripts may write it: an item also as its id or as itself, a description also as a text without a key.
Record answerOf(const Value& given) {
  // Works on its own copy, so the script's value keeps its short forms. Both tests below look at
  // the item as it was given, so what the first one writes is not converted again by the second.
  Record answer = fromValue<Record>(given);
  const Value item = answer.get("item");
  if (item.isNumber()) answer.set("item", Record{{"id", item}});
  if (const auto* thing = dynamic_cast<const Item*>(item.object())) answer.set("item", toValue(thing->data()));
  // Puts each entry of a list field through the given function. A field that is absent stays
  // absent, so no empty list is made up for it.
  const auto change = [&answer](const char* name, auto changed) {
    if (!answer.has(name)) return;
    List entries = fromValue<List>(answer.get(name));
    for (Value& entry : entries) entry = changed(entry);
    answer.set(name, std::move(entries));
  };
  // The bare text "Very old" becomes the pair of an empty key and "Very old", which the window and
  // the clipboard text later print without a colon. Rows that are pairs already pass through as
  // they are.
  change("descriptions", [](const Value& row) { return row.isText() || row.isNumber() ? Value(List{"", row}) : row; });
  // Each worn thing may use the same short forms for its own item and descriptions, so it goes
  // through the whole conversion too.
  change("inventory", [](const Value& worn) { return Value(answerOf(worn)); });
  return answer;
}

// Takes null for an empty view. The tier is then passed as 0, as the same view may have shown an
// item of a higher tier before.
void showItem(ItemView& view, Item* item) {
  view.setItem(item);
  showTier(view, item ? item->tier() : 0, false);
}

class InspectController : public Controller {
  OBJECT(InspectController)
 protected:
  ServedGames servedGames() const override { return {.minVersion = 1281}; }

  void onGameStart() override {
    connect(phase(), Session::heard<event::ItemDetail>(), [this](const event::ItemDetail& detail) {
      // The cyclopedia is asked first, by the item's id. The window gets the detail if that module
      // is not loaded or does not take it.
      auto* cyclopedia = loaded<Cyclopedia>();
      if (!cyclopedia || !cyclopedia->takesDetailOf(detail.item.id)) onInspection(detail);
    });
    connect(phase(), Session::heard<event::CharacterInspection>(),
            [this](const event::CharacterInspection& character) { onInspection(character); });
    // This answer is just logged; neither the kept state nor the window changes.
    connect(phase(), Session::heard<event::InspectionState>(), [](const event::InspectionState& told) {
      info("[InspectController] onInspectionState: creatureId={}, state={}", told.creatureId, told.state);
    });
  }
  // Hiding alone would not do: the state outlasts the window, so show() could bring back a
  // character of the last game, and a waiting id could end up on a character of the next one.
  void onGameEnd() override {
    hide();
    state_.reset();
    pendingCreatureId_ = 0;
  }
  Value part(Name name) const override {
    return name == type().name() ? Value(Ref<Object>(const_cast<InspectController*>(this))) : Value();
  }

 private:
  // Serves both kinds of answer, as Inspection has a constructor for each. An answer of a kind
  // that is not for the window returns before anything is touched, so the old state and the
  // waiting id both stay.
  template <class Answer>
  void onInspection(const Answer& answer) {
    if (!isShownKind(answer.inspectionType)) return;
    state_.emplace(answer);
    // The first answer shown uses up the waiting id, even if it is about an item. With 7 waiting,
    // a character answer that says 0 gets 7; one that says 5 keeps 5, and the 7 is gone.
    const std::uint32_t pending = std::exchange(pendingCreatureId_, 0);
    if (state_->isCharacter && state_->creatureId == 0) state_->creatureId = pending;
    show();
  }

  // Does nothing until an answer has come. An open window is kept and drawn anew, so a second
  // answer replaces the contents without loading the template again.
  void show() {
    if (!state_) return;
    if (!hasUi()) loadHtml("template/html/inspect.html");
    render();
    showOnTop(ui());
  }
  // Destroys the widgets but keeps the state, from which show() can build the window again.
  void hide() { destroyUi(); }
  void toggle() { hasUi() ? hide() : show(); }

  // Drawing

  void render() {
    // Scripts can call this at a time when there is no window or no answer.
    if (!hasUi() || !state_) return;
    const Inspection state = *state_;  // scripts that hear of the changes may end the game
    ui().setText(state.windowTitle());
    ui().setWidth(state.isCharacter ? 668 : 450);
    if (state.isCharacter) renderCharacter(state);
    renderHeader(state.active());
    renderDescriptions(state.active());
    BindingWatch::the().update();
  }

  void renderCharacter(const Inspection& state) {
    // The index counts along kSlots and must agree with the keys of bySlot: 0 is the head and 9
    // the last entry, the ammunition. Reordering the table would put items into the wrong widgets.
    for (int index = 0; const auto& [id, icon] : kSlots) {
      auto& slot = ui().find<ItemView>(id);
      const auto worn = state.bySlot.find(index);
      const bool isEmpty = worn == state.bySlot.end();
      showItem(slot, isEmpty ? nullptr : worn->second.item.get());
      slot.setTooltip(isEmpty ? Value() : Value(worn->second.name));
      // The placeholder picture is taken away again when something is worn; otherwise it would
      // stay from an earlier, empty state.
      slot.change(&ComputedStyle::icon,
                  isEmpty ? Image::load(fmt::format("/images/inventory/inventory_{}", icon)) : nullptr);
      // While no slot is selected the comparison is false for each of them, so none is checked.
      // The index moves on here, at its last use in the pass.
      slot.setChecked(state.selectedSlot == index++);
    }
    ui().find<CreatureView>("outfitCreature").setOutfit(state.outfit);
    ui().find("previewOutfit").setOn(state.showsOutfit);
  }

  void renderHeader(const Subject& subject) {
    ui().find("inspectName").setText(subject.heading());
    showItem(ui().find<ItemView>("inspectItem"), subject.item.get());
    Widget& row = ui().find("slotRow");
    row.destroyChildren();
    // Counts down, so with three imbuements the widgets are created in the order 2, 1, 0. The test
    // comes before the decrement, which lets the unsigned index reach 0 and makes no pass for an
    // empty list.
    for (std::size_t i = std::min(subject.imbuements.size(), kImbuementSlots); i-- > 0;) {
      const Ref<Widget> slot = createWidgetFromHtml(R"(<div class="imbuementSlot"></div>)", row);
      if (const std::uint16_t picture = subject.imbuements[i])  // none in a free slot
        needed(slot.get())
            .change(&ComputedStyle::image, Image::load(fmt::format("/images/game/imbuing/icons/{}", picture)));
    }
  }

  void renderDescriptions(const Subject& subject) {
    Widget& list = ui().find("itemInfo");
    list.destroyChildren();
    // The list may now be about another subject, whose first rows would be out of sight at the old
    // scroll position.
    ui().find<ScrollArea>("itemInfoScroll").scrollToTop();
    for (const auto& [key, value] : subject.descriptions) {
      const Ref<Widget> row = createWidgetFromHtml(
          R"(<div class="detailRow"><div id="key" class="detailKey"></div><div id="value" class="detailValue"></div></div>)",
          list);
      // The texts are set on the finished widgets instead of being written into the markup, so a
      // "<" in a description does not become part of it. A key "Weight" is shown as "Weight:", an
      // empty one without a colon.
      needed(row.get()).find("key").setText(key.empty() ? key : key + ":");
      row->find("value").setText(value);
    }
  }

  // What the template asks

  Item* activeItem() const { return state_ ? state_->active().item.get() : nullptr; }
  // False before the first answer and while the character himself is the subject, since that
  // subject holds no item.
  bool hasActiveItem() const { return activeItem(); }
  bool isCyclopediaInspection() const { return state_ && state_->isCharacter; }
  bool isOutfitShown() const { return state_ && state_->showsOutfit; }
  // The item is tested first because the last condition reads its type. Both the module and a type
  // number above 0 are needed.
  bool isItemCyclopediaable() const {
    return activeItem() && loaded<Cyclopedia>() && activeItem()->thingType().record().cyclopediaType > 0;
  }
  bool isItemProficiencyable() const {
    return activeItem() && loaded<Proficiency>() && activeItem()->thingType().equipment().proficiencyId > 0;
  }
  // An item's answer leaves the creature id at 0, so this can be true for a character alone.
  bool hasWheel() const { return state_ && state_->creatureId != 0 && loaded<Wheel>(); }

  // What the player does

  void onCyclopediaSlotClick(int slotIndex) {
    // Clicks on an empty slot end here. This keeps the rule that the selected slot is a key of
    // bySlot; active() looks it up with at(), which throws on a missing key.
    if (!state_ || !state_->bySlot.contains(slotIndex)) return;
    state_->selectedSlot = slotIndex;
    state_->showsOutfit = false;
    render();
  }
  void toggleCyclopediaPreview() {
    if (!isCyclopediaInspection()) return;
    // The selection goes whichever way the preview turns, so the header and the list return to the
    // character himself.
    state_->selectedSlot.reset();
    state_->showsOutfit = !state_->showsOutfit;
    render();
  }
  // Asks the template's condition again, since a script can call this directly, when there may be
  // no item or no such module.
  void toggleCyclopedia() {
    if (isItemCyclopediaable()) loaded<Cyclopedia>()->openItem(activeItem()->id());
  }
  void toggleProficiency() {
    if (isItemProficiencyable()) loaded<Proficiency>()->requestOpenWindow(activeItem());
  }
  void showWheel() {
    if (hasWheel()) loaded<Wheel>()->showWheelOf(state_->creatureId);
  }
  void copyInformation() {
    // Needs the state but no window, so it also works after hide().
    if (state_) Window::the().setClipboardText(state_->active().asText());
  }

  std::optional<Inspection> state_;      // of the last answer; it outlasts the window
  std::uint32_t pendingCreatureId_ = 0;  // for a script that asks a server whose answers name no creature
};

// The table of names by which the template and scripts reach the controller; renaming an entry
// breaks its callers. It is built once, on the first call.
Class& InspectController::type() {
  using Self = InspectController;
  static Class c =
      Class::of<Self>("InspectController", Controller::type())
          .property(
              "pendingCreatureId", [](Self& self) { return self.pendingCreatureId_; },
              [](Self& self, std::optional<std::uint32_t> id) { self.pendingCreatureId_ = id.value_or(0); })
          .operation("onInspection",
                     [](Self& self, const Value& given) {
                       // Other values, such as nothing or a number, are ignored without a message.
                       if (!given.isRecord() && !given.isTable()) return;
                       const Record answer = answerOf(given);
                       if (!answer.has("inspectionType")) return;
                       // The presence of an item decides how the answer is read. A character's
                       // worn things lie under "inventory", so they do not make it an item's
                       // answer.
                       if (answer.has("item")) return self.onInspection(fromValue<event::ItemDetail>(answer));
                       self.onInspection(fromValue<event::CharacterInspection>(answer));
                     })
          .operation("show", &Self::show)
          .operation("hide", &Self::hide)
          .operation("toggle", &Self::toggle)
          .operation("render", &Self::render)
          .operation("hasActiveItem", &Self::hasActiveItem)
          .operation("isCyclopediaInspection", &Self::isCyclopediaInspection)
          .operation("isOutfitShown", &Self::isOutfitShown)
          .operation("isItemCyclopediaable", &Self::isItemCyclopediaable)
          .operation("isItemProficiencyable", &Self::isItemProficiencyable)
          .operation("hasWheel", &Self::hasWheel)
          .operation("onCyclopediaSlotClick", &Self::onCyclopediaSlotClick)
          .operation("toggleCyclopediaPreview", &Self::toggleCyclopediaPreview)
          .operation("toggleCyclopedia", &Self::toggleCyclopedia)
          .operation("toggleProficiency", &Self::toggleProficiency)
          .operation("showWheel", &Self::showWheel)
          .operation("copyInformation", &Self::copyInformation);
  return c;
}

}  // namespace

MODULE(game_inspect, InspectController, 1065)

}  // namespace qn::game_inspect
