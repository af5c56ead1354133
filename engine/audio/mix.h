#pragma once

#include <span>

namespace engine::audio {

constexpr int mixRate = 44100;

// For tests: the samples of a headless game's last frame, left and right in turn, with nothing
// between them and clipping. None while nothing plays.
std::span<const float> mix();

}  // namespace engine::audio
