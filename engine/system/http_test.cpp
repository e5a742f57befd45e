/*
 * Runs Http and loginByHttp against a small local TestServer whose pages are canned answers or
 * functions that write to the socket themselves. A request only starts work; its callback comes
 * while turnUntil lets the loop run, and stores what it got in locals of the test. These are
 * mostly captured by reference, so a test waits for its answers before it ends. Owners of requests
 * are played by plain Objects, made current with CodeOwnerScope.
 */
#include "engine/system/http.h"

#include <gmock/gmock.h>

#include <boost/beast/websocket.hpp>

#include "engine/system/data.h"
#include "engine/system/http_login.h"
#include "engine/system/test_folder.h"
#include "engine/system/test_server.h"

namespace qn {
namespace {

using Socket = TestServer::Socket;
using Request = TestServer::Request;

/// Answers with what was asked, as "type: body".
void repeat(Socket& socket, const Request& request) {
  // TestServer::text gives a page, which is called at once for this one request.
  TestServer::text(std::string(request["Content-Type"]) + ": " + request.body())(socket, request);
}

class HttpTest : public WithFiles {
 protected:
  // Made anew for each test, so that cached images and the numbers in their file names do not
  // carry over: the first download is number 1000 in each test.
  Ref<Http> http = make<Http>();
};

TEST_F(HttpTest, ReadsJson) {
  // Longer than the 100 characters that an error quotes, so that the cut is seen as well.
  const std::string noise(300, 'x');
  TestServer server({{"/record", TestServer::text(R"({"name": "Bj\u00f6rn", "level": 8})")},
                     {"/empty", TestServer::text("")},
                     {"/null", TestServer::text("null")},
                     {"/noise", TestServer::text(noise)}});
  const struct {
    const char* path;
    Value content;
    const char* error;
  } cases[] = {{"/record", Record{{"name", "Bj\xf6rn"}, {"level", 8}}, ""},
               {"/empty", {}, ""},
               {"/null", {}, ""},
               {"/missing", "no such page", "404 Not Found"}};
  int answers = 0;
  // All requests are under way before the first answer is looked at. Here c refers to an entry of
  // the array and not to a copy, so the callbacks may use it after the loop has moved on.
  for (const auto& c : cases)
    http->getJSON(server.url(c.path), [&](const Value& content, const HttpError& error) {
      ++answers;
      EXPECT_EQ(content, c.content) << c.path;
      EXPECT_EQ(error, *c.error ? HttpError(c.error) : std::nullopt) << c.path;
    });
  // On a body that does not parse, the value holds the parser's reason, and the error joins that
  // reason with the beginning of the body.
  http->getJSON(server.url("/noise"), [&](const Value& reason, const HttpError& error) {
    ++answers;
    EXPECT_EQ(error, "JSON ERROR: " + reason.text() + " (" + noise.substr(0, 100) + ")");
  });
  // Four from the table and one for the noise.
  EXPECT_TRUE(turnUntil([&] { return answers == 5; }));
}

TEST_F(HttpTest, SendsTextsAsTheyAreAndTheRestAsJson) {
  TestServer server({{"/", repeat}});
  std::vector<std::string> said;
  const auto take = [&](const std::string& body, const HttpError&) { said.push_back(body); };
  // Copies the present count and waits until there is one more. Sending the next request only then
  // keeps the order of the answers fixed.
  const auto next = [&] { return turnUntil([&, count = said.size()] { return said.size() > count; }); };
  http->post(server.url("/"), "{text}", take);
  next();
  http->post(server.url("/"), Record{{"a", 1}}, take);
  next();
  // A text is sent unchanged here too, only under another content type. The server's echo is no
  // JSON, so the error quotes it, and this shows what was sent.
  http->postJSON(server.url("/"), "PK\1\2", [&](const Value&, const HttpError& error) { said.push_back(*error); });
  next();
  EXPECT_THAT(said, testing::ElementsAre("text/plain: {text}", "application/json: {\"a\":1}",
                                         testing::HasSubstr("(application/json: PK\1\2)")));
}

TEST_F(HttpTest, FetchesAnImageOnce) {
  TestServer server({{"/a.png", TestServer::text("picture")}});
  std::vector<std::string> paths;
  const auto take = [&](const std::string& path, const HttpError& error) { paths.push_back(error ? "-" : path); };
  // The result is true when a download begins. This one fails but has used up number 1000, which
  // is why the picture below is stored as 1001.
  EXPECT_TRUE(http->downloadImage(server.url("/none.png"), take));
  turnUntil([&] { return paths.size() == 1; });
  EXPECT_TRUE(http->downloadImage(server.url("/a.png"), take));
  turnUntil([&] { return paths.size() == 2; });
  // The picture is already there: nothing is started, and the callback has run before the call
  // returns, as there is no turn of the loop before the paths are compared.
  EXPECT_FALSE(http->downloadImage(server.url("/a.png"), take));
  EXPECT_THAT(paths, testing::ElementsAre("-", "/downloads/autoimage_1001.png", "/downloads/autoimage_1001.png"));
  EXPECT_EQ(files.read(paths.back()), "picture");
}

TEST_F(HttpTest, ARunHasRoomForHundredsOfSmallImages) {
  std::map<std::string, TestServer::Page> pages;
  for (int i = 0; i < 300; ++i) pages["/" + std::to_string(i)] = TestServer::text("picture");
  TestServer server(pages, TestServer::Visits::InTurn);
  int count = 0;
  HttpError failure;
  for (const auto& [path, page] : pages) {
    http->downloadImage(server.url(path), [&](const std::string&, const HttpError& error) {
      ++count;
      if (error) failure = error;
    });
    // The count is copied after the request was made, so an answer given within the call would not
    // do: each image has to come over the network. ASSERT stops at the first that fails to come
    // instead of waiting for all the rest.
    ASSERT_TRUE(turnUntil([&, before = count] { return count > before; }));
  }
  EXPECT_EQ(failure, std::nullopt);
}

TEST_F(HttpTest, AllWhoWaitForAnImageGetTheSameFile) {
  TestServer server({{"/a.png", TestServer::text("picture")}});
  std::vector<std::string> paths;
  const auto take = [&](const std::string& path, const HttpError&) { paths.push_back(path); };
  const auto module = make<Object>();
  {
    // The first request belongs to the module, the three after the block do not.
    const CodeOwnerScope running(module.get());
    http->downloadImage(server.url("/a.png"), take);
  }
  // Whoever joins a download under way gets an id of its own, which cancels only that one wait. Of
  // four who asked, one ends with its module and one is cancelled, so two paths are expected, both
  // of the same file.
  const auto cancelled = http->downloadImage(server.url("/a.png"), take);
  http->downloadImage(server.url("/a.png"), take);
  http->downloadImage(server.url("/a.png"), take);
  module->destroy();  // it asked first, and the others still wait
  EXPECT_TRUE(http->cancel(*cancelled));
  turnUntil([&] { return paths.size() == 2; });
  EXPECT_THAT(paths, testing::ElementsAre("/downloads/autoimage_1000.png", "/downloads/autoimage_1000.png"));
}

TEST_F(HttpTest, AnImageWithoutEndIsCutOff) {
  const std::string piece(1'000'000, 'x');
  // Without a Content-Length the client cannot refuse the answer beforehand and has to count what
  // arrives. The loop ends when say fails, which is once the client has hung up.
  TestServer server({{"/a.png", [&](Socket& socket, const Request&) {
                        TestServer::say(socket, "HTTP/1.1 200 OK\r\n\r\n");
                        while (TestServer::say(socket, piece)) {
                        }
                      }}});
  HttpError failure;
  http->downloadImage(server.url("/a.png"), [&](const std::string&, const HttpError& error) { failure = error; });
  turnUntil([&] { return failure.has_value(); });
  EXPECT_EQ(failure, "the answer is too long");
}

TEST_F(HttpTest, ACallbackEndsWithWhoGaveIt) {
  TestServer server({{"/", TestServer::text("news")}});
  const auto module = make<Object>(), other = make<Object>();
  std::string log;
  for (const auto& [code, name] : {std::pair(module, "ended "), std::pair(other, "here ")}) {
    const CodeOwnerScope running(code.get());
    // The callback keeps a bare pointer for comparison, so it does not itself keep the module
    // alive.
    http->get(server.url("/"), [&, code = code.get(), name = std::string(name)](const std::string&, const HttpError&) {
      log += name;
      EXPECT_EQ(CodeOwnerScope::code(), code);  // so that what it asks for in turn is its own, too
    });
  }
  const int cancelled = http->get(server.url("/"), [&](const std::string&, const HttpError&) { log += "cancelled "; });
  EXPECT_TRUE(http->cancel(cancelled));
  // An id is good for one cancel; after that there is nothing left to end.
  EXPECT_FALSE(http->cancel(cancelled));
  // Comes before the loop has turned, so no answer can have been delivered yet.
  module->destroy();
  turnUntil([&] { return !log.empty(); });
  // This condition never holds, so the wait runs its full time and gives the ended and the
  // cancelled callback a chance to show up wrongly in the log.
  turnUntil([] { return false; }, 50);
  EXPECT_EQ(log, "here ");
}

TEST_F(HttpTest, ScriptsTalkJson) {
  TestServer server({{"/", [](Socket& socket, const Request& request) {
                        // Takes over the socket whose upgrade request has already been read, hence
                        // the accept with that request. It sends a text that is no JSON, then the
                        // client's own message back, and the last read waits for the client to
                        // close. Errors go into a variable, as the closing itself ends that read
                        // with one.
                        boost::beast::websocket::stream<Socket&> stream(socket);
                        boost::beast::flat_buffer buffer;
                        boost::system::error_code error;
                        stream.accept(request, error);
                        stream.read(buffer, error);
                        stream.write(boost::asio::buffer(std::string("no JSON")), error);
                        stream.write(buffer.data(), error);
                        stream.read(buffer, error);
                      }}});
  std::string log;
  Ref<WebSocketHandle> handle;
  // Makes a handler that logs its name, the message if it is a record, and the spaces around it. A
  // message of another kind leaves nothing between them, hence the two spaces after "error" and
  // "closed".
  const auto hear = [&](const char* name) {
    return toCallable([&log, &handle, name = std::string(name)](const Value& message, int id) {
      log += name + " " + (message.isRecord() ? jsonEncode(message) : "") + " ";
      // The handle is assigned only after the call has returned, so this relies on no handler
      // being run within the call.
      EXPECT_EQ(id, handle->id());
      if (message.isRecord()) handle->close();
    });
  };
  const Value arguments[] = {
      server.url("/", "ws"),
      Record{{"onMessage", hear("message")}, {"onError", hear("error")}, {"onClose", hear("closed")}}};
  const Value made = http->call("webSocketJSON", arguments);
  handle = fromValue<Ref<WebSocketHandle>>(made);
  // Sent without waiting for the connection to stand; it must be kept until then.
  handle->send(Record{{"type", "init"}, {"name", "Bj\xf6rn"}});
  EXPECT_TRUE(turnUntil([&] { return log.ends_with("closed  "); }));
  // The unreadable message is reported but does not end the connection, since the echo still
  // arrives after it. The name comes back as UTF-8 because jsonEncode writes it so.
  EXPECT_EQ(log, "error  message {\"type\":\"init\",\"name\":\"Bj\xc3\xb6rn\"} closed  ");
  // Passes the address alone, without the record of handlers.
  EXPECT_THROW(http->call("webSocket", {arguments, 1}), std::runtime_error);  // the handlers must be given
}

TEST_F(HttpTest, LogsIn) {
  std::string asked;
  // Each page is one case of readAnswer. "/locked" has a code but no message, "/noticed" has other
  // text before its object and an empty list of characters, and "/bare" lacks the characters.
  // "/endless" would be valid, but its million spaces exceed the 262144 bytes that a login
  // accepts.
  TestServer server({{"/login",
                      [&](Socket& socket, const Request& request) {
                        asked = request.body();
                        TestServer::text(R"({"session": {"sessionkey": "k", "premiumuntil": 5},
                                             "worlds": [{"id": 1}], "characters": [{"worldid": 1}, {}]})")(socket,
                                                                                                           request);
                      }},
                     {"/token", TestServer::text(R"({"errorCode": 6, "errorMessage": "Token, please."})")},
                     {"/locked", TestServer::text(R"({"errorCode": 6})", "401 Unauthorized")},
                     {"/refused", TestServer::text(R"({"errorCode": 3, "errorMessage": "No."})", "403 Forbidden")},
                     {"/endless", TestServer::text(std::string(1'000'000, ' ') + "{}")},
                     {"/noticed", TestServer::text("<b>Notice</b>: Undefined index\n"
                                                   R"({"session": {"sessionkey": "k"}, "characters": []})")},
                     {"/cut", TestServer::text(R"({"session": {"sessionkey": "secret")")},
                     {"/odd", TestServer::text("[1]")},
                     {"/bare", TestServer::text(R"({"session": {"sessionkey": "k"}})")}});
  const std::string host = server.url("");
  // The port is what follows the last colon of the server's address.
  HttpLoginRequest request{.host = "127.0.0.1",
                           .port = std::stoi(host.substr(host.rfind(':') + 1)),
                           .account = "a",
                           .password = "p",
                           .token = "t",
                           .isSecure = false};
  // Logs in at one path and waits for the answer. Should none come, the expectation fails and a
  // default answer is returned, so that the test goes on without reading an empty optional.
  const auto answerAt = [&](const std::string& path) {
    std::optional<HttpLoginAnswer> answer;
    request.path = path;
    loginByHttp(request, [&](const HttpLoginAnswer& given) { answer = given; });
    EXPECT_TRUE(turnUntil([&] { return answer.has_value(); }));
    return answer.value_or(HttpLoginAnswer());
  };
  const HttpLoginAnswer good = answerAt("/login");
  EXPECT_EQ(good.error, "");
  EXPECT_EQ(good.session.get("sessionkey"), Value("k"));
  // One world and two characters; the empty record counts, as entries are passed on as sent.
  EXPECT_EQ(good.worlds.size() + good.characters.size(), 3u);
  // Compared as values, so that the spacing of the JSON does not matter.
  EXPECT_EQ(jsonDecode(asked), Value(Record{{"type", "login"}, {"account", "a"}, {"password", "p"}, {"token", "t"}}));

  EXPECT_EQ(answerAt("/noticed").session.get("sessionkey"), Value("k"));
  for (const char* path : {"/token", "/locked"}) EXPECT_EQ(answerAt(path).code, HttpLoginAnswer::kTokenWanted) << path;
  EXPECT_EQ(answerAt("/refused").error, "No.");
  // One text for each of the two reasons readAnswer gives: "/cut" and "/odd" lead to the first,
  // "/bare" to the second. "/missing" and "/endless" fail as requests and are logged with the
  // request's error instead.
  for (const char* fault : {"cannot be read: it holds no JSON object", "cannot be read: it has neither"})
    expectLog(fault);
  for (const char* path : {"/cut", "/odd", "/bare", "/missing", "/endless"})
    EXPECT_EQ(answerAt(path).error, "The server's answer cannot be read.") << path;
  // Nothing is expected to listen on port 1, so the system's own error code has to come through.
  request.port = 1;
  EXPECT_EQ(answerAt("/").networkError, ECONNREFUSED);
}

}  // namespace
}  // namespace qn
