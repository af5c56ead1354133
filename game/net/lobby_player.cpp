#include "game/net/lobby_player.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(LobbyPlayer)

bool LobbyPlayer::Ready() const { return UNBUILT(); }

void LobbyPlayer::Ready(bool ready) { UNBUILT(); }

void LobbyPlayer::PerkSelectDone(bool done) { UNBUILT(); }
