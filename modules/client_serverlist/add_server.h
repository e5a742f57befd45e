#pragma once

#include "engine/toolkit/library/window_widget.h"
#include "modules/modulelib/boxes.h"

namespace qn::client_serverlist {

/// The dialog that asks for a further server; while it is open, nothing else takes input. Scripts know it as AddServer.
class AddServer : public Object {
  OBJECT(AddServer)
 public:
  /// Takes host, port and protocol as they were typed, and gives the reason when it refuses them.
  using AddHandler =
      std::function<std::optional<std::string>(const std::string&, const std::string&, const std::string&)>;

  explicit AddServer(AddHandler take) : take_(std::move(take)) {}
  void destroy() override;

  void show();
  void hide();
  /// It stays open when the server is refused.
  void add();

 private:
  AddHandler take_;
  Ref<WindowWidget> window_;  // while it is open
  Boxes boxes_;
};

}  // namespace qn::client_serverlist
