#pragma once

#include <string>

#include "engine/net/session.h"
#include "game/net/protocol/listeners.h"

// Nobody sends it.
class BackendAuthToken : public engine::net::Token {
 public:
  std::string SessionTicket;

  void Write(engine::net::Packet& packet) const override;
  void Read(engine::net::Packet& packet) override;
};

// GlobalEventListener_Dungeon hears that a scene is there.
class NetworkCallbacks : public GlobalEventListener {
 public:
  void SceneLoadLocalDone(const std::string&) override {}
};

// NetworkConnectManager is the lobby. Keeps one hidden until somebody asks for it.
class LobbyInGameManager : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> lobbyGo;

  void created() override;
  void ShowLobby();
};

// scene_copies.h replaces a scene's objects by the shared ones.
class NetPrefabReplacer : public GlobalEventListener {
 public:
  void SceneLoadLocalDone(const std::string& scene) override;
};
