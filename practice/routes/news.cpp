// The compendium's news and its help page.

#include "practice/routes/news.h"

#include "engine/system/data.h"
#include "practice/routes.h"

namespace qn::practice {
namespace {

// Serves the help page at /help and builds the news document, which the status service sends. The
// two share no state: newsDocument() reads the client's own guide anew at each call, puts two
// entries before its own and moves its date on.
constexpr const char* kHelpPage = R"(<!doctype html>
<title>Help</title>
<h2>Where to find help</h2>
<p>You are playing in the practice world, which runs on your own machine.</p>
<ul><li>The file README.md says how to start it, and what it does not do.</li>
<li>The terminal (Ctrl+T) shows the client's log.</li></ul>
)";

// What a hostile service might send.
constexpr const char* kHostile =
    "<p onclick='hasRun = true' *text='self:hide()'>None of this runs: {{self:hide()}} &#123;&#123;self:hide()}} "
    "&lbrace;&lbrace;self:hide()}}</p><scr<!-- -->ipt>hasRun = true</script><Button text=x>"
    "<div style='background-image: url(/images/clienticon); height: 40px'></div><img src=/images/clienticon>"
    "<script>hasRun = true";

class News : public Routes {
  void start() override {
    serve("/help", [](const Request&) { return Reply{kHelpPage, "text/html"}; });
  }
};

}  // namespace

Record newsDocument(const Server& server, const std::string& webAddress) {
  // A file that cannot be read counts as an empty record.
  const Value guide = jsonDecode(server.sources().read("modules/game_compendium/compendium.json").value_or("{}"));
  List entries = guide.record().get("gamenews").list();
  const auto add = [&](const char* category, const char* headline, const std::string& message) {
    // Inserts at the front, so the entry added last is shown first: the fair, then the stranger,
    // then the guide's own.
    entries.insert(entries.begin(),
                   Record{{"type", "REGULAR"}, {"category", category}, {"headline", headline}, {"message", message}});
  };
  // Passed as it is, not through fmt::format, which would turn its doubled braces into single
  // ones.
  add("PVP-ARENA", "A stranger writes", kHostile);
  add("MAJOR UPDATES", "The fair is coming",
      fmt::format(
          "<img src='{0}/store/home/mounts.png' width=520 height=150><p>Traders from afar put up their stalls at "
          "the well, and bring new mounts. <a href='{0}/'>Read more</a> on the town's page.</p>",
          webAddress));
  // One day later than the guide's own date, so that this document counts as the newer one.
  return {{"maxeditdate", guide.record().get("lastupdatetimestamp").whole() + 86'400},
          {"gamenews", std::move(entries)}};
}

ROUTES(news, News)

}  // namespace qn::practice
