// The store's pictures, and the message that tells a client where they are.

#include "engine/protocol/messages/store.h"
#include "practice/routes.h"

namespace qn::practice {
namespace {

constexpr std::string_view kPath = "/store";

class StorePictures : public Routes {
  void start() override {
    // A claim comes before the topic's answer, which names pictures.
    server().topics().claim<request::RequestStore>([this](Player& player, const auto&) {
      player.send(event::StoreInit{address() + std::string(kPath), 25});
      return false;
    });
    serve(std::string(kPath) + "/*", [this](const Request& request) {
      const DiskFolder pictures(server().made().placeOf("modules/game_store/images"));
      const auto picture = pictures.read(request.path.substr(kPath.size()));
      return picture ? Reply{*picture, "image/png"} : WebServer::notFound();
    });
  }
};

}  // namespace

ROUTES(store_pictures, StorePictures)

}  // namespace qn::practice
