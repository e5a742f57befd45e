/*
 * Holds the program's identity, arguments and distribution settings, and offers the program to
 * scripts as one shared object. readDistribution turns a markup file into three stores: plain
 * texts by section and name, typed values for services, and entries for servers. Leaving goes
 * through exit, which stops the event loop unless the program is held open; restart only sets a
 * flag before it does the same.
 */
#include "engine/modules/application.h"

#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/modules/build_info.h"
#include "engine/system/disk_folder.h"
#include "engine/system/files.h"
#include "engine/system/markup.h"
#include "engine/system/system.h"

namespace qn {

namespace {

/// Nested properties make a record, nested lines such as "- bin" a list.
Value valueOf(const MarkupNode& node) {
  // A line without children is a flag, a number or a text, tried in this order.
  if (node.children.empty()) {
    if (node.value == "true" || node.value == "false") return node.value == "true";
    const std::optional<double> number = toNumber(node.value);
    return number ? Value(*number) : Value(node.value);
  }
  Value nested;
  // List entries stay texts: "- 12" gives "12", and neither a value nor children of such a line
  // are read.
  for (const MarkupNode& child : node.children)
    if (child.tag.starts_with("- "))
      nested.changeList().emplace_back(trim(child.tag.substr(2)));
    else
      nested.changeRecord().set(child.tag, valueOf(child));
  return nested;
}

}  // namespace

Class& Application::type() {
  static Class c = Class::of<Application>("Application", Object::type())
                       .nameSpace()
                       .operation("exit", &Application::exit)
                       .operation("quit", &Application::exit)
                       .operation("getName", &Application::displayName)
                       .operation("getVersion", [](Application&) { return buildInfo().version; })
                       .operation("isMobile", [](Application&) { return SystemServices::the().isPhone(); })
                       .operation("getStartupOptions", &Application::argumentText)
                       .operation("hasStarted", &Application::hasStarted)
                       .signal(&Application::ran)
                       .signal(&Application::updateFinished)
                       .signal(&Application::exited)
                       .signal(&Application::terminated)
                       .signal(&Application::closeRequested);
  return c;
}

// Made at the first call and kept by the static reference from then on.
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
  std::optional<std::string> text = Files::the().read(path);
  if (!text) text = readWhole(path);  // it may lie anywhere on the disk
  if (!text) return error("The distribution's file {} cannot be read.", path);
  const MarkupNode file = parseMarkup(*text);
  // Each setting is assigned by itself, so a second file replaces those it names and leaves the
  // others. The sections for services and servers pass through here as well, as plain texts.
  for (const MarkupNode& section : file.children)
    for (const MarkupNode& setting : section.children) settings_[{section.tag, setting.tag}] = setting.value;
  if (const MarkupNode* services = file.property("services"))
    for (const MarkupNode& service : services->children) services_->set(service.tag, valueOf(service));
  const MarkupNode* servers = file.property("servers");
  if (!servers) return;
  for (const MarkupNode& server : servers->children) {
    // The try stands inside the loop, so that one bad server is reported with its line and the
    // rest are still read.
    try {
      // valueOf would not make a record of a server without properties, so an empty one is passed.
      // The right side is evaluated first: when it throws, no entry is added and an earlier one
      // stays.
      servers_[server.tag] = fromValue<ServerEntry>(server.children.empty() ? Value(Record()) : valueOf(server));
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
  // The distance to the end is 0 when the name is missing and 1 when it comes last; neither has a
  // follower. For "--profile test" it is 2, and the result is "test".
  if (arguments_.end() - found < 2) return std::nullopt;
  return found[1];
}

void Application::exit() {
  if (!isHeldOpen_) EventLoop::the().stop();
}

void Application::restart() {
  // The flag must be set before the loop is told to stop, so that whoever runs after the loop can
  // see it. When held open it becomes false, and exit does nothing.
  restarting_ = !isHeldOpen_;
  exit();
}

}  // namespace qn
