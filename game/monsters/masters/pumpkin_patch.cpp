// BossAI_M_PumpkinHead: functions called by his animations.
#include "engine/core/random.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/masters/boss_pumpkin.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

// --- His hands ---

static void enable(const Ref<engine::Collider>& zone, bool hurts) {
  if (zone) zone->setEnabled(hurts);
}

void BossAI_M_PumpkinHead::setHands(bool hurt) {
  enable(rightHandCollider, hurt);
  enable(leftHandCollider, hurt);
}

void BossAI_M_PumpkinHead::lowerHands() {
  setHands(false);
  DisableRightHand_Box();
  DisableRightHand_Box_L();
}

void BossAI_M_PumpkinHead::EnableRightHand_Box() { enable(rightHandCollider_Box, true); }

void BossAI_M_PumpkinHead::DisableRightHand_Box() { enable(rightHandCollider_Box, false); }

void BossAI_M_PumpkinHead::EnableRightHand_Box_L() { enable(leftHandCollider_Box, true); }

void BossAI_M_PumpkinHead::DisableRightHand_Box_L() { enable(leftHandCollider_Box, false); }

void BossAI_M_PumpkinHead::EnableLeftKillerHand_Go() {
  leftKillerHand->setActive(true);
  leftDefHand->setActive(false);
  SFX_Scream();
}

void BossAI_M_PumpkinHead::DisableLeftKillerHand_Go() {
  leftKillerHand->setActive(false);
  leftDefHand->setActive(true);
}

void BossAI_M_PumpkinHead::DisableBackCrossbowHunter_Go() {
  if (crossbowOnBack) engine::destroy(crossbowOnBack);
}

void BossAI_M_PumpkinHead::SFX_Scream() {
  show::sound(object().position(), _creature->ExplosionSound);
}

void BossAI_M_PumpkinHead::SFX_Store() { show::sound(object().position(), _creature->ShieldHit); }

// --- What he shoots ---

void BossAI_M_PumpkinHead::shootArrow(const Ref<SceneObject>& model, Vec2 at, Vec2 direction,
                                      float damage, bool homes) {
  if (!NetConfirm()) return;
  const auto made = blow::makeProjectile(model, at);
  const auto arrow = made ? made->get<ArrowController>() : nullptr;
  if (!arrow) return;
  arrow->Init(damage * float(_creature->Damage()) * attackDamageMod,
              {.parent = _creature->faction,
               .direction = direction,
               .strAttack = true,
               .source = this,
               .stunMod = attackStunningMod});
  if (homes) arrow->followTarget = _target;
}

void BossAI_M_PumpkinHead::ArchEvent() {
  shootArrow(arrowGo, crossbowInHand->position(), crossbowInHand->forward(), 0.3f, true);
}

void BossAI_M_PumpkinHead::ArchEvent_Pumpkin() {
  const Vec2 ahead = object().forward();
  shootArrow(arrowGoKnive, Vec2(object().position()) + ahead, ahead, 0.5f, false);
}

// --- What grows ---

void BossAI_M_PumpkinHead::lead(AIController& pumpkin) {
  brain::followMaster(pumpkin);
  pumpkin._creature->faction = _creature->faction;
  pumpkin._target = _target;
  pumpkins.push_back(&pumpkin);
  spawned.push_back(&pumpkin.object());
}

void BossAI_M_PumpkinHead::SpawnPumpkins() {
  auto& dice = engine::random();
  const float health = _creature->HP / _creature->HP_max();
  maxPumps = health > 0.75f ? 1 : health > 0.4f ? 2 : 3;
  std::vector<Vec2> spots = pumpksPositions;
  if (spots.empty())  // players' maps have no fixed places
    for (int i = 0; i < 4; ++i)
      spots.push_back(GameManager::Instance->GetPositionAround(object().position(), 2, 4, 0));
  for (const Vec2 spot : spots)
    for (int tries = NetConfirm() ? maxPumps : 0; tries > 0; --tries) {
      if (!dice.shareChance(0.3f)) continue;
      const Vec2 at = spot + Vec2{dice.range(-0.6f, 0.6f), dice.range(-0.6f, 0.6f)};
      const auto grown = CustomNetwork::Instantiate(pumpkinTemplate, at);
      if (const auto mind = grown ? grown->get<AIController>() : nullptr) lead(*mind);
      show::effect(_creature->bloodParticle, at, 2);
    }
  SFX_Scream();
}

void BossAI_M_PumpkinHead::GenerateSpikes() {
  if (NetConfirm()) start(GenerateSpikesCoroutine());
}

void BossAI_M_PumpkinHead::InstantiateSpike(Vec2 position) {
  if (NetConfirm()) start(InstantiateSpikeCoroutine(position));
}

engine::Routine BossAI_M_PumpkinHead::GenerateSpikesCoroutine() {
  auto& dice = engine::random();
  for (int tries = 0; tries < 5; ++tries) {
    if (dice.shareChance(0.6f) && _target)
      InstantiateSpike(Vec2(_target->position()) +
                       Vec2{dice.range(-1.f, 1.f), dice.range(-1.f, 1.f)});
    co_await engine::seconds(0.4);
  }
}

engine::Routine BossAI_M_PumpkinHead::InstantiateSpikeCoroutine(Vec2 position) {
  const float warning = brain::squaredDistanceTo(*this, position) < 3 ? 0.5f : 1;
  if (const auto mark = CustomNetwork::Instantiate(particleLoop, position))
    engine::destroy(mark, warning);
  co_await engine::seconds(warning);

  ShakeScene(0.45f);
  show::effect(_creature->bloodParticle, position, 1);
  const auto spike = CustomNetwork::Instantiate(engine::random().pick(Spikes), position,
                                                float(engine::random().range(0, 360)));
  if (const auto blade = spike ? spike->getInChildren<TrapSpikesTrigger>() : nullptr) {
    blade->ParentDamageSource = this;
    blade->get<engine::Collider>()->setEnabled(true);
  }
  if (spike) engine::destroy(spike, 1);
  co_await engine::seconds(1);
  show::effect(_creature->bloodParticle, position, 1);
}
