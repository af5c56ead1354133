/*
 * Plays the fortress through its real scene, partly by calling BaseManager directly and partly
 * through a Visitor who uses a mouse, gamepad or other device. The Fortress helper starts a
 * headless game at a pretended noon, writes the starting progress into the preferences and only
 * then loads the scene, which reads them. Tests that change preferences or time from outside enter
 * the scene again to see the effect. They cover buying and prices, the mine's gold, deleting
 * progress, and the news, and check the result in the preferences or on the screen.
 */
#include <gtest/gtest.h>

#include "engine/core/clock.h"
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "engine/platform/web.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_changelog.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/building.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/exchange.h"
#include "game/foundation/prefs.h"
#include "game/input/glyphs.h"
#include "game/input/key_binding.h"
#include "game/persistence/grants.h"
#include "game/ui/hud/counters.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/scratch.h"
#include "tests/start.h"
#include "tests/visitor.h"

using Prefs = FileBasedPrefs;
using engine::Date;

namespace {

// A fixed moment, so that the mine's hours do not depend on when the tests run.
const Date noon = Date::of(2026, 5, 4, 12);

// The fortress of a new player with this much gold.
struct Fortress {
  engine::Game game;

  // Negative gold leaves the preferences as they are, for a game that continues from the store in
  // the data folder.
  explicit Fortress(int gold, const std::string& data = "")
      : game({.content = "content", .baked = "baked", .data = data, .headless = true, .seed = 1}) {
    Date::pretend(noon);
    if (gold >= 0) {
      for (const char* key : {"bld_base", "bld_war"}) Prefs::SetInt(key, 1);
      Prefs::SetInt("money", gold);
    }
    enter();
  }
  ~Fortress() {
    EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
    // The pretended date outlives the game object, so it has to be ended here or the next test
    // would inherit it.
    Date::pretend({});
  }
  // Loads the scene anew, which replaces its objects. References to the camp or its buildings from
  // before must not be used afterwards, so camp() looks up the instance on each call.
  void enter() {
    skipLessons();
    engine::scenes::load("Base");
    EXPECT_TRUE(arrivesAt("Base"));
    game.run(0.3);
  }
  // Sets the trusted clock to this number of hours after noon.
  void later(double hours) {
    Date::pretend(noon.plusSeconds(hours * 3600));
    // The new time reaches the game only through a refresh, whose answer needs a few frames. It
    // must be there before the scene is entered.
    TimeService::Instance->RefreshServerTime();
    game.run(0.1);
    enter();
  }
  BaseManager& camp() { return *BaseManager::Instance; }
  static int gold() { return Prefs::GetInt("money"); }
};

}  // namespace

TEST(Fortress, everyBuildingCanBeBoughtToItsLastLevelAndSaysWhatItGives) {
  constexpr int plenty = 100'000'000;
  Fortress fortress(plenty);
  int paid = 0, levels = 0;
  // Buys one level of the first building that can be had and returns, so that the next search
  // starts at the front again, where the purchase may have opened something.
  const auto buyOne = [&] {
    for (int i = 0; i < int(fortress.camp().buildingsDB.size()); ++i) {
      fortress.camp().ButtBuilding(i);
      const auto building = fortress.camp().temp;
      // A building that did not become the selected one cannot be bought yet. Without this check,
      // the one selected before would be counted in its place.
      if (fortress.camp().selectedIndex != i || building->isComplete()) continue;
      EXPECT_NE(fortress.camp().updText->text(), "") << building->nameID << " " << building->lvl;
      // Must come before the purchase, which raises the level and with it the price.
      paid += building->price();
      fortress.camp().ButBuy();
      EXPECT_EQ(Prefs::GetInt("bld_" + building->nameID), building->lvl);
      return true;
    }
    return false;
  };
  while (buyOne()) ++levels;
  EXPECT_EQ(fortress.camp().buildingsDB.size(), 41u);
  for (const auto& building : fortress.camp().buildingsDB)
    EXPECT_TRUE(building->isComplete()) << building->nameID;
  EXPECT_EQ(Fortress::gold(), plenty - paid);
  // The guild level counts every level bought, plus the two that the helper set for base and war.
  EXPECT_EQ(Prefs::GetInt("guildLvl"), levels + 2);
}

// Players who always buy the cheapest thing can buy something after most runs, and soon have the
// reroll, a quick slot and the minimap. The mine's gold is extra.
TEST(Fortress, hasSomethingWorthBuyingForALongTime) {
  // The gold that one run brings, for a poor and a good player.
  for (const int gold : {400, 1500}) {
    Fortress fortress(0);
    BaseManager& camp = fortress.camp();
    // Looks at buildings that are unfinished and either begun or ready to be built. If the
    // cheapest of them is too expensive, so are the others, and false ends the shopping.
    const auto buyCheapest = [&] {
      int best = -1;
      for (int i = 0; i < int(camp.buildingsDB.size()); ++i) {
        const auto building = camp.buildingsDB[std::size_t(i)];
        if (building->isComplete() || (building->lvl == 0 && !building->canBeBuilt())) continue;
        if (best < 0 || building->price() < camp.buildingsDB[std::size_t(best)]->price()) best = i;
      }
      if (best < 0 || !camp.buildingsDB[std::size_t(best)]->isAffordable()) return false;
      camp.ButtBuilding(best);
      camp.ButBuy();
      return true;
    };
    int goodRaids = 0;
    for (int raid = 1; raid <= 20; ++raid) {
      Prefs::SetInt("money", Fortress::gold() + gold);
      // Only the first purchase after a run counts, as one or zero; the loop then spends what is
      // left.
      goodRaids += buyCheapest();
      while (buyCheapest()) continue;
      // The first two runs may still be too few for the three basic buildings.
      if (raid < 3) continue;
      for (const char* key : {"bld_veterans", "bld_pockets", "bld_map"})
        EXPECT_GT(Prefs::GetInt(key), 0) << key;
    }
    EXPECT_GE(goodRaids, 15) << gold;
    // Even the good player must have something left to buy after 20 runs.
    EXPECT_FALSE(std::ranges::all_of(camp.buildingsDB, [](auto b) { return b->isComplete(); }));
  }
}

TEST(Fortress, sellsWithEveryDevice) {
  for (const auto device : Visitor::everyDevice) {
    Fortress fortress(1000);
    Visitor visitor(device);
    // The button hint on the coins is for gamepads only.
    const auto hint = fortress.camp().coinsGamepadIcon->get<engine::Image>();
    EXPECT_EQ(hint->object().isActiveInHierarchy() && hint->isEnabled(),
              device == Visitor::With::Gamepad);
    visitor.use("pockets");
    device == Visitor::With::Gamepad ? visitor.press("x") : visitor.use("butUpgradeBuilding");
    fortress.game.run(2);
    EXPECT_EQ(Prefs::GetInt("bld_pockets"), 1);
    visitor.use("unlocks/goOn");
    fortress.game.run(1);
    visitor.use("btnGold");
    fortress.game.run(3);
    // 60 for the first level of pockets, and 400 collected from the mine.
    EXPECT_EQ(Fortress::gold(), 1000 - 60 + 400);
    EXPECT_TRUE(fortress.camp().butUpgradeBuilding->interactable());
    visitor.use("openSettings");
    fortress.game.run(0.5);
    EXPECT_EQ(fortress.camp().StateObjects.GetCurrentState(), BaseManager::ScreenStates::settings);
    visitor.back();
    fortress.game.run(0.5);
    EXPECT_EQ(fortress.camp().StateObjects.GetCurrentState(), BaseManager::ScreenStates::_default);
    // Leaving asks first, and going back must cancel it.
    visitor.use("leave");
    fortress.game.run(0.5);
    visitor.back();
    fortress.game.run(0.5);
    EXPECT_FALSE(fortress.camp().exitStarted);
  }
}

TEST(Fortress, aLockedBuildingNamesTheOneThatOpensIt) {
  Fortress fortress(0);
  Visitor visitor(Visitor::With::Mouse);
  const auto tile = Visitor::find("hunt");
  ASSERT_TRUE(tile);
  // With the mouse, resting on the tile is enough to show its tip.
  visitor.point(tile->get<engine::RectTransform>()->onScreen().centre());
  EXPECT_EQ(TipsManager::Instance->tip->text(), "First build: Archery Range");
  Prefs::SetInt("bld_arch", 1);
  // The tile learns of the new building only when the scene is loaded again.
  fortress.enter();
  EXPECT_FALSE(Visitor::find("hunt")->get<TipOnSelect>()->Active);
}

TEST(Fortress, showsWhatAnArrowKeyHasSteeredTo) {
  Fortress fortress(1000);
  Visitor visitor(Visitor::With::Mouse);
  visitor.use("pockets");
  visitor.press("Right");
  EXPECT_NE(Visitor::selected(), "pockets");
  // Tiles are named after their building, so the selected tile and the building on display can be
  // compared by name.
  EXPECT_EQ(fortress.camp().temp->nameID, Visitor::selected());
}

TEST(Fortress, showsAndSellsWhatAGamepadHasSteeredTo) {
  Fortress fortress(1000);
  Visitor visitor(Visitor::With::Gamepad);
  visitor.use("pockets");
  SettingsManager::Instance->Inp_SetInputType(int(InputTypes::PC));  // as if he had used the mouse
  visitor.reach("board/map");
  EXPECT_EQ(fortress.camp().temp->nameID, "map");
  SettingsManager::Instance->Inp_SetInputType(int(InputTypes::GAMEPAD));
  const auto war = Visitor::find("board/war")->get<engine::RectTransform>()->onScreen().centre();
  // Begins on the war tile, so a drag mistaken for a press would select war.
  visitor.drag(war, war + engine::Vec2{0, 90});
  EXPECT_EQ(fortress.camp().temp->nameID, "map") << "he has only moved the board";
  // The button buys what is on display, the map, and not pockets, which was chosen first.
  visitor.press("x");
  EXPECT_EQ(Prefs::GetInt("bld_map"), 1);
  EXPECT_EQ(Prefs::GetInt("bld_pockets"), 0);
}

TEST(Fortress, deletesAllProgressOnlyWhenAskedTwice) {
  Fortress fortress(1000);
  Visitor visitor(Visitor::With::Mouse);
  // The popup needs a moment before its buttons can be used.
  const auto confirm = [&](const char* button) {
    fortress.game.run(1);
    visitor.use(button);
  };
  // Opens the first question and agrees to it; the second is left to the caller, who cancels once
  // and confirms once.
  const auto ask = [&] {
    visitor.use("SaveLoad");
    confirm("WarningPopup/btn_confirm");
  };
  Prefs::SetInt("mapAutosavingIndex", 3);
  ItemsGrantStorage::Save({{.revision = 5, .items = {{.path = "hood"}}, .account = "Anna's"}});
  // Forgets the bindings in memory and reads the saved ones, as a new start would, then names the
  // key for running.
  const auto keysAfterARestart = [] {
    KeyBinding::GetPlayer()->resetBindings();
    KeyBinding::Instance->enabled();
    return glyphs::keyName("ActionRun");
  };
  std::vector<engine::input::Binding> bindings = KeyBinding::GetPlayer()->bindings();
  for (auto& b : bindings)
    if (b.element == "Left Shift") b.element = "K";
  // Binding changes only the running game; the next line writes it to the store.
  KeyBinding::GetPlayer()->bind(bindings);
  KeyBinding::Instance->SaveBindings();
  visitor.use("openSettings");
  fortress.game.run(0.5);
  ask();
  confirm("WarningPopup/btn_cancel");
  fortress.game.run(1);
  EXPECT_EQ(Fortress::gold(), 1000);
  ask();
  confirm("WarningPopup/btn_confirm");
  fortress.game.run(0.1);
  EXPECT_EQ(Fortress::gold(), 0);
  // The buildings must be gone as keys, not merely set to zero.
  EXPECT_FALSE(Prefs::HasKey("bld_base"));
  EXPECT_EQ(Prefs::GetInt("mapAutosavingIndex"), 3) << "the player's maps stay";
  EXPECT_EQ(keysAfterARestart(), "K");
  EXPECT_EQ(Prefs::GetInt("set_autosaveLocal", 1), 1);

  // The gift belongs to an account. With that account, it is kept when the first dungeon is left.
  Prefs::SetString("BackendID", "Anna's");
  engine::scenes::load("_tutorial_light");
  EXPECT_TRUE(arrivesAt("_tutorial_light"));
  GameManager::Instance->ButtonLeave();
  EXPECT_TRUE(arrivesAt("Base"));
  EXPECT_TRUE(ItemsGrantStorage::HasPending());
}

TEST(Fortress, goldFromTheExchangeCanBeSpentAtOnce) {
  Fortress fortress(0);
  Prefs::SetInt("gems", 100);
  const auto& buildings = fortress.camp().buildingsDB;
  const auto pockets = std::ranges::find(buildings, "pockets", [](auto b) { return b->nameID; });
  // The button takes an index, which is the distance from the first building.
  fortress.camp().ButtBuilding(int(pockets - buildings.begin()));
  EXPECT_FALSE(fortress.camp().butUpgradeBuilding->interactable());
  MoneyGemsPanel::Instance->OpenExchange();
  fortress.game.run(0.5);
  const auto exchange = engine::findFirst<PurchaseManagerData>();
  exchange->BuyGold_Button(0);
  Visitor::readQuestion();
  exchange->BuyGold_Accept();
  // The building stays selected the whole time, so the button has to notice the new gold by
  // itself.
  EXPECT_TRUE(fortress.camp().butUpgradeBuilding->interactable());
}

// The mine pays for whole hours since the last collection and is full after eight. At its last
// level that is 1000 an hour, 8000 at most.
TEST(Fortress, theMineFillsByInternetTime) {
  Fortress fortress(0);
  const auto mine = fortress.camp().buildingsDB[0];
  for (const auto& level : mine->levels) {
    mine->TestLvl_Plus();
    // Makes the mine count as never emptied, so it must be full: eight times the level's hourly
    // value.
    fortress.camp().lastGoldUpdateTime = -1;
    fortress.camp().UpdateGold();
    fortress.game.run(0.1);
    EXPECT_EQ(fortress.camp().curGold, 8 * std::stoi(level.upgradeValue)) << mine->lvl;
  }
  fortress.camp().GetCurGold();
  // The mine is empty at once, but the gold arrives with the flying coins, for which the next line
  // waits.
  EXPECT_EQ(fortress.camp().curGold, 0);
  fortress.game.run(3);
  EXPECT_EQ(Fortress::gold(), 8000);
  // 2.9 hours count as two.
  fortress.later(2.9);
  EXPECT_EQ(fortress.camp().txtGold->text(), "+2000");
  Date::pretend(noon.plusSeconds(3.1 * 3600));
  TimeService::Instance->RefreshServerTime();
  // The camp recounts only from time to time. Moving the clock spares the test from running all
  // those frames.
  engine::clockState.unscaledNow += 601;
  fortress.game.run(0.1);
  EXPECT_EQ(fortress.camp().txtGold->text(), "+3000") << "also for those who stay";

  // No answer to any request, as without internet.
  engine::web::useStandIn([](const engine::web::Request&) -> std::optional<engine::web::Answer> {
    return std::nullopt;
  });
  fortress.later(30);  // by the computer's own clock
  EXPECT_EQ(fortress.camp().txtGold->text(), "");
  // Without internet time nothing is paid out, only a message is shown, and the gold stays as it
  // was.
  fortress.camp().GetCurGold();
  EXPECT_EQ(fortress.camp().tmp_message->text(),
            engine::texts::translate("Tips/UI/MineCoins_offline"));
  EXPECT_EQ(Fortress::gold(), 8000);

  engine::web::useStandIn(engine::web::localServer);
  // This call asks for the time again; the 30 hours since the last collection then fill the mine
  // to its limit of eight.
  fortress.camp().GetCurGold();
  fortress.game.run(0.2);
  EXPECT_EQ(fortress.camp().txtGold->text(), "+8000");

  fortress.camp().GetCurGold();
  // 9000 hours are 375 days, so the last collection now lies far in the future. The mine then
  // counts as full instead of staying empty until that date.
  fortress.later(-9000);  // as if the clock had been a year ahead before
  EXPECT_EQ(fortress.camp().txtGold->text(), "+8000");
}

TEST(Fortress, losesNoCoinThatStillFlies) {
  Fortress fortress(0);
  fortress.camp().GetCurGold();
  fortress.game.frame();
  // After a single frame most of the 400 is still in the air; leaving the scene must pay out the
  // rest.
  EXPECT_LT(Fortress::gold(), 400);
  engine::scenes::load("mainMenu");
  fortress.game.run(0.1);
  EXPECT_EQ(Fortress::gold(), 400);
}

// A killed game leaves only what is on the disk at that moment.
TEST(Fortress, losesNoCoinWhenTheGameIsKilled) {
  const std::string folder = newScratchFolder();
  {
    Fortress fortress(0, folder + "/played");
    fortress.camp().GetCurGold();
    fortress.game.run(0.2);
    // Copied while the first game still runs, because closing it properly would save the coins and
    // hide a loss.
    copyStore(folder + "/played", folder + "/killed");
    EXPECT_LT(Fortress::gold(), 400);
  }
  {
    // The second game reads the copy. It must have the full 400, and an empty mine, or the same
    // gold could be collected twice.
    Fortress fortress(-1, folder + "/killed");
    EXPECT_EQ(Fortress::gold(), 400);
    EXPECT_EQ(fortress.camp().curGold, 0);
  }
  removeScratchFolder(folder);
}

TEST(Fortress, tellsTheNewsOnceToThoseWhoKnowTheOldGame) {
  // The news opens from nine raids on, and only if another version was seen last.
  const struct {
    int raids;
    const char* seen;  // null: the current version
    bool opens;
  } cases[] = {{8, "0.9", false}, {9, "0.9", true}, {9, nullptr, false}};
  for (const auto& c : cases) {
    Fortress fortress(0);
    Prefs::SetInt("maxRaids", c.raids);
    // Known only once the scene is loaded, hence the second entry after the preferences are
    // written.
    const std::string today = BaseChangelog::Instance->version;
    Prefs::SetString("version", c.seen ? c.seen : today);
    fortress.enter();
    const auto& windows = fortress.camp().StateObjects;
    EXPECT_EQ(windows.CheckObject(windows.go_ChangelogScreen), c.opens) << &c - cases;
    // The version is noted even if the news stayed closed, so a new player does not get it later
    // for the same version.
    EXPECT_EQ(Prefs::GetString("version", ""), today);
    if (!c.opens) continue;
    Visitor visitor(Visitor::With::Gamepad);
    visitor.back();
    fortress.game.run(0.5);
    EXPECT_FALSE(Visitor::find("changelog"));
  }
}

TEST(Fortress, leadsFromTheNewsToTheChat) {
  Fortress fortress(0);
  // Every page gets the same address, so it does not matter which one the link picks.
  fortress.camp().communityPages.assign(6, "https://example.org");
  Visitor visitor(Visitor::With::Mouse);
  visitor.use("news");
  fortress.game.run(0.5);
  fortress.camp().Changelog->value(0);
  fortress.game.run(0.1);
  const engine::Label& text = *BaseChangelog::Instance->contentText1;
  engine::Vec2 link{0, 0};
  // Tries points 8 pixels apart, row by row over the 1280 by 720 screen, until one lies on a link.
  // If there is none, the search stops below the screen and the gems are missing.
  while (text.linkAt(link).empty() && link.y < 720)
    link = link.x < 1280 ? engine::Vec2{link.x + 8, link.y} : engine::Vec2{0, link.y + 8};
  visitor.point(link);
  EXPECT_EQ(Prefs::GetInt("gems"), 25);  // the reward for the first visit
}
