#pragma once

#include <array>

constexpr int playersInARoom = 4;

// The bytes that a player sends and receives per second.
struct Traffic {
  double sent, received;
};

// Measures four players who fight in a crowd. The first one is the host.
const std::array<Traffic, playersInARoom>& trafficOfACrowd();
