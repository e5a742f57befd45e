#include "modules/client_background/background.h"

#include "engine/game/session.h"
#include "engine/modules/application.h"
#include "engine/modules/build_info.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/effects.h"
#include "engine/view/particle_view.h"

namespace qn {

using namespace client_background;

Class& Background::type() {
  static Class c = Class::of<Background>("Background", Module::type())
                       .operation("show", &Background::show)
                       .operation("hide", &Background::hide)
                       .operation("hideVersionLabel", &Background::hideVersionLabel)
                       .operation("setVersionText", &Background::setVersionText)
                       .operation("getBackground", [](Background& self) { return self.picture_; })
                       .operation("startBackgroundEffectLoop", &Background::changeEffect);
  return c;
}

MODULE(client_background, Background, 130)

namespace {
constexpr int kEffectMs = 5000;
}

Rect client_background::coveringPart(Size picture, Size covered) {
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

  const BuildInfo& build = buildInfo();
  setVersionText(fmt::format("{} {}\nRev  {} ({})\nBuilt on {}\n{} - {}", Application::the().displayName(),
                             build.version, build.revision, build.commit, build.date, build.compiler,
                             build.architecture));
  if (session().isOnline()) {
    hide();
  } else {
    version().change(&ComputedStyle::opacity, 0);
    addEvent(this, [this] { fadeIn(version(), 1500); });
    changeEffect();
  }
  connect(this, session().gameStarted, [this] { hide(); });
  connect(this, session().gameEnded, [this] { show(); });
}

void Background::show() {
  picture_->show();
  changeEffect();
}

void Background::hide() {
  picture_->hide();
  if (nextEffect_) nextEffect_->cancel();
}

void Background::changeEffect() {
  picture_->find<ParticleView>("particles").setEffect(isFirstNext_ ? "background-effect" : "background2-effect");
  isFirstNext_ = !isFirstNext_;
  if (nextEffect_) nextEffect_->cancel();
  nextEffect_ = scheduleEvent(
      this, [this] { changeEffect(); }, kEffectMs);
}

void Background::cover() {
  const Ref<Image> image = picture_->looks().image;
  if (image) picture_->change(&ComputedStyle::imageClip, coveringPart(image->size(), picture_->size()));
}

void Background::terminate() { picture_->destroy(); }

}  // namespace qn
