/*
 * Runs the particles from its own painting: each paint moves them on by the time since the last
 * one, lets the emitters add new ones, draws them and books the next repaint. Emitters are copied
 * from the effect, and particles carry their own colours and picture, so those in flight do not
 * depend on the current effect. While the view is hidden the booked repaint does nothing, and
 * onVisibilityChange starts the chain again.
 */
#include "engine/view/particle_view.h"

#include <cmath>
#include <numbers>

#include "engine/base/clock.h"
#include "engine/graphics/painter.h"
#include "engine/system/data.h"

namespace qn {
namespace {

constexpr int kFrame = 33;             // milliseconds: drifting needs no more
// It also cuts short the first paint, where advancedAt_ is still 0.
constexpr double kLongestStep = 0.25;  // seconds; after a pause they go on where they were

double between(const Emitter::Range& range) {
  return range.low + (range.high - range.low) * static_cast<double>(randomNumber(0, 10'000)) / 10'000;
}

/// For effects without a picture of their own.
const Ref<Image>& softDot() {
  static const Ref<Image> dot = [] {
    constexpr int kSide = 16;
    std::vector<std::uint8_t> pixels;
    for (int y = 0; y < kSide; ++y)
      for (int x = 0; x < kSide; ++x) {
        // The centre lies between pixels, as the side is even. Light is squared for a soft edge:
        // half way out the alpha is 255 * 0.25, about 63.
        const double away = std::hypot(x - 7.5, y - 7.5) / 7.5, light = std::max(0.0, 1 - away);
        for (int c = 0; c < 3; ++c) pixels.push_back(255);
        pixels.push_back(static_cast<std::uint8_t>(255 * light * light));
      }
    return Image::fromPixels({kSide, kSide}, pixels.data(), "soft dot");
  }();
  return dot;
}

Color colorAt(const std::vector<Color>& colors, double share) {
  // Without colours it fades in and out, strongest at half its life. With three colours, a share
  // of 0.75 gives place 1.5, half way from the second to the third.
  if (colors.empty()) return Color().withAlpha(1 - std::abs(2 * share - 1));
  const double place = share * static_cast<double>(colors.size() - 1);
  const auto first = std::min(static_cast<std::size_t>(place), colors.size() - 1);
  const Color &a = colors[first], &b = colors[std::min(first + 1, colors.size() - 1)];
  const auto mix = [&](std::uint8_t from, std::uint8_t to) {
    return static_cast<std::uint8_t>(from + (to - from) * (place - static_cast<double>(first)));
  };
  return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
}

}  // namespace

Class& ParticleView::type() {
  static Class c = Class::of<ParticleView>("UIParticles", Widget::type())
                       .property("effect", &ParticleView::effect, &ParticleView::setEffect);
  return c;
}

ParticleView::ParticleView() {
  setPhantom(true);
  setFocusable(false);
}

void ParticleView::setEffect(const std::string& name) {
  effect_ = name;
  const std::vector<Emitter>* emitters = ParticleEffects::the().find(name);
  emitters_ = emitters ? *emitters : std::vector<Emitter>();
  // One entry for each emitter, as advance reads both lists by the same index.
  due_.assign(emitters_.size(), 0);
  repaint();
}

void ParticleView::onVisibilityChange(bool visible) {
  if (visible) repaint();
}

void ParticleView::emit(const Emitter& emitter) {
  const double angle = between(emitter.direction) * std::numbers::pi / 180, speed = between(emitter.speed);
  // Painting divides by the life, so it is kept to at least 0.05 seconds.
  Particle particle{between(emitter.x) * width() / 100,
                    between(emitter.y) * height() / 100,
                    std::cos(angle) * speed,
                    std::sin(angle) * speed,
                    between(emitter.size),
                    0,
                    std::max(between(emitter.life), 0.05),
                    emitter.colors,
                    emitter.texture.empty() ? softDot() : Image::load(emitter.texture)};
  if (particle.image) particles_.push_back(std::move(particle));
}

void ParticleView::advance(double seconds) {
  for (Particle& particle : particles_) {
    particle.age += seconds;
    particle.x += particle.speedX * seconds;
    particle.y += particle.speedY * seconds;
  }
  std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });
  // New particles come after the move and so start at age 0. Fractions carry over: at rate 10,
  // steps of 0.033 seconds add 0.33 each, and the fourth emits one and keeps 0.32.
  for (std::size_t i = 0; i < emitters_.size(); ++i)
    for (due_[i] += emitters_[i].rate * seconds; due_[i] >= 1; --due_[i]) emit(emitters_[i]);
}

void ParticleView::paintContent(Painter& painter) {
  const std::int64_t now = clockMillis();
  advance(std::min(static_cast<double>(now - advancedAt_) / 1000, kLongestStep));
  advancedAt_ = now;
  const Rect rect = this->rect(), clip = painter.clip();
  painter.setClip(clip.intersection(rect));
  for (const Particle& particle : particles_) {
    const int size = std::max(static_cast<int>(std::lround(particle.size)), 1);
    painter.image(*particle.image,
                  {rect.x + static_cast<int>(std::lround(particle.x)) - size / 2,
                   rect.y + static_cast<int>(std::lround(particle.y)) - size / 2, size, size},
                  {}, colorAt(particle.colors, particle.age / particle.life));
  }
  painter.setClip(clip);
  // The chain ends when there is nothing left to play. While a repaint is still booked, a paint
  // for another reason must not start a second chain.
  if ((emitters_.empty() && particles_.empty()) || (next_ && !next_->isExecuted())) return;
  next_ = scheduleEvent(
      this,
      [this] {
        if (isVisible()) repaint();
      },
      kFrame);
}

}  // namespace qn
