#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

namespace engine::net {
class Entity;
}

// Rules of a shared game's lobby.
class LobbyManager : public engine::Component {
 public:
  static engine::Ref<LobbyManager> Instance;

  std::vector<engine::Colour32> colors;  // of players
  std::vector<int> otherPlayersColors;   // taken by others

  void created() override;
  // The colour that the player of this entity gets when he wants this one.
  static int CheckSelectedColor(const engine::Ref<engine::net::Entity>& entity, int index);
  static std::vector<int> GetOtherPlayersColor(
      const engine::Ref<engine::net::Entity>& exceptEntity);
  // Among those of players; how many there are, when it is none of them.
  static int GetEntityIndex(const engine::Ref<engine::net::Entity>& entity);
  // Everybody finds such a place as it is: no floor has to be sent.
  static bool CheckStaticLocation(const std::string& sceneID);
  static bool CheckStaticLocation();
};
