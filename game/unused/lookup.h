#pragma once

#include <span>
#include <string>

#include "engine/core/ref.h"
#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"

// engine/physics/query.h finds. The nearest of what a query has found, or the first.
struct StaticTools {
  using Colliders = std::span<const engine::Ref<engine::Collider>>;

  static engine::Ref<engine::SceneObject> FindNearestObject(Colliders colliders,
                                                            engine::Vec2 sourcePosition);
  // Only creatures of this faction, and not those that already carry the effect.
  static engine::Ref<Creature> FindNearestCreature(Colliders colliders, engine::Vec2 sourcePosition,
                                                   c::Factions faction,
                                                   engine::Ref<IEffect> exceptEffect = {});
};

// engine/storage/texts.h and trimmed.h work on texts.
struct TextUtility {
  static bool IsWhitespace(char32_t character);
  static std::string RemoveWhitespaces(const std::string& text);
  // Leaves letters and digits of every alphabet, and white space.
  static std::string RemoveSpecialCharacters(const std::string& text);
};
