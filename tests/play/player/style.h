#pragma once

// How well a Player fights.
struct Style {
  double reaction;  // seconds from the beginning of a wind-up until he rolls or blocks
  int mindsEvery;   // 2: every second wind-up escapes him; 0: all do
  bool isCareful;   // drinks, and gets his breath back between fights
  bool hasTactics;  // charges his blows, hides, and keeps his distance
};

namespace styles {

constexpr Style masher{0, 0, false, false};     // walks up and holds the attack button
constexpr Style dodger{0.25, 1, false, false};  // the same, but he rolls and blocks
constexpr Style beginner{0.4, 2, true, false};
constexpr Style veteran{0.25, 1, true, true};

}  // namespace styles
