// BossAI_M_Butcher: functions called by his animations.
#include "engine/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/camera/minimap_camera.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/bosses/beam.h"
#include "game/monsters/bosses/boss_reach.h"
#include "game/monsters/masters/boss_butcher.h"
#include "game/monsters/mob.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

// --- Blades ---

static void enable(const Ref<engine::Collider>& collider, bool isOn) {
  if (collider) collider->setEnabled(isOn);
}

void BossAI_M_Butcher::ChangeWeaponState(int value) {
  const Ref<engine::Collider> edges[] = {collBlade, collAxe1, collAxe2},
                              shafts[] = {collShaft_blade, collShaft_axe1, collShaft_axe2};
  const int weapon = std::abs(value);
  if (weapon >= 1 && weapon <= 3) {
    enable(collShaft_blade, value > 0);
    enable(collShaft_axe2, value > 0);
    if (!secondPhase) enable(collShaft_axe1, value > 0);
    enable(edges[weapon - 1], value > 0);
    if (value < 0) enable(shafts[weapon - 1], false);
  } else {
    for (const auto& collider : edges) enable(collider, false);
    for (const auto& collider : shafts) enable(collider, false);
  }
  ResetParry();
}

void BossAI_M_Butcher::ChangeState_CollBlade(bool hurts) { enable(collBlade, hurts); }

void BossAI_M_Butcher::ChangeState_CollAxe_TwoHanded(bool hurts) { enable(collAxe1, hurts); }

void BossAI_M_Butcher::ChangeState_CollAxe(bool hurts) { enable(collAxe2, hurts); }

// --- On chains ---

static void takeBack(const Ref<SceneObject>& thrown, const Ref<ModifyLineRenderer>& chain) {
  if (thrown) thrown->setActive(false);
  if (chain) chain->ResetTarget();
}

static void release(Ref<SceneObject>& thrown, const Ref<SceneObject>& model,
                    const engine::Collider& weapon, const Ref<ModifyLineRenderer>& chain) {
  const SceneObject& place = weapon.object();
  if (!thrown) thrown = engine::spawn(model, {place.position()});
  thrown->position(place.position());
  thrown->angle(place.angle());
  thrown->localScale(place.worldScale());
  thrown->setActive(true);
  if (chain) chain->_followTarget = thrown;
}

void BossAI_M_Butcher::SpawnDummy(int index) {
  if (index == 1) {
    release(dummyBlade_Temp, dummyBlade_Template, *collBlade, mlr_blade);
  } else if (index == 2 || index == 3) {
    release(dummyAxe_Temp, dummyAxe_Template, *collAxe2, mlr_axe);
    if (const auto look = dummyAxe_Temp->getInChildren<engine::Sprite>())
      look->picture = index == 2 ? axe_inGround : axe_def;
  }
  if (index == 0 || index == -1) takeBack(dummyBlade_Temp, mlr_blade);
  if (index == 0 || index == -2) takeBack(dummyAxe_Temp, mlr_axe);
  chainDushState = index == 3 ? ChainDushState::AxeFoundTarget : ChainDushState::_none;
  TryGetAxeChainPosition();
}

// In case a stun has interrupted the animation that would do it.
void BossAI_M_Butcher::takeBackThrown() {
  const auto isOut = [](const Ref<SceneObject>& thrown) { return thrown && thrown->isActive(); };
  if (chainDushState != ChainDushState::_none || isOut(dummyBlade_Temp) || isOut(dummyAxe_Temp))
    SpawnDummy(0);
}

// --- Knives and fire ---

void BossAI_M_Butcher::ArchEvent_3() {
  const float health = _creature->HP_persent();
  multiArch = health > 72 ? 3 : health > 45 ? 5 : 7;
  ArchEvent(1);
}

void BossAI_M_Butcher::ArchEvent_Circle() {
  const Vec2 ahead = object().forward(), left = brain::left(*this);
  for (const Vec2 way :
       {left, left + ahead, ahead, ahead - left, -left, -left - ahead, -ahead, left - ahead})
    SpawnArrow(object().position(), way, _creature->Damage(), {.addPush = true});
}

void BossAI_M_Butcher::throwFireball(Vec2 direction, float damageMod) {
  const Vec2 from = Vec2(object().position()) + object().forward() * 1.5f;
  const auto ball =
      SpawnArrow(from, direction, _creature->Damage() * damageMod,
                 {.addPush = true, .addPowerShootTrail = true, .arrowGoCustom = fireballTemplate});
  if (!ball) return;
  ball->AddMaxTargets(3);
  ball->SetExplRadius(2);
}

void BossAI_M_Butcher::ArchFireball_Single() { throwFireball(object().forward(), 2.5f); }

void BossAI_M_Butcher::ArchFireballs() {
  const Vec2 ahead = object().forward(), aside = brain::left(*this) * 0.6f;
  for (const Vec2 way : {ahead, ahead + aside, ahead - aside}) throwFireball(way, 2);
}

void BossAI_M_Butcher::AttachFirePreview(int weapon) {
  if (!firePreview) return;
  if (weapon == 0) firePreview->target = &collAxe1->object();
  if (weapon == 1) firePreview->target = &collAxe2->object();
}

void BossAI_M_Butcher::ButcherExplosion() {
  const Vec2 here = object().position(), ahead = object().forward();
  const Vec2 fire = firePreview ? Vec2(firePreview->object().position()) : here + ahead * 1.5f;
  show::effect(fireExplosionTemplate, fire, 1.3);
  const BossReach reach(*this, here + ahead * 1.5f, 2.5f, targets);
  for (const auto* side : {&reach.enemies, &reach.allies})
    for (const Ref<Creature>& victim : *side) {
      if (!victim || spares(*victim)) continue;
      victim->SetDamage(_creature->Damage() * 3,
                        {.notPlayerDamage = true, .source = this, .strAttack = true});
      if (victim && victim->ctrl) victim->ctrl->PushMeFromPoint(here + ahead, 4);
    }
  for (const Ref<Container>& container : reach.containers)
    if (container) container->SetDamage(8, true, false, &object());
  blow::leaveScorchMark(fire);
}
