/*
 * Puts barrels, a chest, a tomb and a weak wall into a cleared first room and checks what a hero
 * can do with them. The fixture empties the floor, so that gold and loot come from what the tests
 * place. One test leaves the hero to the simulated player and compares the gold before and after;
 * the other aims single attacks at the wall by hand.
 */
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/physics/path.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/lids.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/monsters/mob.h"
#include "tests/play/player/player.h"
#include "tests/play/player/witness.h"

using engine::Ref;
using engine::Vec2;

// Each class in the first room of a floor without monsters and furniture.
class Plunder : public testing::TestWithParam<CharacterClasses> {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 4}};
  Ref<Character> hero;
  Vec2 start;

  Plunder() {
    FileBasedPrefs::SetInt("curChar", int(GetParam()));
    FileBasedPrefs::SetInt("autoEquip", 1);
    engine::scenes::load("floor_catacombs");
    game.run(3);
    // Monsters are removed last, because some containers release them when they break. Later ones
    // would bring gold of their own.
    removeAll<Container>();
    removeAll<Spawner>();
    // A frame passes so that monsters released by the removals above exist when the mobs are
    // collected.
    game.frame();
    removeAll<Mob>();
    hero = GameManager::localHero();
    start = hero->object().position();
  }

  // The list is made beforehand, and destroying one object may take a later one with it, so each
  // is checked again.
  template <class T>
  static void removeAll() {
    for (const auto& one : engine::findAll<T>())
      if (one) destroy(Ref(&one->object()));
  }
  static Ref<engine::SceneObject> put(const char* name, Vec2 at) {
    return engine::spawn(engine::resources::find<engine::SceneObject>(name), engine::Place{at});
  }
};
INSTANTIATE_TEST_SUITE_P(Heroes, Plunder,
                         testing::Values(CharacterClasses::WARRIOR, CharacterClasses::ARCHER));

TEST_P(Plunder, heBreaksOutOfBarrelsAndTakesAllThatChestAndTombHeld) {
  // Eight barrels at steps of 45 degrees form a ring around him, so he has to break out before he
  // can reach anything.
  for (int i = 0; i < 8; ++i) put("Barrel", start + Vec2::fromAngle(float(i) * 45) * 0.8f);
  // Asks the path grid for a spot near the wanted one that can be reached from the start, so that
  // a wall can't make the test impossible.
  const auto free = [&](Vec2 way) {
    return engine::PathGrid::Instance->reachable(start, start + way);
  };
  const auto chest = put("Chest0", free({2, 0}))->get<Container>();
  chest->price = 200;
  chest->itemsList = {engine::resources::find<SO_Item>("lightHelm")};
  const auto lid = put("SkeletonTombs", free({-2, 0}))->getInChildren<UO_OpenContainer>();
  // Rules out the tomb's alternative spawn, which would depend on chance.
  lid->altSpawn_chance = 0;
  game.frame();

  // Gold still lying in containers is part of the sum both before and after, so opening one only
  // moves it and leaves the total the same.
  const auto goldInContainers = [] {
    int gold = 0;
    for (const auto& container : engine::findAll<Container>())
      for (const auto& thing : container->droped)
        if (const auto drop = thing->get<ItemDrop>(); drop->effect == DropEffect::ADD_GOLD)
          gold += drop->Value;
    return gold;
  };
  const GameManager& run = *GameManager::Instance;
  const int all = run.curMoney + run.moneyMod + goldInContainers();
  Player player;
  Witness witness;
  bool wasOpened = false;  // after opening the tomb, he may break it if it is in his way
  for (int frame = 0; frame < 7200 && player.doing() != "going down"; ++frame) {
    player.play();
    game.frame();
    witness.look(player);
    // The lid is tested first, because the reference turns false once the tomb is broken.
    wasOpened |= lid && lid->used;
  }
  EXPECT_EQ(player.doing(), "going down");
  EXPECT_EQ(witness.faults, std::vector<std::string>());
  EXPECT_FALSE(chest);
  EXPECT_TRUE(wasOpened);
  int greed = 0;  // percent, from a perk that he may have chosen
  hero->HasPassiveParam(PerkEffectTypes::params_coinsModPercent, greed);
  const int now = run.curMoney + run.moneyMod + goldInContainers();
  // Nothing may be lost, and only the perk may add to it: with 250 in all and 10 percent, up to
  // 275 is right.
  EXPECT_GE(now, all);
  EXPECT_LE(now, all + all * greed / 100);
  ASSERT_TRUE(hero->Head);
  EXPECT_EQ(hero->Head->Name, "lightHelm");
}

TEST_P(Plunder, blowsAndArrowsReachLooseMasonryInARealWall) {
  // Walks up from the cell nearest to the start until the floor ends, which gives a cell in the
  // real wall.
  engine::Int2 cell{engine::toIntNearest(start.x), engine::toIntNearest(start.y)};
  while (Generation::Instance->floor->TileEquals(cell.x, cell.y, c::TileTypes::floor)) ++cell.y;
  const auto wall = put("DestrWall_Catacombs", cell)->get<DestroyableWall>();
  const Vec2 before = Vec2(cell) - Vec2{0, 1.1f};
  hero->object().position(before);
  game.run(1);
  Hands hands;
  // Each attack must take exactly one point: 3, 2 and 1 remain, and the fourth breaks the wall,
  // which then counts as 0. A wall that breaks early fails the check as well.
  for (int blows = 1; wall && blows <= 4; ++blows) {
    hands.aim(before, cell);
    game.run(0.3);
    hands.tap(Hands::Deed::Attack);
    game.run(0.05);
    hands.endTaps();
    game.run(1);
    EXPECT_EQ(wall ? wall->HP : 0, 4 - blows);
  }
}
