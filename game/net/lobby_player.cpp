#include "game/net/lobby_player.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(LobbyPlayer)

void LobbyPlayer::Ready(bool ready) { UNBUILT(); }
