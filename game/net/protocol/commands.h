#pragma once

#include "engine/net/property.h"

namespace net = engine::net;

// A player's input, for games that control the heroes of others. None does, because heroes send
// states and events. These classes only keep their numbers.

class PlayerCommandsInput : public net::Properties {
 public:
  using Properties::Properties;
  net::Vector Direction{*this, "Direction", {-1, 1, 0.1f}, {-1, 1, 0.1f}};
  net::Bool AtckSpd{*this, "AtckSpd"};
  net::Bool AtckStr{*this, "AtckStr"};
  net::Bool AtckSpec{*this, "AtckSpec"};
};

class PlayerCommandsResult : public net::Properties {
 public:
  using Properties::Properties;
  net::Vector Position{*this, "Position", {-64, 256, 0.05f}, {-64, 256, 0.05f}, {}, {.snap = 0.5f}};
  net::Vector Velocity{*this, "Velocity", {-16, 16, 0.05f}, {-16, 16, 0.05f}, {}, {.snap = 0.5f}};
};

class PlayerCommandsLocalResult : public PlayerCommandsResult {
 public:
  using PlayerCommandsResult::PlayerCommandsResult;
};

class PlayerCommands : public net::Properties {
 public:
  PlayerCommandsInput Input{*this, "Input"};
  PlayerCommandsResult Result{*this, "Result"};
  PlayerCommandsLocalResult LocalResult{*this, "LocalResult"};
};
