/*
 * Exposes the conversion and history pages to templates. A conversion is checked against the
 * terms, the balances and any open payment, both to disable its button and again when it is
 * pressed, and is then sent through payments(). History pages are asked for over the session, and
 * take() turns an answer into rows that are ready to show.
 */
#include "modules/game_forge/tab.h"

#include <ctime>

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/game/session.h"
#include "engine/html/binding_watch.h"
#include "modules/modulelib/payments.h"

namespace qn::game_forge {

Class& Tab::type() {
  static Class c = Class::of<Tab>("ForgeTab", Object::type()).nameSpace().property("clip", &Tab::clip);
  return c;
}

// Conversion

Class& ConversionTab::type() {
  using Self = ConversionTab;
  static Class c =
      Class::of<Self>("ForgeConversion", Tab::type())
          .property("types",
                    [](Self&) {
                      // The unary plus passes a plain integer value in place of the constant
                      // itself.
                      return Record{{"DUST2SLIVER", +kDustToSliver},
                                    {"SLIVER2CORE", +kSliverToCore},
                                    {"INCREASE_DUST_LIMIT", +kIncreaseDustLimit}};
                    })
          .property("necessaryDustToSliver", [](Self&) { return kNecessaryDustToSliver; })
          .property("dustToSliver", [](Self& self) { return self.terms().data.dustToSilver; })
          .property("sliverToCore", [](Self& self) { return self.terms().data.sliverToCore; })
          .property("dustCap", [](Self& self) { return self.terms().data.maxDustCap; })
          .property("dustMax", &Self::dustMax)
          .property("dustMaxIncreaseCost", &Self::dustMaxIncreaseCost)
          .property("dustToSilverLabel", [](Self& self) { return tr("Generate %d", self.terms().data.dustToSilver); })
          .property("sliverToCoreLabel", [](Self&) { return tr("Generate %d", 1); })
          .property("dustMaxLabel",
                    [](Self& self) {
                      // The label promises one more per conversion: at a limit of 100 it names 100
                      // and 101.
                      return self.isAtCap() ? tr("Maximum Reached")
                                            : tr("Raise limit from\n%d to %d", self.dustMax(), self.dustMax() + 1);
                    })
          .property("disableDustConversion", [](Self& self) { return !self.isOffered(kDustToSliver); })
          .property("disableSliverConversion", [](Self& self) { return !self.isOffered(kSliverToCore); })
          .property("disableIncreaseDustLimit", [](Self& self) { return !self.isOffered(kIncreaseDustLimit); })
          .operation("handleButtons", [](Self&) { BindingWatch::the().update(); })
          .operation("toggle", &Self::toggle);
  return c;
}

std::uint64_t ConversionTab::dustMaxIncreaseCost() const {
  constexpr int kDiscount = 75, kUntilTold = 100;
  // A limit of 100 costs 25. At 75 or less the cost is 0, where a negative number would turn huge
  // as std::uint64_t. Until the server tells the limit, the cost is taken as 100.
  return terms().dustLimit ? std::max(*terms().dustLimit - kDiscount, 0) : kUntilTold;
}

bool ConversionTab::canPay(int conversion) const {
  const Balances has = Balances::now();
  if (conversion == kDustToSliver) return has.dust >= kNecessaryDustToSliver;
  if (conversion == kSliverToCore) return has.slivers >= terms().data.sliverToCore;
  // Any other number gives false, so toggle() sends nothing for a conversion it does not know.
  return conversion == kIncreaseDustLimit && has.dust >= dustMaxIncreaseCost();
}

bool ConversionTab::isOffered(int conversion) const {
  // The cap concerns only the raising of the limit, while an open payment holds back all
  // conversions.
  return canPay(conversion) && !(conversion == kIncreaseDustLimit && isAtCap()) && !payments().isOpen();
}

void ConversionTab::toggle(int conversion) {
  // Asked again at the press, since the button's state was worked out earlier and balances may
  // have changed. Only the action is given; the other fields keep their defaults.
  if (isOffered(conversion)) payments().send(request::SendForgeAction{static_cast<std::uint8_t>(conversion)});
}

// History

Class& HistoryTab::type() {
  using Self = HistoryTab;
  static Class c = Class::of<Self>("ForgeHistory", Tab::type())
                       .property("currentPage", [](Self& self) { return self.currentPage_; })
                       .property("lastPage", [](Self& self) { return self.lastPage_; })
                       .property("showPreviousButton", [](Self& self) { return self.currentPage_ > 1; })
                       .property("showNextButton", [](Self& self) { return self.currentPage_ < self.lastPage_; })
                       .property("list", [](Self& self) { return self.list_; })
                       .property("isEmpty", [](Self& self) { return self.list_.list().empty(); })
                       .operation("onHistoryPreviousPage",
                                  [](Self& self) {
                                    // Repeats the bound of showPreviousButton, so a call on page 1
                                    // sends nothing.
                                    if (self.currentPage_ > 1) self.turnTo(self.currentPage_ - 1);
                                  })
                       .operation("onHistoryNextPage", [](Self& self) {
                         if (self.currentPage_ < self.lastPage_) self.turnTo(self.currentPage_ + 1);
                       });
  return c;
}

void HistoryTab::take(const event::ForgeHistory& page) {
  // A page of 0 is shown as 1. With the lower bound on the next line, an empty history reads as
  // page 1 of 1.
  currentPage_ = std::max<int>(page.page, 1);
  lastPage_ = std::max(page.lastPage - 1, 1);  // servers send one more than there are
  List rows;
  for (const auto& [createdAt, action, description] : page.entries) {
    // Fusion and transfer are tested before the upper bound, which leaves the conversions to it; a
    // number above it reads as Unknown.
    const char* label = action == kFusion              ? N_("Fusion")
                        : action == kTransfer          ? N_("Transfer")
                        : action <= kIncreaseDustLimit ? N_("Conversion")
                                                       : N_("Unknown");
    rows.emplace_back(
        Record{{"key", rows.size()},
               {"createdAt", formatHistoryDate(createdAt)},
               {"actionType", tr(label)},
               {"description", action <= kTransfer ? description.substr(0, description.find(' ')) : description}});
  }
  list_ = std::move(rows);
}

void HistoryTab::turnTo(int page) const {
  // Only asks for the page: currentPage_ and the rows stay until the answer reaches take().
  session().send(request::RequestForgeHistory{static_cast<std::uint16_t>(page)});
}

std::string formatHistoryDate(const Value& timestamp) {
  // A dash or colon marks text that is already formatted, such as "12:30", and it is returned as
  // it is.
  if (timestamp.text().find_first_of("-:") != std::string::npos) return timestamp.text();
  constexpr double kFarFuture = 1e11;
  const double seconds = toNumber(timestamp.asText()).value_or(0);
  // Casting NaN or a number beyond std::time_t is undefined, so both become 0 first. A time of 0,
  // which text that is no number also gives, ends as Unknown.
  const auto time = static_cast<std::time_t>(std::abs(seconds) < kFarFuture ? seconds : 0);
  // The result lies in a shared buffer that a later call may overwrite, so it is formatted at
  // once.
  const std::tm* local = time != 0 ? std::localtime(&time) : nullptr;
  // The limit of 1e11 seconds keeps the year at four digits, so 20 characters and the terminator
  // fit. If formatting fails, strftime() returns 0 and the text is Unknown.
  char text[32];
  return local && std::strftime(text, sizeof text, "%Y-%m-%d, %H:%M:%S", local) ? text : tr("Unknown");
}

}  // namespace qn::game_forge
