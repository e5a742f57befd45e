// Players report to the game masters, of whom one takes the report and talks with the reporter.

#include "practice/topics/report_queue.h"

#include "engine/protocol/messages/dialogs.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

// Carries a report from a player to the game masters, and then the talk between him and the one
// who takes it. An entry in reports_ first waits without a master and gets one through onProcess;
// say opens entries and passes on the lines of both sides. Readers of the channel see the waiting
// reports and are told when one goes. Closing, cancelling and logging out end in forget, so an
// entry does not outlast its reporter's session.
struct Report {
  Weak<Player> reporter;
  std::string text;
  Weak<Player> master = {};  // none: it waits
};

struct Duty {
  bool readsReports = false;
};

class ReportQueue : public Topic {
  void start() override {
    claim(&ReportQueue::onJoin);
    hear(&ReportQueue::onLeave);
    hear(&ReportQueue::onProcess);
    hear(&ReportQueue::onClose);
    hear(&ReportQueue::onCancel);
    game().saying.add([this](Player& player, const Words& words) { return say(player, words); });
  }

  // A client that comes back has no tabs.
  void login(Player& player) override { logout(player); }
  // Withdraws his own report and closes those he has taken. He stops being a reader first, and so
  // gets none of the removal notices.
  void logout(Player& player) override {
    player.state<Duty>().readsReports = false;
    onCancel(player, {});
    // The loop goes over a copy, since close erases from reports_.
    for (const Report& report : std::vector(reports_))
      if (report.master.get() == &player) close(report.reporter->name());
  }

  bool onJoin(Player& player, const request::JoinChannel& request) {
    if (request.channelId != kReportsChannel) return false;
    requireGameMaster(player);
    player.send(event::RuleViolationChannel{kReportsChannel});
    player.state<Duty>().readsReports = true;
    for (const Report& report : reports_) {
      if (report.master) continue;
      player.send(event::RuleViolationRemove{report.reporter->name()});  // his tab may show it already
      player.send(lineOf(report));
    }
    return true;
  }

  void onLeave(Player& player, const request::LeaveChannel& request) {
    if (request.channelId == kReportsChannel) player.state<Duty>().readsReports = false;
  }

  void onProcess(Player& player, const request::OpenRuleViolation& request) {
    requireGameMaster(player);
    Report* report = reportOf(request.reporter);
    if (!report || report->master) throw Refusal("This report no longer waits.");
    report->master = &player;
    // A taken report leaves the waiting list of all readers, its new master included if he is one.
    tellReaders(event::RuleViolationRemove{report->reporter->name()});
  }

  void onClose(Player& player, const request::CloseRuleViolation& request) {
    requireGameMaster(player);
    const Report* report = reportOf(request.reporter);
    // A waiting report can be closed by any game master, a taken one by its own master. Other
    // requests are dropped without a word.
    if (report && (!report->master || report->master.get() == &player)) close(report->reporter->name());
  }

  void onCancel(Player& player, const request::CancelRuleViolation&) {
    const Report* report = reportOf(player.name());
    if (!report) return;
    // Sent before forget, which erases the entry that report points to.
    if (report->master) report->master->send(event::RuleViolationCancel{player.name()});
    forget(player.name());
  }

  bool say(Player& player, const Words& words) {
    const event::Talk talk{player.name(), player.level(), words.mode, words.text, 0, {}};
    if (words.mode == MessageMode::RVRChannel) {
      // One report per player, since the lookups go by his name.
      if (reportOf(player.name())) throw Refusal("You have reported something already.");
      tellReaders(lineOf(reports_.emplace_back(Report{&player, words.text})));
    } else if (words.mode == MessageMode::RVRAnswer) {
      const Report* report = reportOf(words.receiver);
      // The master is null while a report waits, so it must be taken before it can be answered.
      if (!report || report->master.get() != &player) throw Refusal("You have not taken this report.");
      report->reporter->send(talk);
    } else if (words.mode == MessageMode::RVRContinue) {
      const Report* report = reportOf(player.name());
      if (!report || !report->master) throw Refusal("No gamemaster has taken your report.");
      report->master->send(talk);
    } else {
      return false;
    }
    return true;
  }

  // The reporter must have an entry, as the result of reportOf is used unchecked.
  void close(const std::string& reporter) {
    reportOf(reporter)->reporter->send(event::RuleViolationLock{});
    forget(reporter);
  }
  void forget(const std::string& reporter) {
    tellReaders(event::RuleViolationRemove{reporter});
    std::erase_if(reports_, [&](const Report& report) { return report.reporter->name() == reporter; });
  }

  template <class T>
  void tellReaders(const T& message) {
    for (const Ref<Player>& player : game().players())
      if (player->state<Duty>().readsReports) player->send(message);
  }
  static event::Talk lineOf(const Report& report) {
    return {
        report.reporter->name(), report.reporter->level(), MessageMode::RVRChannel, report.text, kReportsChannel, {}};
  }
  // Null if he has no report. The pointer leads into reports_ and holds until the vector next
  // changes.
  Report* reportOf(std::string_view reporter) {
    for (Report& report : reports_)
      if (equalsIgnoringCase(report.reporter->name(), reporter)) return &report;
    return nullptr;
  }

  std::vector<Report> reports_;  // oldest first
};

}  // namespace

TOPIC(report_queue, ReportQueue)

}  // namespace qn::practice
