/*
 * Draws a burst or a steady stream of sparks with a fixed set of images that are reused for every
 * flight. Enabling creates the missing images and restarts the clock; each frame then computes
 * position, size and opacity from the age alone.
 */
#include "game/ui/kit/sparkle.h"

#include "engine/animation/tween.h"
#include "engine/core/time.h"
#include "engine/core/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"

COMPONENT(Sparkle, picture, colour, count, radius, size, seconds, loop, spin)

void Sparkle::enabled() {
  age_ = 0;
  // Enabling again adds only what is missing. Do not raise count while enabled, because frame()
  // indexes sparks_ up to count.
  while (int(sparks_.size()) < count) {
    const auto spark = engine::createObject("spark", &object());
    spark->add<engine::RectTransform>().size = {};
    engine::Image& image = spark->add<engine::Image>();
    image.picture = picture;
    image.catchesPointer = false;
    sparks_.emplace_back(&image);
  }
}

void Sparkle::frame() {
  constexpr float goldenAngle = 137.5f;  // no two fly the same way
  age_ += float(engine::time::unscaledDelta());
  object().localAngle(spin * age_);
  for (int i = 0; i < count; ++i) {
    // In a loop the starts are spread evenly: of 12 sparks, number 3 is a quarter flight ahead.
    // Otherwise all start together and stay at 1, where they are fully transparent. seconds must
    // not be 0.
    const float flights = age_ / seconds + (loop ? float(i) / float(count) : 0);
    const float share = loop ? std::fmod(flights, 1.f) : std::min(flights, 1.f);
    engine::Image& spark = *sparks_[std::size_t(i)];
    engine::RectTransform& rect = *spark.get<engine::RectTransform>();
    // Halfway, with the default values, a spark is 60 of 80 out, 18 of 24 in size and 0.75 opaque.
    rect.anchored = engine::Vec2::fromAngle(goldenAngle * float(i)) *
                    (radius * engine::eased(engine::Ease::OutQuad, share));
    rect.size = engine::Vec2{size, size} * (1 - share / 2);
    spark.colour = colour.withAlpha(1 - share * share);
  }
}
