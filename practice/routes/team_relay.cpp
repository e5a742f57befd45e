// The relay over which the bots of a team talk: whatever a member of a channel says, all hear, he too. It asks for no
// login; the channel's name is the team's secret.

#include <deque>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/system/data.h"
#include "practice/routes.h"
#include "practice/web_socket_line.h"

namespace qn::practice {
namespace {

// Passes JSON messages between web socket lines that have joined the same channel. A line is
// admitted as a nameless member, "init" gives it a name and channel, and from then on its messages
// are numbered, remembered and sent to the whole channel. One timer pings all who have joined.
// Members, history and the counter of ids are shared by all channels, and only the channel's name
// keeps these apart.
constexpr std::int64_t kPingMs = 5000;
constexpr std::size_t kMostRemembered = 500;

class TeamRelay : public Routes {
 public:
  void destroy() override {
    cutAll();
    Routes::destroy();
  }

 private:
  struct Member {
    // Weak, because the line's own callback holds the member: a strong pointer back would keep
    // both alive for good.
    std::weak_ptr<WebSocketLine> line;
    std::string name, channel;  // empty until it has told them
    std::int64_t pingedAt = 0, ping = 0;

    void send(const Record& message) const {
      if (const auto open = line.lock()) open->send(jsonEncode(message));
    }
  };
  struct Said {
    // Kept beside the message, which does not name its channel, so that join() can choose from the
    // history.
    std::string channel;
    Record message;
  };

  void start() override {
    serve("/team", [this](const Request&) {
      return Reply{.becomesWebSocket = [this](const std::shared_ptr<WebSocketLine>& line) { admit(line); }};
    });
    offer("cutTeamRelay", [this] { cutAll(); });
    // Any text, to all members.
    offer("sayToTeams", [this](const std::string& text) {
      // Sent raw, without a number or a place in the history, and also to those who have not
      // joined.
      for (const auto& member : members_)
        if (const auto line = member->line.lock()) line->send(text);
    });
  }

  void admit(const std::shared_ptr<WebSocketLine>& line) {
    // Closed lines are swept out only here, so until the next one arrives every loop over members_
    // has to expect expired ones.
    std::erase_if(members_, [](const auto& member) { return member->line.expired(); });
    const auto member = members_.emplace_back(std::make_shared<Member>(Member{line}));
    line->received = [relay = Weak<TeamRelay>(this), member](const std::string& text) {
      relay->hear(*member, jsonDecode(text).record());
    };
    if (!pings_)
      pings_ = cycleEvent(
          this, [this] { pingAll(); }, kPingMs);
  }

  void hear(Member& member, const Record& said) {
    const std::string& type = said.get("type").text();
    if (type == "init") {
      join(member, said);
    } else if (type == "ping") {
      // The time from the last ping to this answer: sent at 1000 and answered at 1040 gives 40,
      // which the member is told with the next ping.
      member.ping = clockMillis() - member.pingedAt;
    } else if (type == "message" && !member.channel.empty()) {
      said.get("topic") == Value("list") ? list(member) : pass(member, said);
    }
  }

  void join(Member& member, const Record& init) {
    member.name = init.get("name").asText();
    member.channel = init.get("channel").asText();
    ping(member);
    // Lets one who lost his line catch up: with 7 he gets the remembered messages from 8 on,
    // except those under his own name. With 0 he gets none.
    const std::int64_t last = init.get("lastMessage").whole();
    for (const auto& [channel, message] : history_)
      if (last > 0 && message.get("id").whole() > last && channel == member.channel &&
          message.get("name").text() != member.name)
        member.send(message);
  }

  // Answers to "list" use up ids too, so a channel sees rising numbers with gaps.
  Record numbered(const Member& from, const Value& topic, const Value& content) {
    return {{"type", "message"}, {"id", ++lastId_}, {"name", from.name}, {"topic", topic}, {"message", content}};
  }

  void pass(const Member& from, const Record& said) {
    history_.push_back({from.channel, numbered(from, said.get("topic"), said.get("message"))});
    for (const auto& member : members_)
      if (member->channel == from.channel) member->send(history_.back().message);
    // Trimmed only after sending, which reads the newest entry. The 500 are for all channels
    // together, so a busy one pushes out the others' messages.
    if (history_.size() > kMostRemembered) history_.pop_front();
  }

  void list(const Member& asker) {
    List names;
    for (const auto& member : members_)
      if (member->channel == asker.channel && !member->line.expired()) names.push_back(member->name);
    asker.send(numbered(asker, "list", names));
  }

  static void ping(Member& member) {
    member.pingedAt = clockMillis();
    member.send({{"type", "ping"}, {"ping", member.ping}});
  }

  void pingAll() {
    for (const auto& member : members_)
      if (!member->channel.empty()) ping(*member);
  }

  void cutAll() {
    // Empties members_ before the first cut, so whatever a cut sets off does not disturb this
    // loop. History and ids stay, and those who return can catch up.
    for (const auto& member : std::exchange(members_, {}))
      if (const auto line = member->line.lock()) line->cut();
  }

  std::vector<std::shared_ptr<Member>> members_;
  std::deque<Said> history_;
  std::int64_t lastId_ = 0;
  Ref<Event> pings_;
};

}  // namespace

ROUTES(team_relay, TeamRelay)

}  // namespace qn::practice
