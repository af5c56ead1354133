// The whole game from the first start, with one data folder and only input events.
#include <gtest/gtest.h>

#include <filesystem>
#include <optional>

#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/talk.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/item.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/window_layer.h"
#include "tests/friend.h"
#include "tests/party.h"
#include "tests/play/player/player.h"
#include "tests/play/player/witness.h"
#include "tests/play/runs/errands.h"
#include "tests/play/runs/first_map.h"
#include "tests/play/runs/friends.h"
#include "tests/play/runs/recruit.h"
#include "tests/pupil.h"
#include "tests/scratch.h"
#include "tests/start.h"

using Prefs = FileBasedPrefs;
using With = Visitor::With;

namespace {

// A loaded scene may still be fading in, so both are needed before anyone can act in it.
bool isThere(const std::string& scene) {
  return engine::scenes::loaded(scene) && Fading::GameStarted();
}

// The chapters share one data folder, and each builds on what the one before it has earned and
// where it ended. They can't be reordered or run alone.
class WholeGame : public testing::Test {
 protected:
  // When playing with a friend, each player has a folder. The friend's is "2".
  const std::string data = newScratchFolder(), own = data + "/1";
  // Optional, because the game is ended and started again on the way while the folder stays.
  std::optional<engine::Game> game;

  WholeGame() {
    setenv("LANGUAGE", "en", 1);
    engine::Date::pretend(engine::Date::of(2026, 5, 11, 12));  // daily quests depend on the date
  }
  ~WholeGame() override {
    // The game goes first, as it still uses the folder and the pretended date.
    game.reset();
    engine::Date::pretend({});
    removeScratchFolder(data);
  }

  void start() {
    game.emplace(engine::GameOptions{
        .content = "content", .baked = "baked", .data = own, .headless = true, .seed = 5});
    engine::scenes::load("launch");
  }
  // The frame after the call lets the game carry out the quit before it is destroyed. The errors
  // are counted while the game still exists.
  void quit() {
    game->quit();
    game->frame();
    EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
    game.reset();
  }

  // Nobody can die, so that the result doesn't depend on luck.
  void playUntil(const std::function<bool()>& isDone,
                 const std::function<std::optional<Player::Errand>()>& errand = {},
                 Style style = styles::veteran) {
    // 30 minutes of game time at 60 frames a second. Whoever isn't done by then fails, with what
    // he was doing in the message.
    constexpr long frames = 30 * 3600;
    Player player;
    player.style = style;
    player.patience = 60;
    player.errand = errand;
    Witness witness;
    for (long frame = 0; !isDone(); ++frame) {
      ASSERT_LT(frame, frames) << "he is still " << player.doing();
      // There may be no hero while scenes change. Filling his health before each frame makes up
      // for the hits of the frame before.
      if (const auto hero = player.hero()) {
        hero->Immortal = true;
        hero->HP = hero->HP_max();
      }
      player.play();
      game->frame();
      // Asked again, because the frame may have taken the hero away.
      if (player.hero()) witness.look(player);
    }
    // Buttons that are still held would disturb the visitor who acts next.
    player.letGo();
    EXPECT_EQ(witness.faults, std::vector<std::string>());
  }

  // With a friend, time must pass through the partner, so that both games stay in step. Alone, the
  // current game runs by itself.
  static void wait(double seconds) {
    Partner::present ? Partner::present->run(seconds) : engine::Game::current()->run(seconds);
  }
  // Waits first, as some windows open late. The window for unlocked things has its own button; the
  // others close when going back. Five rounds are the limit, so a window that stays open can't
  // hold up the test here.
  static void closeWindows(Visitor& visitor) {
    wait(2);
    for (int i = 0; i < 5 && WindowLayer::innermost(); ++i) {
      Visitor::find("unlocks/goOn") ? visitor.use("unlocks/goOn") : visitor.back();
      wait(1);
    }
  }

  void goDown(const std::function<void()>& prepare = {}, const std::string& place = {}) {
    Visitor mouse(With::Mouse);
    closeWindows(mouse);
    beginRaid({.hero = CharacterClasses::WIZARD, .place = place, .prepare = prepare});
  }

  void goHome() {
    Visitor mouse(With::Mouse);
    game->run(1);
    // Going back may first close another window, so it is repeated until the button to leave shows
    // up, at most five times.
    for (int i = 0; i < 5 && !Visitor::find("BtnLeave"); ++i) mouse.back();
    mouse.use("BtnLeave");
    while (Visitor::find("btn_confirm")) mouse.use("btn_confirm");
    // The button on the result screen can't be used at once. Space is pressed until it can, at
    // most 40 times.
    for (int i = 0; i < 40 && !GameManager::Instance->ButLeave->isUsable(); ++i)
      mouse.press("Space");
    mouse.use("ButLeave");
    ASSERT_TRUE(arrivesAt("Base"));
  }

  // --- The chapters ---

  // The first dungeon, the floor below, and the tutorials in the fortress and on the hero screen.
  void learn() {
    ASSERT_TRUE(arrivesAt("_tutorial_light"));
    Recruit recruit(With::Mouse);
    ASSERT_TRUE(recruit.playUntil([] { return isThere("floor_catacombs"); }, 8)) << recruit.doing;
    playUntil([] { return isOnFloor(2); });
    goHome();
    Pupil pupil(With::Mouse);
    ASSERT_TRUE(pupil.learn());
    Visitor(With::Mouse).use("btn_next");  // before that, the mentor suggests looking at the mine
    ASSERT_TRUE(arrivesAt("characters"));
    ASSERT_TRUE(pupil.learn());
    Visitor(With::Mouse).back();
    ASSERT_TRUE(arrivesAt("Base"));
  }

  // Plays until there are quests, and enough gold for the smith in the camp.
  void getOn() {
    // The stored count is read again after each raid, so it decides how many are needed, not a
    // counter here.
    while (Prefs::GetInt(keys::maxRaids) < 7) {
      goDown();
      playUntil([] { return isOnFloor(3); });
      ASSERT_NO_FATAL_FAILURE(goHome());
    }
    // The buildings are bought with the gamepad, while the other chapters use the mouse, so both
    // ways through the menus are covered.
    Visitor pad(With::Gamepad);
    for (const char* building :
         {"shop", "trader", "campLevel", "campForge", "campForgeAlchemist"}) {
      closeWindows(pad);
      pad.use(std::string("board/") + building);
      pad.press("x");
      EXPECT_EQ(Prefs::GetInt(std::string("bld_") + building), 1) << building;
    }
  }

  // Two, because forge puts one into each of its two slots.
  static void buyTwoPotions() {
    Visitor mouse(With::Mouse);
    mouse.use("itemsTab");
    mouse.use("taken1");
    wait(0.5);
    for (int potion = 0; potion < 2; ++potion) {
      mouse.use(errands::wareOf("healthPotion"));
      wait(0.3);
      mouse.use("btn_get");
      wait(0.5);
    }
    mouse.back();
  }

  // Ends the game on the way, and continues.
  void beatTheSlime() {
    // The game is quit on floor 4 and started again with the same folder, so the run can only go
    // on from what was saved. The chapter ends in the camp after the boss, where forge begins.
    goDown(buyTwoPotions);
    playUntil([] { return isThere("floor_catacombs") && isOnFloor(4); });
    game->run(2);
    quit();
    start();
    game->run(4);
    Visitor(With::Mouse).press("E");
    ASSERT_TRUE(arrivesAt("floor_catacombs"));
    EXPECT_TRUE(isOnFloor(4));
    playUntil([] { return isThere("_shop") && Prefs::GetInt(keys::catacombsEndless) == 1; });
  }

  // The smith makes a better potion from two.
  void forge() {
    // The player walks to this place as his errand, and stops playing once the window of the forge
    // is open. He must already be in the camp.
    const engine::Vec2 table = engine::findFirst<UO_CraftingForge>()->object().position();
    playUntil([] { return CraftingForgeUI::Instance->IsActive(); },
              [&] {
                return Player::Errand{table, true};
              },
              styles::masher);  // a style without trading
    game->run(1);
    Visitor mouse(With::Mouse);
    for (const char* slot : {"forgeSlot1", "forgeSlot2"}) {
      mouse.use(slot);
      game->run(0.5);
      // Looked up again for each slot, since the first potion may have changed the order of the
      // bag. The cells are counted from 0, so a potion in third place is in cell2.
      const auto& bag = GameManager::Instance->Inventory->shownItems();
      const auto potion =
          std::ranges::find(bag, "healthPotion", [](const auto& item) { return item->Name; });
      ASSERT_NE(potion, bag.end()) << slot;
      mouse.use("cell" + std::to_string(potion - bag.begin()));
      mouse.use("butSell");
      game->run(0.5);
    }
    mouse.use("btn_buy_gold");
    game->run(3);
    // The result is in the first slot, and the second must be empty, as both potions were used up.
    EXPECT_TRUE(CraftingForgeUI::Instance->selectedItem_1);
    EXPECT_FALSE(CraftingForgeUI::Instance->selectedItem_2);
    mouse.back();
    goHome();
  }

  // By now, one of the daily quests is finished, or nearly so.
  void takePay() {
    game->run(4);
    // Goes on raids only until a reward can be taken, at most five times. If there is none by
    // then, using the button below can't pay out any gems.
    for (int raid = 0; raid < 5 && !Visitor::find("getRewardButton"); ++raid) {
      goDown({}, "catacombsEndless");
      playUntil([] { return isOnFloor(4); });
      ASSERT_NO_FATAL_FAILURE(goHome());
      game->run(4);
    }
    const int gems = Prefs::GetInt(keys::gems);
    Visitor(With::Mouse).use("getRewardButton");
    game->run(6);
    EXPECT_GT(Prefs::GetInt(keys::gems), gems);
  }

  void makeAMap() {
    Visitor mouse(With::Mouse);
    // Windows are closed before each step with the map, as one that has opened in the meantime
    // could cover it.
    closeWindows(mouse);
    FirstMap().make();
    closeWindows(mouse);
    FirstMap().win();
  }

  // From the menu to a new account, and then through the world map to a room of the player's own.
  static void invite(Partner& partner) {
    Friend me(partner, "Wanda", With::Mouse);
    const auto arrive = [&](const char* scene) {
      me.until(std::string("he comes to ") + scene, [&] { return isThere(scene); });
      partner.run(1);
    };
    engine::scenes::load("launch");
    arrive("Base");
    Visitor mouse(With::Mouse);
    closeWindows(mouse);
    me.use("openSettings");
    me.use("tab_account");
    me.use("login_buttonSignUp");
    me.write("login_fieldEmail", "wanda@example.org");
    me.write("login_fieldPassword", "Pick&Shovel7");
    const auto isShown = [](const char* window) { return bool(Visitor::find(window)); };
    // Waits for the window or the finished login, whichever comes first, for at most 6000 frames.
    // False can therefore also mean that the login is complete and the window isn't needed.
    const auto comes = [&](const char* window) {
      for (int i = 0; i < 6000 && !isShown(window) && !isShown("login_inAccount"); ++i)
        partner.frame();
      return isShown(window);
    };
    // On a busy machine, the request can time out although the account was created.
    partner.pause = 16;  // game time must match the server's
    // Each try starts from whatever is on the screen: the sign-in, or the field for the name if it
    // is already there. When the name isn't asked for, the loop's condition decides whether the
    // login is done or another try is needed.
    for (int tries = 0; tries < 5 && !isShown("login_inAccount"); ++tries) {
      // Enter in a field may already have pressed the field's button.
      if (!isShown("login_fieldPlayerName")) me.use("signIn");
      if (!comes("login_fieldPlayerName")) continue;
      me.write("login_fieldPlayerName", "Wanda");
      if (isShown("WarningConfirmBtn")) me.use("WarningConfirmBtn");
      comes("login_inAccount");
    }
    ASSERT_TRUE(isShown("login_inAccount"));
    partner.pause = 4;
    // The friend waits in comeAlong for a meeting of the same name, so both texts must stay equal.
    partner.meet("both have an account");
    me.press("Escape");
    closeWindows(mouse);
    me.use("btn_next");
    arrive("characters");
    me.use("WizardButton");
    me.use("NextButton");
    arrive("world");
    me.use("catacombsEndless");
    raidTogether(partner, me);
  }
  // Both players must call this, because each waits for the other on the second floor. The colons
  // are needed, as the fixture's own playUntil hides the one for two players.
  static void raidTogether(Partner& partner, Friend& me) {
    goDownFromTheMap(partner, me, 2);
    ::playUntil(partner, me, 30, [] { return isOnFloor(2); });
    partner.meet("the second floor");
  }
  void playWithAFriend() {
    const auto comeAlong = [](Partner& partner) {
      partner.pause = 4;
      Friend me(partner, Friend::names[1], 1, With::Mouse);
      partner.meet("both have an account");
      raidTogether(partner, me);
    };
    // Gets the folder above, not the player's own. The first player plays in "1" and so keeps the
    // progress of the chapters before, while the friend starts in "2".
    const engine::GameOptions options{
        .content = "content", .baked = "baked", .data = data, .headless = true};
    EXPECT_EQ(playInStep(options, {invite, comeAlong}),
              "player 1: Login: Account not found\n");  // from the time before there was an account
  }
};

}  // namespace

// A failed check only leaves its own chapter, so each call is wrapped to end the test there
// instead of going on from a wrong place. The game must quit before the last chapter, which opens
// the same folder in new games.
TEST_F(WholeGame, isPlayedInOneLife) {
  start();
  ASSERT_NO_FATAL_FAILURE(learn());
  ASSERT_NO_FATAL_FAILURE(getOn());
  ASSERT_NO_FATAL_FAILURE(beatTheSlime());
  ASSERT_NO_FATAL_FAILURE(forge());
  ASSERT_NO_FATAL_FAILURE(takePay());
  ASSERT_NO_FATAL_FAILURE(makeAMap());
  quit();
  playWithAFriend();
}
