// Player: the riddles of treasuries.
#include "engine/core/time.h"
#include "engine/physics/path.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/places/crystal_puzzle.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/levers.h"
#include "game/dungeon/usables/teleports.h"
#include "game/heroes/character.h"
#include "game/input/player_input_manager.h"
#include "tests/play/player/player.h"

using engine::Ref;
using engine::Vec2;
using Crystal = Ref<UO_ActivatedCrystal>;

namespace {

// Returns the sign that is visible above the crystal, or null.
Ref<engine::Picture> signOver(const Crystal& crystal) {
  // A preview belongs to a crystal by position alone: its root must lie less than half a unit
  // away. One with an opacity of 0.3 or less counts as hidden, so null means that no sign shows
  // now, not that the crystal has none.
  for (const auto& riddle : engine::findAll<LM_Puzzle_CrystalMatching>())
    for (const auto& preview : riddle->puzzle_previews)
      if (preview.sr_preview->colour.a > 0.3f &&
          distance(Vec2(preview.root->position()), Vec2(crystal->object().position())) < 0.5f)
        return preview.sr_preview->picture;
  return {};
}

}  // namespace

// The order is a priority, and the first step that returns true ends the frame's work. The portal
// comes last because stepThroughPortal() marks reachable containers as spared, and searchForKeys()
// skips those from then on.
bool Player::solveRiddle() {
  if (GameManager::Instance->location != Locations::_treasury) return false;
  return searchForKeys() || matchCrystals() || pullLever() || stepThroughPortal();
}

void Player::useThere(const Ref<IUO>& thing, const char* purpose) {
  const Vec2 at = thing->object().position();
  // Portals are entered. Other objects are used from the front, unless already offered.
  const bool isPortal = engine::is<UO_RandomTeleport>(thing);
  // An object at 3, 5 is used from 3, 4.35, and a portal there from 3, 4.9.
  const Vec2 before = at - Vec2{0, isPortal ? 0.1f : 0.65f};
  const auto& offered =
      PlayerInputManager::Instance->offers.at(std::size_t(hero_->playerID())).thing();
  // The offer lets him skip the last bit of the walk. Portals don't get this shortcut, so he must
  // come within 0.25 of their spot.
  const bool isOffered = !isPortal && offered && offered->_IUO == thing;
  if (!isOffered && distance(here_, before) > 0.25f) return walkTo(before, purpose);
  doing_ = purpose;
  stand();
  if (frames_ % 60 == 0) hands_.tap(Hands::Deed::Use);
}

// Any container may hold a key, or keep a lock closed.
bool Player::searchForKeys() {
  Ref<Container> nearest;
  for (const auto& container : engine::findAll<Container>()) {
    const Vec2 at = container->object().position();
    // Without the test for a connection, the nearest container by straight distance could be one
    // behind a wall.
    if (spared_.contains(container) || !engine::PathGrid::Instance->connected(here_, at)) continue;
    if (!nearest || distance(here_, at) < distance(here_, Vec2(nearest->object().position())))
      nearest = container;
  }
  if (!nearest) return false;
  prize_ = nearest;
  prizeSince_ = engine::time::now();
  return plunder();
}

// The player remembers every sign that he has seen.
bool Player::matchCrystals() {
  std::vector<Crystal> lit;
  Crystal half;  // the glowing half of an open pair
  for (const Crystal& crystal : engine::findAll<UO_ActivatedCrystal>()) {
    // Crystals that fail either test stay out of the list, so they can be neither goal nor
    // partner.
    if (!crystal->IsActivate() || !crystal->onActivate) continue;
    if (const auto sign = signOver(crystal)) signs_[crystal] = sign;
    if (crystal->currentState == UO_ActivatedCrystal::ActivateState::activatedAndWait)
      half = crystal;
    lit.push_back(crystal);
  }
  if (lit.empty()) return false;
  // Both crystals must have an entry before their signs are compared. Otherwise the lookup would
  // insert empty signs, and two unknown crystals would look like a pair.
  const auto partnerOf = [&](const Crystal& one) {
    return std::ranges::find_if(lit, [&](const Crystal& other) {
      return other != one && signs_.contains(one) && signs_.contains(other) &&
             signs_[one] == signs_[other];
    });
  };
  // Sorting must come before the searches below, because they take the first match as the nearest
  // one and keep an iterator into this list.
  std::ranges::sort(lit, {}, [&](const Crystal& crystal) {
    return distance(here_, Vec2(crystal->object().position()));
  });
  // An open half allows only its own partner. Otherwise he starts with the nearest crystal of a
  // known pair: with signs A, B, A at distances 1, 2 and 3, he wakes the first, and then, while it
  // waits, the third.
  auto next = half ? partnerOf(half) : std::ranges::find_if(lit, [&](const Crystal& crystal) {
    return partnerOf(crystal) != lit.end();
  });
  // Without a known pair to finish, he wakes the nearest crystal whose sign he hasn't seen, to
  // learn it.
  if (next == lit.end())
    next = std::ranges::find_if(lit, [&](const Crystal& c) { return !signs_.contains(c); });
  if (next == lit.end()) return false;
  useThere(*next, "waking a crystal");
  return true;
}

bool Player::pullLever() {
  for (const auto& lever : engine::findAll<UO_Switch>()) {
    // The way is tested to the spot below the lever from which useThere() uses it, not to the
    // lever itself.
    if (!lever->useOnce || !engine::PathGrid::Instance->connected(
                               here_, Vec2(lever->object().position()) - Vec2{0, 0.65f}))
      continue;
    useThere(lever, "pulling a lever");
    return true;
  }
  return false;
}

// Uses a portal if something cannot be reached on foot.
bool Player::stepThroughPortal() {
  const auto isOutOfReach = [&](const engine::Component& thing) {
    return !engine::PathGrid::Instance->connected(here_, thing.object().position());
  };
  const auto chests = engine::findAll<Container>();
  for (const auto& chest : chests)  // he won't come back for them later
    if (!isOutOfReach(*chest)) spared_.insert(chest);
  const auto stairs = engine::findByTag("Stairs");
  // Only chests are worth a trip through a portal. Other containers out of reach don't keep him
  // from the stairs.
  const bool wantsMore = std::ranges::any_of(chests, [&](const auto& chest) {
    return chest->containerType == Container::ContainerType::Chest && !spared_.contains(chest) &&
           isOutOfReach(*chest);
  });
  // He stays on this side only if he wants nothing more and can walk to the first stairs found. If
  // there are no stairs at all, he goes on to look for a portal.
  if (!wantsMore && !stairs.empty() &&
      engine::PathGrid::Instance->connected(here_, stairs[0]->position()))
    return false;
  for (const auto& portal : engine::findAll<UO_RandomTeleport>())
    if (!isOutOfReach(*portal)) {
      useThere(portal, "stepping through a portal");
      return true;
    }
  return false;
}
