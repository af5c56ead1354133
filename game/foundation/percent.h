#pragma once

// 25 gives 0.25.
constexpr float shareOf(auto percent) { return static_cast<float>(percent) / 100; }
// 25 gives 1.25.
constexpr float increaseFactor(auto percent) { return 1 + shareOf(percent); }
