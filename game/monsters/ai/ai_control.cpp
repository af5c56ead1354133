// AIController: being controlled by a hero.
#include "engine/physics/layers.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/ui/companions/companion_bar.h"

using engine::Ref;
using engine::SceneObject;

namespace {

// Updates the list of enemies after a change of sides.
void lookAround(AIController& ai) {
  // The overlap refills the targets first; UpdateList then works on the new contents.
  if (!ai.trigger) return;
  ai.trigger->ManualOverlap(ai.targets);
  ai.trigger->UpdateList();
}

void moveToLayer(AIController& ai, const char* name) {
  // Creatures without a body keep their own layer throughout.
  if (!ai.HasBehavior(BEHAVIORS::NO_BODY)) ai.object().layer = engine::layers::number(name);
}

}  // namespace

void AIController::Control(Ref<SceneObject> effect, float time, Ref<SceneObject> wizard) {
  // Otherwise, it would return to the side of its madness afterwards.
  if (const auto madness = _creature->BuffsGet(DebuffTypes::Madness))
    _creature->RemoveEffect(madness);
  // If it was already controlled by another hero, keep its original side.
  if (!friendly) oldFaction = _creature->faction;
  // The same effect may be passed again to prolong the control, and must then survive.
  if (particle && particle != effect) destroy(particle);
  friendly = true;
  particle = effect;
  lookAround(*this);
  // Ends the timer of an earlier control, which would otherwise release the creature too soon.
  stop(control_IE);
  moveToLayer(*this, "Pets");
  control_IE = start(controlTime(effect, time, wizard));
  show::pooled(&AssetsContainerManager::pool_fx_control_On, *this, object().position(), 2);
}

// Takes the side of its master, or keeps its own if the master is not a creature. The old target
// is dropped because it was chosen as an enemy of the former side.
engine::Routine AIController::controlTime(Ref<SceneObject>, float time, Ref<SceneObject> wizard) {
  if (wizard) followTarget = wizard;
  if (const auto master = followTarget ? followTarget->get<Creature>() : nullptr)
    _creature->faction = master->faction;
  _target = nullptr;
  targetPos = {};
  lookAround(*this);
  OverlapTargets(false);
  co_await engine::seconds(time);
  ControllOff();
}

void AIController::ControllOff() {
  // A second call must not get through: oldFaction is already _NoFaction by then and would become
  // its side.
  if (!friendly) return;
  if (particle) destroy(particle);
  particle = followTarget = nullptr;
  _creature->faction = std::exchange(oldFaction, c::Factions::_NoFaction);
  friendly = false;
  // Must follow the change of faction, so that enemies are judged from the original side.
  lookAround(*this);
  OverlapTargets(true);
  if (const auto run = GameManager::Instance; run && run->PetUI) run->PetUI->OnDie(_creature);
  moveToLayer(*this, "Mobs");
  show::pooled(&AssetsContainerManager::pool_fx_control_Off, *this, object().position(), 2);
  // Comes last because controlTime itself calls this method, and so stops its own routine here.
  // After an early release, it cancels the remaining time.
  stop(control_IE);
}
