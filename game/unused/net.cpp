/*
 * Holds small network pieces: a token that carries one text, a lobby that stays hidden until it is
 * shown, and an object that gives way to a spawned copy once a scene has loaded.
 */
#include "game/unused/net.h"

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/net/packet.h"
#include "engine/net/session.h"
#include "engine/scene/scene_object.h"
#include "game/monsters/saveable.h"

COMPONENT(NetworkCallbacks)
COMPONENT(LobbyInGameManager, lobbyGo, ShowLobby)
COMPONENT(NetPrefabReplacer)

using engine::SceneObject;

void BackendAuthToken::Write(net::Packet& packet) const { packet.write(SessionTicket); }

void BackendAuthToken::Read(net::Packet& packet) { SessionTicket = packet.readText(); }

void LobbyInGameManager::created() { lobbyGo->setActive(false); }

void LobbyInGameManager::ShowLobby() { lobbyGo->setActive(true); }

void NetPrefabReplacer::SceneLoadLocalDone(const std::string&) {
  const auto saved = get<SavingObject>();
  // Only the host spawns, so players do not each add a copy. The object itself is switched off
  // even if no model was found.
  if (net::isHost() && saved)
    if (const auto model = engine::resources::find<SceneObject>(saved->GetClearPath()))
      net::spawn(model, object().position(), object().angle());
  object().setActive(false);
}
