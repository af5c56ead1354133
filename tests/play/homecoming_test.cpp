// Coming home from a run alive, alone or with a second player, and returning to the same run.
#include <fmt/format.h>

#include <regex>

#include "engine/assets/resources.h"
#include "engine/audio/sound.h"
#include "engine/scene/scene.h"
#include "engine/storage/json.h"
#include "engine/ui/text/label.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/teleports.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/music.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/equipment.h"
#include "game/ui/inventory/inventory_manager.h"
#include "tests/play/runs/own_map.h"
#include "tests/play/runs/result.h"
#include "tests/play/runs/resumed.h"
#include "tests/play/runs/stored.h"
#include "tests/play/runs/whole_run.h"
#include "tests/visitor.h"

using engine::Ref;
using Names = std::vector<std::string>;

// Adds to the common steps of a raid what these tests share: items for a bag, a view of its
// contents, and the way to the camp by rune and portal.
class Homecoming : public RunEnd {
 protected:
  // Makes a copy, so that the hero does not carry the loaded resource itself.
  static Ref<SO_Item> item(const char* name) {
    return Character::ItemCopy(engine::resources::find<SO_Item>(name));
  }
  // Sorted, so that comparisons do not depend on the order in the bag.
  Names bagOf(int player) {
    Names names;
    for (const auto& thing : run().Player_Mine(player)->inventory) names.push_back(thing->Name);
    std::ranges::sort(names);
    return names;
  }
  // Sets the first hero on the thing and lets the game notice it before the key is pressed.
  void useWithE(const engine::Component& thing) {
    run().Player_Mine(0)->object().position(thing.object().position());
    game.run(0.3);
    press("E");
  }
  // A failed ASSERT only leaves this function, so the callers wrap it in ASSERT_NO_FATAL_FAILURE
  // to stop as well.
  void takeRuneToCamp() {
    const auto hero = run().Player_Mine(0);
    // Put at the front, because the click below uses the first cell.
    hero->inventory.insert(hero->inventory.begin(), item("RunePortal_Camp"));
    press("Tab");
    click("cell0");
    click("butUse");
    // Using the rune may already have closed the bag, and another Tab would open it again.
    if (!GameManager::isInGame()) press("Tab");
    const auto portal = engine::findByName("Portal_Yellow (Clone)");
    ASSERT_TRUE(portal);
    useWithE(*portal->get<UO_Move_to_Location>());
    ASSERT_TRUE(arrives("_shop"));
  }
};

TEST_F(Homecoming, aRuneLeadsToTheCampAndBackOnce) {
  goDown();
  EXPECT_EQ(bagOf(0), (Names{"bread", "healthPotion"}));  // without anything that costs gems
  const engine::Vec2 stairs = engine::findFirst<UO_Stairs>()->object().position();
  const engine::Vec2 start = run().Player_Mine()->object().position();
  ASSERT_NO_FATAL_FAILURE(takeRuneToCamp());

  // A second rune would lead from the camp to the camp.
  run().Player_Mine()->AddItem(item("RunePortal_Camp"), {}, false, false);
  // Tries every quick slot, since the rune may have been put in any of them.
  for (const char* slot : {"1", "2", "3", "4", "5"}) press(slot);
  EXPECT_FALSE(engine::findByName("Portal_Yellow (Clone)"));

  useWithE(*engine::findFirst<UO_Stairs>());
  ASSERT_TRUE(arrives("floor_catacombs"));
  EXPECT_EQ(run().curDungLvl, 1);
  EXPECT_EQ(engine::Vec2(engine::findFirst<UO_Stairs>()->object().position()), stairs);
  EXPECT_LT((engine::Vec2(run().Player_Mine()->object().position()) - start).length(), 3);
  EXPECT_FALSE(engine::findByName("Portal_Yellow (Clone)"));
  // The first rune was used up, and the one picked up in the camp is still there.
  EXPECT_EQ(std::ranges::count(bagOf(0), "RunePortal_Camp"), 1);
}

TEST_F(Homecoming, aPortalLeadsToTheStairsOfAClearedFloor) {
  goDown();
  // Shows the portal button directly, so the floor need not be cleared first.
  run().PIM->CharacterStats_ShowPortal(true);
  game.run(0.1);
  click("btn_createPortal");
  // Reads the hero's position at every call, so the same function gives other distances after he
  // has been teleported.
  const auto fromHero = [&](const auto& portal) {
    return (portal->object().position() - run().Player_Mine()->object().position()).length();
  };
  const auto portals = engine::findAll<UO_RandomTeleport>();
  const auto nearest = std::ranges::min_element(portals, {}, fromHero);
  ASSERT_NE(nearest, portals.end());
  useWithE(**nearest);
  const auto stairs = engine::findFirst<UO_Stairs>();
  EXPECT_LT(fromHero(stairs), 3);

  // The portal leads back only from behind it, even where the stairs are out of reach. A vote comes
  // before the portal.
  stairs->UO->SetScenarioInteractionEnabled(false);
  // He has arrived by now, so the nearest portal is the one at the stairs and no longer the one he
  // entered.
  const auto exit = *std::ranges::min_element(portals, {}, fromHero);
  const auto& offers = run().PIM->offers[0];
  const engine::Vec2 portal = exit->object().position();
  // Points from the stairs to the portal and beyond it. At -0.3 he stands on the side of the
  // stairs, at 0 in the portal and at 0.6 behind it; only the last place may offer the way back.
  const engine::Vec2 away = (portal - engine::Vec2(stairs->object().position())).unit();
  for (const float behind : {-0.3f, 0.f, 0.6f}) {
    run().Player_Mine()->object().position(portal + away * behind);
    game.run(0.1);
    EXPECT_EQ(offers.thing() && offers.thing()->_IUO == exit, behind > 0) << behind;
  }
  run().showCustomTxtButton = true;
  game.run(0.1);
  EXPECT_TRUE(offers.isVoteOffered());
}

TEST_F(Homecoming, twoHeroesSellBothBagsAndGoOnWithTheirOwnGear) {
  goDownTogether();
  for (const auto& [player, name] : {std::pair{0, "mace"}, {1, "longBow"}})
    run().Player_Mine(player)->Weapon = engine::as<SO_ItemWeapon>(item(name));
  ASSERT_NO_FATAL_FAILURE(takeRuneToCamp());
  // Sets the floor to which the two must return after their stay at home.
  Prefs::SetInt("curDeep", 3);
  run().Player_Mine(0)->inventory = {item("silver")};
  // The bags hold three pieces of silver together, and the result shows 450 for both. The
  // lifeCross is not sold and must stay with its owner.
  run().Player_Mine(1)->inventory = {item("silver"), item("silver"), item("lifeCross")};
  run().Player_Mine(0)->get<PlayerController>()->AddScore(5000);
  // Read back instead of assuming 5000, so the check holds even if the hero had points before.
  const int score = run().Player_Mine(0)->get<PlayerController>()->GetScore();
  run().FinishGame();
  ASSERT_TRUE(skipsResult());
  EXPECT_EQ(resultLines().at(DeathResultLine::ResultType::ItemsSell), "450");
  ASSERT_TRUE(goesHome());

  goDownTogether();
  ASSERT_EQ(heroes(), 2);
  EXPECT_EQ(run().curMoney, 450);
  EXPECT_EQ(run().curDungLvl, 3);
  EXPECT_EQ(Prefs::GetInt("towerScoreOnStart"), score);  // the first hero's, not his friend's
  EXPECT_EQ(run().Player_Mine(0)->Weapon->Name, "mace");
  EXPECT_EQ(run().Player_Mine(1)->Weapon->Name, "longBow");
  EXPECT_EQ(std::ranges::count(bagOf(0), "lifeCross"), 0);
  EXPECT_EQ(std::ranges::count(bagOf(1), "lifeCross"), 1);
}

TEST_F(Homecoming, aHeroWhoCameHomeAsAGhostLivesWhenHeGoesDownAlone) {
  goDownTogether();
  // Only the second hero dies. The raid still ends by a return, so it is kept with a dead hero in
  // it, who is then chosen to go alone.
  kill(1);
  run().ReturnToTheFortress();
  ASSERT_TRUE(goesHome());
  goDown({.hero = CharacterClasses::ARCHER});
  ASSERT_EQ(heroes(), 1);
  EXPECT_TRUE(run().Player_Mine()->alive);
}

TEST_F(Homecoming, itemsSoldAtHomeAreGoneWhenHeGoesOn) {
  goDown();
  const auto hero = run().Player_Mine();
  hero->Weapon = engine::as<SO_ItemWeapon>(item("mace"));
  hero->Art1 = engine::as<SO_ItemTrash>(item("necklace"));
  hero->inventory = {item("luckyCoin"), item("lantern")};
  ASSERT_NO_FATAL_FAILURE(takeRuneToCamp());
  run().FinishGame();
  ASSERT_TRUE(goesHome());

  engine::scenes::load("characters");
  game.run(1.5);
  ItemsShopManager& shop = *ItemsShopManager::Instance;
  const int coins = Prefs::GetInt("money");
  // Both prices are taken before the sale, while the things still exist. The lantern is not sold
  // and must be in the bag later.
  const int worth = shop.dungHasItems.at(0)->PriceSell() + item("necklace")->PriceSell();
  shop.TabButton(int(ItemsShopManager::ShopTabs::Items));
  shop.SlotBut(0);
  // Each sale asks for confirmation, and nothing is sold before this call.
  shop.WarningComplete();
  shop.TabButton(int(ItemsShopManager::ShopTabs::Equipment));
  // Selects the slot that holds the necklace, which is why Art1 is empty in the next raid.
  shop.ShowEquipmentShop(6);
  shop.Btn_SellEquipment();
  shop.WarningComplete();
  EXPECT_EQ(Prefs::GetInt("money"), coins + worth);

  engine::scenes::load("Base");
  ASSERT_TRUE(arrives("Base"));
  goDown();
  EXPECT_EQ(run().Player_Mine()->Weapon->Name, "mace");
  EXPECT_FALSE(run().Player_Mine()->Art1);
  EXPECT_EQ(std::ranges::count(bagOf(0), "luckyCoin"), 0);
  EXPECT_EQ(std::ranges::count(bagOf(0), "lantern"), 1);
}

TEST_F(Homecoming, aHeroWhoComesHomeCanGoOnWithHisRaid) {
  Prefs::SetInt("catacombsEndless", 1);
  goDown({.place = "catacombsEndless"});
  // 2000 points become a record of 200. With the 500 added after the return they make 2500, so the
  // final 250 shows that the score went on from where it was.
  run().Player_Mine()->get<PlayerController>()->AddScore(2000);
  ASSERT_NO_FATAL_FAILURE(takeRuneToCamp());
  run().Player_Mine()->xp_cur = 2000;
  run().FinishGame();
  ASSERT_TRUE(goesHome());
  Prefs::SetInt("curPoints0", 2);                    // the others have been spent
  EXPECT_EQ(Prefs::GetInt("catacombs_score"), 200);  // the camp has no record of its own

  goDown();  // the map leads back to the run
  EXPECT_TRUE(GameManager::isEndless());
  EXPECT_EQ(run().Player_Mine()->xp_cur, run().Player_Mine()->xp_max / 2);
  run().Player_Mine()->get<PlayerController>()->AddScore(500);
  // His death ends the kept raid, so that afterwards a normal one can begin in the catacombs.
  kill(0);
  ASSERT_TRUE(skipsResult());
  EXPECT_EQ(resultLines().at(DeathResultLine::ResultType::Score), "250");
  EXPECT_EQ(Prefs::GetInt("catacombs_score"), 250);
  ASSERT_TRUE(goesHome());

  goDown({.place = "catacombs"});
  EXPECT_FALSE(GameManager::isEndless());
}

// --- A run after others ---

namespace {

// Returns what cameras show, what runs on a floor, and the options, but no positions or times.
Names surroundings() {
  // Describes the state as lines of text, so that a difference names the part that changed. Active
  // components are counted by type, and those below the camera are also written out with their
  // values.
  Names lines;
  std::map<std::string_view, int> parts;
  for (const engine::Component* part :
       engine::componentsOf(typeid(engine::Component), engine::SceneObject::Inactive::Skip)) {
    ++parts[part->type().name];
    if (!part->object().isBelow(CameraController::Instance->object())) continue;
    // Removes fields for positions, sizes and updates, which can differ between two equal raids.
    static const std::regex moving(R"-("(\w*Position|size|\w*Update)":(\{.*?\}|[^,]*),?)-");
    // The cast gives the address of the complete object, which has to match its dynamic type; a
    // pointer to the base part may differ.
    const std::string values = engine::json::saveMap(part->type(), dynamic_cast<const void*>(part));
    lines.push_back(
        fmt::format("{} {}", part->type().name, std::regex_replace(values, moving, "")));
  }
  for (const auto& [name, count] : parts) lines.push_back(fmt::format("{} {}", count, name));
  // Skips zeros, so an option that was reset to 0 looks the same as one that was never stored.
  for (const auto& [key, value] : storedValues())
    if (const int* number = std::get_if<int>(&value); number && *number != 0)
      lines.push_back(fmt::format("{}: {}", key, *number));
  return lines;
}

}  // namespace

// Records a raid, plays others of different kinds, and records the same raid again. Whatever an
// earlier raid leaves behind in shared state appears as a difference between the two lists.
TEST_F(Homecoming, aRaidAfterOthersIsLikeTheFirst) {
  // Connected before the first recording, because the raid for two needs it and both recordings
  // must have the same devices.
  pad = fake::connectPad();
  const auto store = storedValues();
  const auto raid = [&] {
    // Restored before the fortress loads, so that its objects already read the original values.
    storeOnly(store);
    engine::scenes::load("Base");
    EXPECT_TRUE(arrives("Base"));
    while (MusicController::IsMusicBlocked()) game.run(0.1);  // until the result's sound ends
    // Set as late as possible, since everything that ran before may have used up random numbers.
    game.reseed(5);
    goDown();
    Names lines;
    // Starts a sound of its own, so that the list holds at least one whose playing can be
    // compared.
    show::sound(run().Player_Mine()->object().position(),
                engine::resources::find<engine::Sound>("sounds/coin_1"));
    for (int frame = 0; frame < 60; ++frame) {
      game.frame();
      for (const auto& sound : engine::audio::startedSounds())
        lines.push_back("heard " + sound->path());
    }
    // Taken before the run is finished, while the floor and its camera still exist.
    std::ranges::move(surroundings(), std::back_inserter(lines));
    run().FinishGame();
    EXPECT_TRUE(goesHome());
    return lines;
  };
  // Enters a scene directly and goes home at once, which is enough for it to leave traces.
  const auto playIn = [&](const char* scene) {
    Fading::LoadScene(scene, false, true, false);
    EXPECT_TRUE(arrives(scene));
    run().FinishGame();
    EXPECT_TRUE(goesHome());
  };
  const Names first = raid();

  goDownTogether();
  run().FinishGame();
  ASSERT_TRUE(goesHome());
  // Removes what the raid for two has stored, so that the next one differs only by its difficulty.
  storeOnly(store);
  Prefs::SetInt(keys::difficulty, 1);
  playIn("floor_catacombs");
  // The tower mode and its darkness change how a floor looks, so leftovers of them would show
  // below the camera.
  Prefs::SetInt(keys::ObsidianTowerMode, 1);
  Prefs::SetInt("towerMods_Darkness", int(TowerMod::ModState::Active));
  playIn("floor_catacombs");
  storeOnly(store);
  OwnMap(OwnMap::Name::AstronomersHouse).begin();
  run().FinishGame();
  ASSERT_TRUE(goesHome());
  playIn("floor_waterDungBoss");  // doesn't wake the boss

  // An empty text means no difference. Otherwise it lists what an earlier raid has changed for
  // good.
  EXPECT_EQ(resumed::differences(first, raid()), "");
}
