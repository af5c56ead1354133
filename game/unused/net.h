#pragma once

#include <string>

#include "engine/net/session.h"
#include "game/net/protocol/listeners.h"

// Never sent.
class BackendAuthToken : public engine::net::Token {
 public:
  std::string SessionTicket;

  void Write(engine::net::Packet& packet) const override;
  void Read(engine::net::Packet& packet) override;
};

// Replaced by GlobalEventListener_Dungeon, which handles loaded scenes.
class NetworkCallbacks : public GlobalEventListener {
 public:
  void SceneLoadLocalDone(const std::string&) override {}
};

// Keeps a lobby hidden until it is needed. Replaced by NetworkConnectManager.
class LobbyInGameManager : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> lobbyGo;

  void created() override;
  void ShowLobby();
};

// Creates a shared copy of its object for all players. Replaced by scene_copies.h.
class NetPrefabReplacer : public GlobalEventListener {
 public:
  void SceneLoadLocalDone(const std::string& scene) override;
};
