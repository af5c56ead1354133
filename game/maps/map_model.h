#pragma once

#include <string>
#include <vector>

#include "game/persistence/records.h"
#include "game/scenario/model/records.h"

// A map that a player made.
class QuarrydeepMap {
 public:
  // Links between objects, by their ids: teleports, doors and their keys, owners of containers.
  struct ConnectionsData {
    struct Connection {
      std::string obj_1;
      std::string obj_2;
      bool two_way = false;
    };
    std::vector<Connection> connections;

    void PrepareToSave();
    void LoadConnections();
  };

  std::vector<DungObject> savingObjects;
  std::vector<DungMob> savingMobs;  // the placed creatures
  QD_ScenarioData scenarioData;
};
