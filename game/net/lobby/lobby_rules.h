#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

namespace engine::net {
class Entity;
}

// Rules of the multiplayer lobby.
class LobbyManager : public engine::Component {
 public:
  static engine::Ref<LobbyManager> Instance;

  std::vector<engine::Colour32> colors;  // for players
  std::vector<int> otherPlayersColors;   // taken by other players

  void created() override;
  // Returns the colour that the player gets if he wants this one.
  static int CheckSelectedColor(const engine::Ref<engine::net::Entity>& entity, int index);
  static std::vector<int> GetOtherPlayersColor(
      const engine::Ref<engine::net::Entity>& exceptEntity);
  // Returns the index among all players, or their number if the entity is not one of them.
  static int GetEntityIndex(const engine::Ref<engine::net::Entity>& entity);
  // Whether a place is the same in every game, so that no floor has to be sent.
  static bool CheckStaticLocation(const std::string& sceneID);
  static bool CheckStaticLocation();
};
