#include "game/monsters/bosses/boss_paladin.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/combat/hit/harm.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/floor/blood.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/bosses/boss_reach.h"
#include "game/monsters/bosses/paladin_hammer.h"
#include "game/monsters/mob.h"

COMPONENT(BossAI_Paladin, HummerChild, SecondHandLeft, SecondHandRight, HummerGo, Particles2,
          doorEnter, doorExit, hummerSkill, nextSkill, block, blockNext, secondPhase, RockParticles,
          RockParticlesBack, RockDebuff, rockPosition, rockPhase, rockPhaseStart, rockTimer,
          rockMainCD, rockTime, rockCD, rockRange, SFX_Scream, SFX_Abyss, SFX_StoneCrashes,
          triggerEvent, secondPhaseTime, range, InitBoss, RockEvent, InstParticles, Attack360Event,
          HummerSkillEvent, PlaySFX_Scream)

using brain::byChance;
using engine::Ref;
using engine::Vec2;
using engine::time::nowSeconds;

BossAI_Paladin::BossAI_Paladin() { useSkillCD = 1.5f; }

BossAI_Paladin::~BossAI_Paladin() = default;

namespace {

float healthShare(const BossAI& boss) { return boss._creature->HP / boss._creature->HP_max(); }

}  // namespace

void BossAI_Paladin::frame() {
  if (!NetConfirm()) {
    followOwner();
    return BossAI::frame();
  }
  if (!_target || !_target->isActive()) return;
  UpdateStatsUI();
  if (!rockPhaseStart && !rockPhase) Rotate(_target->position() - object().position());
  Update();
}

// --- What he does next ---

// The position of his target, with the squared distance.
struct BossAI_Paladin::Sight {
  Vec2 prey;
  float distance, degrees;
};

void BossAI_Paladin::physicsStep() {
  if (!NetConfirm()) return;
  if (!FightStarted) {
    if (_creature->initialed && !isStirred_ && _creature->HP < _creature->HP_max()) wakeUp();
    return;
  }
  if (rockPhase && stone_) return;
  if (!tickCreature() || rockPhase) return;  // stuns must end before he turns to stone
  if (secondPhaseTime != -1 && secondPhase && SecondHandRight->colour.a < 0.8f) {
    secondPhaseTime += engine::time::step();
    if (secondPhaseTime <= 3) return;
    SecondPhaseEvent();
    secondPhaseTime = -1;
    return;
  }
  CheckOtherTargets();
  if (!tryFollowing() && _target && decide() == Next::Shown) UpdateAnimator();
}

BossAI_Paladin::Next BossAI_Paladin::decide() {
  const Vec2 prey = _target->position();
  const Sight sight{prey, brain::squaredDistanceTo(*this, prey), brain::angleTo(*this, prey)};
  if (rockPhaseStart) {
    speed_mod = 1.2f;
    const float way = brain::squaredDistanceTo(*this, rockPosition);
    MoveMain(rockPosition, way, true);
    if (way < 10) StartRockPhase();
    return Next::Over;
  }
  if (staing == 0) ResetVelocity();
  if (tryBeginChange()) return Next::Over;
  anim->set("Block", block);
  const bool advances =
      (sight.distance > 3 || (sight.degrees < 45 && byChance(0.2f))) && staing > 0;
  if (!(advances ? advance(sight) : standClose(sight))) MoveMain(prey, sight.distance, true);
  return Next::Shown;
}

// Starts the second phase, or turns him to stone.
bool BossAI_Paladin::tryBeginChange() {
  const bool isHurt = healthShare(*this) < 0.6f;
  if (isHurt && !secondPhase) {
    Staing(0);
    anim->trigger("SecondPhase");
    secondPhase = true;
    rockTimer = nowSeconds() + 10;
    secondPhaseTime = 0;
    return true;
  }
  if (!isHurt || nowSeconds() <= rockTimer || !byChance(0.05f)) return false;
  if (!hasHall()) rockPosition = object().position();
  return rockPhaseStart = true;
}

// Returns false if he did nothing else and should walk on.
bool BossAI_Paladin::advance(const Sight& sight) {
  if (ObstacleToTarget(sight.prey, true)) return false;
  if (sight.distance > 5 && sight.degrees < 15 && byChance(0.25f)) {
    if (byChance(0.1f) && nowSeconds() > nextSkill && !HummerGo->object().isActive())
      UseHummerSkill();
    else if (byChance(0.03f) && nowSeconds() > archNext)
      ShieldArch();
    return true;
  }
  if (!secondPhase && nowSeconds() > blockNext && byChance(0.1f)) {
    block = !block;
    speed_mod = block ? 0.8f : 1;
    anim->set("Block", block);
    blockNext = nowSeconds() + shieldCD;
    return true;
  }
  if (sight.distance > 0.6f) return false;
  const Vec2 here = object().position();
  MoveMain(here - object().forward() - brain::left(*this), sight.distance, false);
  return true;
}

bool BossAI_Paladin::standClose(const Sight& sight) {
  if (secondPhase && sight.degrees > 40 && byChance(0.2f) && nowSeconds() > nextSkill &&
      staing > 0) {
    anim->trigger("Attack360");
    nextSkill = nowSeconds() + 6;
    return true;
  }
  if (sight.distance < 2.4f && nowSeconds() > nextAttack && sight.degrees < 30 && staing > 0) {
    strike(sight);
    return true;
  }
  if (sight.distance > 0.6f) return false;
  MoveMain(Vec2(object().position()) - object().forward(), sight.distance, false);
  return true;
}

void BossAI_Paladin::strike(const Sight& sight) {
  constexpr int blow = 0, heavyBlow = 3;
  if (secondPhase && byChance(0.5f))
    anim->trigger(byChance(0.75f) ? "AttackStr2" : "AttackHunt2");
  else if (sight.degrees < 15 && byChance(0.3f))
    anim->trigger("AttackHunt");
  else
    Attack(byChance(0.75f) ? blow : heavyBlow);
  nextAttack = nowSeconds() + _creature->attackCD * (secondPhase ? 0.5f : 1);
}

// --- His skills ---

void BossAI_Paladin::lowerShield() {
  block = false;
  anim->set("Block", false);
}

void BossAI_Paladin::UseHummerSkill() {
  nextSkill = nowSeconds() + 5;
  anim->trigger("Hummer");
  speed_mod = 1;
  lowerShield();
}

void BossAI_Paladin::ShieldArch() {
  archNext = nowSeconds() + 2 * _creature->attackCD;
  const float health = healthShare(*this);
  multiArch = health > 0.88f ? 3 : health > 0.15f ? 5 : 7;
  anim->trigger("Arch");
}

void BossAI_Paladin::HummerSkillEvent() {
  HummerChild->setActive(hummerSkill);
  if (hummerSkill) {
    HummerGo->object().setActive(false);
  } else {
    engine::SceneObject& thrown = HummerGo->object();
    thrown.position(HummerChild->position());
    thrown.angle(HummerChild->angle());
    if (secondPhase) HummerGo->timeToActive += 1;
    HummerGo->follow = secondPhase;
    thrown.setActive(true);
  }
  nextSkill = nowSeconds() + useSkillCD;
  hummerSkill = !hummerSkill;
}

void BossAI_Paladin::Attack360Event() {
  const Vec2 here = object().position();
  const BossReach reach(*this, here, 1.8f, targets);
  for (const Ref<Creature>& victim : reach.enemies) {
    if (!victim || !NetConfirm()) continue;
    harm::hurt(*victim, _creature->attackDamage);
    if (victim) harm::push(*victim, here, 2.5f);
  }
  for (const Ref<Container>& container : reach.containers)
    if (container) container->SetDamage(1, true, false, &object());
  show::sound(here, SFX_Abyss);
}

void BossAI_Paladin::PlaySFX_Scream() { show::sound(object().position(), SFX_Scream); }

// --- His second shape ---

void BossAI_Paladin::showSecondHands(bool areShown) {
  for (const Ref<engine::Sprite>& hand : {SecondHandLeft, SecondHandRight})
    hand->colour = engine::Colour{1, 1, 1, areShown ? 1.f : 0.f};
}

void BossAI_Paladin::SecondPhaseEvent() {
  if (const auto blood = BloodManager::Instance)
    for (int i = 0; i < 3; ++i) blood->SpawnBlood(BloodType::poison, object().position(), range);
  showSecondHands(true);
  mob->mobClass = MobClassess::mutant;
  mob->bloodType = BloodType::poison;
  mob->Armor += 60;
  animSpeed *= 1.15f;
  anim->set("animSpeed", animSpeed);
  speed_rotate = 3;
  object().localScale(1.6f);
  speed_mod = 1.3f;
  lowerShield();
  blockNext = nowSeconds() + 99;
  Attack360Event();
}

// --- Stone ---

void BossAI_Paladin::StartRockPhase() {
  staing = 0;
  rockPhase = true;
  brain::halt(*this);
  rigid->freezePosition(true);
  rigid->freezeRotation(true);
  anim->set("rockPhase", true);
}

void BossAI_Paladin::RockEvent() {
  InstParticles(0);
  if (!stone_) stone_ = start(RockRoutine());  // may still be running after a stun
}

engine::Routine BossAI_Paladin::RockRoutine() {
  RockParticles->setActive(true);
  const int armour = mob->Armor;
  mob->Armor += 180;
  const double end = nowSeconds() + rockTime;
  range = rockRange;
  double nextPulse = nowSeconds();
  for (bool bursts = false; nowSeconds() < end; co_await engine::nextPhysicsStep()) {
    if (nowSeconds() < nextPulse) continue;
    nextPulse += rockCD;
    range = std::clamp(range + 3.5f * engine::time::step(), rockRange, 10.f);
    RockParticles->localScale(range / object().worldScale().x);
    const BossReach reach(*this, object().position(), range, targets);
    for (const Ref<Creature>& victim : reach.enemies)
      if (victim) victim->AddPetrification(RockDebuff, 1);
    if (!bursts && end - nowSeconds() < 0.4) {
      bursts = true;
      show::effect(RockParticlesBack, object().position(), 5);
    }
  }
  rockPhase = rockPhaseStart = false;
  rockTimer = nowSeconds() + rockMainCD;
  RockParticles->setActive(false);
  rigid->freezePosition(false);
  mob->Armor = armour;
  speed_mod = 1;
  anim->set("rockPhase", false);
}

void BossAI_Paladin::InstParticles(int kind) {
  const Vec2 here = object().position();
  show::effect(Particles2, kind == 0 ? here : here + object().forward(), 2,
               float(engine::cosmeticRandom().range(0, 360)));
  const float strength = 0.4f - 0.1f * float(kind);
  show::shake(strength, strength);
  show::sound(here, SFX_StoneCrashes);
}
