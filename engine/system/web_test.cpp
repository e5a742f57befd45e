/*
 * Tests addresses directly, and requests, downloads and WebSockets through the signals of a Web
 * object. The servers are scripted by path: each gives a fixed answer, a redirect, silence or a
 * conversation. Requests make progress while a test turns the event loop, so a test starts one,
 * turns until a condition holds, then compares. Tests of things that must not happen go on turning
 * for a while and then check that nothing was added.
 */
#include "engine/system/web.h"

#include <gmock/gmock.h>

#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/websocket.hpp>
#include <filesystem>
#include <fstream>

#include "engine/system/archives.h"
#include "engine/system/data.h"
#include "engine/system/test_certificate.h"
#include "engine/system/test_folder.h"
#include "engine/system/test_server.h"
#include "engine/system/web_address.h"

namespace qn {
namespace {

using Socket = TestServer::Socket;
using Request = TestServer::Request;
namespace asio = boost::asio;
namespace fs = std::filesystem;

// The good cases cover spaces around the address, a scheme in capitals, a fragment that is
// dropped, a query without a path, and a bracketed host. The last one holds Windows-1252 bytes and
// a line break: \xf6 becomes UTF-8 first and then "%C3%B6", and the line break ends up as
// "%0D%0A".
TEST(WebAddress, IsTakenApart) {
  const struct {
    const char *text, *host, *port, *target;
  } cases[] = {
      {"http://example.org", "example.org", "80", "/"},
      {" HTTPS://example.org:8443/a?b=c#d ", "example.org", "8443", "/a?b=c"},
      {"ws://example.org?x", "example.org", "80", "/?x"},
      {"http://[::1]:81/", "::1", "81", "/"},
      {"http://a/Bj\xf6rn der\r\nB\xe4r", "a", "80", "/Bj%C3%B6rn%20der%0D%0AB%C3%A4r"},
  };
  for (const auto& c : cases) {
    const auto address = WebAddress::parse(c.text);
    ASSERT_TRUE(address) << c.text;
    EXPECT_EQ(address->host + " " + address->port + " " + address->target,
              std::string(c.host) + " " + c.port + " " + c.target);
  }
  // Each text fails at another point: no known scheme, an empty host, a port that is 0 or no
  // number, a space in the host, a bracket that never closes, or digits behind a bracket without a
  // colon.
  for (const char* text : {"", "example.org", "file:///etc/passwd", "http://", "http://:80/", "http://user:word@a/",
                           "http://a:0/", "http://a:port/", "http://a b/", "http://[::1", "http://[::1]80/"})
    EXPECT_FALSE(WebAddress::parse(text)) << text;
}

TEST(WebAddress, FollowsARedirect) {
  // The slash inside the query is there on purpose: "c" must still resolve against "/news/". Port
  // 81 shows that relative locations keep the port, while "//b/c" keeps nothing but the scheme.
  const auto from = WebAddress::parse("https://a:81/news/today?x=/y");
  const std::pair<const char*, const char*> cases[] = {{"http://b/c", "b /c"},
                                                       {"//b/c", "b /c"},
                                                       {"/c?u=http://d", "a:81 /c?u=http://d"},
                                                       {"c", "a:81 /news/c"},
                                                       {"?z", "a:81 /news/today?z"}};
  for (const auto& [location, expected] : cases) {
    const auto to = from->redirected(location);
    ASSERT_TRUE(to) << location;
    EXPECT_EQ(to->authority() + " " + to->target, expected);
  }
}

class WebTest : public WithFiles {
 protected:
  /// What comes back for a request that was started.
  HttpReply answerTo(int id) {
    std::optional<HttpReply> answer;
    const Ref<Slot> slot = connect(nullptr, web->answered, [&](int answered, const HttpReply& reply) {
      if (answered == id) answer = reply;
    });
    EXPECT_TRUE(turnUntil([&] { return answer.has_value(); }));
    slot->disconnect();
    return answer.value_or(HttpReply());
  }
  static std::string placeOf(const std::string& download) { return placeOfDownload(download); }

  Ref<Web> web = make<Web>();
};

TEST_F(WebTest, TellsHowARequestEnded) {
  // Promises 100 bytes and delivers 4. The reply is expected to carry both the error and the part
  // that came.
  const std::string half = "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf";
  TestServer server({{"/whole", TestServer::text("news")},
                     {"/chunked", TestServer::bytes("HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n"
                                                    "4\r\nnews\r\n0\r\n\r\n")},
                     {"/untilTheEnd", TestServer::bytes("HTTP/1.1 200 OK\r\n\r\nnews")},
                     {"/fault", TestServer::text("{}", "500 Internal Server Error")},
                     {"/half", TestServer::bytes(half)},
                     {"/broken", TestServer::bytes("no web server\r\n\r\n")},
                     {"/gone", TestServer::bytes("")},
                     {"/moved", TestServer::redirect("/whole")},
                     {"/circle", TestServer::redirect("/circle")},
                     {"/elsewhere", TestServer::redirect("file:///etc/passwd")}});
  // An empty `error` means that the reply must report none; any other only has to occur within the
  // reported text. The body is compared in both cases, so an error page such as "no such page" has
  // to reach the caller too.
  const struct {
    std::string url;
    const char *error, *body;
  } cases[] = {
      {server.url("/whole"), "", "news"},
      {server.url("/chunked"), "", "news"},
      {server.url("/untilTheEnd"), "", "news"},
      {server.url("/moved"), "", "news"},
      {server.url("/missing"), "404", "no such page"},
      {server.url("/fault"), "500", "{}"},
      {server.url("/half"), "partial", "half"},
      {server.url("/broken"), "bad version", ""},
      {server.url("/gone"), "end of stream", ""},
      {server.url("/circle"), "too often", ""},
      {server.url("/elsewhere"), "no web address", ""},
      {"http://127.0.0.1:1/", "refused", ""},
      {"http://no-such-name.invalid/", "resolve error", ""},
      {"nonsense", "not a web address", ""},
  };
  for (const auto& c : cases) {
    const HttpReply answer = answerTo(web->get(c.url, {5}));
    if (*c.error)
      EXPECT_THAT(answer.error, testing::HasSubstr(c.error)) << c.url;
    else
      EXPECT_EQ(answer.error, "") << c.url;
    EXPECT_EQ(answer.content, c.body) << c.url;
  }
  // Some services claim a wrong length; their callers ask not to be told.
  EXPECT_EQ(answerTo(web->post(server.url("/half"), "", {5}, true, false)).error, "");
}

TEST_F(WebTest, SaysWhatItWasGiven) {
  // Answers with the method, three headers and the body, separated by spaces. A missing header
  // leaves its place empty, which is why a GET reads "GET  Tester 7 " with two spaces.
  const auto repeat = [](Socket& socket, const Request& request) {
    std::string said = std::string(request.method_string()) + " " + std::string(request["Content-Type"]) + " " +
                       std::string(request["User-Agent"]) + " " + std::string(request["X-Key"]) + " " + request.body();
    TestServer::text(said)(socket, request);
  };
  TestServer server({{"/", repeat},
                     {"/see", TestServer::redirect("/", "303 See Other")},
                     {"/again", TestServer::redirect("/", "307 Temporary Redirect")}});
  web->addHeader("User-Agent", "Tester");
  web->addHeader("X-Key", "7");
  // Sent as it is, the line break in this value would begin a header line of its own. The answers
  // below must keep showing 7 for X-Key.
  web->addHeader("X-Bad", "a\r\nX-Key: 8");
  // Zero bytes show that the body is carried by its length and does not end at the first zero, as
  // a C string would.
  const std::string body(300'000, '\0');
  EXPECT_EQ(answerTo(web->get(server.url("/"), {5})).content, "GET  Tester 7 ");
  EXPECT_EQ(answerTo(web->post(server.url("/"), body, {5}, true)).content, "POST application/json Tester 7 " + body);
  // 307 repeats the request with its method, type and body. 303 asks for the result by GET, so in
  // the next line the body and its type are gone.
  EXPECT_EQ(answerTo(web->post(server.url("/again"), "b", {5}, false)).content, "POST text/plain Tester 7 b");
  EXPECT_EQ(answerTo(web->post(server.url("/see"), "b", {5}, false)).content, "GET  Tester 7 ");
}

TEST_F(WebTest, TakesInterimAnswersAndLongHeaders) {
  // The first server sends two interim answers, 100 and 103, ahead of the real one, and only the
  // body of the last may come back. The second sends a header line of more than 20,000 characters.
  TestServer server(
      {{"/hints", TestServer::bytes("HTTP/1.1 100 Continue\r\n\r\nHTTP/1.1 103 Early Hints\r\nLink: </a>\r\n\r\n"
                                    "HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nreal")},
       {"/long", TestServer::text("real", "200 OK", "Set-Cookie: " + std::string(20'000, 'a') + "\r\n")}});
  for (const char* path : {"/hints", "/long"}) {
    const auto answer = answerTo(web->get(server.url(path), {5}));
    EXPECT_EQ(answer.error + answer.content, "real") << path;
  }
}

// No request here gets a reply from the server, so `answers` counts only what the client reports
// by itself. The single one expected is the time-out of the request with {1, true}. The others
// connect within their second and then wait until they are cancelled, which must not be reported.
TEST_F(WebTest, StopsWaiting) {
  TestServer server({{"/", TestServer::silence}});
  int answers = 0;
  connect(nullptr, web->answered, [&] { ++answers; });
  const int patient = web->get(server.url("/"), {1});  // the time-out covers connecting only
  const int cancelled = web->get(server.url("/"), {1});
  const int early = web->get(server.url("/"), {1});
  EXPECT_TRUE(web->cancel(early));
  EXPECT_THAT(answerTo(web->get(server.url("/"), {1, true})).error, testing::HasSubstr("timeout"));
  EXPECT_TRUE(web->cancel(cancelled));
  // Cancelling works once: an id that has been cancelled, or was never given out, returns false.
  EXPECT_FALSE(web->cancel(cancelled));
  EXPECT_FALSE(web->cancel(12345));
  // The condition never holds, so this only lets the loop turn up to its limit and gives a stray
  // answer time to show up.
  turnUntil([] { return false; }, 100);
  EXPECT_EQ(answers, 1);
  EXPECT_TRUE(web->cancel(patient));
  web->get(server.url("/"), {1});
  web = nullptr;  // the program may end at any time
  turnUntil([] { return false; }, 50);
  EXPECT_EQ(answers, 1);
}

TEST_F(WebTest, ALargeDownloadHoldsUpNobody) {
  // 3000 pieces of 100,000 bytes make the 300,000,000 of the Content-Length below. The three
  // numbers have to change together, along with the file size checked at the end.
  constexpr std::size_t kPieces = 3000;
  const std::string piece(100'000, 'x');
  TestServer server({{"/", [&](Socket& socket, const Request&) {
                        TestServer::say(socket, "HTTP/1.1 200 OK\r\nContent-Length: 300000000\r\n\r\n");
                        // `say` returns false once the client has gone, which ends the loop early
                        // when the test fails.
                        for (std::size_t i = 0; i < kPieces && TestServer::say(socket, piece); ++i) {
                        }
                      }}});
  std::vector<int> percents;
  connect(nullptr, web->downloadProgress, [&](int, int percent, int speed) {
    percents.push_back(percent);
    EXPECT_GT(speed, 0);
    EXPECT_FALSE(fs::exists(placeOf("sub/large")));  // it comes whole or not at all
  });
  HttpReply reply;
  connect(nullptr, web->answered, [&](int, const HttpReply& arrived) { reply = arrived; });
  web->download(server.url("/"), "sub//large", {5});
  int turns = 0;
  // Turned by hand to count the turns. More than 100 of them show that the transfer was spread out
  // and other work could run in between. The loop ends only when a reply brings a content or an
  // error.
  for (; reply.content.empty() && reply.error.empty(); ++turns) EventLoop::the().turn();
  EXPECT_GT(turns, 100);
  EXPECT_EQ(reply.error, "");
  // The doubled slash of "sub//large" is gone from the name that is reported.
  EXPECT_EQ(reply.content, "sub/large");
  EXPECT_EQ(fs::file_size(placeOf("sub/large")), 300'000'000u);
  EXPECT_EQ(reply.checksum, files.sha256Of("/downloads/sub/large"));
  // Percentages may repeat but not fall. The last line needs at least one report, and the final
  // one has to be 100.
  EXPECT_TRUE(std::ranges::is_sorted(percents));
  EXPECT_EQ(percents.back(), 100);
}

TEST_F(WebTest, AnAnswerWithoutEndIsCutOff) {
  const std::string piece(1'000'000, 'x');
  TestServer server({{"/", [&](Socket& socket, const Request&) {
                        TestServer::say(socket, "HTTP/1.1 200 OK\r\n\r\n");
                        // There is no Content-Length, so only the client can end this. The server
                        // writes until `say` fails because the connection was dropped.
                        while (TestServer::say(socket, piece)) {
                        }
                      }}});
  EXPECT_EQ(answerTo(web->get(server.url("/"), {5})).error, "the answer is too long");
}

TEST_F(WebTest, ADownloadKeepsToItsFolder) {
  ASSERT_TRUE(files.setWriteFolderAt(files.writeFolder() + "home"));  // in which this client has just started
  // One file bears the name that is downloaded below and has to be replaced. The other looks like
  // the rest of an interrupted download and has to be gone after a new one.
  for (const char* ofOlderClients : {"/downloads/Bj\xf6rn.txt", "/downloads/cut off.1.part"})
    files.write(ofOlderClients, "old");
  TestServer server({{"/", TestServer::text("new")},
                     {"/half", TestServer::bytes("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf")}});
  // These names climb out of the folder, directly or by way of a subfolder, use a backslash or a
  // drive, or name no file at all. Each must be refused with the same error.
  for (const char* name : {"../config.qnml", "a/../../b", "..\\b", "", "/", "C:\\b"})
    EXPECT_THAT(answerTo(web->download(server.url("/"), name, {5})).error, testing::HasSubstr("not a file name"))
        << name;
  EXPECT_EQ(answerTo(web->download(server.url("/"), "Bj\xf6rn.txt", {5})).error, "");
  EXPECT_EQ(files.read("/downloads/Bj\xf6rn.txt"), "new");
  EXPECT_FALSE(files.exists("/downloads/cut off.1.part"));

  // A failure leaves the old file, and nothing beside it.
  for (const char* path : {"/half", "/missing"})
    EXPECT_NE(answerTo(web->download(server.url(path), "Bj\xf6rn.txt", {5})).error, "");
  EXPECT_EQ(files.read("/downloads/Bj\xf6rn.txt"), "new");
  // Counts the entries of the download folder. One means that only the finished file is left,
  // without remains of the two failed attempts.
  EXPECT_EQ(std::distance(fs::directory_iterator(placeOf("")), {}), 1);
}

/// Talks as a WebSocket; "bye" makes it cut the connection.
void echo(Socket& socket, const Request& request) {
  boost::beast::websocket::stream<Socket&> stream(socket);
  boost::system::error_code error;
  // The server has read the upgrade request already, so it is passed in instead of being read from
  // the socket again.
  stream.accept(request, error);
  while (!error) {
    boost::beast::flat_buffer buffer;
    stream.read(buffer, error);
    const std::string text = boost::beast::buffers_to_string(buffer.data());
    // Returning without a closing handshake is what the client has to see as a failure.
    if (error || text == "bye") return;
    // The mark tells an echo from the text that was sent.
    stream.write(asio::buffer(text + "!"), error);
  }
}

// Writes each WebSocket signal into `log` as a word, so that one string comparison checks both
// what happened and in which order. A failed name lookup is told apart by the "resolve error" that
// webFaultOf puts in front of its message.
class WebSocketTest : public WebTest {
 protected:
  WebSocketTest() {
    connect(nullptr, web->webSocketOpened, [this] { log += "open "; });
    connect(nullptr, web->webSocketMessage, [this](int, const std::string& text) { log += text + " "; });
    connect(nullptr, web->webSocketFailed, [this](int, const std::string& error) {
      log += error.find("resolve error") != error.npos ? "unknown " : "failed ";
    });
    connect(nullptr, web->webSocketClosed, [this] { log += "closed "; });
  }
  // Waits until the log is long enough, then a little longer, so that a surplus event spoils the
  // comparison. Clearing the log lets a test check several connections in turn.
  void expectLog(const std::string& expected) {
    turnUntil([&] { return log.size() >= expected.size(); });
    turnUntil([] { return false; }, 30);
    EXPECT_EQ(log, expected);
    log.clear();
  }
  TestServer server{{{"/", echo}, {"/silence", TestServer::silence}}};
  std::string log;
};

TEST_F(WebSocketTest, ClosesFromItsOwnHandler) {
  int id = 0;
  // `id` is captured by reference because it gets its value only below. The second close and the
  // text after it must have no effect. "three" and "last" are queued before the close, but their
  // echoes come after it and are not handed over.
  connect(nullptr, web->webSocketMessage, [&](const std::string& text) {
    if (text != "two!") return;
    web->webSocketSend(id, "last");
    web->webSocketClose(id);
    web->webSocketClose(id);
    web->webSocketSend(id, "too late");
  });
  id = web->webSocket(server.url("/", "ws"), 5);
  // \xe9 is Windows-1252 and comes back in that form. The two bytes of the Cyrillic letter have no
  // place there and come back as UTF-8.
  for (const char* text : {"one", "caf\xe9", "\xd0\x96", "two", "three"})
    web->webSocketSend(id, text);  // kept until it is open
  expectLog("open one! caf\xe9! \xd0\x96! two! closed ");
}

// Covers a cut connection, an unknown host, a handshake that times out and one that is refused.
// Each must log its failure first and "closed" after it. The last socket is closed by its owner
// before it opens, so it logs neither "open" nor a failure.
TEST_F(WebSocketTest, ClosesAfterEveryFailure) {
  const int cut = web->webSocket(server.url("/", "ws"), 5);
  web->webSocketSend(cut, "bye");
  expectLog("open failed closed ");
  web->webSocket("ws://no-such-name.invalid/", 5);
  expectLog("unknown closed ");
  web->webSocket(server.url("/silence", "ws"), 1);
  expectLog("failed closed ");
  web->webSocket(server.url("/missing", "ws"), 1);
  expectLog("failed closed ");
  web->webSocketClose(web->webSocket(server.url("/silence", "ws"), 5));
  expectLog("closed ");
}

// Cancelling differs from closing: after the first message neither the second echo nor "closed"
// may be logged. The handler cancels the very socket that is calling it.
TEST_F(WebSocketTest, IsSilentOnceCancelled) {
  int id = 0;
  connect(nullptr, web->webSocketMessage, [&] { web->cancel(id); });
  id = web->webSocket(server.url("/", "ws"), 5);
  web->webSocketSend(id, "one");
  web->webSocketSend(id, "two");
  expectLog("open one! ");
}

TEST_F(WebTest, TrustsOnlyTheServerThatWasMeant) {
  const Certificate known, unknown;
  // Has to come before the first https request of the process, since trustedServers reads the
  // certificates only once.
  known.trust(files.writeFolder() + "trusted.pem");

  asio::io_context context;
  // Port 0 lets the system choose a free one, which is read back for the addresses below.
  asio::ip::tcp::acceptor acceptor(context, {asio::ip::make_address("127.0.0.1"), 0});
  const std::string port = std::to_string(acceptor.local_endpoint().port());
  std::thread server([&] {
    // The order matches the three requests below: the known certificate under its own name, the
    // same one under a number it does not cover, then an unknown one under the right name. Only
    // the first may succeed.
    for (const Certificate* certificate : {&known, &known, &unknown}) certificate->answer(acceptor, "news");
  });
  EXPECT_EQ(answerTo(web->get("https://localhost:" + port, {5})).content, "news");
  EXPECT_THAT(answerTo(web->get("https://127.0.0.1:" + port, {5})).error,
              testing::HasSubstr("certificate verify failed"));
  EXPECT_THAT(answerTo(web->get("https://localhost:" + port, {5})).error,
              testing::HasSubstr("certificate verify failed"));
  // The thread refers to the acceptor and the certificates, so it has to end before they are
  // destroyed.
  server.join();
}

}  // namespace
}  // namespace qn
