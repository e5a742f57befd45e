/*
 * Runs one panel of the new design, from the list of a level's imbuements to the question before
 * payment. setup() stores the data but draws nothing; selectBaseType() then fills the list and
 * calls choose(), which marks an entry and calls showRequirements(). A choice is kept as an index
 * into available_, not as a place in the visible list, so it has to be reset whenever that vector
 * is replaced. The panel is looked up through the design's window at each use, so no pointer to it
 * is held here.
 */
#include "modules/game_imbuing/new_design/imbuement_choice.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/view/item_view.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/capitals.h"

#include <fmt/format.h>

namespace qn::game_imbuing {

static constexpr const char* kLevelButtons[] = {"basicButton", "intricateButton", "powerfullButton"};

void showAmount(Widget& label, const std::string& text, bool isCovered) {
  label.setText(text);
  label.change(&ComputedStyle::color, Color::parse(isCovered ? "#C0C0C0" : "#C04040"));
}

void hintAt(Design& design, Widget& control, Widget& area, std::function<std::string()> text) {
  // The text is made when the mouse enters, so it fits the imbuement chosen at that moment.
  // Leaving the control empties the area.
  connect(&design, control.hoverChanged,
          [shown = Weak<Widget>(&area), text](bool isOver) { shown->setText(isOver ? text() : ""); });
  // The children are connected too, because the mouse can be over an icon or a label inside the
  // control.
  for (const Ref<Widget>& part : control.children()) hintAt(design, *part, area, text);
}

void ImbuementChoice::setUp() {
  Widget &hints = panel().find("itensDetails"), &apply = panel().find(about_.applyButton);
  // The counter is copied into each hint, so the third row keeps asking for source 2 after the
  // loop has gone on.
  for (std::size_t row = 0; const Ref<Widget>& each : panel().find("requiredItems").children())
    hintAt(design_, *each, hints, [this, row = row++] { return sourceHint(row); });
  hintAt(design_, apply, hints,
         [] { return tr("Apply the selected imbuement. This will consume the required astral sources and gold."); });
  connect(&design_, apply.clicked, [this] { askToApply(); });
}

void ImbuementChoice::setup(std::vector<event::Imbuement> available, OwnedSources owned) {
  available_ = std::move(available);
  owned_ = std::move(owned);
  chosen_ = kNone;
}

void ImbuementChoice::setupAgain(std::vector<event::Imbuement> available, OwnedSources owned,
                                 const std::string& buttonId) {
  // The id is remembered, not the index, since the new list may be ordered otherwise. It must be
  // read before setup(), which clears the choice.
  const std::optional<std::uint32_t> before = chosen() ? std::optional(chosen()->id) : std::nullopt;
  setup(std::move(available), std::move(owned));
  // With an earlier choice the level whose button is lit stays listed; without one the caller's
  // button decides.
  selectBaseType(before ? listedLevel(buttonId) : buttonId);
  // When nothing was chosen, the empty value equals no entry's id, and the choice that
  // selectBaseType() made stands.
  const auto same = std::ranges::find(available_, before, [](const auto& each) { return std::optional(each.id); });
  if (same != available_.end()) choose(static_cast<std::size_t>(same - available_.begin()));
}

std::string ImbuementChoice::listedLevel(const std::string& first) const {
  for (const char* id : kLevelButtons)
    if (const Widget* button = panel().descendantById(id); button && button->isOn()) return id;
  return first;
}

void ImbuementChoice::selectBaseType(const std::string& buttonId) {
  // Holds when no button has this id, or when the button's field is not a number.
  int level = about_.defaultLevel;
  for (const char* id : kLevelButtons) {
    Widget* button = panel().descendantById(id);
    if (!button) continue;
    button->setOn(id == buttonId);
    if (id == buttonId) level = static_cast<int>(toNumber(button->field("baseImbuement").asText()).value_or(level));
  }

  Widget& list = panel().find("imbuementsList");
  list.destroyChildren();
  // kNone is the largest size_t, so std::min takes the first match, and it stays kNone when the
  // level has no entries.
  std::size_t first = kNone;
  for (std::size_t index = 0; index < available_.size(); ++index) {
    if (baseLevelOf(available_[index]) != level) continue;
    first = std::min(first, index);
    const Ref<Widget> entry = Widget::createNeeded("SlotImbuing", &list);
    // One more than the index in available_, which choose() relies on to find the entry to mark.
    entry->setId(std::to_string(index + 1));
    entry->setTooltip(available_[index].name);
    entry->find("resource").change(&ComputedStyle::image, imbuementIcon(available_[index].imageId));
    connect(&design_, entry->clicked, [this, index] { choose(index); });
  }
  // The list grows with its entries up to maxWidth: with a step of 60 and a limit of 200, three
  // entries give 180 and four give 200. Without a step the width of the layout stays.
  if (const auto step = toNumber(list.field("incrementwidth").asText())) {
    const double widest = toNumber(list.get("maxWidth").asText()).value_or(0);
    list.setWidth(static_cast<int>(std::min(list.children().size() * *step, widest)));
  }
  // Asked after the width is set, since the width decides how the entries wrap and so how high
  // they reach.
  panel().find("imbuementsScrollBar").setVisible(list.childrenRect().height > list.height());
  choose(about_.choosesFirst ? first : kNone);
}

void ImbuementChoice::choose(std::size_t index) {
  // kNone lies beyond any list, so chosen() gives null. Below, index + 1 then wraps to 0, an id
  // that no entry has, and all marks go.
  chosen_ = index;
  const std::optional<event::Imbuement> imbuement = chosen() ? std::optional(*chosen()) : std::nullopt;
  for (const Ref<Widget>& entry : std::vector(panel().find("imbuementsList").children()))
    entry->setChecked(entry->id() == std::to_string(index + 1));
  if (Widget* cover = panel().descendantById("blockedPanels")) cover->setVisible(!imbuement);
  panel()
      .find("imbuementReqPanel")
      .find("title")
      .setText(imbuement ? tr(about_.title, imbuement->name) : tr("Requirements"));
  panel().find("itensDetails").setText("");
  Widget& details = panel().find("imbuementsDetails");
  details.setVisible(bool(imbuement));
  details.setText(imbuement ? imbuement->description : "");
  showRequirements();
}

void ImbuementChoice::showRequirements() {
  // With nothing chosen an empty imbuement stands in, so its rows are hidden by the same loop.
  const event::Imbuement imbuement = chosen() ? *chosen() : event::Imbuement();
  for (std::size_t index = 0; const Ref<Widget>& row : std::vector(panel().find("requiredItems").children())) {
    row->setVisible(index < imbuement.sources.size());
    // The index moves on only for a row that is filled. With two sources it stops at 2, and the
    // rest of the rows stay hidden.
    if (index >= imbuement.sources.size()) continue;
    const event::ImbuementSource& source = imbuement.sources[index++];
    row->find<ItemView>("item").showItem(source.item.id, 1);
    showAmount(row->find("count"), owned_.countText(source), owned_.covers(source));
  }
  showAmount(panel().find("costPanel").find("cost"), groupThousands(imbuement.cost),
             getPlayerBalance() >= imbuement.cost);
  offerButton(panel().find(about_.applyButton), canApply(), kImbuePicture);
}

bool ImbuementChoice::canApply() const {
  return chosen() && owned_.covers(*chosen()) && getPlayerBalance() >= chosen()->cost;
}

std::string ImbuementChoice::sourceHint(std::size_t row) const {
  // Rows without a source keep their connection, and this answers them with an empty text.
  if (!chosen() || row >= chosen()->sources.size()) return "";
  const event::ImbuementSource& source = chosen()->sources[row];
  if (owned_.covers(source)) return tr("The imbuement you have selected requires %s.", source.description);
  return tr("The imbuement requires %s. Unfortunately you do not own the needed amount.", source.description);
}

void ImbuementChoice::askToApply() {
  // Asked again at the click, as the balance counts now and not when the button was last drawn.
  if (!canApply()) return;
  // Built before the question, so "Yes" sends the slot and imbuement that the player was asked
  // about, even if new data has changed the choice meanwhile.
  const request::ApplyImbuement apply{slot_, chosen()->id};
  design_.confirm(tr("Confirm Imbuing"),
                  tr("You are about to imbue your item with \"%s\". This will consume the required astral sources and "
                     "%s\ngold coins. Do you wish to proceed?",
                     capitalizeFirst(chosen()->name), groupThousands(chosen()->cost)),
                  [this, apply] { design_.payAndWait(apply); });
}

}  // namespace qn::game_imbuing
