// Where the shops send a player who wants more coins.

#include "practice/routes.h"

namespace qn::practice {
namespace {

// Serves one fixed page at /coins. The text is a constant, so it can say where balances are kept
// but not what they are.
constexpr const char* kPage = R"(<!doctype html>
<title>Practice coins</title>
<h1>Practice coins</h1>
<p>Nothing is sold for real money here. The account "practice" begins with coins enough to try every kind of offer, and
can give some to the account "free" by sending them to Pip.</p>
<p>The balances are the columns "coins", "points" (those that can be transferred) and "points_second" of the table "accounts" in the world's file world.db.</p>
)";

class CoinPage : public Routes {
  void start() override {
    // Looks at neither the request nor the database, so a changed column name has to be changed in
    // kPage by hand.
    serve("/coins", [](const Request&) { return Reply{kPage, "text/html"}; });
  }
};

}  // namespace

ROUTES(coin_page, CoinPage)

}  // namespace qn::practice
