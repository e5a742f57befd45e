/*
 * Builds and runs the form for one action on one house, from bidding to answering a transfer. The
 * static open creates the widget that fits the action, ties the form's life to it, fills in the
 * facts and connects the fields and buttons. Each edit and each change of the payments leads to
 * check, which shows the errors and enables the confirm button. A valid click emits confirmed;
 * question then supplies the text to ask and a callback that sends the request through the
 * payments. Later news about the house goes through show, which keeps what the player has typed.
 */
#include "modules/game_cyclopedia/tab/house/house_form.h"

#include "engine/base/ownership.h"
#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/game/session.h"
#include "modules/gamelib/amounts.h"
#include "modules/modulelib/payments.h"

namespace qn::game_cyclopedia {
namespace {

/// In the order of HouseAction.
constexpr struct {
  // Indexed by the number of the action, so a new HouseAction needs its row at the same position.
  // The three answers share one style and differ in ids and texts. The confirmId is given to the
  // button in open and is how check finds it again.
  const char *id, *style, *title, *confirmId, *confirmText;
} kAreas[] = {{"bidArea", "HouseBidArea", N_("Bid on the house"), "bid", N_("Bid")},
              {"moveOutArea", "HouseMoveOutArea", N_("Move out"), "move", N_("Move Out")},
              {"transferArea", "HouseTransferArea", N_("Transfer the house"), "transfer", N_("Transfer (house)")},
              {"cancelHouseTransferArea", "HouseAnswerArea", N_("Keep the house"), "transfer", N_("Cancel Transfer")},
              {"acceptTransferHouse", "HouseAnswerArea", N_("Accept the house"), "transfer", N_("Accept Transfer")},
              {"rejectTransferHouse", "HouseAnswerArea", N_("Reject the house"), "transfer", N_("Reject Transfer")}};

template <class Request>
std::function<void()> sending(Request request) {
  // The callback owns a copy of the request, so it can be called after the form is gone.
  return [request] { payments().send(request); };
}

}  // namespace

Ref<HouseForm> HouseForm::open(Widget& parent, HouseAction action, const HouseRow& house) {
  const auto& described = kAreas[static_cast<int>(action)];
  const auto form = make<HouseForm>();
  const Ref<Widget> area = Widget::createNeeded(described.style, &parent);
  form->action_ = action;
  form->area_ = area;
  // Ties the form to its widget, so that it lasts as long as the area does, even if the caller
  // drops the returned reference.
  endWith(area.get(), *form);
  area->setId(described.id);
  area->setText(tr(described.title));
  Widget& confirm = area->find("confirm");
  // The button loses its generic id here, so this has to precede the first check, which looks it
  // up by the new one.
  confirm.setId(described.confirmId);
  confirm.setText(tr(described.confirmText));

  // The callbacks hold this plain pointer and not the Ref, so the form's own connections do not
  // keep it alive.
  HouseForm* self = form.get();
  self->show(house);
  if (action == HouseAction::Bid) self->prepareBid();
  if (action == HouseAction::Transfer) {
    self->guardAmount(area->find("price"));
    connect(self, area->find("owner").textChanged, [self] { self->check(); });
    area->find("owner").focus();
  }
  connect(self, payments().changed, [self] { self->check(); });
  connect(self, area->find("cancel").clicked, [self] { self->close(); });
  connect(self, confirm.clicked, [self] {
    // Checked anew at the click, because question relies on valid entries when it reads the
    // amount.
    if (self->check()) self->confirmed();
  });
  // Sets the button and the error marks for the initial contents, before the player has typed
  // anything.
  self->check();
  return form;
}

void HouseForm::close() {
  // Emitted before the area is destroyed, while listeners can still read the form, whose life ends
  // with that widget.
  closed();
  area().destroy();
}

void HouseForm::show(const HouseRow& house) {
  house_ = house;
  showFacts();
  if (action_ == HouseAction::Bid) showBids();
}

void HouseForm::showFacts() {
  const event::HouseEntry& now = house_.now;
  // One table serves all the styles. In a transfer, "owner" is the field for the new owner, so its
  // own text is written back and the entry survives; elsewhere it names the player the house goes
  // to.
  const std::pair<const char*, std::string> facts[] = {
      {"name", house_.facts.name},
      {"size", tr("%s sqm", house_.facts.sqm)},
      {"beds", std::to_string(house_.facts.beds)},
      {"rent", groupThousands(house_.facts.rent)},
      {"paid", houseTime(now.paidUntil)},
      {"owner", action_ == HouseAction::Transfer ? area().find("owner").text() : now.transferPlayer},
      {"transferDate", houseTime(now.time)},
      {"transferPrice", groupThousands(now.transferValue)},
      {"bidder", now.bidName},
      {"bidEnd", houseTime(now.bidEnd)},
      {"highest", groupThousands(now.hightestBid)},
      {"limit", groupThousands(now.bidHolderLimit)}};
  // Each area has just some of these labels, so a missing one is skipped.
  for (const auto& [id, text] : facts)
    if (Widget* label = area().descendantById(id)) label->setText(text);
}

void HouseForm::showBids() {
  const std::string rent = groupThousands(house_.facts.rent);
  area().find("bids").setVisible(house_.hasBid());
  area().find("limitRow").setVisible(house_.isYourBid());
  area().find("noBid").setVisible(!house_.hasBid());
  area()
      .find("information")
      .setText(house_.hasBid() ? tr("When the auction ends at %s the\nwinning bid plus the rent for the first "
                                    "month ( %s) will\nbe debited to your bank account.",
                                    houseTime(house_.now.bidEnd), rent)
                               : tr("When the auction ends, the winning bid plus the rent for\nthe first "
                                    "month( %s) will de debited yo your bank account.",
                                    rent));
}

// Called from open and not from show, so that later news does not overwrite the entry. The field
// starts with the player's current limit; without one it reads "0", which check does not accept as
// a bid.
void HouseForm::prepareBid() {
  Widget& field = area().find("textEdit");
  field.setText(std::to_string(house_.now.bidHolderLimit));
  guardAmount(field);
  field.focus();
}

// What the player enters

void HouseForm::guardAmount(Widget& field) {
  connect(this, field.textChanged, [this](Widget& field, const std::string& now, const std::string& before) {
    const std::string digits = withoutThousands(now);
    // Thousands separators are dropped, and a text that is no amount gives way to the one before:
    // typing "a" after "12" leaves "12". An empty field is allowed, so that the player can clear
    // it and start again.
    field.setText(digits.empty() || amountOf(digits) ? digits : before, true);
    check();
  });
}

// Trimmed, so that a name made of spaces counts as missing.
std::string HouseForm::newOwner() const { return std::string(trim(area().find("owner").text())); }

std::optional<std::uint64_t> HouseForm::amount() const {
  // Just the areas for bids and transfers have an amount field, so this must not be called for
  // other actions.
  return amountOf(area().find(action_ == HouseAction::Bid ? "textEdit" : "price").text());
}

bool HouseForm::check() {
  // A bid has to be above 0, and an empty field counts as 0. A transfer may cost 0 but needs a
  // number, as required below.
  bool isValid = action_ != HouseAction::Bid || amount().value_or(0) > 0;
  // Each requirement is evaluated even after another has failed, so that all error marks are up to
  // date.
  const auto require = [&](const char* errorId, bool holds) {
    area().find(errorId).setVisible(!holds);
    isValid &= holds;
  };
  if (action_ == HouseAction::Transfer) {
    require("errorName", !newOwner().empty());
    require("errorPrice", amount().has_value());
  }
  // An open payment disables the button but does not make the entries invalid, so the result can
  // be true while the button is off.
  area().find(kAreas[static_cast<int>(action_)].confirmId).setEnabled(isValid && !payments().isOpen());
  return isValid;
}

HouseForm::Question HouseForm::question() const {
  const auto& [facts, now, isYours] = house_;
  switch (action_) {
    case HouseAction::Bid:
      // The amount is read without a test here and for a transfer, hence the need for valid
      // entries. The request takes its values now, so later edits do not change what is sent.
      return {
          tr("Do you really want to bid on the house '%s'?\nYour have set your bid limit to %s.\nWhen the auction "
             "ends, the winning bid plus the rent of %sfor the first month will be debited from your\nbank account.",
             facts.name, groupThousands(*amount()), groupThousands(facts.rent)),
          sending(request::BidHouse{facts.id, *amount()})};
    case HouseAction::MoveOut:
      return {tr("Do you really want to move out of the house '%s'?\nClick on 'Yes' to move out at once.", facts.name),
              sending(request::MoveOutHouse{facts.id})};
    case HouseAction::Transfer:
      return {tr("Do you really want to transfer your house '%s', to %s?\nYou have "
                 "set the transfer price to %s.\n\nThe transfer will only take place if %s accepts it!.\n\nPlease take "
                 "all your personal belongings out of the house before the daily server save on the day you move\nout. "
                 "Everything that remains in the house becomes the property of the new owner after the transfer. The "
                 "only\nexception are items which have been purchased in the Store. They will be wrapped back up and "
                 "sent to your\ninbox.",
                 facts.name, newOwner(), groupThousands(*amount()), newOwner()),
              sending(request::TransferHouse{facts.id, newOwner(), *amount()})};
    case HouseAction::CancelTransfer:
      return {tr("Do you really want to keep your house '%s'?\nYou will no longer transfer the house to %s on %s.",
                 facts.name, now.transferPlayer, houseTime(now.time)),
              sending(request::CancelHouseTransfer{facts.id})};
    case HouseAction::AcceptTransfer:
      return {tr("Do you want to accept the house transfer offered by %s for the property '%s'?\nThe transfer is "
                 "scheduled for %s.\nThe transfer price was set to %s.\n\nMake sure to have enough gold in your bank "
                 "account to pay the costs for this house transfer and the next rent.\nRemember to edit the door "
                 "rights as only the guest list will be reset after the transfer!",
                 now.owner, facts.name, houseTime(now.time), groupThousands(now.transferValue)),
              sending(request::AcceptHouseTransfer{facts.id})};
    // RejectTransfer, the one action left.
    default:
      return {tr("Do you really want to reject the transfer for the house '%s' offered by %s?\nYou will not get the "
                 "house. %s will keep the house and can set up a new transfer anytime.",
                 facts.name, now.owner, now.owner),
              sending(request::RejectHouseTransfer{facts.id})};
  }
}

}  // namespace qn::game_cyclopedia
