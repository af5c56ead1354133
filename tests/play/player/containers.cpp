// Player and Witness: barrels, chests and tombs.
#include <fmt/format.h>

#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/lids.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "tests/play/player/player.h"
#include "tests/play/player/witness.h"

using engine::Ref;
using engine::Vec2;
using Deed = Hands::Deed;

namespace {

constexpr int walls = 8, breakables = 25;

// Null means that the container has no lid and must be smashed instead of opened.
Ref<UO_OpenContainer> lidOf(const Container& container) {
  return container.object().getInChildren<UO_OpenContainer>();
}

// How far the player makes detours for a container.
float detourLimit(const Container& container) {
  // A limit of 0 means that the container is not wanted, or not any more. A used lid therefore
  // ends the plundering of a chest.
  if (const auto lid = lidOf(container)) return lid->used ? 0 : 7;
  if (container.explRange > 0 || container.DestroyParent || container.Master) return 0;
  return container.containerType == Container::ContainerType::Chest ? 9 : 2;
}

bool isInSight(Vec2 from, Vec2 to) {
  return !engine::physics::line(from, to, engine::LayerMask::of({walls}));
}

}  // namespace

// --- Player ---

bool Player::plunder() {
  const double now = engine::time::now();
  const auto isReached = [&](Vec2 at) { return engine::PathGrid::Instance->connected(here_, at); };
  // He keeps to the chosen container while it is still wanted and within reach. A new choice in
  // each frame could send him back and forth between two of them.
  if (!prize_ || detourLimit(*prize_) == 0 || spared_.contains(prize_) ||
      !isReached(prize_->object().position())) {  // a portal has taken him away from it
    prize_ = {};
    prizeSince_ = now;
    float shortest = engine::infinity;
    for (const Ref<Container>& container : engine::findAll<Container>()) {
      const Vec2 at = container->object().position();
      const float apart = distance(here_, at);
      // The nearest one wins within its own limit. A barrel 1.5 away is inside its limit of 2, and
      // after it a chest at 8 is passed over, though its limit is 9.
      if (apart >= std::min(shortest, 9.f) || apart >= detourLimit(*container) ||
          spared_.contains(container) || traps_.guards(at, 0.6f) || !isInSight(here_, at) ||
          !isReached(at))
        continue;
      shortest = apart;
      prize_ = container;
    }
  }
  if (!prize_) return false;
  // This call still goes on with the container. The next one finds it among the spared and chooses
  // another.
  if (now > prizeSince_ + 25) spared_.insert(prize_);

  const Vec2 at = prize_->object().position();
  if (distance(here_, at) > 0.95f) {
    walkTo(at, "plundering");
  } else if (lidOf(*prize_)) {
    hands_.walk({});
    hands_.tap(Deed::Use);
  } else {
    smash(*prize_);
  }
  return true;
}

// The player slides past objects that he only touches with his side.
bool Player::clearWay(Vec2 direction) {
  // Looks at most 0.45 ahead with a circle of radius 0.2, so he strikes only what really blocks
  // his next step.
  const auto hit = engine::physics::castCircle(
      here_, 0.2f, direction.unit(), std::min(direction.length(), 0.45f),
      engine::LayerMask::of({breakables}), engine::physics::Triggers::Skip);
  const auto container = hit ? hit.collider->object().getInParents<Container>() : nullptr;
  if (!container || firm_.contains(container)) return false;
  smash(*container);
  return true;
}

// If a container doesn't break for a long time, the player goes around it.
void Player::smash(Container& container) {
  // The time runs from the first blow against this container and starts again when he turns to
  // another.
  if (struck_ != &container) struckSince_ = engine::time::now();
  struck_ = &container;
  if (engine::time::now() > struckSince_ + 15) {
    firm_.insert(struck_);
    spared_.insert(struck_);
  }
  doing_ = "smashing " + container.object().name;
  // Standing still to strike counts as moving.
  movedAt_ = engine::time::now();
  hands_.walk({});
  hands_.hold(Deed::Run, false);
  hands_.hold(Deed::Special, false);
  hands_.hold(Deed::Power, false);  // a light blow would interrupt a heavy one being charged
  chargingSince_ = -1;
  hands_.aim(here_, container.object().position());
  hands_.hold(Deed::Attack, hasBreath());
}

// --- Witness ---

// Everything that a container has rolled must appear on the floor, with the same value.
void Witness::watchContainers() {
  if (hoardPlace_ != GameManager::Instance) hoards_.clear();
  hoardPlace_ = GameManager::Instance;
  // Contents are noted while the container is still closed, because the list is empty afterwards.
  // Every tenth frame is enough for that and spares a search in the others.
  if (frame_ % 10 == 0)
    for (const Ref<Container>& container : engine::findAll<Container>()) {
      if (container->droped.empty() || hoards_.contains(container)) continue;
      for (const auto& thing : container->droped) {
        const auto drop = thing->get<ItemDrop>();
        hoards_[container].things.push_back(
            {drop, drop->item ? drop->item->Name : thing->templateName(), drop->Value});
      }
      hoards_[container].mayLose = bool(lidOf(*container));
    }

  for (auto& [container, hoard] : hoards_) {
    // Still closed. Once the container is destroyed or its list is empty, the things must have
    // appeared.
    if (container && !container->droped.empty()) continue;
    // Things may take up to 120 frames to appear before they count as missing.
    const bool isLate = ++hoard.framesOpen > 120;
    // Three cases are reported: a thing fell with another value, it exists but has not appeared in
    // time, or it vanished from a container without a lid.
    std::erase_if(hoard.things, [&, mayLose = hoard.mayLose](const Held& held) {
      const bool hasFallen = held.drop && held.drop->inited;
      if (hasFallen ? held.drop->Value != held.value : held.drop ? isLate : !mayLose)
        note(fmt::format("a container held {} worth {}, and did not spill it", held.name,
                         held.value));
      // Settled things leave the list, so each is reported once at most.
      return hasFallen || !held.drop || isLate;
    });
  }
}
