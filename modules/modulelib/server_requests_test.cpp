#include "modules/modulelib/server_requests.h"

#include "engine/protocol/messages/session.h"
#include "modules/module_test.h"

namespace qn {
namespace {

struct ServerRequestsTest : ModuleTest {
  ServerRequestsTest() { load({}); }
};

TEST_F(ServerRequestsTest, AreAwaitedForAsLongAsTheLineIsSilent) {
  play(1525);
  server(event::PingBack{});  // so that it answers pings at all
  ServerRequests requests;
  EXPECT_TRUE(requests.sendOnce(request::RequestChannelList{}));
  pass(20'000);
  EXPECT_FALSE(requests.sendOnce(request::RequestChannelList{}));
  for (int i = 0; i < 5; ++i) server(event::PingBack{});
  EXPECT_TRUE(requests.sendOnce(request::RequestChannelList{}));
}

TEST_F(ServerRequestsTest, WhatComesBeforeTheServerHasReadThemIsNoAnswer) {
  play(1525);
  server(event::PingBack{});
  ServerRequests requests;
  EXPECT_TRUE(requests.sendOnce(request::RequestChannelList{}));
  EXPECT_TRUE(requests.answered());  // to what the window has asked for when it opened
  pass(600);
  EXPECT_FALSE(requests.sendOnce(request::RequestChannelList{}));
  requests.windowClosed();
  EXPECT_FALSE(requests.answered());
  for (int i = 0; i < 5; ++i) server(event::PingBack{});
  EXPECT_TRUE(requests.sendOnce(request::RequestChannelList{}));
}

}  // namespace
}  // namespace qn
