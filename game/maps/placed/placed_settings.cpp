#include "game/maps/placed/placed_settings.h"

#include <algorithm>

#include "engine/core/colour32.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/core/object_setup.h"
#include "game/editor/drawing/markers.h"
#include "game/foundation/colours.h"
#include "game/monsters/mob.h"
#include "game/ui/hud/minimap.h"

COMPONENT(EditorProperties_Container, useGuaranteedLootOverride, guaranteedLootPickMode,
          guaranteedLootFixedCount, guaranteedLootEntries, guaranteedLootItemNames)
COMPONENT(EditorProperties_Creature, levelingType, level_variable_auto, level_variable_fixed,
          level_variable_random_1, level_variable_random_2, useAutoSize, faction, mobPriority,
          customUpper, customColor, scenarioCreatureGroupKey, useGuaranteedDeathLootOverride,
          guaranteedDeathLootPickMode, guaranteedDeathLootFixedCount, guaranteedDeathLootEntries)
COMPONENT(UntintedSprites, sprites, colours)

using engine::Colour;
using engine::Ref;
using Inactive = engine::SceneObject::Inactive;

namespace {

constexpr Colour white;

Colour limited(Colour c) {
  const auto share = [](float value) { return std::clamp(value, 0.f, 1.f); };
  return {share(c.r), share(c.g), share(c.b), share(c.a)};
}

bool takesTint(const engine::Sprite& sprite) {
  const engine::SceneObject& part = sprite.object();
  return !MinimapTarget::isMarker(sprite) && part.name != "AttackTrail" &&
         part.name != "_lightSprite" &&
         part.tag != InEditor_MapObjectEditorSetup::OtherLightSpriteTag;
}

}  // namespace

// --- The creature ---

void EditorProperties_Creature::enabled() {
  const auto own = get<DoubleClickHandler>();
  DoubleClickHandler& handler = own ? *own : object().add<DoubleClickHandler>();
  handler.OnDoubleClickEvent.add(this, &EditorProperties_Creature::ShowProperties);
}

void EditorProperties_Creature::disabled() {
  if (const auto handler = get<DoubleClickHandler>())
    handler->OnDoubleClickEvent.remove(this, &EditorProperties_Creature::ShowProperties);
}

Ref<Creature> EditorProperties_Creature::EnsureCreatureResolved() {
  if (!resolved) resolved = object().getInChildren<Creature>(Inactive::Include);
  return resolved;
}

void EditorProperties_Creature::SyncDefaultsFromPrefabComponents() {
  const auto creature = EnsureCreatureResolved();
  if (const auto mob = object().getInChildren<Mob>(Inactive::Include)) {
    mobPriority = mob->mobPriority;
    customUpper = mob->upper;
    faction = mob->faction;
    useAutoSize = mob->autoSetScale;
  } else if (creature) {
    faction = creature->faction;
  }
  if (creature) customColor = creature->_defColor.a == 0 ? white : Colour(creature->_defColor);
}

void EditorProperties_Creature::ShowProperties() {
  EnsureCreatureResolved();
  if (InEditor_System::Instance) InEditor_System::Instance->ShowProperties(this);
}

// --- Level of a creature ---

void EditorProperties_Creature::CheckAutoLvl() {
  if (level_variable_auto == 0) level_variable_auto = 100;
}

void EditorProperties_Creature::CheckFixedLvl() {
  if (level_variable_fixed == 0) level_variable_fixed = EnsureCreatureResolved()->normalLvl;
}

void EditorProperties_Creature::CheckRandomLvl() {
  const int top = std::max({1, level_variable_random_1 + 1, level_variable_random_2});
  level_variable_random_1 = std::clamp(level_variable_random_1, 1, top);
  level_variable_random_2 = top;
}

// --- Colour of a creature ---

void EditorProperties_Creature::UpdateColor(Colour color) {
  if (!resolved) resolved = get<Creature>();
  customColor = color;
  UpdateColor(resolved, color);
}

void EditorProperties_Creature::UpdateColor(const Ref<Creature>& creature, Colour color) {
  if (!creature) return engine::log::info("Cant update color - creature is NULL");
  const Colour tint = limited(color);
  const auto known = creature->get<UntintedSprites>();
  if (!known && isSame(tint, white)) return;
  creature->_defColor = engine::toEvenColour32(tint);
  const auto mob = engine::as<Mob>(creature);
  if (mob && !isSame(tint, white)) mob->ignoreUpperColor = true;
  UntintedSprites& own = known ? *known : creature->object().add<UntintedSprites>();
  for (const auto& sprite : creature->object().getAllInChildren<engine::Sprite>())
    if (takesTint(*sprite)) sprite->colour = own.colourOf(sprite) * tint;
}

Colour UntintedSprites::colourOf(const Ref<engine::Sprite>& sprite) {
  const auto found = std::ranges::find(sprites, sprite);
  if (found != sprites.end()) return colours.at(std::size_t(found - sprites.begin()));
  sprites.push_back(sprite);
  return colours.emplace_back(sprite->colour);
}
