#include "modules/modulelib/server_requests.h"

#include "engine/protocol/messages/session.h"
#include "modules/module_test.h"

namespace qn {
namespace {

struct ServerRequestsTest : ModuleTest {
  ServerRequestsTest() { load({}); }
};

TEST_F(ServerRequestsTest, AnAnswerAfterItWasClosedDoesNotOpenTheWindow) {
  play(1525);
  server(event::PingBack{});  // so that it answers pings at all
  ServerRequests requests;
  requests.send(request::RequestChannelList{});
  EXPECT_TRUE(requests.answered());
  requests.send(request::RequestChannelList{});
  requests.windowClosed();
  EXPECT_FALSE(requests.answered());
  for (int i = 0; i < 5; ++i) server(event::PingBack{});
  EXPECT_TRUE(requests.answered());  // the server has opened it
}

}  // namespace
}  // namespace qn
