#pragma once

#include <span>

namespace engine::audio {

constexpr int mixRate = 44100;

// For tests: the samples of a headless game's last frame, unclipped, left and right in turn. Empty
// if nothing is playing.
std::span<const float> mix();

}  // namespace engine::audio
