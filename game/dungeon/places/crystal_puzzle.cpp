/*
 * Deals each icon to two crystals and judges the crystals as they are used. Every use comes
 * through the callback that `deal` installs: the first crystal of a pair is kept in
 * `lastActivated`, the second is compared with it, and either outcome clears it again. The result
 * goes to the door as an indicator, and to the second crystal as the return value. Once mistakes
 * have locked the door forever, a routine turns the remaining crystals into monsters, one after
 * another.
 */
#include "game/dungeon/places/crystal_puzzle.h"

#include <numeric>

#include "engine/animation/tween.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/objects/door.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/followers.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"

using Puzzle = LM_Puzzle_CrystalMatching;

RECORD(Puzzle::PuzzlePreview, root, sr_preview)
COMPONENT(LM_Puzzle_CrystalMatching, crystalsArray, iconsVariants, puzzle_previews, targetDoor,
          template_particlesOnSuccess, template_particlesOnFailed, spawnOnDoorLocked,
          template_spawnParticles, sfx_onSpawn)

namespace tween = engine::tween;
using engine::Clock;
using engine::Colour;
using engine::Ref;

namespace {

constexpr Colour unseen{0, 0, 0, 0}, white{1, 1, 1, 1}, yellow{1, 235 / 255.f, 4 / 255.f, 1};
constexpr double effectSeconds = 5;

void stopMoving(const Puzzle::PuzzlePreview& preview) {
  tween::kill(preview.root);
  tween::kill(preview.sr_preview);
}

void punch(const Puzzle::PuzzlePreview& preview) {
  tween::punchScale(preview.root, {0.25f, 0.25f}, 0.4f).clock(Clock::Game);
}

// Fades a picture to a colour. If `goesOut` is set, the picture then fades out within that time.
void fade(const Puzzle::PuzzlePreview& preview, Colour to, float seconds, float goesOut = 0) {
  tween::colour(preview.sr_preview, to, seconds).clock(Clock::Game);
  // The delay equals the length of the first fade, so the two never overlap. With 0.3 and 0.4
  // seconds, the picture reaches its colour at 0.3 and is gone at 0.7.
  if (goesOut > 0)
    tween::colour(preview.sr_preview, unseen, goesOut).delay(seconds).clock(Clock::Game);
}

// Removes the element that it picks, so nothing can be dealt twice. The list must not be empty.
// The element is copied first, because erasing invalidates the iterator.
template <class T>
T take(std::vector<T>& list, engine::Random& dice) {
  const auto place = list.begin() + dice.range(0, int(list.size()));
  const T taken = *place;
  list.erase(place);
  return taken;
}

}  // namespace

// This deal differs between games. Online, `share` replaces it with a common one.
void Puzzle::Initialize() { deal(engine::random()); }

void Puzzle::share() {
  // The order of the two tests matters: a call while offline does not use up the single chance to
  // share.
  if (!GameManager::isOnline() || std::exchange(isShared_, true)) return;
  std::map<engine::net::EntityId, Crystal> all;  // guests have copies of the host's crystals
  for (const auto& crystal : engine::findAll<UO_ActivatedCrystal>())
    if (const auto entity = crystal->get<engine::net::Entity>(); entity && entity->isAttached())
      all[entity->id()] = crystal;
  crystalsArray.clear();
  // The map is sorted by network id, so every game lists the crystals in the same order, whatever
  // order the scene search gave. Pairs can only agree if this order and the seed below both do.
  for (const auto& [id, crystal] : all) crystalsArray.push_back(crystal);
  // The lowest id is the seed, since all games know it without another message. With no crystals,
  // `deal` has nothing to draw and the seed does not matter.
  engine::Random dice(all.empty() ? 0 : all.begin()->first);
  deal(dice);
}

void Puzzle::deal(engine::Random& dice) {
  for (const PuzzlePreview& preview : puzzle_previews) preview.sr_preview->colour = unseen;
  puzzleData.clear();
  std::vector<Crystal> crystals = crystalsArray;
  std::vector<int> icons(iconsVariants.size());
  std::iota(icons.begin(), icons.end(), 0);
  // Each round uses up one icon and two crystals: six crystals and eight icons give three pairs
  // and leave five icons over. An odd number of crystals would leave the second draw without one.
  while (!crystals.empty()) {
    const int icon = take(icons, dice);
    for (int i = 0; i < 2; ++i) {
      const Crystal crystal = take(crystals, dice);
      crystal->onActivate = [this](Crystal used) { return OnActivateCrystal(used); };
      puzzleData[crystal] = icon;
    }
  }
}

void Puzzle::place(const PuzzlePreview& preview, const Crystal& crystal) {
  preview.root->position(crystal->object().position());
  // A punch that was stopped halfway may have left the root at another size.
  preview.root->localScale({1, 1});
  preview.sr_preview->picture = iconsVariants[std::size_t(puzzleData.at(crystal))];
  preview.sr_preview->colour = unseen;
  punch(preview);
}

Puzzle::ActivateState Puzzle::OnActivateCrystal(Crystal crystal) {
  // Fades of the previous attempt may still be running, and would overwrite the colours set below.
  for (const PuzzlePreview& preview : puzzle_previews) stopMoving(preview);
  if (!lastActivated) {
    puzzle_previews[1].sr_preview->colour = unseen;
    place(puzzle_previews[0], crystal);
    fade(puzzle_previews[0], white, 0.5f);
    lastActivated = crystal;
    return ActivateState::activatedAndWait;
  }
  // The same crystal cannot be its own partner. It stays the first of the pair, and the attempt
  // goes on.
  if (crystal == lastActivated) return ActivateState::normal;
  return puzzleData.at(crystal) == puzzleData.at(lastActivated) ? match(crystal)
                                                                : mismatch(crystal);
}

Puzzle::ActivateState Puzzle::match(const Crystal& crystal) {
  punch(puzzle_previews[0]);
  fade(puzzle_previews[0], yellow, 0.3f, 0.4f);
  place(puzzle_previews[1], crystal);
  fade(puzzle_previews[1], white, 0.3f, 0.4f);
  sendToDoor(template_particlesOnSuccess);
  // Clearing `lastActivated` makes the next crystal the first of a new pair. This comes after
  // `sendToDoor`, which still reads it.
  std::exchange(lastActivated, {})->DeactivateCrystal();
  targetDoor->AddIndicator(true);
  return ActivateState::success;
}

Puzzle::ActivateState Puzzle::mismatch(const Crystal& crystal) {
  place(puzzle_previews[1], crystal);
  for (const PuzzlePreview& preview : puzzle_previews) {
    tween::shakePosition(preview.root, 0.4f, 0.3f, 25).clock(Clock::Game);
    fade(preview, white, 1, 0.3f);
  }
  // Read before both are marked below, so a crystal's first mistake is free. If A and B fail, then
  // A and C, neither counts; B and C after that does, because both have failed before.
  if (lastActivated->WasFailed() && crystal->WasFailed()) {
    sendToDoor(template_particlesOnFailed);
    targetDoor->AddIndicator(false);
    if (targetDoor->IsLockedForever()) {
      for (const Crystal& each : crystalsArray) {
        // Without the callback, the crystals no longer reach the puzzle, so no further pairs are
        // judged.
        each->onActivate = {};
        each->TryDoRed();
      }
      start(DoorWasLocked(int(std::ranges::find(crystalsArray, crystal) - crystalsArray.begin())));
    }
  }
  crystal->SetWasFailed();
  lastActivated->SetWasFailed();
  std::exchange(lastActivated, {})->SetState(ActivateState::failed);
  return ActivateState::failed;
}

// The particles start at the first crystal of the pair, so `lastActivated` must still be set. If
// no effect was made, or it cannot follow a target, the door's indicator is unaffected.
void Puzzle::sendToDoor(const Ref<engine::SceneObject>& particles) {
  const auto flight = show::effect(particles, lastActivated->object().position(), effectSeconds);
  if (const auto follower = flight ? flight->get<ParticleToTarget>() : nullptr)
    follower->Target = &targetDoor->object();
}

// --- The door has locked for ever ---

engine::Routine Puzzle::DoorWasLocked(int firstIndex) {
  for (const PuzzlePreview& preview : puzzle_previews) {
    stopMoving(preview);
    preview.sr_preview->colour = unseen;
  }
  // The crystal that caused the lock goes first, then the rest by index: with 2 as the first of
  // four, the order is 2, 0, 1, 3.
  std::vector<int> order{firstIndex};
  for (int i = 0; i < int(crystalsArray.size()); ++i)
    if (i != firstIndex) order.push_back(i);
  for (const int index : order) {
    const Crystal crystal = crystalsArray[std::size_t(index)];
    // Tested at each crystal's turn rather than beforehand, because crystals can change or vanish
    // during the waits.
    if (!crystal || !crystal->IsActivate()) continue;
    const float delay = index < 2 ? 0.2f : engine::random().range(0.5f, 1.2f);
    crystal->ShakeCrystal(delay - 0.1f);
    co_await engine::seconds(delay);
    crystal->DeactivateCrystal();
    letOut(*crystal);
  }
}

void Puzzle::letOut(const UO_ActivatedCrystal& crystal) {
  const engine::Vec2 at = crystal.object().position();
  // Only the host or an offline game creates the monster. The particles and the sound below are
  // outside this condition, so guests have them too.
  if (!spawnOnDoorLocked.empty() && !engine::net::isClient()) {
    const auto object = CustomNetwork::Instantiate(engine::random().pick(spawnOnDoorLocked), at);
    // Turns the monster from its crystal towards the puzzle's own object.
    object->get<Controller>()->Rotate((engine::Vec2(this->object().position()) - at).unit());
    const auto mob = object->get<Mob>();
    mob->autoSetLvl = true;
    mob->faction = c::Factions::Demons;
    GameManager::Instance->AddMob(object->get<AIController>(), true);
  }
  show::effect(template_spawnParticles, at, 3);
  if (!sfx_onSpawn.empty()) show::menuSound(engine::random().pick(sfx_onSpawn));
}
