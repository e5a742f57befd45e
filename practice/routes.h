#pragma once

#include "practice/server.h"

namespace qn::practice {

/// One feature of the web service, such as accounts or updates: a file in practice/routes/ that ends with ROUTES(file,
/// Class).
///
///     class Weather : public Routes {
///       void start() override {
///         serveJson("/weather", [](const Record& request) { return Record{{"isRaining", true}}; });
///       }
///     };
class Routes : public Object {
 public:
  using Request = WebServer::Request;
  using Reply = WebServer::Reply;

  /// Once, while the world opens: the place for serve and offer. What takes time waits for its first request.
  virtual void start() = 0;

 protected:
  Server& server() const { return service_->server_; }
  /// Such as "http://127.0.0.1:7172".
  std::string address() const { return fmt::format("http://{}:{}", kHost, service_->port()); }

  /// Answers this path, with any query; one that ends in "*" answers all that begin like it.
  void serve(std::string path, WebServer::Handler handler) {
    service_->routes_.emplace_back(std::move(path), std::move(handler));
  }
  /// The same for a record that is posted as JSON, and answered so.
  void serveJson(std::string path, std::function<Value(const Record&)> handler);
  /// An operation for played tests: `drive.world():name(...)`.
  template <class Function>
  void offer(const std::string& name, Function operation) {
    server().topics().offer(name, toCallable(std::move(operation)));
  }

 private:
  friend class WebService;
  WebService* service_ = nullptr;
};

/// The build looks for it in each file of practice/routes/, under the file's name.
#define ROUTES(file, T) \
  Ref<Routes> makeRoutes_##file() { return make<T>(); }

/// One of each (see cmake/topics_list.cmake).
std::vector<Ref<Routes>> makeAllRoutes();

}  // namespace qn::practice
