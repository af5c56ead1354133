// Character: everything that happens over time, and death.
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_kinds.h"
#include "game/combat/hit/harm.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/camera/screen_effects.h"
#include "game/dungeon/floor/blood.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_end.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/hero_values.h"
#include "game/heroes/perks/perk_visuals.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"
#include "game/net/character_net_controller.h"
#include "game/net/creature_net_controller.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/ui/settings/settings_manager.h"

namespace {

using Perks = PerkEffectTypes;
using Ready = PassiveSkillTypes;

constexpr engine::Colour magenta{1, 0, 1, 1};

engine::Ref<PlayerController> playerOf(const Character& hero) {
  return engine::as<PlayerController>(hero.ctrl);
}

// --- Auras ---

constexpr float auraSeconds = 2;
constexpr float auraRadius = 3;
constexpr float burningRadius = 2;

bool isUndead(const Mob& mob) { return mob.mobClass == MobClassess::undead; }
bool isMechanism(const Mob& mob) { return mob.mobClass == MobClassess::mechanism; }

void loadOnce(engine::Ref<Debuff>& effect, const char* name) {
  if (!effect) effect = engine::resources::find<Debuff>(name);
}

// Extends an existing effect, because a new one would interrupt the monster each time.
void prolong(Mob& mob, IEffect& effect, const Debuff& model) {
  effect.timeReal(effect.time());
  if (const auto entity = mob.NetEntityCreature())
    entity->SendEvent_GetBuff(false, int(model.debuffType), effect.time(), effect.name,
                              effect.value());
}

// Skips monsters with a stronger effect of the same kind.
void spread(const Character& hero, const engine::Ref<Debuff>& effect, auto reaches) {
  if (!effect) return;
  for (const auto& mob : hero.NearestMobs(auraRadius)) {
    if (!reaches(*mob)) continue;
    const auto own = mob->BuffsGet(effect->debuffType);
    if (!own || own->value() < effect->value())
      mob->AddEffect(effect, {.pop = false});
    else if (own->value() == effect->value())
      prolong(*mob, *own, *effect);
  }
}

void spreadStench(Character& hero) {
  loadOnce(hero.zombieStenchDebuff, "ZombieStenchDebuff");
  spread(hero, hero.zombieStenchDebuff, [](const Mob& mob) {
    return !isUndead(mob) && !isMechanism(mob) && mob.mobClass != MobClassess::mutant;
  });
}

void spreadTerror(Character& hero) {
  loadOnce(hero.terrorDebuff, "TerrorDebuff");
  spread(hero, hero.terrorDebuff,
         [](const Mob& mob) { return !isUndead(mob) && !isMechanism(mob); });
}

void spreadSlowness(Character& hero) {
  if (!hero.slowDebuff)
    if (const auto model = engine::resources::find<Debuff>("SlowlyArrow"))
      hero.slowDebuff = engine::clone(model);  // a copy, because its strength depends on the ring
  if (!hero.slowDebuff) return;
  hero.slowDebuff->time(auraSeconds + 0.5f);  // lasts until the next pulse
  hero.slowDebuff->value(hero.ring_Aura_enemiesSlow);
  spread(hero, hero.slowDebuff,
         [&](const Mob& mob) { return mob.faction != hero.faction && !isMechanism(mob); });
}

void burn(Character& hero, MobClassess whom, float percent,
          const engine::Ref<engine::SceneObject>& flash) {
  const engine::Vec2 at = hero.object().position();
  bool hit = false;
  for (const auto& mob : hero.NearestMobs(burningRadius)) {
    if (mob->faction == hero.faction || mob->mobClass != whom ||
        hero.ctrl->ObstacleToTarget(mob->object().position()))
      continue;
    harm::hurt(*mob,
               (hero.Damage() + DamageStruct(hero.WeaponDamageNormalized())) * (percent * 0.01f));
    if (mob) harm::push(*mob, at, 3.3f);
    hit = true;
  }
  if (!hit || !flash) return;
  flash->setActive(false);
  flash->setActive(true);
}

void pulseAuras(Character& hero) {
  if (engine::time::nowSeconds() <= hero.nextAuraTick) return;
  hero.nextAuraTick = engine::time::nowSeconds() + auraSeconds;
  if (hero.zombieStench) spreadStench(hero);
  if (hero.terrorValue > 0) spreadTerror(hero);
  if (hero.ring_Aura_enemiesSlow > 0) spreadSlowness(hero);
  if (const float percent = hero.ring_Aura_dmgPercentForUndead; percent > 0)
    burn(hero, MobClassess::undead, percent, hero.ringAuraOnMe_antiUndead);
  if (const float percent = hero.ring_Aura_dmgPercentForHumanoid; percent > 0)
    burn(hero, MobClassess::humanoid, percent, hero.ringAuraOnMe_antiHumanoid);
}

// --- Other parts of a step ---

void showPoison(Character& hero, int playerID) {
  if (!hero.contrStretch && CameraController::Instance)
    hero.contrStretch = CameraController::Instance->GetContrastStretch(playerID);
  if (hero.contrStretch)
    hero.contrStretch->setEnabled(SettingsManager::vid_efPoisn() && hero.debuffDamagePoison > 0);
}

void pullCoins(const Character& hero) {
  const auto run = GameManager::Instance;
  if (hero.ringEff_coinsMagnetCount <= 0 || !run) return;
  const engine::Vec3 at = hero.object().position();
  const float share = std::min(1.f, engine::time::step() * 10);
  for (const auto& coin : run->dropCoins) {
    if (!coin || (coin->position() - at).squaredLength() >= 9) continue;
    if (!hero.ctrl->ObstacleToTarget(coin->position()))
      coin->position(engine::lerp(coin->position(), at, share));
  }
}

void regrowShield(Character& hero) {
  if (hero.ringEff_hpShieldsCount <= 0 || hero.ring_additionalHP >= hero.ring_additionalHP_max)
    return;
  hero.ring_additionalHP += engine::time::step();
  const auto& shield = hero.ringEff_shieldAddHP_Go;
  if (hero.ring_additionalHP > 0 && shield && !shield->isActive()) shield->setActive(true);
}

void suckBlood(Character& hero) {
  int puddles = 0;
  if (hero.eff_bloodsucker > 0 && hero.alive && hero.canRegen && hero.HP_persent() < 100 &&
      BloodManager::Instance)
    puddles = BloodManager::Instance->CheckStaingOnBlood(hero.ctrl->object().position(), 0.4f);
  if (puddles > 0)
    hero.HP_cur(hero.HP +
                engine::time::step() * static_cast<float>(hero.eff_bloodsucker * puddles));
  if (hero.eff_bloodsucker_visual) hero.eff_bloodsucker_visual->setActive(puddles > 0);
}

void showReadyPerks(Character& hero) {
  PassiveVisualEffectManager& visuals = *hero.effectManager;
  if (hero.HasPassiveParam(Perks::special_afterDelay_bonusDmg) &&
      engine::time::nowSeconds() >= hero.perk_dmgDelayTimer)
    visuals.OnPerkReady(Ready::DamageAfterDelay);
  if (hero.HasPassiveParam(Perks::perk_war_blockThunder_dmgTimer) &&
      engine::time::nowSeconds() >= hero.perk_war_blockThunderTimer)
    visuals.OnPerkReady(Ready::Warrior_BlockThunder);
  if (hero.perk_bonusHP_bonesCloak > 0 && hero.HasPassiveParam(Perks::perk_necr_bonesCloak_bonusHP))
    visuals.OnPerkReady(Ready::Necr_BoneCloak);
  if (hero.HasPassiveParam(Perks::special_dmg_lowHP))
    visuals.ToggleEffect(Ready::DamagePain, hero.HP_persent() < 50);
}

void regenerateWhileStanding(Character& hero) {
  if (!hero.HasPassiveParam(Perks::special_onStay_mpReg)) {
    hero.stayTimer = 0;
    return;
  }
  if (hero.ctrl->Direction().squaredLength() >= 0.2f)
    hero.stayTimer = 0;
  else if (!hero.isStaying())
    hero.stayTimer += engine::time::delta();
  hero.effectManager->ToggleEffect(Ready::Concentration, hero.isStaying());
}

// --- Death ---

void sendToPeers(Character& hero) {
  if (!Controller::IsConnected() && KeyBinding::localPlayerCount() <= 1) return;
  if (const auto entity = hero.NetEntityCharacter()) {
    // If the death is undone at once, it must not end the run for other players' ghosts.
    const auto run = GameManager::Instance;
    if (!run || !run->Players_Alived().empty() || !run->CarriesLifeCross(hero))
      entity->ChangeDiedState(true);
    if (entity->PlayerInfo && hero.OwnsHealth()) entity->PlayerInfo->Ready(false);
  }
  if (DungeonNetworkManager::Instance) DungeonNetworkManager::Instance->StopNextFloor();
}

void loseLevelProgress(Character& hero) {
  const float progress = hero.xp_cur + hero.xp_localCounter;
  if (progress <= 0) return;
  hero.AddXP(-engine::toIntTowardZero(progress), true, &hero.object(), false);
  hero.xp_cur = hero.xp_localCounter = 0;
}

void letGoOfButtons(Character& hero) {
  if (const auto player = playerOf(hero)) player->spdPress = player->strPress = false;
  if (hero.ctrl->blockWasPressed && PlayerInputManager::Instance)
    PlayerInputManager::Instance->Block(&hero, false, false);
}

void turnBossAway(const Character& hero) {
  const auto boss = BossAI::InstanceOnFloor;
  if (!boss || boss->_target != &hero.object()) return;
  boss->OverlapTargets(false);
  if (boss->_target) return;
  for (const auto& other : GameManager::Instance->Players_Alived())
    if (other->object().isActiveInHierarchy()) boss->_target = &other->object();
}

void becomeGhost(Character& hero) {
  loseLevelProgress(hero);
  letGoOfButtons(hero);
  turnBossAway(hero);
  const engine::Vec2 at = hero.object().position();
  show::text(at, engine::texts::translate("UI/Words/PlayerGhost"), magenta);
  show::textForPeers(at, "UI/Words/PlayerGhost", magenta);
  hero.SetGhostState();
  GameManager::Instance->ResetTargets(&hero.object());
}

engine::Routine waitForHost(engine::Ref<Character> hero, engine::Ref<engine::SceneObject> host) {
  const auto body = hero->get<engine::Body>();
  body->simulated(false);
  body->kind(engine::Body::Kind::Kinematic);
  while (host && (host->position() - hero->object().position()).squaredLength() > 5)
    co_await engine::nextPhysicsStep();
  body->simulated(true);
  body->kind(engine::Body::Kind::Dynamic);
}

}  // namespace

// --- Step ---

void Character::physicsStep() {
  const auto player = playerOf(*this);
  if (!player || (!player->controlled && Controller::IsConnected())) return;
  FixedUpdateTick();
  showPoison(*this, player->playerID());
  pulseAuras(*this);
  pullCoins(*this);
  regrowShield(*this);
  suckBlood(*this);
  showReadyPerks(*this);
  regenerateWhileStanding(*this);
}

std::vector<engine::Ref<Mob>> Character::NearestMobs(float distance) const {
  std::vector<engine::Ref<Mob>> near;
  if (!GameManager::Instance) return near;
  const auto add = [&](const engine::Ref<Mob>& mob) {
    const engine::Vec3 at = object().position();
    if (mob && (mob->object().position() - at).squaredLength() < distance * distance)
      near.push_back(mob);
  };
  for (const auto& ai : GameManager::Instance->mobsAI) {
    if (!ai) continue;
    for (const auto& summoned : ai->spawnList)
      if (summoned) add(summoned->get<Mob>());
    add(engine::as<Mob>(ai->_creature));
  }
  return near;
}

float Character::GetBonusHP() const {
  return std::max(ring_additionalHP, 0.f) + perk_bonusHP + perk_bonusHP_bonesCloak;
}

void Character::AddBonusHP(float value) {
  if (value >= 0 || ring_additionalHP >= -value) {
    ring_additionalHP += value;
    return;
  }
  float rest = -value;
  if (ring_additionalHP > 0) rest -= std::exchange(ring_additionalHP, 0.f);
  const float fromPerk = std::min(perk_bonusHP, rest);
  perk_bonusHP -= fromPerk;
  rest -= fromPerk;
  perk_bonusHP_bonesCloak = std::max(perk_bonusHP_bonesCloak - rest, 0.f);
}

// --- Death and ghost ---

void Character::Death() {
  alive = false;
  Immortal = false;
  const auto player = playerOf(*this);
  if (player) player->StopAllSkills(true, false);
  sendToPeers(*this);
  if (player) player->StopCharges();
  effects::endDebuffs(*this);

  const auto run = GameManager::Instance;
  if (run && !run_end::isLost(*run)) {  // another player can revive the hero
    becomeGhost(*this);
  } else {
    stopAllRoutines();
    bankExperience(*this);
    if (run) run->CharacterDeath(this);
  }

  const engine::Vec3 at = object().position();
  CreateBlood(true);
  if (!run || !run->isCrossReviving) show::effect(deadParticles, at - engine::Vec3{0, 0, 1}, 25);
}

void Character::SetGhostState() {
  for (const auto& part : customBodySprites) {
    if (!part) continue;
    part->material = alive ? defaultPlayerMaterial : ghostPlayerMaterial;
    part->colour = alive ? defaultPlayerColor : ghostPlayerColor;
  }
  object().layer = engine::layers::number(alive ? "Character" : "CharacterGhost");
  if (!alive) return;
  OnSceneLoaded.remove(this, &Character::OnSceneLoadedHandler);
  OnSceneLoaded.add(this, &Character::OnSceneLoadedHandler);
  OnSceneLoadedHandler();  // dying has removed the hero from all auras
}

void Character::CheckControlled(engine::Ref<Creature> creature) {
  if (!ctrl->controlledMob || ctrl->controlledMob->_creature != creature) return;
  ctrl->controlledMob = {};
  RemoveEffect(BuffTypes::Control);
}

void Character::ChangeFaction(c::Factions faction) {
  this->faction = faction;
  if (const auto player = playerOf(*this)) player->ChangePetsFaction(faction);
}

void Character::WaitHost(engine::Ref<engine::SceneObject> host) {
  stop(tempWaitHost);
  tempWaitHost = start(waitForHost(this, host));
}

void Character::RefreshCameraScreenEffects() {
  const auto player = playerOf(*this);
  if (player && NetConfirm() && CameraScreenFxService::Instance)
    CameraScreenFxService::Instance->SetActive(
        player->playerID(), CameraScreenFxId::BerserkerAdrenaline, IsBerserkerAdrenalineActive());
}
