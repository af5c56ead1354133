#include "game/monsters/bosses/boss_ai.h"

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/player_input_manager.h"
#include "game/monsters/chosen_level.h"
#include "game/monsters/mob.h"
#include "game/net/boss_net_controller.h"

using engine::Ref;
using Prefs = FileBasedPrefs;

COMPONENT(BossAI, isHero, canBeStunned, gender, hp1, hp2, textName, forwardDirection, gems,
          FightStarted, NotGetArrows, damageZones, canBeParry, autoShakeOnSpawnDust,
          getDamageAnimationDirected, bloodTemplate, ActiveOnDeath, DeactiveOnDeath,
          KillEveryoneOnDeath, OpenAllOnDeath, dropPetSkills, dropModsList, maxSpawns, spawnCD,
          spawned, nextAgr, nextPois, archNext, nextSpawn, targetPC, targetPosition, mob,
          spawnersActive, dmg_limit_curValue, dmg_limit, containersDamageModifier, dustTemplate,
          dustSpawnPoints, lvlMod, preserveLvlFromSave, pendingHpAfterLoad, pendingHpMaxAfterLoad,
          pendingAttackDamageAfterLoad, _netEntity, StartFight, PushEveryone, PushFront,
          DamageFront, DamageBehind, ShakeScene, ShakeSceneLong, SpawnDust, SpawnDustForward,
          SpawnDustAll, PlayerSFX_Footstep, PlayHitSFX)

Ref<BossAI> BossAI::InstanceOnFloor;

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

void BossAI::frame() {
  UpdateStatsUI();
  Update();
}

Ref<BossNetworkCtrl_Pumpkinhead> BossAI::NetEntityBoss() {
  if (!_netEntity) _netEntity = get<BossNetworkCtrl_Pumpkinhead>();
  return _netEntity;
}

bool BossAI::NetConfirm() {
  if (isInEditor()) return false;
  return !IsConnected() || engine::net::decides(object());
}

bool BossAI::hasHall() { return !GameManager::isOnPlayersMap(); }

void BossAI::Start() {
  if (const auto monster = get<Mob>()) isHero = monster->mobPriority == MobPriority::hero;
}

void BossAI::EnsureInitialized() {
  if (!_creature || _creature->initialed) return;
  Start();  // also if another player's game controls the boss
  Initialize();
}

void BossAI::PrepareFromSave(int savedLvl, float hpCur, float hpMax, float savedAttackDamage) {
  if (!_creature) _creature = get<Creature>();
  if (_creature) _creature->lvl = std::max(savedLvl, 1);
  pendingHpAfterLoad = hpCur;
  pendingHpMaxAfterLoad = hpMax;
  pendingAttackDamageAfterLoad = savedAttackDamage;
  preserveLvlFromSave = true;
}

void BossAI::Initialize() {
  if (!NetConfirm() || _creature->initialed) return;
  Start();
  float dmgMod = 0;
  if (!std::exchange(preserveLvlFromSave, false))
    ApplyStatsForFreshSpawn(dmgMod);
  else if (pendingHpMaxAfterLoad > 0)
    ApplyStatsFromSave(dmgMod);
  else
    ApplyStatsForLegacySave(dmgMod);
  if (IsConnected() && NetEntityBoss()) NetEntityBoss()->Lvl(_creature->lvl);

  _creature->HP = _creature->HP_max();
  _creature->Init();
  if (const float saved = std::exchange(pendingHpAfterLoad, -1); saved >= 0)
    _creature->HP = std::min(saved, _creature->HP_max());
  for (const Ref<TrapSpikesTrigger>& zone : damageZones) {
    if (!zone) continue;
    zone->ignoreTrapsPowerMod = true;
    zone->damage *= dmgMod * (isHero ? 0.4f : 0.7f);
  }
  mob = get<Mob>();
  GameManager::Instance->curBossLvl = _creature->lvl;
}

void BossAI::beginAsHero() {
  Start();
  Initialize();
  mob = get<Mob>();
  if (EnsureAnim()) anim->set("animSpeed", animSpeed);
  staing = 1;
  isHero = true;
}

// --- Its level ---

namespace {

int storedForLeader(const char* key, int unset) {
  return Prefs::GetInt(key + std::to_string(classOfLeader()), unset);
}

bool isTowerBoss() { return GameManager::isTower() && Prefs::GetInt(keys::helloFromGates) == 0; }

}  // namespace

int BossAI::GetLvl(bool hero) {
  const float realLvl = float(storedForLeader(keys::realLvl_, 0));
  const auto local = heroOfLeader();
  const auto player = local ? local->get<PlayerController>() : nullptr;
  const float cleared = player ? float(player->clearedFloors) : 0;
  if (hero) {
    const float depth = float(GameManager::Instance->curDungLvl);
    return engine::toIntTowardZero(0.3f * depth + 0.025f * realLvl + 0.4f * cleared) + 1;
  }
  if (isTowerBoss()) return storedForLeader(keys::towerBossLvlCounter, 1);
  return engine::toIntTowardZero(0.35f * float(Prefs::GetInt(keys::curDeep, 1)) + 0.035f * realLvl +
                                 0.3f * cleared + 0.03f * float(Prefs::GetInt(keys::guildLvl, 1)));
}

int BossAI::ComputeFreshSpawnLvl() {
  if (get<ChosenLevel>()) return _creature->lvl;
  const int step = isHero ? 200 : 60;
  if (const auto hero = heroOfLeader(); hero && hero->realLvl > step)
    lvlMod += hero->realLvl / step;
  if (!isHero && TryInitTower()) return _creature->lvl;
  return GetLvl(isHero) + lvlMod;
}

bool BossAI::TryInitTower() {
  if (!isTowerBoss()) return false;
  if (const auto monster = get<Mob>()) {
    monster->XP_price /= 2;
    monster->mobPrice /= 2;
    monster->maxLoot /= 2;
  }
  _creature->lvl = storedForLeader(keys::towerBossLvlCounter, 1);
  return true;
}

// --- What the level makes of it ---

void BossAI::GetLevelStatMods(int lvl, bool hero, float& hpMod, float& dmgMod) {
  const float level = float(std::max(lvl, 1));
  hpMod = dmgMod = 0;
  const auto add = [&](float levels, float levelsToDoubleHealth, float damageEach) {
    hpMod += levels / levelsToDoubleHealth;
    dmgMod += damageEach * levels;
  };
  if (hero) {
    add(std::min(level, 15.f), 15, 1.2f);
    if (lvl > 20) add(std::min(level, 30.f) - 15, 28, 0.6f);
    if (lvl > 50) add(level - 30, 35, 0.2f);
  } else {
    add(std::min(level, 15.f), 12, 1.35f);
    if (lvl > 15) add(std::min(level, 30.f) - 15, 22, 0.6f);
    if (lvl > 30) add(std::min(level, 60.f) - 30, 18, 0.4f);
    if (lvl > 70) add(level - 70, 12, 0.5f);
  }
  ApplyLateGameBossBoost(lvl, hpMod, dmgMod, hero);
}

void BossAI::ApplyLateGameBossBoost(int lvl, float& hpMod, float& dmgMod, bool heroScaling) {
  const auto above = [lvl](int start, float each, float most) {
    return std::clamp(each * float(lvl - start), 0.f, most);
  };
  constexpr int late = LateBoostStartLvl, hard = LateBoostHardStartLvl;
  if (heroScaling) {
    hpMod *= 1 + above(late, 0.002f, 0.22f) + above(hard, 0.003f, 0.26f);
    dmgMod *= 1 + above(late, 0.005f, 0.16f) + above(hard, 0.003f, 0.18f);
  } else {
    hpMod *= 1 + above(late, 0.003f, 0.28f) + above(hard, 0.0035f, 0.34f);
    dmgMod *= 1 + above(late, 0.006f, 0.2f) + above(hard, 0.0035f, 0.26f);
  }
}

static void scaleArmorAndSize(Creature& creature, int lvl, bool hero) {
  if (auto* monster = dynamic_cast<Mob*>(&creature))
    monster->Armor = BossAI::ScaleBossArmor(monster->Armor, lvl, hero);
  const float size =
      std::clamp(1 + 0.001f * float(lvl) * (hero ? 0.7f : 1), 1.f, hero ? 1.7f : 2.5f);
  creature.object().localScale(creature.object().localScale() * size);
  // The damage zones keep their size, to match the areas shown before an attack.
  if (const auto zones = creature.object().child("zones"))
    zones->localScale(zones->localScale() / size);
}

void BossAI::ApplyLevelStats(Creature& creature, int lvl, bool hero, float hpMod, float dmgMod) {
  creature.HP_max(creature.HP_max() + float((hero ? 10 : 30) * lvl));
  creature.HP_max(creature.HP_max() + creature.HP_max() * hpMod);
  creature.attackDamage += creature.attackDamage * dmgMod;
  scaleArmorAndSize(creature, lvl, hero);
}

int BossAI::ScaleBossArmor(int baseArmor, int lvl, bool hero) {
  const float factor = hero && lvl < 300 ? 1.1f : 1.2f;
  int armor = baseArmor;
  for (const int threshold : {16, 31, 71, 151, 401})
    if (lvl >= threshold) armor = engine::toIntTowardZero(float(armor) * factor);
  return armor;
}

void BossAI::ScaleStatsForLevel(float baseHp, float baseDamage, int baseArmor, int lvl, bool hero,
                                float& hp, float& damage, int& armor) {
  float hpMod, dmgMod;
  GetLevelStatMods(lvl, hero, hpMod, dmgMod);
  hp = (baseHp + float((hero ? 20 : 50) * lvl)) * (1 + hpMod);
  damage = baseDamage * (1 + dmgMod);
  armor = ScaleBossArmor(baseArmor, lvl, hero);
}

// Returns the share by which the damage has grown.
static float growToLevel(BossAI& boss) {
  float hpMod, dmgMod;
  BossAI::GetLevelStatMods(boss._creature->lvl, boss.isHero, hpMod, dmgMod);
  BossAI::ApplyLevelStats(*boss._creature, boss._creature->lvl, boss.isHero, hpMod, dmgMod);
  return dmgMod;
}

void BossAI::raiseLootPrice(Container& container, int lvl) {
  container.price += container.price * 0.15f * float(std::clamp(lvl, 0, 10));
}

// Whether another player's game controls the boss and sends its strength.
static bool isCopy(BossAI& boss) { return Controller::IsConnected() && !boss.NetConfirm(); }

void BossAI::levelFromVictories(const char* counter, int unset, int least) {
  if (isCopy(*this) || get<ChosenLevel>() || TryInitTower()) return;
  _creature->lvl = std::max(hasHall() ? Prefs::GetInt(counter, unset) : unset, least);
  if (!hasHall()) return;
  for (const Ref<Container>& container :
       engine::findAll<Container>(engine::SceneObject::Inactive::Include))
    raiseLootPrice(*container, _creature->lvl);
}

void BossAI::growWithVictories() {
  if (isCopy(*this)) return;
  Creature& own = *_creature;
  const float level = float(own.lvl),
              realLvl = hasHall() ? float(storedForLeader(keys::realLvl_, 0)) : 0;
  own.HP_max(own.HP_max() + own.HP_max() * level * 0.5f + realLvl * 3.5f);
  own.HP = own.HP_max();
  own.attackDamage += 2 * level;
  own.Init();
}

engine::Routine BossAI::introduceBoss(float shown, float pause,
                                      std::vector<Ref<engine::Sound>> sounds) {
  mob = get<Mob>();
  if (!hasHall()) co_return StartFight();
  // Each game stops its own heroes; others would keep walking.
  std::vector<Ref<PlayerController>> heroes;
  if (const auto run = GameManager::Instance)
    for (const Ref<Character>& own : run->Player_Local())
      heroes.push_back(own->get<PlayerController>());
  if (heroes.empty()) heroes = engine::findAll<PlayerController>();
  if (heroes.empty()) co_return;
  targetPC = heroes[0];
  for (const auto& hero : heroes) hero->playerTarget = _creature;
  ActivateSpawners(false);
  if (const auto cameras = CameraController::Instance)
    cameras->ShowPoint(engine::Vec2(object().position()) - engine::Vec2{0, 2}, 0.3f, shown);
  for (const auto& hero : heroes) hero->Staing(0);
  UpdateStatsUI();
  show::soundEverywhere(sounds);
  // Also runs if the boss dies before the fight. Otherwise, the heroes could never move again.
  const engine::OnExit release([heroes] {
    for (const auto& hero : heroes)
      if (hero) hero->Staing(1);
  });
  co_await engine::seconds(pause);

  if (!targetPC) co_return;
  StartFight();
  _target = &targetPC->object();
  archNext = engine::time::nowSeconds() + 1;
  WG = GameManager::Instance->WG;
}

bool BossAI::tickCreature() {
  if (!NetConfirm()) return false;
  _creature->FixedUpdateTick();
  return _creature->alive;
}

void BossAI::ApplyStatsForFreshSpawn(float& dmgMod) {
  _creature->lvl = ComputeFreshSpawnLvl();
  for (const Ref<engine::SceneObject>& reward : ActiveOnDeath)
    if (!isHero && reward)
      if (const auto chest = reward->get<Container>()) raiseLootPrice(*chest, _creature->lvl);
  dmgMod = growToLevel(*this);
}

void BossAI::ApplyStatsForLegacySave(float& dmgMod) {
  pendingHpMaxAfterLoad = pendingAttackDamageAfterLoad = 0;
  const int saved = std::max(_creature->lvl, 1), fresh = ComputeFreshSpawnLvl();
  _creature->lvl = 2 * fresh < saved ? fresh : saved;
  dmgMod = growToLevel(*this);
}

void BossAI::ApplyStatsFromSave(float& dmgMod) {
  Creature& own = *_creature;
  own.lvl = std::max(own.lvl, 1);
  own.HP_max(std::exchange(pendingHpMaxAfterLoad, 0));
  if (const float saved = std::exchange(pendingAttackDamageAfterLoad, 0); saved > 0) {
    dmgMod = own.attackDamage > 0 ? saved / own.attackDamage - 1 : 0;
    own.attackDamage = saved;
  } else {
    float hpMod;
    GetLevelStatMods(own.lvl, isHero, hpMod, dmgMod);
    own.attackDamage += own.attackDamage * dmgMod;
  }
  scaleArmorAndSize(own, own.lvl, isHero);
}

// --- Its bar ---

void BossAI::StartFight() {
  FightStarted = true;
  if (!isHero && hasHall() && CameraController::Instance)
    CameraController::Instance->overrideTarget = &object();
}

void BossAI::UpdateStatsUI() {
  if (!_creature) return;
  if (!hp1 || !hp2 || !textName) {
    const auto hud = Creature::PIM();
    if (!hud) return;
    hp1 = hud->bossHp1;
    hp2 = hud->bossHp2;
    textName = hud->bossNameText;
  }
  if (const std::string name = _creature->creatureLocalizedName.text(); textName && !name.empty())
    textName->text(name + LvlStr(_creature->lvl));
  for (const Ref<engine::Image>& bar : {hp1, hp2})
    if (bar) bar->fillAmount(_creature->HP / _creature->HP_max());
}

std::string BossAI::LvlStr(int lvl) {
  constexpr const char* ones[] = {"", "I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX"};
  if (lvl < 0) return " XXX++";
  if (lvl <= 1) return "";
  if (lvl > 30) return " " + std::to_string(lvl);
  return " " + std::string(std::size_t(lvl / 10), 'X') + ones[lvl % 10];
}
