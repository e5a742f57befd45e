#pragma once

#include "engine/base/event_loop.h"
#include "engine/toolkit/widget.h"
#include "engine/view/particles.h"

namespace qn {

/// Plays a particle effect (see particles.h) while it is visible.
class ParticleView : public Widget {
  OBJECT(ParticleView)
 public:
  ParticleView();
  /// Takes the place of the one before, whose particles fly on to their end. Nothing plays for an unknown name.
  void setEffect(const std::string& name);
  const std::string& effect() const { return effect_; }
  std::size_t particleCount() const { return particles_.size(); }

 protected:
  void paintContent(Painter& painter) override;
  void onVisibilityChange(bool visible) override;

 private:
  struct Particle {
    double x, y, speedX, speedY, size;  // units and units each second
    double age, life;                   // seconds
    std::vector<Color> colors;
    Ref<Image> image;
  };
  void advance(double seconds);
  void emit(const Emitter& emitter);

  std::string effect_;
  std::vector<Emitter> emitters_;
  std::vector<double> due_;  // for each emitter, the accumulated fraction of its next particle
  std::vector<Particle> particles_;
  std::int64_t advancedAt_ = 0;
  Ref<Event> next_;
};

}  // namespace qn
