/*
 * Checks the two conditions that hold a payment open, each while the other is already met, and
 * that the end of a game closes it.
 */
#include "modules/modulelib/payments.h"

#include "engine/protocol/messages/session.h"
#include "modules/module_test.h"

namespace qn {
namespace {

struct PaymentsTest : ModuleTest {
  PaymentsTest() {
    load({});
    play(1525);
    server(event::PingBack{});  // so that it answers pings at all
  }
  static void answer() {
    for (int i = 0; i < 5; ++i) server(event::PingBack{});
  }
};

TEST_F(PaymentsTest, NothingElseIsPaidForUntilTheServerHasAnswered) {
  std::string told;
  connect(owner.get(), payments().changed, [&] { told += payments().isOpen() ? "open " : "closed "; });
  EXPECT_TRUE(payments().send(request::RequestChannelList{}));
  // Far more than the 500 ms of a double click, so only the missing answer still refuses the
  // second payment.
  pass(20'000);
  EXPECT_FALSE(payments().send(request::RequestChannelList{}));
  answer();
  EXPECT_EQ(told, "open closed ");
  EXPECT_TRUE(payments().send(request::RequestChannelList{}));
  session().forceLogout();
  EXPECT_FALSE(payments().isOpen());
}

TEST_F(PaymentsTest, ADoubleClickPaysOnce) {
  EXPECT_TRUE(payments().send(request::RequestChannelList{}));
  answer();
  pass(400);
  EXPECT_FALSE(payments().send(request::RequestChannelList{}));
  // 400 and 100 make the full 500 ms, at which the timer runs out.
  pass(100);
  EXPECT_TRUE(payments().send(request::RequestChannelList{}));
}

}  // namespace
}  // namespace qn
