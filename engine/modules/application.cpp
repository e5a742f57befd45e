#include "engine/modules/application.h"

#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/system/files.h"
#include "engine/system/markup.h"

namespace qn {

Class& Application::type() {
  static Class c = Class::of<Application>("Application", Object::type())
                       .nameSpace()
                       .operation("exit", &Application::exit)
                       .operation("quit", &Application::exit)
                       .operation("getName", &Application::displayName)
                       .operation("getCompactName", &Application::compactName)
                       .operation("getStartupOptions", &Application::argumentText)
                       .operation("hasStarted", &Application::hasStarted)
                       .signal(&Application::ran)
                       .signal(&Application::exited)
                       .signal(&Application::terminated)
                       .signal(&Application::closeRequested);
  return c;
}

Application& Application::the() {
  static Ref<Application> application = make<Application>();
  return *application;
}

void Application::setIdentity(std::string displayName, std::string compactName, std::string organisation) {
  displayName_ = std::move(displayName);
  compactName_ = std::move(compactName);
  organisation_ = std::move(organisation);
}

void Application::readDistribution(const std::string& path) {
  const MarkupNode file = parseMarkup(Files::the().read(path).value_or(""));
  for (const MarkupNode& section : file.children)
    for (const MarkupNode& setting : section.children) settings_[{section.tag, setting.tag}] = setting.value;
  const MarkupNode* servers = file.property("servers");
  if (!servers) return;
  for (const MarkupNode& server : servers->children) {
    Record fields;
    for (const MarkupNode& field : server.children)
      fields.set(field.tag, field.value == "true"    ? Value(true)
                            : field.value == "false" ? Value(false)
                                                     : Value(field.value));
    try {
      servers_[server.tag] = fromValue<ServerEntry>(fields);
    } catch (const WrongKind& failure) {
      warning("{}:{}: {}", path, server.line, failure.what());
    }
  }
}

std::string Application::setting(const std::string& section, const std::string& name) const {
  auto found = settings_.find({section, name});
  return found == settings_.end() ? std::string() : found->second;
}

std::string Application::argumentText() const { return join(arguments_, " "); }

std::optional<std::string> Application::argumentAfter(std::string_view name) const {
  const auto found = std::ranges::find(arguments_, name);
  if (arguments_.end() - found < 2) return std::nullopt;
  return found[1];
}

void Application::exit() {
  if (!isHeldOpen_) EventLoop::the().stop();
}

void Application::restart() {
  restarting_ = !isHeldOpen_;
  exit();
}

void Application::requestClose() {
  if (!closeRequested()) exit();
}

}  // namespace qn
