/*
 * Reads, compares and sets the colours of placed objects. Tint handles ordinary sprites, Glow
 * handles lights and the sprites named "_lightSprite", and no sprite belongs to both. Each looks
 * up the parts anew on every call and sums them up as one colour, a flag for mixed colours and
 * counts, which can be compared with those of the object's prefab. Session builds on both: it
 * keeps the chosen colours by object in a shared map and applies them together. It is to be seeded
 * before the first change, since seeding does nothing once an object has an entry, and cleared at
 * the end.
 */
#include "game/maps/placed/colours.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/editor/core/object_setup.h"
#include "game/foundation/lists.h"
#include "game/maps/placed/approximately.h"
#include "game/maps/placed/obstacle_zone.h"
#include "game/monsters/saveable.h"
#include "game/scenario/runtime/zone.h"
#include "game/ui/hud/minimap.h"

using engine::Colour;
using engine::Ref;
using engine::SceneObject;
using Inactive = SceneObject::Inactive;

using Tint = QD_ObjectSpriteColorEditorUtility;
using Glow = QD_ObjectLightColorEditorUtility;
using Session = QD_ObjectVisualColorEditorUtility;

namespace {

// This name alone decides whether a sprite follows the tint or the light.
constexpr const char* lightSpriteName = "_lightSprite";

// Limits only alpha. Red, green and blue pass unchanged.
Colour withValidAlpha(Colour colour) { return colour.withAlpha(std::clamp(colour.a, 0.f, 1.f)); }

// Zones have overlays with their own colours.
constexpr auto isZone = &InEditor_MapObjectEditorSetup::IsZone;

// Authors always set one colour for all parts. If parts differ now, it is due to the template or an
// animation, and must not be stored as a change.
bool isUnchanged(Colour now, bool isMixed, Colour usual, bool wasMixed) {
  // If the template's parts differ but now all agree, someone has set a colour. That is a change
  // even if the first part kept its own: red and blue in the template, now all red, gives false.
  return (isMixed || !wasMixed) && Tint::ColorsApproximatelyEqual(now, usual);
}

}  // namespace

// --- Tint ---

bool Tint::ShouldTintSpriteRenderer(const Ref<engine::Sprite>& renderer) {
  return renderer && renderer->object().name != lightSpriteName &&
         !MinimapTarget::isMarker(*renderer);
}

Tint::Sprites Tint::CollectTintableSpriteRenderers(const Root& root) {
  if (!root) return {};
  // Hidden parts count too, so that they have the right colour when they appear.
  Sprites sprites = root->getAllInChildren<engine::Sprite>(Inactive::Include);
  std::erase_if(sprites, [](const auto& sprite) { return !ShouldTintSpriteRenderer(sprite); });
  return sprites;
}

bool Tint::HasEditableSpriteRenderers(const Root& root) {
  return root && !isZone(*root) && !CollectTintableSpriteRenderers(root).empty();
}

// The tolerance is relative, about a millionth of the larger value: 0.5 and 0.5000002 are equal,
// but 0 and 0.000001 are not.
bool Tint::ColorsApproximatelyEqual(Colour a, Colour b) {
  return approximately(a.r, b.r) && approximately(a.g, b.g) && approximately(a.b, b.b) &&
         approximately(a.a, b.a);
}

Tint::SpriteColorValues Tint::ReadValues(const Root& root) {
  // White stands for an object without tintable sprites. The count of 0 tells it from real white.
  SpriteColorValues values{.color = {1, 1, 1, 1}};
  const Sprites sprites = CollectTintableSpriteRenderers(root);
  values.rendererCount = int(sprites.size());
  if (sprites.empty()) return values;
  values.color = withValidAlpha(sprites[0]->colour);
  values.hasMixedColors = std::ranges::any_of(sprites, [&](const auto& sprite) {
    return !ColorsApproximatelyEqual(withValidAlpha(sprite->colour), values.color);
  });
  return values;
}

Tint::SpriteColorValues Tint::ReadPrefabBaseline(const std::string& prefabPath) {
  const auto model = SavingObject::LoadPrefabFromStoredPath(prefabPath);
  // If the prefab can't be loaded, the count stays 0, and ValuesMatchBaseline then reports a
  // change for an object with sprites.
  return model ? ReadValues(model) : SpriteColorValues();
}

bool Tint::ValuesMatchBaseline(const SpriteColorValues& current,
                               const SpriteColorValues& baseline) {
  // Without sprites there is no tint to store, whatever the baseline is.
  if (current.rendererCount == 0) return true;
  return baseline.rendererCount > 0 && isUnchanged(current.color, current.hasMixedColors,
                                                   baseline.color, baseline.hasMixedColors);
}

// Replaces the colours instead of multiplying them, so parts that differed become alike.
void Tint::ApplyColor(const Root& root, Colour color) {
  for (const auto& sprite : CollectTintableSpriteRenderers(root))
    sprite->colour = withValidAlpha(color);
}

void Tint::ApplyMapSaveData(const Root& root, bool configured, Colour color) {
  // If nothing was configured, the object keeps its present colours and the given one is ignored.
  if (configured) ApplyColor(root, color);
}

// --- Light ---

Glow::LightColorTargets Glow::CollectTargets(const Root& root) {
  LightColorTargets targets;
  if (!root) return targets;
  targets.shadowLights = root->getAllInChildren<engine::Light>(Inactive::Include);
  CollectLightSpriteRenderers(root, targets.lightSprites);
  return targets;
}

void Glow::CollectLightSpriteRenderers(const Root& root, Sprites& list) {
  if (!root) return;
  // Adds to the list and skips sprites already in it, so one list can serve several calls.
  for (const auto& sprite : root->getAllInChildren<engine::Sprite>(Inactive::Include))
    if (sprite->object().name == lightSpriteName && !contains(list, sprite)) list.push_back(sprite);
}

bool Glow::HasEditableLightColor(const Root& root) {
  if (!root || isZone(*root)) return false;
  const LightColorTargets targets = CollectTargets(root);
  return !targets.shadowLights.empty() || !targets.lightSprites.empty();
}

// Lights without a colour have that of the land's fire.
Colour Glow::ReadColorFromShadowLight(const engine::Light& light) {
  // Alpha 0 marks a light without its own colour, so it can't serve as brightness. That comes from
  // the intensity, where 1.8 reads as 1.
  const Colour colour = light.colour.a == 0 ? engine::lighting::fire() : light.colour;
  return colour.withAlpha(std::clamp(light.intensity, 0.f, 1.f));
}

Colour Glow::ReadColorFromLightSprite(const engine::Sprite& sprite) {
  // Undoes the factor that ApplyColor puts on light sprites: an alpha of 0.2 reads as 0.5. Above
  // 0.4 the result would exceed 1 and is cut.
  return withValidAlpha(sprite.colour.withAlpha(sprite.colour.a / LightSpriteAlphaMultiplier));
}

void Glow::ApplyColorToShadowLight(engine::Light& light, Colour color) {
  // Alpha must not be 0 here, or ReadColorFromShadowLight would take the light for one without a
  // colour. The brightness goes into the intensity.
  light.colour = color.withAlpha(1);
  light.intensity = color.a;
}

void Glow::ConsiderColor(LightColorValues& values, bool& hasColor, Colour color) {
  // The exchange returns the old flag and sets it, so the first colour is stored and later ones
  // are only compared with it.
  if (!std::exchange(hasColor, true))
    values.color = color;
  else if (!Tint::ColorsApproximatelyEqual(values.color, color))
    values.hasMixedColors = true;
}

Glow::LightColorValues Glow::ReadValues(const Root& root) {
  const LightColorTargets targets = CollectTargets(root);
  LightColorValues values{.color = {1, 1, 1, 1},
                          .shadowLightCount = int(targets.shadowLights.size()),
                          .lightSpriteCount = int(targets.lightSprites.size())};
  bool hasColor = false;
  for (const auto& light : targets.shadowLights)
    ConsiderColor(values, hasColor, ReadColorFromShadowLight(*light));
  // Real lights take precedence. Light sprites give the colour only if there are none, though both
  // are counted.
  if (hasColor) return values;
  for (const auto& sprite : targets.lightSprites)
    ConsiderColor(values, hasColor, ReadColorFromLightSprite(*sprite));
  return values;
}

Glow::LightColorValues Glow::ReadPrefabBaseline(const std::string& prefabPath) {
  const auto model = SavingObject::LoadPrefabFromStoredPath(prefabPath);
  return model ? ReadValues(model) : LightColorValues();
}

bool Glow::ValuesMatchBaseline(const LightColorValues& current, const LightColorValues& baseline) {
  const auto hasTargets = [](const LightColorValues& values) {
    return values.shadowLightCount > 0 || values.lightSpriteCount > 0;
  };
  // As with the tint, an object without lights has nothing to store, and a baseline without any
  // counts as different.
  if (!hasTargets(current)) return true;
  return hasTargets(baseline) && isUnchanged(current.color, current.hasMixedColors, baseline.color,
                                             baseline.hasMixedColors);
}

void Glow::ApplyColor(const Root& root, Colour color) {
  const Colour sound = withValidAlpha(color);
  const LightColorTargets targets = CollectTargets(root);
  for (const auto& light : targets.shadowLights) ApplyColorToShadowLight(*light, sound);
  // Light sprites are drawn fainter than the chosen brightness: 0.5 gives a light an intensity of
  // 0.5 and a sprite an alpha of 0.2.
  for (const auto& sprite : targets.lightSprites)
    sprite->colour = sound.withAlpha(sound.a * LightSpriteAlphaMultiplier);
}

void Glow::ApplyMapSaveData(const Root& root, bool configured, Colour color) {
  if (configured) ApplyColor(root, color);
}

// --- While an object is edited ---

std::map<Session::Root, Session::SessionVisualColors> Session::s_sessionColors;

void Session::SeedSessionFromScene(const Root& root) {
  // An existing entry is kept, so a second call can't replace the author's colours.
  if (!root || s_sessionColors.contains(root)) return;
  // Parts with different colours have no common one that could be restored.
  const auto tint = Tint::ReadValues(root);
  const auto light = Glow::ReadValues(root);
  const SessionVisualColors colors{
      .hasSpriteColor = Tint::HasEditableSpriteRenderers(root) && !tint.hasMixedColors,
      .spriteColor = tint.color,
      .hasLightColor = Glow::HasEditableLightColor(root) && !light.hasMixedColors,
      .lightColor = light.color};
  // A mixed tint leaves its flag off, so a later change of the light doesn't level the sprites.
  // Objects with neither colour get no entry.
  if (colors.hasSpriteColor || colors.hasLightColor) s_sessionColors[root] = colors;
}

void Session::ApplySpriteColor(const Root& root, Colour color) {
  if (!root) return;
  // Creates the entry if the object wasn't seeded. Its light flag is off then, and the lights stay
  // untouched.
  SessionVisualColors& colors = s_sessionColors[root];
  colors.hasSpriteColor = true;
  colors.spriteColor = withValidAlpha(color);
  // Applies the stored light colour along with the new tint.
  ApplySession(root, colors);
}

void Session::ApplyLightColor(const Root& root, Colour color) {
  if (!root) return;
  SessionVisualColors& colors = s_sessionColors[root];
  colors.hasLightColor = true;
  colors.lightColor = withValidAlpha(color);
  ApplySession(root, colors);
}

void Session::ApplySession(const Root& root, const SessionVisualColors& colors) {
  // Checks the object again, as the flag alone doesn't show that it has such parts:
  // ApplySpriteColor sets it for whatever it is given.
  if (colors.hasSpriteColor && Tint::HasEditableSpriteRenderers(root))
    Tint::ApplyColor(root, colors.spriteColor);
  if (colors.hasLightColor && Glow::HasEditableLightColor(root))
    Glow::ApplyColor(root, colors.lightColor);
}

void Session::ClearSession(const Root& root) {
  // While the entry remains, SeedSessionFromScene ignores the object's present colours.
  if (root) s_sessionColors.erase(root);
}
