#pragma once

// How well a Player fights.
struct Style {
  double reaction;  // seconds from the start of an enemy's warning until he rolls or blocks
  int mindsEvery;   // 2: notices every second warning; 0: none
  bool isCareful;   // drinks potions, and restores stamina between fights
  bool hasTactics;  // charges blows, hides, and keeps his distance
};

namespace styles {

constexpr Style masher{0, 0, false, false};     // walks up to enemies and holds the attack button
constexpr Style dodger{0.25, 1, false, false};  // the same, but also rolls and blocks
constexpr Style beginner{0.4, 2, true, false};
constexpr Style veteran{0.25, 1, true, true};

}  // namespace styles
