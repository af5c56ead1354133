#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/camp/forward.h"
#include "game/foundation/constants.h"

// Base of the scripts for particular places.
class LocationManager : public engine::Component {
 public:
  static constexpr int createdOrder = 5;  // after the place's earlier visits are known
  NESTED_ENUM(SecretChestTypes, NONE = 0, Manual = 1, InDeadEnd = 2, NearPlayer = 3)

  engine::Ref<engine::SceneObject> secretChest;  // for NearPlayer, a template
  engine::Ref<engine::Sound> sfx_secretChestSpawn;
  SecretChestTypes secretChestType = SecretChestTypes::NONE;
  engine::Ref<engine::SceneObject> secretChestVeil;  // for InDeadEnd: a `VeiledChest`
  bool autoFindGates = true;

  void created() override;
  virtual void OnPlayerInstanced(engine::Ref<engine::SceneObject> hero) {}
  void SpawnSecretChest();  // only works once
  void CheckFindGates();

 protected:
  engine::Routine hideSecretChest();

 private:
  void veilChest();
  engine::Routine findGates();
};

// Shows its secret chest when the floor is cleared.
class LocationManager_BonusChest : public LocationManager {
 public:
  void started() override { start(prepare()); }

 private:
  engine::Routine prepare();
};

// Moves all heroes to one of several points.
class LocationManager_ArenaTestinghall : public LocationManager {
 public:
  std::array<engine::Vec2, 4> defaultPositions;
  int playerIndex = -1;  // index of the point; -1: not chosen yet

  void OnPlayerInstanced(engine::Ref<engine::SceneObject> hero) override;
  void InitialitePlayerIndex();
  void OnTriggerEvent_ChangePlayerToAngry(engine::Ref<engine::SceneObject> hero) {}
  void OnTriggerEvent_ChangePlayerToFriendly(engine::Ref<engine::SceneObject> hero) {}
};

// Runs a place with its own people, such as the camp or the tutorial.
class ScriptManager : public engine::Component {
 public:
  static engine::Ref<ScriptManager> Instance;

  std::vector<engine::Ref<NPC>> allNPCs;

  void created() override { Instance = this; }
  virtual void EndOfTutorial() {}
  void NpcsFactionUpdate(c::Factions newFaction);
  void NpcsFactionUpdate(c::Factions newFaction, bool newFightState);
};

// Calls an operation by name when a hero enters.
class TriggerEvent : public engine::Component {
 public:
  engine::Ref<engine::Component> ScriptObj;  // any component of its object may have the operation
  std::string Event;
  bool once = true;
  bool SendObject = false;  // passes the name of the hero's object to the operation
  bool mustBeAlive = true;

  void triggerEntered(engine::Collider& other) override;
};
