// PlayerController: rolling, and returning to a free position.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/net/character_net_controller.h"
#include "game/net/dungeon_network_manager.h"

using engine::Ref;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float rollPrice = 4;

bool isSlowed(const Creature& creature) {
  return creature.BuffsContainsType(DebuffTypes::Slowly, DebuffTypes::SlowlySpeedAndAttack,
                                    DebuffTypes::Frost, DebuffTypes::Pertification);
}

bool isFree(Vec2 place, engine::LayerMask obstacles) {
  return engine::physics::inCircle(place, 0.05f, obstacles).empty();
}

}  // namespace

// --- Roll ---

void PlayerController::Roll() {
  if (!canMove || IsLockAttacks() || staing <= 0 || _direction == Vec2{}) return;
  if (_creature->BuffsContainsType(DebuffTypes::SlowlyFull)) {
    anim->trigger("GetDamage");
    return show::answer(object().position(), engine::texts::translate("Effects/Debuffs/SlowlyFull"),
                        {0.5f, 0.5f, 0.5f, 1});
  }
  _direction = _direction.unit();
  object().angle(_direction.angle());
  hurtInRoll.clear();
  if (_creature->alive) PushAndHurtNearby();
  if (IsConnected())
    if (const auto net = get<CharacterNetController>()) net->SendRollEvent();
  RollEffect();
  if (!stealth || !canDushInStealth) StopSkills();
  canMove = false;  // until the movement ends
  if (_creature->alive) PayRoll();
  StopAllSkills(false, true);
  BreakOffClips();
}

void PlayerController::PushAndHurtNearby() {
  const Ref<Character> hero = Hero();
  float push = 0.25f;
  if (int perk = 0; hero && hero->HasPassiveParam(PerkEffectTypes::special_dashPush, perk))
    _dash_perkPush = push += 0.1f * static_cast<float>(perk);
  if (int perk = 0; hero && hero->HasPassiveParam(PerkEffectTypes::special_dashDmg, perk))
    _dash_perkDmg = static_cast<float>(hero->DamageFull()) * static_cast<float>(perk) * 0.01f;
  if (hero) push *= 1 + static_cast<float>(hero->ring_pushAttackPercentMod) * 0.01f;

  for (const Ref<engine::Collider>& near :
       engine::physics::inCircle(object().position(), 0.5f, targets)) {
    if (!near) continue;
    const auto container = near->get<Container>();
    const auto other = near->get<Creature>();
    if (container && !container->hide && near->object().tag != "Wall") {
      container->SetDamage(1, false, false, {});
    } else if (const auto ai = near->get<AIController>(); other && ai) {
      harm::push(*other, object().position(), push);
      if (other->faction != _creature->faction) HurtInRoll(*other);
    }
  }
}

void PlayerController::HurtInRoll(Creature& other) {
  if (_dash_perkDmg <= 0 || std::ranges::count(hurtInRoll, Ref(&other)) > 0) return;
  hurtInRoll.push_back(&other);
  other.SetDamage(_dash_perkDmg, {.source = this});
}

float PlayerController::RollPrice() const {
  const float price = _creature->GetManaPrice(rollPrice);
  int perk = 0;
  if (const auto hero = as<Character>(_creature))
    hero->HasPassiveParam(PerkEffectTypes::params_dashPriceMP, perk);
  return price - price * static_cast<float>(perk) * 0.01f;
}

void PlayerController::PayRoll() { _creature->ST_cur(_creature->ST - RollPrice()); }

void PlayerController::RollEffect() {
  anim->resetTrigger("Reset");
  const Ref<Character> hero = Hero();
  if (_creature->ST < _creature->GetManaPrice(rollPrice) || isSlowed(*_creature)) {
    anim->trigger("rollSlow");
  } else {
    const bool asShadow = hero && hero->rollType == Character::customRollTypes::cloak_shadow;
    anim->trigger(asShadow ? "roll_cloakShadow" : "roll");
    if (hero && hero->rollCustomParticle)
      engine::spawn(hero->rollCustomParticle, object().child(0));
  }
  start(RollCloudRoutine(object().position()));
  OnRollDash();
}

engine::Routine PlayerController::RollCloudRoutine(Vec2 position) {
  co_await engine::seconds(0.125);
  show::soundInView(position, DushSounds);
  show::pooled(&AssetsContainerManager::pool_eff_rollCloud, *this, position, 2);
}

// --- Free positions ---

void PlayerController::CheckStablePosition() {
  constexpr float farOutside = 300;
  if (!rigid || !rigid->simulated()) return;
  const Vec2 here = object().position();
  if (std::abs(here.x) <= farOutside && std::abs(here.y) <= farOutside &&
      isFree(here, obstaclesLayer)) {
    lastStablePosition = here;
    needResetPos = false;
    notStableCounter = 0;
    return;
  }
  if (needResetPos && lastStablePosition != Vec2{}) {
    object().position(lastStablePosition);
    if (CameraController::Instance) CameraController::Instance->HardUpdatePosition();
  }
  if (lastStablePosition != Vec2{} && isFree(lastStablePosition, obstaclesLayer))
    needResetPos = true;
  else
    FindWayBack();
}

// Chooses the position of another hero, if possible. Otherwise, after some time, chooses the start
// of the floor in online games, or any free place, farther away with each attempt.
void PlayerController::FindWayBack() {
  constexpr int patience = 20;  // seconds
  const Ref<GameManager> run = GameManager::Instance;
  const bool isOnline = run && run->IsConnected();
  if (run && run->playerList.size() >= 2 && (!isOnline || !run->IsServer())) {
    for (const Ref<Character>& other : run->playerList) {
      if (!other || other == _creature || !other->object().isActiveInHierarchy()) continue;
      const Vec2 place = other->object().position();
      if (!isFree(place, obstaclesLayer)) continue;
      lastStablePosition = place;
      needResetPos = true;
    }
  } else {
    ++notStableCounter;
  }
  if (notStableCounter <= patience) return;
  if (isOnline) {
    const Ref<GenerationManager> floor = GenerationManager::Instance;
    if (floor && floor->useCustomCP)
      lastStablePosition = floor->customCharacterPosition;
    else if (DungeonNetworkManager::Instance)
      lastStablePosition = DungeonNetworkManager::Instance->SpawnPosition();
    needResetPos = true;
    return;
  }
  const float distance = 1.2f + 0.2f * static_cast<float>(notStableCounter - patience);
  const Vec2 place = Vec2(object().position()) + engine::random().inDisc().unit() * distance;
  if (!isFree(place, obstaclesLayer)) return;
  lastStablePosition = place;
  needResetPos = true;
}

void PlayerController::ResetLastStablePosition() {
  lastStablePosition = {};
  notStableCounter = 0;
}
