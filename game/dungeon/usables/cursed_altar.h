#pragma once

#include <string>
#include <vector>

#include "game/dungeon/furnishing/placeholders.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"

struct MonsterWave {
  std::vector<Locations> locations;  // empty: where no other wave fits
  int minFloor = 0;
  int maxFloor = -1;  // -1: no limit
  std::vector<engine::Ref<Mob>> mobs;
  bool summonAsShadows = true;
  int minMobsCount = 5;  // for heroes of level 70; lower levels meet fewer
  int maxMobsCount = 10;
  float minSpawnDelay = 0;  // seconds
  float maxSpawnDelay = 1;
};

// Several waves, of which one is used.
struct MonsterWavesContainer {
  std::vector<MonsterWave> waves;

  // Returns null if there is none for that depth.
  const MonsterWave* GetWave(int currentFloor, Locations place) const;
};

// Returns how many of a wave's monsters appear for a hero of that level.
int waveSize(int rolled, int heroLevel);

// Lets an altar summon monsters before it gives its blessing.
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
  std::vector<ObjFloorReqHolder> dropOnClear;  // chests, the best last; one holds the reward

  // State
  int currentWaveIndex = -1;
  engine::Ref<engine::SceneObject> go_curseEffect;
  engine::Ref<engine::SceneObject> go_activateOnWaveSpawn;
  std::vector<engine::Ref<Mob>> spawnedMobs;
  bool activated = false;
  engine::Ref<Character> tempPlayerCharacter;  // the hero who began the fight
  bool disabled = false;
  engine::Ref<Mob> spawnedMod;  // the latest one

  bool EnableChance() override;
  void Initialize() override;
  bool Condition() override { return !activated; }
  void OnUse(engine::Ref<Character> hero) override;
  void SetEnableChance(float chance) { enableChance = chance; }
  void DisableCurse();
  engine::Ref<Container> GetChestDrop() const;  // template; may be null
  engine::Vec2 GetPointNearby(float& rotation) const;
  engine::Routine ActivateEventRoutine();

 private:
  engine::Routine send(MonsterWave wave);
};

// Gives its object another title and sound while one of certain other components exists.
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

// After a use, the container next to it breaks with other particles and sounds.
class UO_Component_ReplaceContainerElements : public IUO_Component {
 public:
  engine::Ref<engine::SceneObject> custom_DestroyedParticles2;
  std::vector<engine::Ref<engine::Sound>> custom_DestroyedSFX;

  void OnUse(engine::Ref<Character> hero) override;
};
