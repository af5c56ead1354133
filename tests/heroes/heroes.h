#pragma once

#include "engine/core/types/type.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/ui/inventory/inventory_manager.h"
#include "tests/combat/arena.h"

// An arena with a hero and his inventory.
struct HeroArena : Arena {
  InventoryManager& bag = services->add<InventoryManager>();

  HeroArena() {
    run.Inventory = &bag;
    FileBasedPrefs::SetInt("autoEquip", 1);
  }

  Character& hero(const char* model = "Heroes/CharacterWarrior") {
    Character& hero =
        *engine::spawn(engine::resources::find<engine::SceneObject>(model))->get<Character>();
    frames(1);
    return hero;
  }

  template <class Kind = SO_Item>
  engine::Ref<Kind> item(const std::string& name) {
    const auto found = engine::resources::find<Kind>(name);
    EXPECT_TRUE(found) << name;
    return found;
  }
};

// All numbers and flags of a hero by name, including those of his perks.
inline std::map<std::string, double> numbersOf(const Character& hero) {
  using Kind = engine::ValueType::Kind;
  std::map<std::string, double> numbers;
  for (const engine::Field* field : engine::Type::find("Character")->allFields()) {
    const void* value = field->at(const_cast<Character*>(&hero));
    const std::string name(field->name);
    if (field->type->kind == Kind::Int) numbers[name] = *static_cast<const int*>(value);
    if (field->type->kind == Kind::Float) numbers[name] = *static_cast<const float*>(value);
    if (field->type->kind == Kind::Bool) numbers[name] = *static_cast<const bool*>(value);
  }
  for (const auto& [type, value] : hero.PassiveSkills().perkParams)
    if (value != 0) numbers[engine::enumName(type)] = value;
  return numbers;
}
