#pragma once

#include <string>
#include <vector>

#include "game/camp/forward.h"
#include "game/combat/forward.h"
#include "game/dungeon/forward.h"
#include "game/flow/forward.h"
#include "game/input/forward.h"
#include "game/items/equipment.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/forward.h"

class BossNetworkCtrl_Pumpkinhead;
class TrapSpikesTrigger;
class UO_Door;
enum class GlobalDirection : int;

// Base class of all bosses: level, health bar, stagger and rewards.
class BossAI : public AIController {
 public:
  using GlobalDirection = ::GlobalDirection;
  static constexpr int LateBoostStartLvl = 35;
  static constexpr int LateBoostHardStartLvl = 80;
  static engine::Ref<BossAI> InstanceOnFloor;

  BossAI();
  ~BossAI() override;

  // Fight
  bool isHero = false;
  bool canBeStunned = true;
  SO_ItemEquip::Genders gender = SO_ItemEquip::Genders::He;  // grammatical gender of its name
  engine::Ref<engine::Image> hp1;
  engine::Ref<engine::Image> hp2;
  engine::Ref<engine::Label> textName;
  GlobalDirection forwardDirection = GlobalDirection::Up;
  engine::Ref<engine::SceneObject> gems;
  bool FightStarted = false;
  bool NotGetArrows = false;  // projectiles do not stick in its body
  std::vector<engine::Ref<TrapSpikesTrigger>> damageZones;
  bool canBeParry = false;
  bool autoShakeOnSpawnDust = true;
  bool getDamageAnimationDirected = false;
  engine::Ref<engine::SceneObject> bloodTemplate;

  // Reward
  std::vector<engine::Ref<engine::SceneObject>> ActiveOnDeath;
  std::vector<engine::Ref<engine::SceneObject>> DeactiveOnDeath;
  bool KillEveryoneOnDeath = true;
  std::vector<engine::Ref<UO_Door>> OpenAllOnDeath;
  std::vector<engine::Ref<PetSkill>> dropPetSkills;
  std::vector<engine::Ref<TowerMod>> dropModsList;

  // Minions
  int maxSpawns = 4;
  float spawnCD = 1.5f;
  std::vector<engine::Ref<engine::SceneObject>> spawned;

  // State
  float nextAgr = 0;
  float nextPois = 0;
  float archNext = 0;
  float nextSpawn = 0;
  engine::Ref<PlayerController> targetPC;  // used if there is no other target
  engine::Vec2 targetPosition;
  engine::Ref<Mob> mob;
  bool spawnersActive = false;
  float dmg_limit_curValue = 0;
  float dmg_limit = 35;  // damage until it staggers; increases each time
  float containersDamageModifier = 1;
  engine::Ref<engine::SceneObject> dustTemplate;
  std::vector<engine::Ref<engine::SceneObject>> dustSpawnPoints;  // one per leg

  // Level
  int lvlMod = 0;
  bool preserveLvlFromSave = false;
  float pendingHpAfterLoad = -1;  // negative: nothing to restore
  float pendingHpMaxAfterLoad = 0;
  float pendingAttackDamageAfterLoad = 0;
  engine::Ref<BossNetworkCtrl_Pumpkinhead> _netEntity;

  // Level
  void created() override;
  void destroyed() override;
  void frame() override;
  engine::Ref<BossNetworkCtrl_Pumpkinhead> NetEntityBoss();
  void NetEntityBoss(engine::Ref<BossNetworkCtrl_Pumpkinhead> entity) { _netEntity = entity; }
  bool NetConfirm();  // whether this game controls the boss
  // Whether the boss has its own hall, with a door that opens when it dies. On players' maps it is
  // a monster like any other, and does not change the rest of the map.
  static bool hasHall();
  void Start();
  void EnsureInitialized();
  void PrepareFromSave(int savedLvl, float hpCur, float hpMax, float savedAttackDamage);
  void Initialize();
  static int GetLvl(bool hero);
  int ComputeFreshSpawnLvl();
  bool TryInitTower();
  static void GetLevelStatMods(int lvl, bool hero, float& hpMod, float& dmgMod);
  static void ApplyLateGameBossBoost(int lvl, float& hpMod, float& dmgMod, bool heroScaling);
  static void ApplyLevelStats(Creature& creature, int lvl, bool hero, float hpMod, float dmgMod);
  static int ScaleBossArmor(int baseArmor, int lvl, bool hero);
  static void ScaleStatsForLevel(float baseHp, float baseDamage, int baseArmor, int lvl, bool hero,
                                 float& hp, float& damage, int& armor);
  void ApplyStatsForFreshSpawn(float& dmgMod);
  void ApplyStatsForLegacySave(float& dmgMod);
  void ApplyStatsFromSave(float& dmgMod);
  void StartFight();
  void UpdateStatsUI();
  static std::string LvlStr(int lvl);

  // Fight
  void CheckOtherTargets();
  void Update();
  bool AddDamageLimitValue(float value);  // returns whether it staggers now
  virtual void OnGetDamage() {}
  void UpdateList();
  void OnDeath();  // has an effect only once
  void ActivateSpawners(bool enable);
  void ChangeRigidType(int type);
  void PushEveryone();
  void pushEveryone(float radius, float pushPower, float damage);
  void PushFront();
  void DamageFront(float damageMod);
  void DamageBehind(float damageMod);  // at the same distance behind it
  // Its attacks hurt other monsters, but not a hero whom it helps, or his companions.
  bool spares(const Creature& other) const;
  void RotateToTarget(GlobalDirection dir, float speedModifier);
  void RotateToPoint(engine::Vec3 point, GlobalDirection dir, bool useLerp, bool ignoreStaing);
  void ShakeScene(float value);
  void ShakeSceneLong(float value);
  void RemoveArrowsFromBody();
  void SpawnDust(int legIndex);
  void spawnDustAt(engine::Vec2 position);
  void SpawnDustForward();
  void SpawnDustAll();
  void PlayerSFX_Footstep();
  void PlayHitSFX();
  void SpawnBlood(engine::Vec2 position, float angle);
  void ActivateParry();
  void ResetParry();
  void GetDamageAnimation(engine::Ref<engine::Object> source);
  void contactBegan(engine::Collider& other) override;

 protected:
  // Updates its effects. Returns false if another game controls it, or an effect has killed it.
  bool tickCreature();
  // Follows a scenario or its master if there is reason. Returns whether it does: then it does not
  // fight. Call CheckOtherTargets() first, because a master is only followed when nobody is near.
  bool tryFollowing();
  virtual bool canAct() const { return canMove && staing != 0; }
  // Unlocks and removes things after its death. Called in all games.
  virtual void defeated() {}
  // A victory outside the tower unlocks places, and makes the next boss of this kind stronger.
  static void recordVictory(const char* counter, const char* achievement,
                            std::initializer_list<const char*> places);
  static void raiseLootPrice(Container& container, int lvl);
  void beginAsHero();  // for bosses with the rank "hero", which appear on ordinary floors
  // For bosses of arenas: sets the level from the counter, and improves the chests accordingly.
  void levelFromVictories(const char* counter, int unset, int least = 0);
  void growWithVictories();  // raises health and damage, then initialises the creature
  // Shows the boss for `shown` seconds, and starts the fight after `pause`. Heroes cannot move.
  engine::Routine introduceBoss(float shown, float pause,
                                std::vector<engine::Ref<engine::Sound>> sounds);

 private:
  void noticeEnemies();

  bool isDefeated_ = false;
  bool hasMet_ = false;
};
