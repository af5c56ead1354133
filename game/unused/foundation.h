#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/ref.h"
#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"

// Returns the nearest of the colliders that a query has found, or the first of several. Replaced by
// engine/physics/query.h.
struct StaticTools {
  using Colliders = std::span<const engine::Ref<engine::Collider>>;

  static engine::Ref<engine::SceneObject> FindNearestObject(Colliders colliders,
                                                            engine::Vec2 sourcePosition);
  // Only finds creatures of this faction that do not have the effect yet.
  static engine::Ref<Creature> FindNearestCreature(Colliders colliders, engine::Vec2 sourcePosition,
                                                   c::Factions faction,
                                                   engine::Ref<IEffect> exceptEffect = {});
};

// Replaced by engine/storage/texts.h and trimmed.h.
struct TextUtility {
  static bool IsWhitespace(char32_t character);
  static std::string RemoveWhitespaces(const std::string& text);
  // Keeps only letters, digits and white space, in all alphabets.
  static std::string RemoveSpecialCharacters(const std::string& text);
};

// Disables its object on other platforms. All devices count as Android.
class PlatformTool : public engine::Component {
 public:
  bool Windows = false;  // not read
  bool Android = false;
  bool iOS = false;  // not read

  void enabled() override;
};

// For lists of the best players, which do not exist. Records are in dungeon/run/scores.cpp.
class SteamLeaderboards : public engine::Component {
 public:
  static inline std::vector<std::string> logs;

  std::vector<engine::Ref<engine::Picture>> heroIcons;  // not read
};

// For a desktop shop's services, of which there are none.
class SteamManager {
 public:
  static bool Initialized() { return false; }
};

// Replaced by GamepadOverlayKeyboard.
class SteamDeckVirtualKeyboard {
 public:
  void ShowKeyboard(const engine::Ref<engine::TextInput>&) {}
};
