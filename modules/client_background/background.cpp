#include "modules/client_background/background.h"

#include "engine/base/event_loop.h"
#include "engine/game/session.h"
#include "engine/modules/application.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/effects.h"
#include "modules/client_background/version.h"

namespace qn {

Class& Background::type() {
  static Class c = Class::of<Background>("Background", Module::type())
                       .operation("show", &Background::show)
                       .operation("hide", &Background::hide);
  return c;
}

MODULE(client_background, Background, 130)

Rect coveringPart(Size picture, Size covered) {
  if (picture.isEmpty() || covered.isEmpty()) return {};
  const double scale = std::min(double(picture.width) / covered.width, double(picture.height) / covered.height);
  const int width = static_cast<int>(covered.width * scale), height = static_cast<int>(covered.height * scale);
  return {(picture.width - width) / 2, (picture.height - height) / 2, width, height};
}

void Background::init() {
  picture_ = loadLayout("background");
  picture_->lower();
  connect(this, picture_->geometryChanged, [this] { cover(); });
  cover();

  setVersionText(versionText(Application::the().displayName()));
  if (session().isOnline()) {
    hide();
  } else {
    version().change(&Looks::opacity, 0);
    addEvent(this, [this] { fadeIn(version(), 1500); });
  }
  connect(this, session().gameStarted, [this] { hide(); });
  connect(this, session().gameEnded, [this] { show(); });
}

void Background::cover() {
  const Ref<Image> image = picture_->looks().image;
  if (image) picture_->change(&Looks::imageClip, coveringPart(image->size(), picture_->size()));
}

void Background::terminate() { picture_->destroy(); }

}  // namespace qn
