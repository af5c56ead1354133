#include "game/input/offers.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/selection.h"
#include "game/camp/people/dialogue_system.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/teleports.h"
#include "game/flow/fading.h"
#include "game/foundation/asset_holder.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/ui/result/death_screen.h"

using engine::Ref;

namespace {

constexpr float timeToHold = 0.6f, shortPress = 0.4f;  // seconds

Ref<IUOPress> heldPart(const Ref<UsableObject>& thing) {
  return thing ? engine::as<IUOPress>(thing->_IUO) : nullptr;
}

// Of several objects in reach, the nearest one counts; if equal, the last one.
struct Nearest {
  const engine::Vec2 here;
  float least = engine::infinity;

  bool isNearer(const engine::Component& thing, float handicap = 0) {
    const float away = distance(here, engine::Vec2(thing.object().position())) + handicap;
    if (away > least) return false;
    least = away;
    return true;
  }
};

// The portal beside the stairs of a cleared floor, which leads back into it.
Ref<UO_RandomTeleport> returnPortal(const Ref<UsableObject>& thing) {
  const auto portal = thing ? engine::as<UO_RandomTeleport>(thing->_IUO) : nullptr;
  return portal && portal->leadsBack() ? portal : nullptr;
}

// Heroes who have just arrived beside the stairs mean those, even if they press a step too early.
// So the way back is offered only to heroes who stand behind the portal.
bool isMeant(const Ref<UsableObject>& thing, const Character& hero) {
  const auto back = returnPortal(thing);
  return !back || back->standsBetweenStairsAnd(hero);
}

// Whether the thing is a closed door that the hero can open. Heroes get nearer to the things beside
// a closed door than to the door itself, so those would take every press that is meant for it.
bool isDoorToOpen(const Ref<UsableObject>& thing, Character& hero) {
  const auto door = engine::as<UO_Door>(thing->_IUO);
  return door && !door->opened && !door->isLockedFor(&hero);
}

// Added to the distance of a thing, so that all others come before it, or after it.
float handicapOf(const Ref<UsableObject>& thing, Character& hero) {
  constexpr float farther = 100;  // cells
  if (thing->_IUO->hasPriority()) return -2 * farther;
  if (isDoorToOpen(thing, hero)) return -farther;
  return returnPortal(thing) ? farther : 0;
}

// Whether an enemy nearby is fighting, if only with the hero's companions.
bool hasEnemyNear(const Character& hero) {
  constexpr float near = 6;
  const auto found = engine::physics::inCircle(hero.object().position(), near,
                                               AssetsContainerManager::creatureLayers());
  return std::ranges::any_of(found, [&](const auto& body) {
    const auto enemy = blow::enemyOf(hero, body);
    const auto ai = enemy && enemy->alive ? engine::as<AIController>(enemy->ctrl) : nullptr;
    return ai && ai->_target;
  });
}

bool canBeStruck(const Character& hero, const Ref<engine::Collider>& thing) {
  constexpr float farthest = 3;  // in cells, without a ranged weapon
  if (blow::enemyOf(hero, thing)) return true;
  const float away = distance(hero.object().position(), thing->object().position());
  return (blow::shoots(hero) || away < farthest) &&
         (thing->get<Container>() || thing->get<DestroyableWall>() ||
          thing->get<ActivateOnAttack>());
}

}  // namespace

float Offers::share(float seconds) { return seconds / timeToHold; }

Ref<Character> Offers::hero() const { return GameManager::localHero(player_); }

bool Offers::heals() const {
  const auto own = mayHeal ? hero() : nullptr;
  return own && own->alive && !heldPart(thing_);
}

// Whether the hero or a companion is hurt. Otherwise, the healing is not used up.
bool Offers::needsHealing() const {
  const auto isHurt = [](const auto& one) { return one->HP < one->HP_max(); };
  const auto own = hero();
  return isHurt(own) || own->ST < own->ST_max() ||
         std::ranges::any_of(own->ctrl->GetRealPets(), isHurt);
}

bool Offers::opensPortal() const {
  const auto own = mayOpenPortal ? hero() : nullptr;
  // At the stairs, a portal would be useless.
  return own && own->alive && !(thing_ && engine::is<UO_Stairs>(thing_->_IUO));
}

// --- Finding offers ---

void Offers::step() {
  thing_ = {};
  find_ = {};
  votes_ = false;
  const auto own = hero();
  if (!own || Fading::isLeaving() || DeathScreenNew::isOpen()) return;
  if (own->alive && !DialogueSystem::isOpenFor(player_)) lookForOffers(*own);
  if (held_ && held_ != heldPart(thing_)) use(false);  // the hero has fallen or was moved
  const auto run = GameManager::Instance;
  // At the stairs, a vote comes before the portal that leads back.
  if (run->showCustomTxtButton && (!thing_ || returnPortal(thing_)) && !canTake()) {
    votes_ = true;
    thing_ = {};
    find_ = {};
  }
  noteKeyTarget();
  holdKeys();
  const bool hasMouse = PlayerInputManager::inputTypeOf(player_) == InputTypes::PC;
  if (hasMouse && hasEnemyNear(*own)) foughtAt_ = engine::time::now();
}

void Offers::lookForOffers(Character& hero) {
  if (!hero.coll || !hero.coll->isEnabled()) return;
  const engine::Vec2 here = hero.object().position();
  Nearest nearestThing{here}, nearestFind{here};
  for (const auto& area :
       engine::physics::inCircle(here, hero.coll->radius(), engine::LayerMask::all())) {
    if (!area) continue;  // the item has been taken
    if (const auto thing = area->get<UsableObject>()) {
      if (thing->serves(&hero) && isMeant(thing, hero) &&
          nearestThing.isNearer(*thing, handicapOf(thing, hero)))
        thing_ = thing;
    } else if (const auto trigger = area->get<ItemDrop_Trigger>()) {
      const auto drop = trigger->ID;
      if (!drop) continue;
      drop->OnPickupEnter(*hero.coll);  // the hero may have made room since stepping on the item
      if (drop->WaitsFor(hero) && nearestFind.isNearer(*drop)) find_ = drop;
    }
  }
  if (thing_) thing_->offerTo(&hero);
  canTake_ = hero.IsInventoryHasPlace();
  // An item for which there is no room must not hide an object that can be used.
  if (thing_ && (thing_->_IUO->hasPriority() || !canTake_)) find_ = {};
  if (find_) thing_ = {};
}

// --- Handling presses ---

bool Offers::hasHandsFree() const {
  return GameManager::isInGame() && engine::time::scale() > 0 &&
         !PlayerInputManager::isTypingOrChoosing() && !DialogueSystem::isOpenFor(player_) &&
         !KeyBinding::Instance->InputData(player_).RT_pressed &&  // the key is for companions
         // On a gamepad, this button also clicks the selected control.
         !(KeyBinding::Instance->UsesGamepad(player_) && engine::selection::get());
}

// All items count as the same offer.
const void* Offers::keyTarget() const {
  static constexpr char finds = 0, votes = 0;
  return find_ ? &finds : votes_ ? &votes : static_cast<const void*>(thing_.get());
}

void Offers::noteKeyTarget() {
  const void* meaning = this->keyTarget();
  if (!meaning) return;
  const double now = engine::time::unscaledNow();
  if (std::exchange(meaning_, meaning) != meaning)
    replacedAt_ = now < meantUntil_ + engine::DoublePress::slowest ? now : -engine::infinity;
  meantUntil_ = now;
}

// An exit that has just replaced another offer does not react at first.
bool Offers::isReady() const {
  const bool leadsOff = votes_ || (thing_ && (engine::is<UO_Stairs>(thing_->_IUO) ||
                                              engine::is<UO_Move_to_Location>(thing_->_IUO)));
  const double since = engine::time::unscaledNow() - replacedAt_;
  return !leadsOff || since >= engine::DoublePress::slowest;
}

void Offers::pressKey(bool pressed) {
  const bool waited = std::exchange(waits_, false);
  if (!pressed) {
    // Meanwhile, a window may have opened, or the offer may have changed.
    if (waited && healHeld_ < shortPress && hasHandsFree() && keyTarget() == waitsFor_) use(true);
    return use(false);
  }
  if (!hasHandsFree()) return;
  waits_ = heals() && needsHealing();
  waitsFor_ = keyTarget();
  if (!waits_) use(true);
}

void Offers::use(bool pressed) {
  if (const auto held = std::exchange(held_, {})) held->OnPress(false);
  if (!pressed || !keyTarget()) return;
  const auto own = hero();
  held_ = heldPart(thing_);  // held on purpose, so the checks below are skipped
  if (!held_ && (!isReady() || !presses_.tryPress(meaning_))) return;
  if (votes_) return GameManager::Instance->UseCustomButton();
  if (find_ && !canTake_)
    return show::answer(own->object().position(), engine::texts::translate("UI/Warning/NoSpace"),
                        {1, 0, 0, 1});
  // The other player may have taken it in the same frame.
  if (const auto find = std::exchange(find_, {}))
    return find->WaitsFor(*own) ? find->GiveTo(own) : void();
  if (!thing_ || !thing_->serves(own)) return;
  thing_->_IUO->target(own);  // so that it serves this player, even if the other one is there, too
  const Ref<UsableObject> used = thing_;
  if (!held_) thing_ = {};
  used->OnUse();
}

void Offers::holdKeys() {
  const InputData& in = KeyBinding::Instance->InputData(player_);
  waits_ = waits_ && hasHandsFree();
  healHeld_ = waits_ ? healHeld_ + engine::time::step() : 0;
  if (healHeld_ >= timeToHold) heal();
  if (!in.RS_pressed || !opensPortal() || !hasHandsFree())
    portalHeld_ = 0;
  else if (in.rotateDirection != engine::Vec2{})
    // Moving the pressed stick zooms instead, until it is released.
    portalHeld_ = -engine::infinity;
  else
    portalHeld_ += engine::time::step();
  if (portalHeld_ >= timeToHold) openPortal();
}

void Offers::heal() {
  waits_ = false;
  if (!heals() || !needsHealing()) return;
  mayHeal = false;
  GameManager::Instance->HealMe(hero());
}

void Offers::openPortal() {
  if (!opensPortal()) return;
  mayOpenPortal = false;
  GameManager::Instance->OpenPortalToStairs(hero());
}

bool Offers::isBlow(engine::Vec2 screen) const {
  constexpr double calm = 2;    // seconds after a fight
  constexpr float near = 0.7f;  // in cells, as players don't click precisely
  const auto own = hero();
  const auto camera = engine::CameraView::main();
  if (!own || !camera || !GameManager::isInGame()) return false;
  if (engine::time::now() < foughtAt_ + calm) return true;
  const auto behind =
      engine::physics::inCircle(camera->toWorld(screen), near, engine::LayerMask::all());
  return std::ranges::any_of(behind, [&](const auto& thing) { return canBeStruck(*own, thing); });
}
