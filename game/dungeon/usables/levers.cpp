#include "game/dungeon/usables/levers.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/cursed_altar.h"
#include "game/foundation/lists.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"

COMPONENT(UO_EVENT, LeverAct, LeverDeact, defaultActive)
COMPONENT(UO_Switch, LeverAct, LeverDeact, objects, RandomDefaultIndex, RandomNextIndex, index,
          ignoreStartState, defaultActive, objectsQueue, useOnce, clearFloorOnActivate)
COMPONENT(TimedUse, disableOnUse, enableOnUse)
COMPONENT(UO_ActivateComponent, ActivatedComponent, timeActivatedOffset)
COMPONENT(UO_AnimationLegacy)
COMPONENT(UO_SpawnObject, SpawnedTemplates, SpawnObjectPosition, RandomObject, mobLvlMod)
COMPONENT(UO_AnimationContext, anim_bool_onStay_self, anim_trigger_onUse_target, anim_self,
          anim_target, rotateToTarget, rotateTargetToMe, targetOffset, ctrl, message_onUse,
          message_delay, message_showTime, template_particles_onShowMessage, sfx_onShowMessage,
          routineActive, defaulRotation)

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

void setActive(const Ref<SceneObject>& thing, bool on) {
  if (thing) thing->setActive(on);
}

void flip(const Ref<SceneObject>& thing) {
  if (thing) thing->setActive(!thing->isActive());
}

// For other players, an inactive object is only hidden if it is destroyed.
void flipForGood(const Ref<SceneObject>& thing) {
  if (thing && thing->isActive() && engine::net::isShared(*thing))
    engine::net::destroy(thing);
  else
    flip(thing);
}

bool mayPull(const Ref<Creature>& hero) {
  return engine::is<Character>(hero) && (!GameManager::isOnline() || hero->NetConfirm());
}

void switchNextOn(UO_Switch& lever) {
  const int count = int(lever.objects.size());
  int& index = lever.index;
  if (index >= count) index = 0;
  for (int i = 0; i < count; ++i) setActive(lever.objects[std::size_t(i)], i == index);
  if (count == 1)
    index = index == 0 ? -1 : 0;
  else
    index = lever.RandomNextIndex ? engine::random().range(0, count) : index + 1;
}

}  // namespace

// --- Levers ---

void UO_EVENT::Initialize() {
  setActive(LeverAct, !defaultActive);
  setActive(LeverDeact, defaultActive);
}

bool UO_EVENT::Condition(Ref<Creature> hero) { return mayPull(hero); }

void UO_EVENT::OnUse() {
  flip(LeverAct);
  flip(LeverDeact);
}

void UO_Switch::Initialize() {
  if (RandomDefaultIndex && objects.size() > 1)
    index = engine::random().range(0, int(objects.size()));
  if (!ignoreStartState) setAllActive(objects, defaultActive);
  setActive(LeverAct, !defaultActive);
  setActive(LeverDeact, defaultActive);
}

bool UO_Switch::Condition(Ref<Creature> hero) { return mayPull(hero); }

void UO_Switch::OnUse() {
  if (objectsQueue)
    switchNextOn(*this);
  else if (useOnce)
    std::ranges::for_each(objects, flipForGood);
  else
    std::ranges::for_each(objects, flip);
  flip(LeverAct);
  flip(LeverDeact);
  if (clearFloorOnActivate) GameManager::Instance->CheckFloorIsCleared({});
  if (useOnce) engine::destroy(Ref<engine::Component>(this));
}

// --- Objects that rest after a use ---

void TimedUse::physicsStep() {
  if (disableOnUse && !disableOnUse->isActive() && cooldownLeft() <= 0) showUsed(false);
}

void TimedUse::OnUseDisable() {
  showUsed(true);
  rest();
}

void TimedUse::showUsed(bool isUsed) {
  setActive(disableOnUse, !isUsed);
  setActive(enableOnUse, isUsed);
}

void UO_ActivateComponent::OnUse() {
  OnUseDisable();
  if (ActivatedComponent) ActivatedComponent->setEnabled(true);
  later("DisableComponent", timeActivatedOffset, [this] { DisableComponent(); });
}

void UO_ActivateComponent::DisableComponent() {
  if (ActivatedComponent) ActivatedComponent->setEnabled(false);
}

void UO_AnimationLegacy::OnUse() {
  if (const auto clips = get<engine::ClipPlayer>()) clips->play();
  OnUseDisable();
}

bool UO_SpawnObject::Condition(Ref<Creature> hero) {
  return TimedUse::Condition(hero) && !SpawnedTemplates.empty();
}

void UO_SpawnObject::OnUse() {
  showUsed(true);
  OnUseRPC();
}

// Its content is gone, so it should break like an empty one.
void UO_SpawnObject::DisableIUO() {
  OnUseDisable();
  if (const auto change = get<UO_Component_ReplaceContainerElements>()) change->OnUse({});
}

// Returns the place set in the template, or one on another side of the object if that is in a wall.
Vec2 UO_SpawnObject::freeSpawnPlace() const {
  constexpr float room = 0.25f;
  const Vec2 here = object().position(), out = Vec2(SpawnObjectPosition->position()) - here;
  for (float turn : {0.f, 90.f, -90.f, 180.f})
    if (const Vec2 place = here + out.turned(turn);
        engine::physics::inCircle(place, room, engine::PathGrid::Instance->obstacles,
                                  engine::physics::Triggers::Skip)
            .empty())
      return place;
  return here + out;
}

void UO_SpawnObject::OnUseRPC() {
  if (SpawnedTemplates.empty()) return;
  const auto& model = SpawnedTemplates.size() == 1 ? SpawnedTemplates[0]
                      : RandomObject               ? engine::random().pick(SpawnedTemplates)
                                                   : SpawnedTemplates[1];
  if (!GameManager::isOnline() || GameManager::Instance->IsServer()) {
    const auto made =
        CustomNetwork::Instantiate(model, freeSpawnPlace(), SpawnObjectPosition->angle());
    if (const auto ai = made->get<AIController>()) {
      made->get<Mob>()->autoSetLvl = true;
      made->get<Mob>()->lvl += mobLvlMod;
      GameManager::Instance->AddMob(ai, true);
    }
  }
  rest();
}

// --- Little scenes ---

void UO_AnimationContext::Initialize() {
  if (!anim_self) anim_self = get<engine::Animator>();
  defaulRotation = object().forward();
}

void UO_AnimationContext::physicsStep() {
  if (anim_self && !anim_bool_onStay_self.empty())
    anim_self->set(anim_bool_onStay_self, bool(target()));
  if (ctrl && rotateToTarget)
    ctrl->Rotate(target() ? target()->object().position() - ctrl->object().position()
                          : defaulRotation);
}

void UO_AnimationContext::OnUse() {
  if (!target()) return;
  SceneObject& hero = target()->object();
  if (targetOffset != Vec2())
    hero.position(Vec2(object().position()) + targetOffset.turned(object().angle()));
  if (rotateTargetToMe && ctrl)
    hero.angle(Vec2(ctrl->object().position() - hero.position()).angle());
  if (const auto animator = anim_target ? anim_target : hero.get<engine::Animator>())
    animator->trigger(anim_trigger_onUse_target);
  stopAllRoutines();
  start(ShowMessageRoutine());
}

engine::Routine UO_AnimationContext::ShowMessageRoutine() {
  constexpr double particleSeconds = 10;
  routineActive = true;
  co_await engine::seconds(message_delay);
  const auto creature = ctrl ? ctrl->_creature : nullptr;
  const std::string name = creature ? creature->creatureLocalizedName.text() : "";
  show::notice(replaceAll(message_onUse.text(), "{NAME}", name), {1, 1, 1, 1}, sfx_onShowMessage,
               message_showTime);
  show::effect(template_particles_onShowMessage, object().position(), particleSeconds);
  routineActive = false;
}
