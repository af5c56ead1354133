#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// Rules of a shared game's lobby.
class LobbyManager : public engine::Component {
 public:
  static engine::Ref<LobbyManager> Instance;

  std::vector<engine::Colour32> colors;  // of players
  std::vector<int> otherPlayersColors;   // taken by others

  void created() override;
  static int CheckSelectedColor(engine::Ref<engine::SceneObject> entity, int index);
  static std::vector<int> GetOtherPlayersColor(engine::Ref<engine::SceneObject> entity);
  static int GetEntityIndex(engine::Ref<engine::SceneObject> entity);
  static bool CheckStaticLocation(const std::string& sceneID);
  static bool CheckStaticLocation();
};

class LobbyInGameManager : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> lobbyGo;

  void created() override;
  void ShowLobby();
};
