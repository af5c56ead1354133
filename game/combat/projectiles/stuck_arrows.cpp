// Projectiles stuck in a creature's body.
#include "game/combat/projectiles/stuck_arrows.h"

#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/render/figure.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"

using engine::as;
using engine::Ref;
using engine::SceneObject;

namespace {

// With this perk, each arrow slows the victim down by this percentage.
void slowDown(const Creature& victim, int percent) {
  if (percent == 0 || !victim.ctrl) return;
  const float arrows = static_cast<float>(victim.GetArrowsStuckCount());
  victim.ctrl->speedMod_arrowStucks =
      std::max(1 - 0.01f * static_cast<float>(percent) * arrows, 0.f);
}

// The victim moves in its owner's game, which gets the slowdown as a debuff.
void sendSlowdown(Creature& victim, float time) {
  const float slower = 100 * (1 - victim.ctrl->speedMod_arrowStucks);
  const auto other = victim.BuffsGet(DebuffTypes::Slowly);
  if (slower <= 0 || !harm::isRemote(victim) || (other && other->value() > slower)) return;
  const auto model =
      AssetsContainerManager::shared(&AssetsContainerManager::eff_d_onAttack_slowdown);
  if (!model) return;
  const auto slowness = engine::clone(model);
  slowness->_value = slower;
  slowness->_time = slowness->_timeReal = time;
  victim.AddEffect(slowness, {.pop = false});
}

void pullOut(Creature& victim, const Ref<SceneObject>& arrow, int slowdown) {
  if (!arrow || std::erase(victim.arrowsStuck, arrow) == 0) return;
  engine::destroy(arrow);
  slowDown(victim, slowdown);
}

engine::Routine stick(Ref<Creature> victim, Ref<SceneObject> arrow, float time, int slowdown) {
  attachToBody(*arrow);
  engine::SceneObject& whole = victim->object();
  arrow->setParent(whole.childCount() > 0 ? whole.child(0) : Ref(&whole));
  victim->arrowsStuck.push_back(arrow);
  const engine::OnExit over([=] {
    if (victim) pullOut(*victim, arrow, slowdown);
  });
  slowDown(*victim, slowdown);
  if (victim->ctrl) sendSlowdown(*victim, time);
  if (const auto flying = arrow->get<engine::Body>())
    engine::destroy(Ref<engine::Component>(flying));
  if (const auto tip = arrow->get<engine::Collider>()) engine::destroy(Ref<engine::Component>(tip));
  co_await engine::seconds(time);
}

}  // namespace

void attachToBody(SceneObject& arrow) {
  // Other code may still use the projectile, so its parts are only switched off.
  if (const auto flying = arrow.get<engine::Body>()) flying->simulated(false);
  for (const auto& figure : arrow.getAll<engine::Figure>()) figure->setEnabled(false);
  for (const auto& part : arrow.getAllInChildren<engine::FigurePart>()) {
    if (part->kind == engine::FigurePart::Kind::Shadow) part->object().setActive(false);
    part->setEnabled(false);
  }
}

void Creature::AddArrowStuck(Ref<SceneObject> arrow, float time, Ref<Controller> sourceController) {
  if (!alive || !arrow || !object().isActiveInHierarchy()) return;
  const auto shooter =
      sourceController ? as<Character>(sourceController->_creature) : Ref<Character>();
  const int slowdown =
      shooter ? shooter->GetPassiveParam(PerkEffectTypes::stats_arrowStuckCount_slowdown) : 0;
  start(stick(this, arrow, time, slowdown));
}

int Creature::GetArrowsStuckCount() const { return static_cast<int>(arrowsStuck.size()); }

void Creature::DestroyArrows() {
  if (arrowsStuck.empty()) return;
  for (const auto& arrow : std::exchange(arrowsStuck, {}))
    if (arrow) engine::destroy(arrow);
  if (ctrl) ctrl->speedMod_arrowStucks = 1;
}

void Creature::DestroyArrowsWithVisualEffect() {
  if (arrowsStuck.empty()) return;
  DestroyArrows();
  show::pooled(&AssetsContainerManager::pool_eff_armorReduce_Destr, *this, object().position(),
               1.5f, object().angle());
}
