#include "game/dungeon/usables/usable_object.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/dialogue_system.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/foundation/asset_holder.h"
#include "game/foundation/sfx.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/maps/placed/object_id.h"
#include "game/maps/play.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/saveable.h"
#include "game/net/creature_net_controller.h"
#include "game/net/usable.h"
#include "game/ui/hud/character_stats_ui.h"

COMPONENT(IUO, UO, titleLocalized, NetController)
COMPONENT(IUOPress, pressTimeRequired)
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

// Heroes of other players use things on their own devices.
bool isRemote(const engine::Collider& collider) {
  const auto hero = collider.get<Character>();
  return GameManager::isOnline() && isHero(collider) && hero && !hero->NetConfirm();
}

int playerOf(const SceneObject& hero) {
  const auto controller = hero.get<PlayerController>();
  return controller ? controller->playerID() : 0;
}

// The button of a player goes when it offers this object. -1: of all players.
void releaseButton(UsableObject& host, int player) {
  if (PlayerInputManager::Instance)
    PlayerInputManager::Instance->DisableUsableObjectButton(&host, player);
}

bool isVetoed(const UsableObject& host) {
  return std::ranges::any_of(host.object().getAll<IUO_Component>(),
                             [](const Ref<IUO_Component>& part) { return !part->Condition(); });
}

// Who was here first can press, too.
void offerBeside(UsableObject& host, const Ref<Creature>& hero) {
  const auto input = PlayerInputManager::Instance;
  const int player = playerOf(hero->object());
  if (input && hero->alive && host.serves(hero) && !DialogueSystem::isOpenFor(player) &&
      !input->OffersObject(player) && host._IUO->Condition(hero))
    input->SetUsableObject(&host, player);
}

// Whose button offers it, too.
Ref<Creature> friendBeside(UsableObject& host, const Ref<Creature>& hero) {
  const auto input = PlayerInputManager::Instance;
  if (!input || !GameManager::Instance) return {};
  for (const Ref<Character>& other : GameManager::Instance->Player_Local())
    if (other != hero && input->characterStatsUI.at(std::size_t(playerOf(other->object())))
                             ->CheckUsableObject(&host))
      return other;
  return {};
}

// Scenarios of players' maps can wait for it.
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

void IUO::offerAgain(double pause) {
  if (UO && target()) UO->offerAgain(target(), pause);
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
    const engine::OnExit release([this] { _pressed = false; });  // also when the use fails
    OnUse();
  }
  ResetPress();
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
  if (_IUO) _IUO->UO = this;  // whoever loads slowly hears at once that it is there and was used
}

void UsableObject::started() { prepare(); }

void UsableObject::prepare() {
  if (EDITOR_OBJECT || !_IUO || std::exchange(isPrepared_, true)) return;
  _IUO->Initialize();
  if (!_IUO) return;  // it has decided not to be here
  auto parts = object().getAll<IUO_Component>();
  for (auto part = parts.rbegin(); part != parts.rend(); ++part) {
    if ((*part)->EnableChance())
      (*part)->Initialize();
    else
      engine::destroy(Ref<engine::Component>(*part));
  }
}

// Nobody is told then that a hero leaves it.
void UsableObject::disabled() {
  displaced_ = waiting_ = {};
  if (!EDITOR_OBJECT) releaseButton(*this, -1);
}

void UsableObject::triggerEntered(engine::Collider& other) {
  if (EDITOR_OBJECT || !_IUO || isRemote(other) || isVetoed(*this)) return;
  const auto hero = other.get<Creature>();
  if (isHero(other) && hero) {
    if (scenarioInteractionEnabled && !DialogueSystem::isOpenFor(playerOf(other.object())) &&
        _IUO->Condition(hero))
      bind(hero);
    else
      offerAgain(hero);  // when he has talked, or it is rested, free, unlocked or switched on
  }
  _IUO->OnEnter(&other.object());
}

void UsableObject::bind(Ref<Creature> hero) {
  const auto now = engine::time::nowSeconds();
  const auto sounds = SFXController::Instance;
  if (!AudioFromIUO && sounds && SFX_OnAreaEnter && now >= sft_onEnter_next) {
    const engine::Vec2 ear = sounds->object().position();
    sounds->PlaySFX(SFX_OnAreaEnter, ear.x, ear.y, 0, 1, hearing);
    sft_onEnter_next = now + sfx_onEnter_timeout;
  }
  if (PlayerInputManager::Instance)
    PlayerInputManager::Instance->SetUsableObject(this, playerOf(hero->object()));
  const auto before = _IUO->target();
  if (before && before != hero && engine::is<Character>(before) && before->NetConfirm()) {
    if (const auto held = engine::as<IUOPress>(_IUO)) {
      held->OnPress(false);  // it was his press
      releaseButton(*this, playerOf(before->object()));
    }
    displaced_ = before;
  } else if (hero == displaced_) {
    displaced_ = {};
  }
  _IUO->target(hero);
  if (displaced_) offerBeside(*this, displaced_);
}

// Only what is held serves one alone.
bool UsableObject::serves(Ref<Creature> hero) const {
  return hero == _IUO->target() || (hero == displaced_ && !engine::is<IUOPress>(_IUO));
}

void UsableObject::offerAgain(Ref<Creature> hero, double pause) {
  if (hero && !hero->NetConfirm()) return;  // his own game does
  stop(turn_);
  const auto before = std::exchange(waiting_, hero);
  if (!hero) return;
  if (before && before != hero) displaced_ = before;
  if (before) pause = std::max(pause, pause_);  // it holds for both, whoever comes meanwhile
  pause_ = pause;
  turn_ = start(awaitTurn(hero, pause));
}

void UsableObject::offerToFriendsOf(Ref<Creature> hero) {
  for (const Ref<Character>& other : GameManager::Instance->Player_Local())
    if (other != hero) offerBeside(*this, other);
}

engine::Routine UsableObject::awaitTurn(Ref<Creature> hero, double pause) {
  const auto isFree = [this, hero] {
    return !hero || !_IUO ||
           (GameManager::isInGame() && !DialogueSystem::isOpenFor(playerOf(hero->object())) &&
            scenarioInteractionEnabled && !isVetoed(*this) && _IUO->Condition(hero));
  };
  co_await engine::nextFrame();  // the use that led here still takes the button away
  do {
    co_await engine::until(isFree);
    if (pause > 0) co_await engine::seconds(pause);
  } while (!isFree());
  pause_ = 0;
  if (!hero || !_IUO) co_return;
  // Meanwhile his button may offer something else, or this one serve his friend.
  const auto input = PlayerInputManager::Instance;
  const bool isLate =
      input && (hero == displaced_ ||
                (!_IUO->comesFirst() && input->OffersObject(playerOf(hero->object()))));
  if (!isLate)
    bind(hero);
  else if (hero == displaced_ && _IUO->target() && _IUO->target() != hero)
    offerBeside(*this, hero);
  else if (const auto user = _IUO->target(); !user || user == displaced_)
    _IUO->target(hero);  // it is offered when the other is gone
}

void UsableObject::triggerLeft(engine::Collider& other) {
  if (EDITOR_OBJECT || !_IUO || !isHero(other)) return;
  const auto hero = other.get<Creature>();
  if (!hero) return;
  if (hero == displaced_) {
    displaced_ = {};
    releaseButton(*this, playerOf(other.object()));
  }
  if (hero == waiting_) {
    stop(turn_);
    waiting_ = {};
  }
  if (hero == _IUO->target()) {
    _IUO->target({});
    releaseButton(*this, playerOf(other.object()));
    _IUO->OnExit();
  }
  if (const auto friendHere = std::exchange(displaced_, {})) offerAgain(friendHere);
}

// --- Using it ---

void UsableObject::OnUse() {
  if (EDITOR_OBJECT || !scenarioInteractionEnabled) return;
  if (_IUO && _IUO->target()) {
    if (_IUO->target() == displaced_) displaced_ = friendBeside(*this, displaced_);  // his turn now
    constexpr double turnOfOthers = 0.001;  // one frame: a friend may have fallen beside it
    if (_IUO->servesAgain()) offerAgain(_IUO->target(), turnOfOthers);
    if (_IUO->refuses()) return tellScenario(*this);
  }
  const auto shared =
      customUO_NetController ? customUO_NetController : get<UsableObjectNetController>();
  if (GameManager::isOnline() && shared)
    return shared->SendEvent_UO();  // all players hear of it, this one too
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
    held->OnPress(true);  // the use comes at the end of the press
  else
    _IUO->OnUse();
  OnUseAction();
  tellScenario(*this);
}

void UsableObject::OverlapTarget() {
  if (!_IUO || _IUO->target()) return;
  const auto circle = get<engine::CircleCollider>();
  const auto assets = AssetsContainerManager::Instance();
  const engine::LayerMask mask =
      assets ? assets->layer_creaturesAndCharacters : engine::LayerMask::all();
  for (const auto& found :
       engine::physics::inCircle(object().position(), circle ? circle->radius() : 1, mask))
    if (const auto hero = found->get<Character>()) return _IUO->target(hero);
}

void UsableObject::SetScenarioInteractionEnabled(bool enabled) {
  scenarioInteractionEnabled = enabled;
  if (enabled) return;
  releaseButton(*this, -1);
  if (_IUO && _IUO->target()) offerAgain(_IUO->target());
}
