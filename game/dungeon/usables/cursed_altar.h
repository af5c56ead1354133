#pragma once

#include <string>
#include <vector>

#include "game/dungeon/furnishing/placeholders.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"

struct MonsterWave {
  std::vector<Locations> locations;  // none: wherever no other wave belongs
  int minFloor = 0;
  int maxFloor = -1;  // -1: no limit
  std::vector<engine::Ref<Mob>> mobs;
  bool summonAsShadows = true;
  int minMobsCount = 5;  // for heroes of level 70; lesser ones meet fewer
  int maxMobsCount = 10;
  float minSpawnDelay = 0;  // seconds
  float maxSpawnDelay = 1;
};

// Waves of which one comes.
struct MonsterWavesContainer {
  std::vector<MonsterWave> waves;

  // None: none is meant for that depth.
  const MonsterWave* GetWave(int currentFloor, Locations place) const;
};

// How many of a wave's monsters come against a hero of that level.
int waveSize(int rolled, int heroLevel);

// Makes an altar call monsters before it blesses.
class UO_Component_CursedAltar : public IUO_Component {
 public:
  int minFloor = 4;
  float enableChance = 0.2f;
  engine::Ref<engine::SceneObject> template_curseEffect;
  bool showNotificationOnFinish = true;
  c::Factions faction = c::Factions::Demons;
  bool uncheckInGM = true;  // its monsters do not count for clearing the floor
  std::vector<MonsterWavesContainer> monsterWavesContainer;
  int maxWaves = 3;  // counted down
  float spawnRangeMin = 2;
  float spawnRangeMax = 3.5f;
  engine::Ref<engine::SceneObject> template_onSpawnMob;
  engine::Ref<engine::SceneObject> template_activateOnWaveSpawn;
  engine::Ref<engine::SceneObject> template_activateOnFinish;
  engine::Ref<engine::SceneObject> template_isActivated;
  engine::Ref<engine::Sound> sfx_onWaveStart;
  std::vector<engine::Ref<engine::Sound>> sfx_onSpawnCreature;
  engine::Ref<engine::Sound> sfx_onFinish;
  std::vector<ObjFloorReqHolder> dropOnClear;  // chests, the best last; one gives the reward

  // State
  int currentWaveIndex = -1;
  engine::Ref<engine::SceneObject> go_curseEffect;
  engine::Ref<engine::SceneObject> go_activateOnWaveSpawn;
  std::vector<engine::Ref<Mob>> spawnedMobs;
  bool activated = false;
  engine::Ref<Character> tempPlayerCharacter;  // who began the fight
  bool disabled = false;
  engine::Ref<Mob> spawnedMod;  // the last that came

  bool EnableChance() override;
  void Initialize() override;
  bool Condition() override { return !activated; }
  void OnUse(engine::Ref<Character> hero) override;
  void SetEnableChance(float chance) { enableChance = chance; }
  void DisableCurse();
  engine::Ref<Container> GetChestDrop() const;  // a template, or none
  engine::Vec2 GetPointNearby(float& rotation) const;
  engine::Routine ActivateEventRoutine();

 private:
  engine::Routine send(MonsterWave wave);
};

// Gives its object another caption and greeting for as long as one of some other add-ons is there.
class UO_Component_RenameConditions : public IUO_Component {
 public:
  std::vector<engine::Ref<IUO_Component>> components;
  engine::LocalText customTitle;
  engine::Ref<engine::Sound> customSFX_onEnter;
  float customSFX_onEnterDelay = 0;
  std::string originalTitleTerm;
  engine::Ref<engine::Sound> originalSFX_onEnter;
  float originalSFX_onEnterDelay = 0;
  bool inited = false;

  void Initialize() override;
  bool Condition() override;
};

// After a use the container beside it breaks in another way.
class UO_Component_ReplaceContainerElements : public IUO_Component {
 public:
  engine::Ref<engine::SceneObject> custom_DestroyedParticles2;
  std::vector<engine::Ref<engine::Sound>> custom_DestroyedSFX;

  void OnUse(engine::Ref<Character> hero) override;
};
