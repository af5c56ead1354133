#pragma once

#include "engine/core/log.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "game/dungeon/objects/container.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "tests/monsters/den.h"

// A hall with a warrior in a far corner, for tests that break the game's own containers.
class Cellar : public Den {
 protected:
  engine::Ref<Character> warrior;

  void SetUp() override {
    Den::SetUp();
    run.gemGo = model("Drop_Gems");
    assets.template_dec_destrObject = model("Wreck");
    warrior = put<Character>("CharacterWarrior", {1, 1});
    run.Player_Add(warrior);
    pass(0.1);
  }
  void TearDown() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  static engine::Ref<engine::SceneObject> model(const char* name) {
    return engine::resources::find<engine::SceneObject>(name);
  }
  static engine::Ref<SO_Item> item(const char* name) {
    return engine::resources::find<SO_Item>(name);
  }
  static engine::Ref<engine::Picture> picture(const char* name) {
    return engine::resources::find<engine::Picture>(name);
  }
  template <class T = Container>
  static engine::Ref<T> put(const char* name, engine::Vec2 at = {10, 10}, float angle = 0) {
    return engine::spawn(model(name), {at, angle})->getInChildren<T>();
  }

  struct Loot {
    int gold = 0, piles = 0, gems = 0;
    std::vector<std::string> items;  // sorted
    bool operator==(const Loot&) const = default;
  };
  static Loot sum(const std::vector<engine::Ref<ItemDrop>>& drops) {
    Loot loot;
    for (const auto& drop : drops) {
      if (drop->effect == DropEffect::ADD_GOLD) loot.gold += drop->Value, ++loot.piles;
      if (drop->effect == DropEffect::ADD_CRYSTALL) loot.gems += drop->Value;
      if (drop->item) loot.items.push_back(drop->item->Name);
    }
    std::ranges::sort(loot.items);
    return loot;
  }
  static Loot lying() { return sum(engine::findAll<ItemDrop>()); }
  static Loot heldBy(const Container& container) {
    std::vector<engine::Ref<ItemDrop>> drops;
    for (const auto& thing : container.droped) drops.push_back(thing->get<ItemDrop>());
    return sum(drops);
  }
};
