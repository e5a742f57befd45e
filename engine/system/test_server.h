#pragma once

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <functional>
#include <list>
#include <map>
#include <string>
#include <thread>

#include "engine/system/test_loop.h"

namespace qn {

/// A web server for tests, on a port of its own and with threads of its own: each page is a function that says
/// whatever it likes on the connection, which is cut when it returns.
class TestServer {
 public:
  using Socket = boost::asio::ip::tcp::socket;
  using Request = boost::beast::http::request<boost::beast::http::string_body>;
  using Page = std::function<void(Socket&, const Request&)>;

  /// One thread for each connection, or one for all: thousands of threads would distort a benchmark.
  enum class Visits { SideBySide, InTurn };

  explicit TestServer(std::map<std::string, Page> pages, Visits visits = Visits::SideBySide)
      : pages_(std::move(pages)) {
    thread_ = std::thread([this, visits] {
      boost::system::error_code error;
      for (;;) {
        Socket socket(context_);
        acceptor_.accept(socket, error);
        if (isOver_ || error) return;
        if (visits == Visits::InTurn) {
          serve(socket);
        } else {
          Visit& visit = visits_.emplace_back(std::move(socket));
          visit.thread = std::thread([this, &visit] { serve(visit.socket); });
        }
      }
    });
  }
  ~TestServer() {
    isOver_ = true;
    boost::system::error_code ignored;
    Socket(context_).connect(acceptor_.local_endpoint(), ignored);  // ends the wait for the next visit
    thread_.join();
    for (Visit& visit : visits_) {
      visit.socket.shutdown(Socket::shutdown_both, ignored);  // a page may still be talking to a client that is stuck
      visit.thread.join();
    }
  }

  std::string url(const std::string& path, const std::string& scheme = "http") const {
    return scheme + "://127.0.0.1:" + std::to_string(acceptor_.local_endpoint().port()) + path;
  }

  /// A page with these very bytes.
  static Page bytes(std::string reply) {
    return [reply](Socket& socket, const Request&) { say(socket, reply); };
  }
  static Page text(const std::string& body, const std::string& status = "200 OK", const std::string& headers = "") {
    return bytes("HTTP/1.1 " + status + "\r\n" + headers + "Content-Length: " + std::to_string(body.size()) +
                 "\r\n\r\n" + body);
  }
  static Page redirect(const std::string& to, const std::string& status = "302 Found") {
    return text("moved", status, "Location: " + to + "\r\n");
  }
  /// Says nothing until the client goes away.
  static void silence(Socket& socket, const Request&) {
    char byte;
    boost::system::error_code gone;
    while (!gone) socket.read_some(boost::asio::buffer(&byte, 1), gone);
  }
  static bool say(Socket& socket, std::string_view bytes) {
    boost::system::error_code gone;
    boost::asio::write(socket, boost::asio::buffer(bytes), gone);
    return !gone;
  }

 private:
  struct Visit {
    Socket socket;
    std::thread thread;
  };

  void serve(Socket& socket) {
    boost::beast::flat_buffer buffer;
    Request request;
    boost::system::error_code error;
    boost::beast::http::read(socket, buffer, request, error);
    const auto page = pages_.find(std::string(request.target()));
    if (!error) (page == pages_.end() ? text("no such page", "404 Not Found") : page->second)(socket, request);
    socket.shutdown(Socket::shutdown_both, error);
  }

  boost::asio::io_context context_;
  boost::asio::ip::tcp::acceptor acceptor_{context_, {boost::asio::ip::make_address("127.0.0.1"), 0}};
  std::map<std::string, Page> pages_;
  std::atomic<bool> isOver_ = false;
  std::list<Visit> visits_;
  std::thread thread_;
};

}  // namespace qn
