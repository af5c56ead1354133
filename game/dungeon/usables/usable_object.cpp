#include "game/dungeon/usables/usable_object.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/hit/harm.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/asset_holder.h"
#include "game/foundation/sfx.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/maps/placed/object_id.h"
#include "game/maps/play.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/saveable.h"
#include "game/net/creature_net_controller.h"
#include "game/net/usable.h"

COMPONENT(IUO, UO, titleLocalized, NetController)
COMPONENT(IUOPress, pressTimeRequired)
COMPONENT(RestingUse, timeUseOffset, _time, used)
COMPONENT(IUO_NPC, useDefRotation)
COMPONENT(IUO_Component)
COMPONENT(UsableConnectionObject)
COMPONENT(UsableObject, Icon, SFX_OnUse, SFX_OnAreaEnter, sfx_onEnter_timeout, AudioFromIUO,
          EDITOR_OBJECT, customUO_NetController, scenarioInteractionEnabled, OnUseAction, OnUse)

using engine::Ref;
using engine::SceneObject;

namespace {

constexpr float hearing = 36;  // squared

bool isHero(const engine::Collider& collider) { return collider.object().tag == "Player"; }

// Online, other players' heroes use things in their own games.
bool isRemote(const engine::Collider& collider) {
  const auto hero = collider.get<Character>();
  return hero && isHero(collider) && harm::isRemote(*hero);
}

int playerOf(const SceneObject& hero) {
  const auto controller = hero.get<PlayerController>();
  return controller ? controller->playerID() : 0;
}

bool isVetoed(const UsableObject& host) {
  return std::ranges::any_of(host.object().getAll<IUO_Component>(),
                             [](const Ref<IUO_Component>& part) { return !part->Condition(); });
}

// Scenarios of players' maps can react to a use.
void tellScenario(const UsableObject& host) {
  const auto map = CustomMapManager::Current();
  const auto identity = map ? UniqueObjOnScene::ResolveForUsableHost(&host.object()) : nullptr;
  if (identity) map->NotifyUsableObjectInteracted(identity->persistedScenarioId);
}

}  // namespace

// --- What a use does ---

bool IUO::NetworkCondition(Ref<Creature> hero) {
  return !GameManager::isOnline() || (hero && hero->alive && hero->NetConfirm());
}

Ref<engine::Picture> IUO::icon(Ref<Creature>) const { return UO ? UO->Icon : nullptr; }

void IUO::physicsStep() {
  if (target())
    OnStay();
  else
    StayWithoutTarget();
}

void IUOPress::physicsStep() {
  if (!target()) return;
  IUO::physicsStep();
  if (_pressed) {
    _pressTimer += engine::time::step();
    if (_pressTimer < pressTimeRequired) return;
    const engine::OnExit release([this] { _pressed = false; });  // even if the use throws
    OnUse();
  }
  ResetPress();
}

bool RestingUse::Condition(engine::Ref<Creature>) {
  const bool isRested = cooldownLeft() <= 0;
  if (isRested && std::exchange(used, false)) showUsed(false);
  return isRested;
}

float RestingUse::cooldownLeft() const { return _time - engine::time::nowSeconds(); }

void RestingUse::rest() {
  used = true;
  _time = engine::time::nowSeconds() + timeUseOffset;
}

void IUO_NPC::Initialize() {
  ctrl = object().getInParents<Controller>();
  defaulRotation = object().forward();
}

void IUO_NPC::OnStay() { RotateToInteractionTarget(); }

void IUO_NPC::lateFrame() { RotateToInteractionTarget(); }

void IUO_NPC::frame() {
  if (!ctrl || target() || !useDefRotation) return;
  const auto ai = engine::as<AIController>(ctrl);
  if (ai && !ai->AllowExternalDefaultRotation()) return;
  if (const auto body = ctrl->get<engine::Body>()) body->velocity({});
  ctrl->Rotate(defaulRotation);
}

void IUO_NPC::RotateToInteractionTarget() {
  if (target() && ctrl) ctrl->Rotate(target()->object().position() - ctrl->object().position());
}

void UsableConnectionObject::disabled() {
  if (const auto saved = get<SavingObject>()) saved->setEnabled(false);
}

// --- The object ---

void UsableObject::created() {
  if (EDITOR_OBJECT) return;
  if (customUO_NetController) customUO_NetController->customUO = this;
  GM = GameManager::Instance;
  _IUO = object().getInChildren<IUO>(SceneObject::Inactive::Include);
  if (_IUO) _IUO->UO = this;  // set here, because another player may use it before it has started
}

void UsableObject::started() { prepare(); }

void UsableObject::prepare() {
  if (EDITOR_OBJECT || !_IUO || std::exchange(isPrepared_, true)) return;
  _IUO->Initialize();
  if (!_IUO) return;  // `Initialize` has removed it
  auto parts = object().getAll<IUO_Component>();
  for (auto part = parts.rbegin(); part != parts.rend(); ++part) {
    if ((*part)->EnableChance())
      (*part)->Initialize();
    else
      engine::destroy(Ref<engine::Component>(*part));
  }
}

void UsableObject::triggerEntered(engine::Collider& other) {
  if (EDITOR_OBJECT || !_IUO || isRemote(other) || isVetoed(*this)) return;
  if (const auto hero = other.get<Character>(); hero && serves(hero)) {
    _IUO->target({});
    offerTo(hero);
  }
  _IUO->OnEnter(&other.object());
}

// Whether the hero can use the object now. If it must be held, only one hero at a time can.
bool UsableObject::serves(Ref<Creature> hero) const {
  if (EDITOR_OBJECT || !_IUO || !_IUO->isEnabled() || !scenarioInteractionEnabled) return false;
  const auto held = engine::as<IUOPress>(_IUO);
  const bool isTaken = held && held->_pressed && held->target() != hero;
  return !isTaken && !isVetoed(*this) && _IUO->Condition(hero);
}

void UsableObject::offerTo(Ref<Creature> hero) {
  if (_IUO->target()) return;
  _IUO->target(hero);
  const auto now = engine::time::nowSeconds();
  const auto sounds = SFXController::Instance;
  if (AudioFromIUO || !sounds || !SFX_OnAreaEnter || now < sft_onEnter_next) return;
  const engine::Vec2 ear = sounds->object().position();
  sounds->PlaySFX(SFX_OnAreaEnter, ear.x, ear.y, 0, 1, hearing);
  sft_onEnter_next = now + sfx_onEnter_timeout;
}

// If another hero is still there, the object is offered to that one again.
void UsableObject::triggerLeft(engine::Collider& other) {
  const auto hero = other.get<Creature>();
  if (EDITOR_OBJECT || !_IUO || !isHero(other) || !hero || hero != _IUO->target()) return;
  _IUO->target({});
  _IUO->OnExit();
}

// --- Using it ---

void UsableObject::OnUse() {
  if (EDITOR_OBJECT || !scenarioInteractionEnabled) return;
  if (_IUO && _IUO->target() && _IUO->showRefusal()) return tellScenario(*this);
  const auto shared =
      customUO_NetController ? customUO_NetController : get<UsableObjectNetController>();
  if (GameManager::isOnline() && shared)
    return shared->SendEvent_UO();  // the event comes back to this game, too
  if (!_IUO) {
    _IUO = object().getInChildren<IUO>(SceneObject::Inactive::Include);
    if (!_IUO) return;
    _IUO->Initialize();
    _IUO->UO = this;
  }
  if (!_IUO->target() && GameManager::Instance) _IUO->target(heroWhoPressed());
  const auto hero = engine::as<Character>(_IUO->target());
  if (hero && KeyBinding::Instance)
    KeyBinding::Instance->lastActivePlayer(playerOf(hero->object()));
  for (const Ref<IUO_Component>& part : object().getAll<IUO_Component>()) part->OnUse(hero);
  OnUseRPC();
}

void UsableObject::OnUseRPC() {
  if (!scenarioInteractionEnabled || !_IUO || (_IUO->target() && !_IUO->target()->alive) ||
      isVetoed(*this))
    return;
  if (!AudioFromIUO && SFXController::Instance) {
    const engine::Vec2 at = object().position();
    SFXController::Instance->PlaySFX(SFX_OnUse, at.x, at.y, 0, 1, hearing);
  }
  if (const auto held = engine::as<IUOPress>(_IUO))
    held->OnPress(true);  // used after holding it long enough
  else
    _IUO->OnUse();
  OnUseAction();
  tellScenario(*this);
}

void UsableObject::OverlapTarget() {
  if (!_IUO || _IUO->target()) return;
  const auto circle = get<engine::CircleCollider>();
  for (const auto& found :
       engine::physics::inCircle(object().position(), circle ? circle->radius() : 1,
                                 AssetsContainerManager::creatureLayers()))
    if (const auto hero = found->get<Character>()) return _IUO->target(hero);
}

void UsableObject::SetScenarioInteractionEnabled(bool enabled) {
  scenarioInteractionEnabled = enabled;
}
