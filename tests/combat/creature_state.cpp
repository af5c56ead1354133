/*
 * Turns a creature into a flat list of named numbers and compares two such lists, to show whether
 * something left a lasting change. stateOf() walks the reflected fields of the creature and its
 * controller, then adds what those fields don't tell, such as animator values, layer and
 * materials. Values that may change for good are left out. expectSame() pairs the entries by
 * position, so both lists have to come from the same creature or from one built alike.
 */
#include "creature_state.h"

#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/path.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"

using engine::Ref;

namespace {

using State = CreatureState;

// Adds the numbers in a value of any type.
void note(State& state, std::string_view name, const engine::ValueType& type, const void* at) {
  using Kind = engine::ValueType::Kind;
  // Splits a value into as many numbers as fit into its bytes. All parts get the same name, so a
  // vector appears as several entries in a row.
  const auto numbers = [&]<class T>(const T* values) {
    for (std::size_t i = 0; i < type.bytes / sizeof(T); ++i) state.emplace_back(name, values[i]);
  };
  switch (type.kind) {
    case Kind::Float:
    case Kind::Vec2:
    case Kind::Vec3:
    case Kind::Colour:
    case Kind::Rect:
      return numbers(static_cast<const float*>(at));
    case Kind::Text:
      // A double holds whole numbers exactly up to 53 bits. Dropping 12 of a 64-bit hash leaves
      // 52, so no digits are lost.
      state.emplace_back(name,
                         std::hash<std::string>()(*static_cast<const std::string*>(at)) >> 12);
      return;
    case Kind::Reference: {
      // A spawned object may be replaced by an equal one, so only its presence counts.
      const auto& named = *static_cast<const Ref<engine::Object>*>(at);
      const bool isThing = dynamic_cast<const engine::SceneObject*>(named ? named.get() : nullptr);
      // Null counts as 0 and a scene object as 1. Anything else counts by its address, so a swap
      // for another asset or component is noticed.
      state.emplace_back(name, !named    ? 0
                               : isThing ? 1
                                         : double(reinterpret_cast<std::uintptr_t>(named.get())));
      return;
    }
    case Kind::Record:
      for (const engine::Field* field : type.record()->allFields())
        note(state, field->name, *field->type, field->at(const_cast<void*>(at)));
      return;
    case Kind::List:
      // The size comes first, so a list that has grown is reported as such before its elements
      // shift the entries behind it.
      state.emplace_back(name, double(type.size(at)));
      for (std::size_t i = 0; i < type.size(at); ++i)
        note(state, name, *type.element, type.at(const_cast<void*>(at), i));
      return;
    default:
      // Other plain types are compared byte by byte, so a change in an integer is reported as
      // changed bytes, not as its value. Types that are not plain add nothing.
      if (type.plain) numbers(static_cast<const std::uint8_t*>(at));
  }
}

// Values that effects may change for good, because some effects hurt.
bool mayChange(std::string_view field) {
  // These names have to match in full: HP is skipped, but hpMax is still compared. Only stuck
  // works as a prefix.
  constexpr std::string_view marks[] = {"HP", "ST", "bloodTimer", "_defenceAfterDamage",
                                        "dmg_limit_curValue"};
  return std::ranges::find(marks, field) != std::end(marks) || field.starts_with("stuck");
}

void note(State& state, engine::Component& component) {
  // A dynamic_cast to void* gives the start of the complete object. The fields are those of its
  // real type, found by typeid, so they have to be read from there and not from the Component
  // part.
  void* start = dynamic_cast<void*>(&component);
  for (const engine::Field* field : engine::Type::find(typeid(component))->allFields())
    if (!mayChange(field->name)) note(state, field->name, *field->type, field->at(start));
}

void noteBody(State& state, const Creature& creature) {
  if (const auto animator = creature.get<engine::Animator>()) {
    for (const char* name : {"speed", "speedAttack", "speedSkills", "moveAnimSpeed", "animSpeed"})
      state.emplace_back(name, animator->getFloat(name));
    state.emplace_back("stun", animator->getBool("stun"));
  }
  if (const auto agent = creature.get<engine::PathAgent>())
    state.emplace_back("agent's canMove", agent->canMove);
  if (creature.stuningParticles) state.emplace_back("stars", creature.stuningParticles->isActive());
  state.emplace_back("layer", creature.object().layer);
  // Materials count by address, so an effect that swaps one has to put the same one back.
  for (const auto& part : creature.customBodySprites) {
    if (!part) continue;
    state.emplace_back("material", double(reinterpret_cast<std::uintptr_t>(part->material.get())));
  }
}

}  // namespace

// The controller is read without a check, so the creature needs one.
CreatureState stateOf(Creature& creature) {
  State state;
  state.reserve(3000);
  note(state, creature);
  note(state, *creature.ctrl);
  noteBody(state, creature);
  state.emplace_back(
      "visuals", creature.activeEffectsGo_Buffs.size() + creature.activeEffectsGo_Debuffs.size());
  state.emplace_back("loop", bool(creature.tempParticleChild));
  state.emplace_back("counters", creature.effectModificationCounters.size());
  // Heroes also list each passive parameter, which catches a perk bonus that was added and not
  // taken back.
  if (const auto* hero = dynamic_cast<const Character*>(&creature))
    for (const auto& [name, value] : engine::enumTable<PerkEffectTypes>().members)
      state.emplace_back(name, hero->GetPassiveParam(PerkEffectTypes(value)));
  return state;
}

void expectSame(const State& before, const State& after, const std::string& what) {
  for (std::size_t i = 0; i < std::min(before.size(), after.size()); ++i) {
    // Once the names differ, all later pairs would be mismatched, so the comparison stops here. A
    // changed value only adds a failure, and one run reports all of them.
    ASSERT_EQ(before[i].first, after[i].first) << what;
    if (std::abs(before[i].second - after[i].second) > 1e-4)
      ADD_FAILURE() << what << " changed " << before[i].first << " from " << before[i].second
                    << " to " << after[i].second;
  }
  // The loop ends with the shorter list, so extra entries at the end of the other show up only
  // here.
  EXPECT_EQ(before.size(), after.size()) << what;
}
