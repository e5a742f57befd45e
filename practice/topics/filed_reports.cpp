// Violations that game masters file, and bug reports of anybody, go into the world's file "reports.txt".

#include "engine/base/clock.h"
#include "engine/protocol/messages/dialogs.h"
#include "engine/system/data.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

constexpr const char* kFile = "reports.txt";
// Four mebibytes, measured before the new line is added, so the file may end a little above it.
constexpr std::size_t kLargestFile = 4 << 20;
// Reasons count from 1 and fall into three groups: 1 to 4, 5 to 10 and 11 to 21.
constexpr std::uint8_t kReasons = 21, kLastAboutNames = 4, kLastAboutStatements = 10;

/// Bit n allows action n.
std::uint8_t actionsFor(std::uint8_t reason) {
  // No bit is set for an unknown reason, so onViolation() refuses every action for it.
  if (reason < 1 || reason > kReasons) return 0;
  return reason <= kLastAboutNames ? 0b0101011 : reason <= kLastAboutStatements ? 0b1010101 : 0b0010101;
}

class FiledReports : public Topic {
  void start() override {
    hear(&FiledReports::onViolation);
    hear(&FiledReports::onBug);
    offer("filedReports", [this] { return game().folder().read(kFile).value_or(""); });
  }

  void login(Player& player) override {
    if (!player.isGameMaster()) return;
    event::GmActions allowed;
    for (std::uint8_t reason = 1; reason <= kReasons; ++reason) allowed.actions.push_back({reason, actionsFor(reason)});
    player.send(allowed);
  }

  void onViolation(Player& player, const request::ReportRuleViolation& report) {
    if (!player.isGameMaster()) throw Refusal("Only game masters may do that.");
    // The bound is tested first, so the shift stays within the eight bits. Reason 3 with action 2
    // finds bit 2 of 0b0101011 unset and is refused.
    if (report.action > 7 || !(actionsFor(report.reason) >> report.action & 1))
      throw Refusal("That action does not fit the reason.");
    file(player, "violation", toValue(report));
    player.tell(MessageMode::Status, "Your report is filed.");
  }

  void onBug(Player& player, const request::ReportBug& report) { file(player, "bug", report.text); }

  /// A line of JSON each.
  void file(const Player& player, const char* kind, const Value& report) {
    const std::string before = game().folder().read(kFile).value_or("");
    // JSON escapes line breaks within the text, so each report stays on one line.
    const std::string line = jsonEncode(Record{{"time", unixTime()}, {"by", player.name()}, {kind, report}});
    // The whole file is written anew with the line at its end; a missing one counts as empty.
    if (before.size() > kLargestFile || !game().folder().write(kFile, before + line + "\n"))
      throw Refusal("Your report could not be filed.");
  }
};

}  // namespace

TOPIC(filed_reports, FiledReports)

}  // namespace qn::practice
