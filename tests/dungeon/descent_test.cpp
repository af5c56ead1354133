#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/flow/places.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/item.h"
#include "game/monsters/mob.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/hud/popup_text_manager.h"
#include "tests/heroes/perk_cards.h"
#include "tests/visitor.h"

using engine::Ref;
using Prefs = FileBasedPrefs;

class Descent : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};

  void begin(const std::string& scene) {
    engine::scenes::load(scene);
    game.run(2);
  }
  GameManager& run() { return *GameManager::Instance; }
  bool arrives(int depth) {
    for (int i = 0; i < 80; ++i) {
      game.run(0.25);
      if (PassiveSkillsUI::isActive()) PassiveSkillsUI::Instance->SelectRandomSkill();
      if (GameManager::Instance && run().curDungLvl == depth && run().IsInitialized() &&
          Fading::GameStarted())
        return true;
    }
    return false;
  }
};

TEST_F(Descent, aClearedFloorLeadsToTheNextOne) {
  Prefs::SetInt("Endless", 1);
  Prefs::SetInt("money", 30);
  begin("floor_catacombs");
  const auto hero = run().Player_Mine();
  hero->Immortal = true;
  const auto monsters = run().mobsGo;
  ASSERT_GT(monsters.size(), 3u);
  for (const auto& monster : monsters) {
    EXPECT_FALSE(run().floorWasCleared);
    run().CheckMobsOnFloor(monster, true, false);
  }
  EXPECT_TRUE(run().floorWasCleared);
  EXPECT_EQ(FloorMessages::Instance->rich_messageText->text(), "FLOOR CLEARED");
  EXPECT_EQ(hero->get<PlayerController>()->clearedFloors, 1);
  EXPECT_EQ(Prefs::GetInt("thisIsClear", 0), 1);
  EXPECT_EQ(Prefs::GetInt("catacombsEndless"), 1) << "a record of cleared floors";

  const auto stairs = GenerationManager::Instance->GEN->stairsOnThisFloor;
  ASSERT_TRUE(stairs);
  hero->object().position(stairs->position());
  game.run(0.2);
  EXPECT_EQ(stairs->get<UO_Stairs>()->target(), hero);
  Offers& offers = PlayerInputManager::Instance->offers[0];
  EXPECT_TRUE(offers.thing());
  const auto well = engine::spawn(engine::resources::find<engine::SceneObject>("Usables/Well"),
                                  {stairs->position()});
  game.run(0.2);
  EXPECT_EQ(offers.thing(), well->get<UsableObject>());
  engine::destroy(well);
  game.run(0.2);
  EXPECT_EQ(offers.thing(), stairs->get<UsableObject>()) << "he still stands on them";
  // The hero's own aura ends with the floor. It has the same icon as that of a friend.
  hero->AddPassiveSkill(perkCard(PassiveSkillTypes::Warrior_GroupBlock));
  game.run(1);
  hero->AddEffect(engine::clone(engine::resources::find<Buff>("eff_b_shieldWall")));
  Prefs::SetInt("lastShopFloor", 1);        // no camp before the next floor
  run().AddMoney(70, false, false, false);  // not added to the purse yet
  stairs->get<UsableObject>()->OnUse();
  EXPECT_EQ(Prefs::GetInt("money"), 100);
  run().AddMoney(5, false, false, false);  // as if a coin landed during the fade-out
  EXPECT_TRUE(arrives(2));
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
  EXPECT_EQ(run().curMoney, 105);
  EXPECT_EQ(run().coinsCounter, 75);
  EXPECT_EQ(Prefs::GetInt("moneyDefault"), 30) << "what he brought into the run";
  EXPECT_EQ(Prefs::GetInt("realDeep"), 1);
  EXPECT_EQ(Prefs::GetInt("clearsList", 0), 1);
  EXPECT_TRUE(run().Player_Mine());
  EXPECT_FALSE(run().floorWasCleared);
}

// Without automatic pickup, an item on the stairs that doesn't fit into the bag must not keep the
// hero from using them.
TEST_F(Descent, aFullBagHidesNoStairs) {
  Prefs::SetInt(keys::autoloot, 0);
  begin("floor_catacombs");
  const auto hero = run().Player_Mine();
  hero->Immortal = true;
  while (hero->IsInventoryHasPlace())
    hero->inventory.push_back(Character::ItemCopy(engine::resources::find<SO_Item>("hood")));
  const engine::Vec2 stairs = GenerationManager::Instance->GEN->stairsOnThisFloor->position();
  const auto find = engine::resources::find<SO_Item>("gladius")->CreateDrop(stairs, false);
  game.run(2);
  find->position(stairs);
  for (float apart : {1.f, 0.f}) {
    hero->object().position(stairs - engine::Vec2{0, apart});
    game.run(0.2);
    EXPECT_TRUE(PlayerInputManager::Instance->offers[0].thing()) << apart;
  }
}

TEST_F(Descent, anItemUnderTheHeroCanBeTakenOnceHeHasRoomAndLives) {
  Prefs::SetInt(keys::autoloot, 0);
  begin("floor_catacombs");
  const auto hero = run().Player_Mine();
  hero->Immortal = true;
  const int slots = std::exchange(hero->inv_mod, -99);
  hero->alive = false;
  engine::resources::find<SO_Item>("gladius")->CreateDrop(hero->object().position(), false);
  game.run(2);
  const struct {
    int slots;
    bool lives, canTake;
  } cases[] = {{-99, true, false}, {slots, true, true}, {slots, false, false}, {slots, true, true}};
  for (const auto& now : cases) {
    hero->inv_mod = now.slots;
    hero->alive = now.lives;
    hero->SetGhostState();
    game.run(0.1);
    EXPECT_EQ(PlayerInputManager::Instance->offers[0].canTake(), now.canTake);
    if (now.slots < 0) PlayerInputManager::Instance->offers[0].use(true);
  }
  EXPECT_TRUE(std::ranges::any_of(PopupTextManager::Instance->popupPool, [](const auto& label) {
    return label->text() == "No space left";
  }));
}

TEST_F(Descent, allOnWhichHeStandsIsTakenOnceHeHasRoom) {
  for (const int takesAlone : {0, 1}) {
    SCOPED_TRACE(takesAlone);
    Prefs::SetInt(keys::autoloot, takesAlone);
    begin("floor_catacombs");
    const auto hero = run().Player_Mine();
    hero->Immortal = true;
    const engine::Vec2 here = hero->object().position();
    Offers& offers = PlayerInputManager::Instance->offers[0];
    const auto drop = [&](const char* item) {
      engine::resources::find<SO_Item>(item)->CreateDrop(here, false);
    };
    const int slots = std::exchange(hero->inv_mod, -99);
    const std::size_t before = hero->inventory.size();
    engine::spawn(engine::resources::find<engine::SceneObject>("Usables/Well"), {here});
    game.run(0.1);
    for (const char* item : {"gladius", "mace"}) drop(item);
    game.run(2);
    hero->inv_mod = slots;
    game.run(0.5);  // a new offer ignores the button for a moment
    for (int finds = 0; finds < 2; ++finds) {
      game.run(0.1);
      if (!takesAlone) offers.use(true);
    }
    EXPECT_EQ(hero->inventory.size(), before + 2);
    game.run(0.1);
    if (!takesAlone) offers.use(true);
    EXPECT_TRUE(offers.thing()) << "one press too many must not use the well";
    drop("hood");
    game.run(2);
    EXPECT_EQ(offers.canTake(), !takesAlone);
    hero->inv_mod = -99;
    game.run(0.6);
    EXPECT_TRUE(offers.thing()) << "what he cannot carry hides no well";
    hero->inv_mod = slots;
  }
}

// Both heroes stand on the items, and one of them is quicker.
TEST_F(Descent, aFindIsOfferedToTheHeroWhoStandsOnItUntilItIsGone) {
  begin("_shop");
  engine::input::fake::connectPad();
  game.run(0.1);
  Prefs::SetInt("curCharAlt", 1);
  Prefs::SetInt(keys::autoloot, 0);
  KeyBinding::Instance->AutoAddSecondPlayer();
  begin("floor_catacombs");
  const auto heroes = run().playerList;
  ASSERT_EQ(heroes.size(), 2u);
  const engine::Vec2 here = heroes[0]->object().position();
  const auto gather = [&](std::initializer_list<const char*> items) {
    for (const char* item : items) engine::resources::find<SO_Item>(item)->CreateDrop(here, false);
    game.run(2);
    for (const auto& hero : heroes) {
      hero->Immortal = true;
      hero->object().position(here);
    }
    game.run(0.2);
  };
  auto& offers = PlayerInputManager::Instance->offers;
  gather({"gladius", "mace"});
  for (const bool isMore : {true, false}) {
    ASSERT_TRUE(offers[0].canTake());
    offers[0].use(true);
    game.run(0.2);
    EXPECT_EQ(offers[1].canTake(), isMore);
  }
  gather({"hood"});
  EXPECT_TRUE(offers[1].canTake());
  heroes[1]->object().position(here + engine::Vec2{0, 3});
  game.run(0.2);
  EXPECT_FALSE(offers[1].canTake()) << "he has only run past";
  engine::resources::find<SO_Item>("mace")->CreateDrop(here + engine::Vec2{0.8f, 0}, false);
  for (const float x : {0.4f, 0.f}) {  // also when touching the item beside it
    heroes[0]->object().position(here + engine::Vec2{x, 0});
    game.run(0.2);
    EXPECT_TRUE(offers[0].canTake()) << x;
  }
}

TEST_F(Descent, aRestedGongLeavesTheButtonToAFindUntilItIsTaken) {
  Prefs::SetInt(keys::autoloot, 0);
  begin("floor_catacombs");
  const auto hero = run().Player_Mine();
  hero->Immortal = true;
  const engine::Vec2 here = hero->object().position();
  Offers& offers = PlayerInputManager::Instance->offers[0];
  const auto gong =
      engine::spawn(engine::resources::find<engine::SceneObject>("Usables/Gong"), {here})
          ->get<UsableObject>();
  for (const bool comesBack : {false, true}) {
    SCOPED_TRACE(comesBack);
    game.run(0.2);
    ASSERT_EQ(offers.thing(), gong);
    offers.use(true);
    if (comesBack) {
      for (const engine::Vec2 place : {here + engine::Vec2{0, 3}, here}) {
        hero->object().position(place);
        game.run(0.1);
      }
    }
    engine::resources::find<SO_Item>("gladius")->CreateDrop(here, false);
    game.run(2);
    ASSERT_TRUE(offers.canTake());
    game.run(3);
    EXPECT_TRUE(offers.canTake());
    offers.use(true);
  }
  while (hero->IsInventoryHasPlace())
    hero->inventory.push_back(Character::ItemCopy(engine::resources::find<SO_Item>("hood")));
  game.run(0.2);
  ASSERT_EQ(offers.thing(), gong);
  offers.use(true);
  engine::resources::find<SO_Item>("gladius")->CreateDrop(here, false);
  game.run(5);
  EXPECT_EQ(offers.thing(), gong) << "he cannot take the find";
}

TEST_F(Descent, aUsedThingIsOfferedAgainOnceItsWindowIsClosed) {
  begin("floor_catacombs");
  run().Player_Mine()->Immortal = true;
  const engine::Vec2 place = run().Player_Mine()->object().position() + engine::Vec3{0, 0.3f, 0};
  Offers& offers = PlayerInputManager::Instance->offers[0];
  const struct {
    const char* thing;
    bool hasWindow;
  } cases[] = {{"Usables/Painting_Moon", true}, {"Objects/helpTable", true},
               {"Usables/MapTable", true},      {"Objects/CharacterChest", true},
               {"Usables/Well", false},         {"Usables/DoorIron", false}};
  for (const bool isTouch : {false, true}) {
    Visitor visitor(isTouch ? Visitor::With::Touch : Visitor::With::Mouse);
    for (const auto& [thing, hasWindow] : cases) {
      SCOPED_TRACE(thing);
      const auto object =
          engine::spawn(engine::resources::find<engine::SceneObject>(thing), {place});
      const auto used = object->getInChildren<UsableObject>();
      game.run(0.5);
      ASSERT_EQ(offers.thing(), used);
      isTouch ? visitor.use("btn_useObject") : visitor.press("E");
      game.run(0.5);
      EXPECT_EQ(offers.thing() == used, !hasWindow);
      if (hasWindow) visitor.back();
      game.run(0.5);
      EXPECT_TRUE(GameManager::isInGame());
      EXPECT_EQ(offers.thing(), used);
      if (const auto door = object->get<UO_Door>()) EXPECT_TRUE(door->IsOpened()) << "turned once";
      engine::destroy(object);
      game.run(0.1);
    }
  }
}

TEST_F(Descent, aFallenBossHealsTheHeroes) {
  begin("floor_catacombs");
  const auto hero = run().Player_Mine();
  hero->HP_cur(1);
  const auto boss = run().mobsGo[0];
  boss->get<Mob>()->mobPriority = MobPriority::boss;
  run().CheckMobsOnFloor(boss, true, false);
  EXPECT_EQ(hero->HP, hero->HP_max());
  EXPECT_EQ(Prefs::GetInt("godslayer"), 1);
  EXPECT_EQ(Prefs::GetInt("thisIsClear"), 1);
  EXPECT_FALSE(run().floorWasCleared);
}

TEST_F(Descent, aCaptainLocksTheStairsUntilHeIsGone) {
  begin("floor_catacombs");
  const auto stairs = GenerationManager::Instance->GEN->stairsOnThisFloor->get<UO_Stairs>();
  stairs->mustBeKilled = run().mobsGo[0]->get<Mob>();
  Prefs::SetInt("clearsList", 3);
  run().Player_Mine()->Immortal = true;
  run().Player_Mine()->object().position(stairs->object().position());
  game.run(0.2);
  PlayerInputManager::Instance->offers[0].use(true);
  EXPECT_EQ(Prefs::GetInt("curDeep", 1), 1);
  game.run(0.2);
  EXPECT_TRUE(PlayerInputManager::Instance->offers[0].thing()) << "he may try again at once";

  stairs->mustBeKilled->object().setActive(false);
  stairs->OnUse();
  EXPECT_EQ(Prefs::GetInt("curDeep", 1), 2);
  EXPECT_EQ(Prefs::GetInt("clearsList"), 0) << "other monsters were left alive";
}

TEST_F(Descent, storyLeadsFromPlaceToPlace) {
  begin("_shop");
  using P = Locations;
  const auto endsStory = [this] {
    const P place = std::exchange(run().location, P::ruins);
    run().curDungLvl = 6;
    run().StartInv1();
    run().location = place;
    return Prefs::GetInt("campaignComplete", 0) == 1;
  };
  EXPECT_FALSE(endsStory()) << "friends have taken him along";
  const struct {
    P place;
    int depth, endless;
    const char *prepare, *target, *unlocks;
  } cases[] = {{P::catacombs, 4, 0, "", "floor_catacombs", ""},
               {P::catacombs, 5, 0, "", "floor_catacombsBoss", "catacombsBoss"},
               {P::catacombs, 5, 1, "", "floor_catacombs", ""},
               {P::catacombsBoss, 1, 0, "", "floor_prison", "prison"},
               {P::prisonBoss, 1, 0, "prisonEndless", "floor_waterDung", "tomb"},
               {P::crypt, 9, 0, "", "floor_crypt", ""},
               {P::ruins, 5, 0, "", "floor_ruins", "altarOfLight"}};
  for (const auto& c : cases) {
    Prefs::SetInt("Endless", c.endless);
    if (*c.prepare) Prefs::SetInt(c.prepare, 1);
    run().curDungLvl = c.depth;
    UO_Stairs::LoadLocation(c.place, true);
    EXPECT_EQ(Prefs::GetString("loc", ""), c.target);
    if (*c.unlocks) EXPECT_EQ(Prefs::GetInt(c.unlocks, 0), 1) << c.unlocks;
  }
  EXPECT_EQ(Prefs::GetInt("Endless", 0), 1);  // the ruins are endless
  EXPECT_TRUE(endsStory());
  for (const WorldPlace& place : WorldPlace::all()) {
    UO_Stairs::LoadLocation(place.location, false);
    EXPECT_EQ(Prefs::GetString("loc", ""), place.scene());
  }

  Prefs::SetInt("Endless", 0);
  Prefs::SetInt("curCharAlt", 2);
  engine::input::fake::connectPad();
  KeyBinding::Instance->AutoAddSecondPlayer();
  UO_Stairs::LoadLocation(Locations::ruins, true);
  for (const char* hero : {"CurLocation_0", "CurLocation_2"}) EXPECT_EQ(Prefs::GetInt(hero), 12);
}

TEST_F(Descent, stairsNameWhatLiesBehindThem) {
  begin("_shop");
  run().location = Locations::catacombs;
  Prefs::SetInt("Endless", 0);
  const auto titleAt = [&](int depth) {
    run().curDungLvl = depth;
    const auto stairs =
        engine::spawn(engine::resources::find<engine::SceneObject>("Objects/Stairs"));
    game.run(0.1);
    return stairs->getInChildren<UO_Stairs>()->titleLocalized.text();
  };
  EXPECT_EQ(titleAt(4), "Next floor");
  EXPECT_EQ(titleAt(5), "Slime's Lair");
  Prefs::SetInt("Endless", 1);
  EXPECT_EQ(titleAt(5), "Next floor");
  Prefs::SetInt("helloFromGates", 1);
  run().location = Locations::_shop;
  EXPECT_EQ(titleAt(5), "Back to the floor");
}

TEST_F(Descent, crossingAPlaceAgainKeepsTheRecordInItsDepths) {
  begin("floor_catacombs");
  for (const auto& [place, record] : {std::pair{Locations::catacombsBoss, "catacombsEndless"},
                                      {Locations::prisonBoss, "prisonEndless"},
                                      {Locations::waterDungBoss, "waterDungEndless"},
                                      {Locations::ruins, "ruinsEndless"}}) {
    Prefs::SetInt("Endless", 0);
    Prefs::SetInt(record, 30);
    run().curDungLvl = 5;
    UO_Stairs::LoadLocation(place, true);
    EXPECT_EQ(Prefs::GetInt(record), 30) << record;
  }
}

TEST_F(Descent, campNeverLeadsIntoItself) {
  for (const char* stored : {"_shop", "floor_nowhere", ""}) {
    begin("_shop");
    Prefs::SetString("loc", stored);
    Prefs::DeleteKey("prevLocation");
    UO_Stairs::LoadLocation(Locations::_shop, true);
    game.run(2);
    EXPECT_EQ(Prefs::GetString("sceneName", ""), "Base");
    Prefs::DeleteKey("sceneName");
  }
}

TEST_F(Descent, aClearedFloorPaysMoreTheBetterVeteransAndPortersAreHoused) {
  struct Help {
    bool heals = false, opensWay = false;
    int brought = 0;
    bool operator==(const Help&) const = default;
  };
  const auto clearWith = [&](int veterans, int porters) {
    Prefs::SetInt("bld_veterans", veterans);
    Prefs::SetInt("bld_autoLoot", porters);
    begin("floor_catacombs");
    engine::resources::find<SO_Item>("mace")->CreateDrop({3, 3}, false);
    game.run(0.2);
    for (const auto& monster : std::vector(run().mobsGo))
      run().CheckMobsOnFloor(monster, true, false);
    UO_Stairs::AutoFloorLoot();
    Offers& offers = PlayerInputManager::Instance->offers[0];
    return Help{offers.mayHeal, offers.mayOpenPortal, Prefs::GetInt("autoLootCoins")};
  };
  EXPECT_EQ(clearWith(1, 0), Help());
  const Help good = clearWith(2, 1), best = clearWith(3, 2);
  EXPECT_TRUE(good.heals && !good.opensWay && best.heals && best.opensWay);
  EXPECT_GT(good.brought, 0);
  const auto gather = [](int porters) {  // on the same floor, because loot differs between floors
    Prefs::SetInt("bld_autoLoot", porters);
    Prefs::SetInt("autoLootCoins", 0);
    UO_Stairs::AutoFloorLoot();
    return Prefs::GetInt("autoLootCoins");
  };
  EXPECT_GT(gather(2), gather(1));
  const int before = gather(1);
  const auto coins = engine::spawn(
      engine::resources::find<engine::SceneObject>("Drops/Drop_Coins8"), {engine::Vec2{3, 4}});
  game.run(0.2);
  EXPECT_EQ(gather(1), before + 8) << "from the ground, too";
  coins->setActive(false);  // as if picked up
  EXPECT_EQ(gather(1), before);

  for (const int veterans : {3, 4}) {
    clearWith(veterans, 0);
    const auto hero = run().Player_Mine();
    hero->HP = 1;
    GenerationManager::Instance->GEN->stairsOnThisFloor->get<UsableObject>()->OnUse();
    EXPECT_EQ(hero->HP > hero->HP_max() / 2, veterans == 4) << "who forgot to heal";
  }
}
