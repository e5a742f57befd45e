/*
 * Lets the player browse houses and start actions on them. requestList asks the server for a town,
 * the answer reaches loadHouseList, and from there updateForm, reloadHouseList and showSelected
 * bring the form, the list and the detail pane up to date. An action opens a form over the list;
 * its confirmation leads to a question, and the question's answer sends the request. The server's
 * result comes back through houseMessage, which closes the matching form and asks for a new list.
 * form_ and question_ are weak, so they must be tested before use.
 */
#include "modules/game_cyclopedia/tab/house/houses_tab.h"

#include <set>

#include "engine/base/translation_marker.h"
#include "engine/things/thing_types.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/list_view.h"
#include "modules/game_cyclopedia/tab/house/house_views.h"

namespace qn::game_cyclopedia {
namespace {

using Result = event::HouseActionResult;

// The options are numbered from 1 in this order and the number is cast to HouseFilter::State, so
// "Auctioned" arrives as State(2). Moving an entry here changes what it filters.
constexpr const char* kStateList[] = {N_("All States"), N_("Auctioned"), N_("Rented")};
// Numbered from 1 as well, and cast to HouseOrder.
constexpr const char* kSortList[] = {N_("Sort by name"), N_("Sort by size"), N_("Sort by rent"), N_("Sort by bid"),
                                     N_("Sort by auction end")};
constexpr int kClockStepMs = 10'000;  // by which the time left of auctions follows

/// In the order of HouseAction.
constexpr const char* kButtons[] = {
    "bidButton",           "moveOutButton", "transferButton", "cancelTransferButton", "acceptTransferButton",
    "rejectTransferButton"};

// What to tell the player for a result, found by type and code together. A pair without a row is
// passed over in silence, apart from the refused bid that houseMessage handles itself. `action` is
// there to compare with the open form, whose HouseAction is not the same numbering as the result's
// type.
constexpr struct {
  std::uint8_t type, code;
  HouseAction action;
  const char* text;
} kSummaries[] = {
    {Result::kBid, Result::kDone, HouseAction::Bid,
     N_("Your bid was successfull. You are currently holding the highest bid.")},
    {Result::kBid, Result::kTooPoor, HouseAction::Bid,
     N_("Bid failed.\nYour character's bank acocunt balance is too low to pay the bid and the rent for the first "
        "month.")},
    {Result::kMoveOut, Result::kDone, HouseAction::MoveOut, N_("You have sucessfully iniated your move out.")},
    {Result::kTransfer, Result::kDone, HouseAction::Transfer,
     N_("You have sucessfully initiated the transfer of your house.")},
    {Result::kTransfer, Result::kNoSuchCharacter, HouseAction::Transfer,
     N_("Setting up a house transfer failed.\nA character with this name does not exist.")},
    {Result::kCancel, Result::kDone, HouseAction::CancelTransfer,
     N_("You have sucessfully cancelled the transfer. You will keep the house.")},
    {Result::kAccept, Result::kDone, HouseAction::AcceptTransfer, N_("You have sucessfully accepted the transfer.")},
    {Result::kReject, Result::kDone, HouseAction::RejectTransfer,
     N_("You jected the house transfer sucessfully. The old owner will keep the house.")}};

}  // namespace

Class& HousesTab::type() {
  using Self = HousesTab;
  using enum HouseAction;
  // Built once, at the first call. "houseRefresh" asks the server again, while "reloadHouseList"
  // only sorts and filters the rows already here. The operations that open a form act on the
  // selected house.
  static Class c = Class::of<Self>("House", Tab::type())
                       .property("Data", [](Self& self) { return self.data_; })
                       .property("lastTown", [](Self& self) { return self.town_; })
                       .operation("loadHouseList", &Self::loadHouseList)
                       .operation("reloadHouseList", &Self::reloadHouseList)
                       .operation("houseRefresh", &Self::requestList)
                       .operation("houseMessage", &Self::houseMessage)
                       .operation("bidHouse", [](Self& self) { self.openForm(Bid); })
                       .operation("moveOutHouse", [](Self& self) { self.openForm(MoveOut); })
                       .operation("transferHouse", [](Self& self) { self.openForm(Transfer); })
                       .operation("cancelTransfer", [](Self& self) { self.openForm(CancelTransfer); })
                       .operation("acceptTransfer", [](Self& self) { self.openForm(AcceptTransfer); })
                       .operation("rejectTransfer", [](Self& self) { self.openForm(RejectTransfer); });
  return c;
}

// These connections belong to the tab, not to a page, so an answer is also taken while the tab is
// not shown: the rows are stored and reloadHouseList leaves the drawing out.
void HousesTab::onGameStart() {
  connect(this, Session::heard<event::HouseList>(),
          [this](const event::HouseList& list) { loadHouseList(list.houses); });
  connect(this, Session::heard<Result>(),
          [this](const Result& result) { houseMessage(result.houseId, result.action, result.code); });
}

// Starts with the player's own houses, unfiltered and by name. lastSelectedHouse_ is not reset, so
// the house selected last time is selected again if the answer contains it.
void HousesTab::onShow(Widget& page) {
  data_.clear();
  town_.clear();
  filter_ = {};
  order_ = HouseOrder::Name;
  wireFilters(page);
  connect(&page, page.find<ListView>("AuctionList").selectionChanged, [this] { showSelected(); });
  // The place in kButtons is the value of HouseAction, so the first button gives HouseAction(0). A
  // button out of order would open the form of another action.
  for (int action = 0; const char* id : kButtons)
    connect(&page, page.find(id).clicked, [this, action = HouseAction(action++)] { openForm(action); });
  // Drawing the rows again is enough, since statusOf counts the time left anew; no request is
  // sent. The detail pane shows end times, which do not run.
  cycleEvent(
      &page, [&page] { page.find<ListView>("AuctionList").refresh(); }, kClockStepMs);
  // Clears the pane and hides the buttons until the first answer is here.
  showSelected();
  requestList();
}

void HousesTab::wireFilters(Widget& page) {
  auto &states = page.find<ComboBox>("StatesOption"), &towns = page.find<ComboBox>("CityOption"),
       &orders = page.find<ComboBox>("SortOption");
  for (int number = 1; const char* title : kStateList) states.addOption(tr(title), number++);
  for (int number = 1; const char* title : kSortList) orders.addOption(tr(title), number++);
  // The set leaves one entry for each town, in alphabetical order, however many houses it has.
  std::set<std::string> names;
  for (const HouseFacts& house : ThingTypes::the().houses()) names.insert(house.town);
  towns.addOption(tr("Own Houses"), 0);
  for (int number = 1; const std::string& name : names) towns.addOption(name, number++);

  // The handlers are connected after the options are added, so filling the boxes cannot start a
  // reload or a request. State and order work on the rows at hand; a change of town needs a new
  // answer.
  connect(&page, states.optionChanged, [this](ComboBox&, const std::string&, const Value& number) {
    filter_.state = HouseFilter::State(number.whole());
    reloadHouseList();
  });
  connect(&page, orders.optionChanged, [this](ComboBox&, const std::string&, const Value& number) {
    order_ = HouseOrder(number.whole());
    reloadHouseList();
  });
  connect(&page, towns.optionChanged, [this](ComboBox&, const std::string& name, const Value& number) {
    // Number 0 stands for the player's own houses. The number is tested and not the name, because
    // that title is translated.
    town_ = number.whole() == 0 ? "" : name;
    requestList();
  });
  for (const char* id : {"HousesCheck", "GuildhallsCheck"})
    connect(&page, page.find(id).clicked, [this, &page](Widget& box, Point) {
      // The two boxes exclude each other. Both are set from the one clicked, so clicking the box
      // that is already checked leaves it checked.
      filter_.guildHalls = box.id() == "GuildhallsCheck";
      page.find("HousesCheck").setChecked(!filter_.guildHalls);
      page.find("GuildhallsCheck").setChecked(filter_.guildHalls);
      reloadHouseList();
    });
}

// The list

void HousesTab::requestList() const {
  if (isShown()) session().send(request::RequestHouses{town_});
}

void HousesTab::loadHouseList(const std::vector<event::HouseEntry>& entries) {
  // The answer replaces the former rows altogether, in whatever order it came; reloadHouseList
  // sorts them afterwards.
  data_ = houseRows(entries, ThingTypes::the().houses(), session().characterName());
  updateForm();
  reloadHouseList();
}

void HousesTab::updateForm() {
  if (!form_) return;
  const HouseRow& shown = form_->house();
  const auto now = std::ranges::find(data_, shown.facts.id, [](const HouseRow& house) { return house.facts.id; });
  // A copy, because it is still needed after close(), when form_ is empty.
  const HouseAction action = form_->action();
  // A house missing from the answer usually means that the list is of another town, so the form
  // stays. Only an offer to accept counts as gone, and only when the list is for the same town as
  // when the form was opened.
  if (now == data_.end() && (action != HouseAction::AcceptTransfer || town_ != townOfForm_)) return;
  const bool isPossible = now != data_.end() && std::ranges::count(actionsFor(*now), action);
  // Accepting may still be possible but at another price: a form opened for 5,000 closes when the
  // entry now says 7,000, so the player does not agree to a sum he has not seen.
  const bool hasChanged =
      action == HouseAction::AcceptTransfer && isPossible && now->now.transferValue != shown.now.transferValue;
  if (isPossible && !hasChanged) return form_->show(*now);
  // An open question was made from the terms that the form had when it was confirmed, so it has to
  // go together with the form.
  if (question_) question_->destroy();
  form_->close();
  // Actions other than Bid and AcceptTransfer close without a message.
  if (action == HouseAction::Bid) cyclopedia().tell(tr("Summary"), tr("The auction of this house has ended."));
  if (action == HouseAction::AcceptTransfer)
    cyclopedia().tell(tr("Summary"), tr("The owner has changed his offer. Look at it again before you accept it."));
}

void HousesTab::reloadHouseList() {
  if (!isShown()) return;
  sortHouses(data_, order_);
  // The filters work on a copy. data_ keeps the whole answer, so another filter can bring rows
  // back without a request.
  std::vector<HouseRow> listed = data_;
  std::erase_if(listed, [this](const HouseRow& house) { return !passes(house, filter_); });
  const auto idOf = [](const HouseRow& house) { return house.facts.id; };
  // Taken before `listed` is moved away below. If the house is not listed this is the number of
  // rows.
  const std::size_t again = std::ranges::find(listed, lastSelectedHouse_, idOf) - listed.begin();

  auto& list = page().find<ListView>("AuctionList");
  list.setItems(std::move(listed), idOf, showHouseRow, order_, filter_.state, filter_.guildHalls);
  // Only when the list has no selection of its own. With 5 rows and the last house not among them,
  // `again` is 5, which is not below the count, so the first row is chosen.
  if (!list.selectedIndex() && list.count() > 0) list.select(again < list.count() ? again : 0);
  Widget& hint = page().find("NothingListed");
  hint.setVisible(list.count() == 0);
  hint.setText(data_.empty() && town_.empty() ? tr("You have no house. Choose a town to find one.")
                                              : tr("No house fits these filters."));
  // Called in any case, for the same house may still be selected while its bid or its state has
  // changed.
  showSelected();
}

const HouseRow* HousesTab::selected() const { return page().find<ListView>("AuctionList").selected<HouseRow>(); }

// Brings the pane and the buttons in line with the selection. While a form is open the buttons are
// hidden, whatever the house allows.
void HousesTab::showSelected() {
  const HouseRow* house = selected();
  showHouseDetail(page().find("LateralBase"), house);
  const std::vector<HouseAction> actions = house ? actionsFor(*house) : std::vector<HouseAction>();
  for (int action = 0; const char* id : kButtons)
    page().find(id).setVisible(std::ranges::count(actions, HouseAction(action++)) && !form_);
  // Leaves lastSelectedHouse_ alone, so a filter that empties the list for a while does not lose
  // the player's place.
  if (!house) return;

  lastSelectedHouse_ = house->facts.id;
  // canAcceptTransfer and selfCanBid are codes, not flags: 0 means that it is allowed, another
  // value why it is not.
  page().find("acceptTransferButton").setEnabled(house->now.canAcceptTransfer == 0);
  Widget& bid = page().find("bidButton");
  bid.setEnabled(house->now.selfCanBid == 0);
  // The button is shared by the houses, so the hint of the one selected before has to go first.
  bid.removeTooltip();
  if (house->now.selfCanBid == event::HouseEntry::kBidsElsewhere)
    bid.setTooltip(
        "A character of your account already holds the highest bid for \nanother house. You may olny bid for one house "
        "at the same time.");
}

// Actions

void HousesTab::openForm(HouseAction action) {
  const HouseRow* house = selected();
  if (!house) return;
  // Must come before the new form is stored: the handler of `closed` empties form_ and would
  // otherwise drop the new one.
  if (form_) form_->close();
  const Ref<HouseForm> form = HouseForm::open(page().find("forms"), action, *house);
  form_ = form;
  townOfForm_ = town_;
  keyboard().bindEscape(
      form.get(), [this] { form_->close(); }, cyclopedia().ui());
  page().find("ListBase").hide();
  // form_ is set by now, so this hides the action buttons. Closing the form runs it again and
  // brings them back.
  showSelected();
  connect(&page(), form->closed, [this] {
    form_ = {};
    page().find("ListBase").show();
    showSelected();
  });
  // Confirming the form sends nothing yet. The question gets the request to send, and question_
  // lets updateForm take it away if the terms change.
  connect(this, form->confirmed, [this] {
    const HouseForm::Question question = form_->question();
    question_ = &cyclopedia().confirm(tr("Confirm House Action"), question.text, question.send);
  });
}

// A form closes only when the result is a success for its own house and action, so one opened in
// the meantime stays. The pairs in kSummaries are unique, so at most one row applies.
void HousesTab::houseMessage(std::uint32_t houseId, std::uint8_t action, std::uint8_t code) {
  if (action == Result::kBid && code == Result::kRefused)
    cyclopedia().tell(tr("Summary"), tr("Your bid was refused. Somebody else may have set a higher limit."));
  for (const auto& summary : kSummaries) {
    if (summary.type != action || summary.code != code) continue;
    // What he has entered stays until it is accepted.
    if (code == Result::kDone && form_ && form_->house().facts.id == houseId && form_->action() == summary.action)
      form_->close();
    cyclopedia().tell(tr("Summary"), tr(summary.text));
    // The result carries no more than a house, an action and a code, so the new state has to be
    // asked for, after a failure as well.
    requestList();
  }
}

}  // namespace qn::game_cyclopedia
