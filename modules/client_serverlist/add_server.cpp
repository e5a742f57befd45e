/*
 * Shows a window for host, port and protocol and hands the typed texts to the handler given at
 * construction. The window is built by show and destroyed by hide, so window_ also tells whether
 * the dialog is open. A refusal is told in a box above the open window; acceptance closes it.
 */
#include "modules/client_serverlist/add_server.h"

#include "engine/base/translate.h"
#include "engine/system/settings.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/combo_box.h"
#include "modules/gamelib/client_versions.h"

namespace qn::client_serverlist {

Class& AddServer::type() {
  static Class c = Class::of<AddServer>("AddServer", Object::type())
                       .nameSpace()
                       .operation("show", &AddServer::show)
                       .operation("hide", &AddServer::hide)
                       .operation("add", &AddServer::add);
  return c;
}

void AddServer::destroy() {
  hide();
  Object::destroy();
}

void AddServer::show() {
  // Calling it while the dialog is open starts over with an empty one, instead of leaving the
  // first window behind.
  hide();
  window_ = loadLayout<WindowWidget>("/modules/client_serverlist/addserver");
  auto& versions = window_->find<ComboBox>("protocol");
  for (int version : supportedClientVersions()) versions.addOption(std::to_string(version));
  versions.setCurrentOption(std::to_string(settings().get("client-version", 860)));

  connect(this, window_->enterPressed, [this] { add(); });
  connect(this, window_->escapePressed, [this] { hide(); });
  connect(this, window_->find("buttonOk").clicked, [this] { add(); });
  connect(this, window_->find("buttonCancel").clicked, [this] { hide(); });
  window_->find("host").focus();
  InputRouter::the().lockInput(*window_);
}

void AddServer::hide() {
  boxes_.closeAll();
  // The member is emptied before the window is destroyed, so a hide that is called meanwhile finds
  // nothing left to do.
  if (window_) std::exchange(window_, nullptr)->destroy();
}

void AddServer::add() {
  if (!window_) return;
  const ComboBox::Option* version = window_->find<ComboBox>("protocol").currentOption();
  const auto refusal = take_(window_->find("host").text(), window_->find("port").text(), version ? version->text : "");
  if (!refusal) return hide();
  boxes_.tell(tr("Error"), tr(*refusal));
}

}  // namespace qn::client_serverlist
