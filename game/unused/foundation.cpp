/*
 * Picks the nearest of some colliders and strips characters from texts, each through one shared
 * template that takes its rule as a lambda. `nearest` walks the colliders once and asks the lambda
 * whether an object counts, while `filtered` asks the same for each character. Neither keeps state
 * between calls. Apart from these, a component switches its object off by a single flag.
 */
#include "game/unused/foundation.h"

#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/creature/creature.h"

namespace {

// Returns the nearest result of `see`, which returns an empty reference for objects to skip.
template <class Found, class See>
engine::Ref<Found> nearest(StaticTools::Colliders colliders, engine::Vec2 from, See see) {
  engine::Ref<Found> best;
  float least = std::numeric_limits<float>::max();
  for (const auto& collider : colliders) {
    const float distance = (engine::Vec2(collider->object().position()) - from).squaredLength();
    // Squared lengths sort like lengths, so no root is needed. On a tie the earlier collider
    // stays: offsets (3, 4) and (5, 0) both give 25, and the second is skipped.
    if (distance >= least) continue;
    // `least` shrinks only for an object that counts, so a skipped one close by cannot hide a
    // match farther away. If none counts, the result stays empty.
    if (engine::Ref<Found> found = see(collider->object())) {
      best = found;
      least = distance;
    }
  }
  return best;
}

template <class Keep>
std::string filtered(const std::string& text, Keep keep) {
  std::u32string kept;
  for (char32_t character : engine::texts::characters(text))
    if (keep(character)) kept.push_back(character);
  return engine::texts::fromCharacters(kept);
}

}  // namespace

engine::Ref<engine::SceneObject> StaticTools::FindNearestObject(Colliders colliders,
                                                                engine::Vec2 sourcePosition) {
  return nearest<engine::SceneObject>(colliders, sourcePosition, [](engine::SceneObject& object) {
    return engine::Ref<engine::SceneObject>(&object);
  });
}

engine::Ref<Creature> StaticTools::FindNearestCreature(Colliders colliders,
                                                       engine::Vec2 sourcePosition,
                                                       c::Factions faction,
                                                       engine::Ref<IEffect> exceptEffect) {
  return nearest<Creature>(colliders, sourcePosition, [&](engine::SceneObject& object) {
    auto creature = object.get<Creature>();
    // Objects without a creature get here too, so that test comes first. An empty `exceptEffect`
    // turns the buff test off.
    const bool counts = creature && creature->faction == faction &&
                        !(exceptEffect && creature->BuffsContains(exceptEffect, true));
    return counts ? creature : engine::Ref<Creature>();
  });
}

bool TextUtility::IsWhitespace(char32_t c) {
  // These are Unicode's white space characters, including the no-break space 0xA0. The zero-width
  // space 0x200B is not among them and stays in a text.
  return (c >= 0x09 && c <= 0x0D) || c == 0x20 || c == 0x85 || c == 0xA0 || c == 0x1680 ||
         (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F ||
         c == 0x3000;
}

std::string TextUtility::RemoveWhitespaces(const std::string& text) {
  return filtered(text, [](char32_t c) { return !IsWhitespace(c); });
}

std::string TextUtility::RemoveSpecialCharacters(const std::string& text) {
  // Also removes characters that need more than 16 bits, such as emoji.
  return filtered(text, [](char32_t c) {
    return c <= 0xFFFF &&
           (engine::texts::isLetter(c) || engine::texts::isDigit(c) || IsWhitespace(c));
  });
}

COMPONENT(PlatformTool, Windows, Android, iOS)
COMPONENT(SteamLeaderboards, heroIcons)

void PlatformTool::enabled() {
  if (!Android) object().setActive(false);
}
