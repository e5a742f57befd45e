// Where players share their bot's script sets: an upload is kept under its SHA-256 for as long as the world runs.

#include "engine/system/data.h"
#include "practice/routes.h"

namespace qn::practice {
namespace {

constexpr std::size_t kMostKept = 100;

class BotConfigs : public Routes {
  void start() override {
    serve("/configs.php", [this](const Request& request) {
      return request.isPost ? Reply{jsonEncode(keep(request.body))} : fetch(request.path);
    });
  }

  Record keep(const std::string& archive) {
    if (!archive.starts_with("PK")) return {{"error", "This is no packed config."}};
    if (archives_.size() >= kMostKept) return {{"error", "There is no room for more configs."}};
    const std::string hash = sha256(archive);
    archives_[hash] = archive;
    return {{"message", "Its hash is:\n" + hash}};
  }

  Reply fetch(const std::string& path) const {
    const auto found = archives_.find(path.substr(path.find('=') + 1));
    return found == archives_.end() ? WebServer::notFound() : Reply{found->second, "application/zip"};
  }

  std::map<std::string, std::string> archives_;
};

}  // namespace

ROUTES(bot_configs, BotConfigs)

}  // namespace qn::practice
