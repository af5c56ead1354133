/*
 * Declares static functions that read and set the colours of placed objects, in three groups:
 * sprite tint, light colour and the colours of an editing session. The first two keep no state.
 * They return summaries that can be checked against a prefab's, or apply a saved colour if one was
 * configured. The third uses them and holds the only shared state, one entry per edited object.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/types/values.h"

// The tint of an object's sprites. "_lightSprite" belongs to the light instead.
struct QD_ObjectSpriteColorEditorUtility {
  using Root = engine::Ref<engine::SceneObject>;
  using Sprites = std::vector<engine::Ref<engine::Sprite>>;

  // The defaults describe a prefab that couldn't be loaded. An object that was read but has no
  // sprites gets white instead.
  struct SpriteColorValues {
    engine::Colour color{0, 0, 0, 0};  // of the first sprite
    bool hasMixedColors = false;
    // If 0, the colour comes from no sprite and mustn't be used as a tint.
    int rendererCount = 0;
  };

  static bool ShouldTintSpriteRenderer(const engine::Ref<engine::Sprite>& renderer);
  static Sprites CollectTintableSpriteRenderers(const Root& root);
  static bool HasEditableSpriteRenderers(const Root& root);
  static bool ColorsApproximatelyEqual(engine::Colour a, engine::Colour b);
  static SpriteColorValues ReadValues(const Root& root);
  static SpriteColorValues ReadPrefabBaseline(const std::string& prefabPath);
  // True if there is nothing to store as a change. The order of the arguments matters: no sprites
  // in the first means a match, none only in the second a difference.
  static bool ValuesMatchBaseline(const SpriteColorValues& current,
                                  const SpriteColorValues& baseline);
  static void ApplyColor(const Root& root, engine::Colour color);
  static void ApplyMapSaveData(const Root& root, bool configured, engine::Colour color);
};

// The colour of an object's lights. Alpha is the brightness.
struct QD_ObjectLightColorEditorUtility {
  using Root = engine::Ref<engine::SceneObject>;
  using Sprites = std::vector<engine::Ref<engine::Sprite>>;

  // Alpha of a light sprite at full brightness. Reading divides by it and setting multiplies, so
  // both must use the same value.
  static constexpr float LightSpriteAlphaMultiplier = 0.4f;

  struct LightColorValues {
    // From the first light, or from the first light sprite if there are no lights.
    engine::Colour color{0, 0, 0, 0};
    bool hasMixedColors = false;
    int shadowLightCount = 0;
    int lightSpriteCount = 0;
  };
  struct LightColorTargets {
    std::vector<engine::Ref<engine::Light>> shadowLights;
    Sprites lightSprites;
  };

  static LightColorTargets CollectTargets(const Root& root);
  // Doesn't clear the list first.
  static void CollectLightSpriteRenderers(const Root& root, Sprites& list);
  static bool HasEditableLightColor(const Root& root);
  static engine::Colour ReadColorFromShadowLight(const engine::Light& light);
  static engine::Colour ReadColorFromLightSprite(const engine::Sprite& sprite);
  static void ApplyColorToShadowLight(engine::Light& light, engine::Colour color);
  // For a series of colours, hasColor must start as false and be passed on from call to call.
  static void ConsiderColor(LightColorValues& values, bool& hasColor, engine::Colour color);
  static LightColorValues ReadValues(const Root& root);
  static LightColorValues ReadPrefabBaseline(const std::string& prefabPath);
  static bool ValuesMatchBaseline(const LightColorValues& current,
                                  const LightColorValues& baseline);
  static void ApplyColor(const Root& root, engine::Colour color);
  static void ApplyMapSaveData(const Root& root, bool configured, engine::Colour color);
};

// The author's colours while an object's window is open, so that changing the tint keeps the light.
struct QD_ObjectVisualColorEditorUtility {
  using Root = engine::Ref<engine::SceneObject>;

  struct SessionVisualColors {
    // While false, ApplySession leaves the sprites alone and the colour below has no meaning. The
    // light's flag works likewise.
    bool hasSpriteColor = false;
    engine::Colour spriteColor;
    bool hasLightColor = false;
    engine::Colour lightColor;
  };
  // Entries stay until ClearSession is called for their object.
  static std::map<Root, SessionVisualColors> s_sessionColors;

  // To be called before the first change. Otherwise the entry knows only the colour just set, and
  // the other isn't restored.
  static void SeedSessionFromScene(const Root& root);
  static void ApplySpriteColor(const Root& root, engine::Colour color);
  static void ApplyLightColor(const Root& root, engine::Colour color);
  static void ApplySession(const Root& root, const SessionVisualColors& colors);
  static void ClearSession(const Root& root);
};
