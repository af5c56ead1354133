#pragma once

#include <array>

constexpr int playersInARoom = 4;

// What one player sends and gets in a second of play, in bytes.
struct Traffic {
  double sent, received;
};

// Of four who fight in a crowd; the first one is the host.
const std::array<Traffic, playersInARoom>& trafficOfACrowd();
