#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/camp/forward.h"
#include "game/foundation/constants.h"

// Base of the scripts of single places.
class LocationManager : public engine::Component {
 public:
  NESTED_ENUM(SecretChestTypes, NONE = 0, Manual = 1, InDeadEnd = 2, NearPlayer = 3)

  engine::Ref<engine::SceneObject> secretChest;  // of the kind NearPlayer: its template
  engine::Ref<engine::Sound> sfx_secretChestSpawn;
  SecretChestTypes secretChestType = SecretChestTypes::NONE;
  bool autoFindGates = true;

  virtual void OnPlayerInstanced(engine::Ref<engine::SceneObject> hero) {}
};

// Leads a place with people of its own: the camp, the tutorial.
class ScriptManager : public engine::Component {
 public:
  static engine::Ref<ScriptManager> Instance;

  std::vector<engine::Ref<NPC>> allNPCs;

  void created() override { Instance = this; }
  virtual void EndOfTutorial() {}
  void NpcsFactionUpdate(c::Factions newFaction);
  void NpcsFactionUpdate(c::Factions newFaction, bool newFightState);
};
