/*
 * Gives the item tests a headless game with a fixed seed and short ways to make effects. Every
 * test that uses the fixture gets a new game and run controller, so depth, difficulty and house
 * levels are set by the test that needs them. The effect helpers create new objects at each call.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/core/random.h"
#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/store.h"
#include "game/dungeon/run/game_manager.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"

// A game for rolling items. The run controller only holds values.
class ItemTest : public testing::Test {
 protected:
  // Has to stand before the run controller: members are built in the order of declaration, and the
  // template below needs a running game.
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 7}};
  GameManager& run = engine::createTemplate("run")->add<GameManager>();

  // Item code reaches the run through this pointer, so it has to point to the controller of the
  // current test.
  ItemTest() { GameManager::Instance = &run; }
};

template <class Effect, class Kind>
engine::Ref<Effect> makeEffect(Kind kind, std::string name = "") {
  auto effect = engine::makeAsset<Effect>();
  effect->effect = kind;
  effect->name = std::move(name);
  // Five values for levels 0 to 4, so level 1 stands for 10. The expected texts and numbers of
  // several tests rest on them.
  effect->customLvlValues = {5, 10, 15, 20, 25};
  return effect;
}
// The helpers that are not templates are inline because several test files include this header.
inline auto weaponEffect(WeaponEffects kind, std::string name = "") {
  return makeEffect<ItemEffectWeapon>(kind, std::move(name));
}
inline auto armourEffect(ArmorEffect kind, std::string name = "") {
  return makeEffect<ItemEffectArmor>(kind, std::move(name));
}
inline auto ringEffect(ArtifactEffects kind, int level = 0) {
  auto effect = makeEffect<ItemEffectArtifact>(kind);
  effect->customLvl = level;
  effect->customLvls.resize(5);
  return effect;
}

// Effects of different kinds, in the order of the enum.
inline std::vector<engine::Ref<ItemEffectWeapon>> weaponEffects(int count) {
  std::vector<engine::Ref<ItemEffectWeapon>> effects;
  for (int i = 0; i < count; ++i) effects.push_back(weaponEffect(WeaponEffects(i)));
  return effects;
}
inline std::vector<engine::Ref<ItemEffectArmor>> armourEffects(int count) {
  std::vector<engine::Ref<ItemEffectArmor>> effects;
  for (int i = 0; i < count; ++i) effects.push_back(armourEffect(ArmorEffect(i)));
  return effects;
}
