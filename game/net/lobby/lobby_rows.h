#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"
#include "game/net/forward.h"

// A place in a room, with the player who has it.
class PlayerContainer : public engine::Component {
 public:
  engine::Ref<LobbyPlayer> lobbyPlayer;
  engine::Ref<engine::Label> Title, lvl_Base, lvl;
  engine::Ref<engine::Image> charIcon, readyIcon;

  void ChangeReadyState(bool ready) { UNBUILT(); }
  void SelectColor(int colorIndex, bool useNormalize) { UNBUILT(); }
};
