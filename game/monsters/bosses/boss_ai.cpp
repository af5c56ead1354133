#include "game/monsters/bosses/boss_ai.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(BossAI, isHero, canBeStunned, gender, hp1, hp2, textName, forwardDirection, gems,
          FightStarted, NotGetArrows, damageZones, canBeParry, autoShakeOnSpawnDust,
          getDamageAnimationDirected, bloodTemplate, ActiveOnDeath, DeactiveOnDeath,
          KillEveryoneOnDeath, OpenAllOnDeath, dropPetSkills, dropModsList, maxSpawns, spawnCD,
          spawned, nextAgr, nextPois, archNext, nextSpawn, targetPC, targetPosition, mob,
          spawnersActive, dmg_limit_curValue, dmg_limit, containersDamageModifier, dustTemplate,
          dustSpawnPoints, lvlMod, preserveLvlFromSave, pendingHpAfterLoad, pendingHpMaxAfterLoad,
          pendingAttackDamageAfterLoad, _netEntity, PushEveryone, PushFront, DamageFront,
          ShakeScene, ShakeSceneLong, SpawnDust, SpawnDustForward, SpawnDustAll, PlayerSFX_Footstep,
          PlayHitSFX)

engine::Ref<BossAI> BossAI::InstanceOnFloor;

BossAI::BossAI() = default;

BossAI::~BossAI() = default;

void BossAI::created() {
  AIController::created();
  InstanceOnFloor = this;
}

void BossAI::destroyed() {
  if (InstanceOnFloor == this) InstanceOnFloor = nullptr;
  AIController::destroyed();
}

engine::Ref<BossNetworkCtrl_Pumpkinhead> BossAI::NetEntityBoss() { return UNBUILT(); }

bool BossAI::NetConfirm() { return UNBUILT(true); }

void BossAI::Start() { UNBUILT(); }

void BossAI::EnsureInitialized() { UNBUILT(); }

void BossAI::PrepareFromSave(int savedLvl, float hpCur, float hpMax, float savedAttackDamage) {
  UNBUILT();
}

void BossAI::Initialize() { UNBUILT(); }

int BossAI::GetLvl(bool hero) { return UNBUILT(1); }

int BossAI::ComputeFreshSpawnLvl() { return UNBUILT(1); }

bool BossAI::TryInitTower() { return UNBUILT(); }

void BossAI::GetLevelStatMods(int lvl, bool hero, float& hpMod, float& dmgMod) { UNBUILT(); }

void BossAI::ApplyLateGameBossBoost(int lvl, float& hpMod, float& dmgMod, bool heroScaling) {
  UNBUILT();
}

void BossAI::ApplyLevelStats(Creature& creature, int lvl, bool hero, float hpMod, float dmgMod) {
  UNBUILT();
}

int BossAI::ScaleBossArmor(int baseArmor, int lvl, bool hero) { return UNBUILT(); }

void BossAI::ScaleStatsForLevel(float baseHp, float baseDamage, int baseArmor, int lvl, bool hero,
                                float& hp, float& damage, int& armor) {
  UNBUILT();
}

void BossAI::ApplyStatsForFreshSpawn(float& dmgMod) { UNBUILT(); }

void BossAI::ApplyStatsForLegacySave(float& dmgMod) { UNBUILT(); }

void BossAI::ApplyStatsFromSave(float& dmgMod) { UNBUILT(); }

void BossAI::StartFight() { UNBUILT(); }

void BossAI::UpdateStatsUI() { UNBUILT(); }

std::string BossAI::LvlStr(int lvl) { return UNBUILT(); }

void BossAI::CheckOtherTargets() { UNBUILT(); }

void BossAI::Update() { UNBUILT(); }

bool BossAI::AddDamageLimitValue(float value) { return UNBUILT(); }

void BossAI::OnGetDamage() { UNBUILT(); }

void BossAI::UpdateList() { UNBUILT(); }

void BossAI::OnDeath() { UNBUILT(); }

void BossAI::ActivateSpawners(bool enable) { UNBUILT(); }

void BossAI::ChangeRigidType(int type) { UNBUILT(); }

void BossAI::PushEveryone() { UNBUILT(); }

void BossAI::pushEveryone(float radius, float pushPower, float damage) { UNBUILT(); }

void BossAI::PushFront() { UNBUILT(); }

void BossAI::DamageFront(float damageMod) { UNBUILT(); }

void BossAI::RotateToTarget(GlobalDirection dir, float speedModifier) { UNBUILT(); }

void BossAI::RotateToPoint(engine::Vec3 point, GlobalDirection dir, bool useLerp,
                           bool ignoreStaing) {
  UNBUILT();
}

void BossAI::ShakeScene(float value) { UNBUILT(); }

void BossAI::ShakeSceneLong(float value) { UNBUILT(); }

void BossAI::RemoveArrowsFromBody() { UNBUILT(); }

void BossAI::SpawnDust(int legIndex) { UNBUILT(); }

void BossAI::spawnDustAt(engine::Vec2 position) { UNBUILT(); }

void BossAI::SpawnDustForward() { UNBUILT(); }

void BossAI::SpawnDustAll() { UNBUILT(); }

void BossAI::PlayerSFX_Footstep() { UNBUILT(); }

void BossAI::PlayHitSFX() { UNBUILT(); }

void BossAI::SpawnBlood(engine::Vec2 position, float angle) { UNBUILT(); }

void BossAI::ActivateParry() { UNBUILT(); }

void BossAI::ResetParry() { UNBUILT(); }

void BossAI::GetDamageAnimation(engine::Ref<engine::Object> source) { UNBUILT(); }
