// What the fortress, the hero screen and the world map explain to new players.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/building.h"
#include "game/camp/people/dialogue_view.h"
#include "game/camp/preparation/hero_select.h"
#include "game/camp/preparation/hero_stats.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/flow/tutorials/tutorial_mask.h"
#include "game/foundation/keys/tutorials.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "tests/pupil.h"
#include "tests/start.h"

using Prefs = FileBasedPrefs;
using With = Visitor::With;

// Runs a headless game with a fixed seed, so that chance falls the same way in each run. Progress
// lives in the stored prefs: tests set keys before they enter a scene and read them back through
// stored() after a lesson.
class Lessons : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 5}};

  // The body of a destructor runs before the members are destroyed, so the game still exists here
  // and errors logged while it shuts down are not counted.
  ~Lessons() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // A failed ASSERT_TRUE returns only from enter(). The test that called it goes on, with the
  // failure recorded.
  void enter(const char* scene) {
    engine::scenes::load(scene);
    ASSERT_TRUE(arrivesAt(scene));
  }
  static int stored(const std::string& key) { return Prefs::GetInt(key); }
  // True while a dialogue runs or a mask darkens the screen. The dialogue system is used without a
  // check, so the current scene has to contain one.
  static bool isAsked() {
    return engine::findFirst<VisualNovel_DialogueSystem>()->IsActive() ||
           engine::findFirst<TutorialMask_138>();
  }
};

class Tutorials : public Lessons, public testing::WithParamInterface<With> {};

INSTANTIATE_TEST_SUITE_P(With, Tutorials, testing::ValuesIn(Visitor::everyDevice));

TEST_P(Tutorials, leadANewPlayerFromTheFortressToTheMap) {
  startNewGame(true);
  Pupil pupil(GetParam());
  // The pupil runs look while it learns, which lets a test check states that exist only in the
  // middle of a lesson.
  pupil.look = [] {
    const auto fortress = BaseManager::Instance;
    // Parts of the lesson have no fortress or no free building, and there is nothing to check
    // then.
    if (!fortress || !fortress->freeBuild) return;
    fortress->updatePurse();  // gold of an account can arrive at any time
    // The purse is empty and stays so, as the stored money of 0 shows below. Counting it again
    // must not lock the button while the building is free.
    EXPECT_TRUE(fortress->butUpgradeBuilding->interactable());
  };
  EXPECT_TRUE(pupil.learn());
  EXPECT_EQ(stored("bld_war"), 2);  // free of charge
  EXPECT_EQ(stored("money"), 0);
  EXPECT_EQ(stored(keys::tut_base), 1);
  Visitor(GetParam()).use("btn_next");  // before that, the mentor suggests looking at the mine
  ASSERT_TRUE(arrivesAt("characters"));
  EXPECT_TRUE(pupil.learn());
  EXPECT_EQ(stored(keys::tut_charScreen), 1);
  const bool raisesSkill = GetParam() == With::Gamepad;  // with the button that the tutorial names
  // The gamepad pupil ends with 1 of the 3 points because the named button spends two of them.
  // Other devices leave all 3.
  EXPECT_EQ(stored("curPoints0"), raisesSkill ? 1 : 3);
  Visitor(GetParam()).use("NextButton");
  EXPECT_TRUE(arrivesAt("world"));
}

// After building, a window about what is new comes before the rest of the tutorial.
TEST_P(Tutorials, buildTheArcheryRangeForAnArcher) {
  // A curChar of 1 is the archer, the same number that ArcherButton stores for the second player
  // in leaveTheSecondPlayerHisTurn. The archery range is left out, so the lesson itself has to
  // raise bld_arch to 1.
  for (const char* key : {"bld_base", "bld_war", "curChar"}) Prefs::SetInt(key, 1);
  enter("Base");
  Pupil pupil(GetParam());
  EXPECT_TRUE(pupil.learn());
  EXPECT_EQ(stored("bld_arch"), 1);
  // The first learn() ends at the window, which goOn closes. Only then can a second learn() hear
  // the rest.
  Visitor(GetParam()).use("goOn");
  EXPECT_TRUE(pupil.learn());
  Visitor(GetParam()).use("btn_next");
  EXPECT_TRUE(arrivesAt("characters"));
}

// The tutorial starts after the smith's first words.
TEST_P(Tutorials, showTheArsenalOnceTheSmithIsThere) {
  skipLessons();
  for (const char* building : {"bld_base", "bld_war", "bld_mine"}) Prefs::SetInt(building, 1);
  Prefs::SetInt("money", 1000);
  enter("Base");
  Visitor visitor(GetParam());
  // A gamepad reaches both actions by its own buttons, x for the upgrade and the right stick for
  // the dialogue, where other devices use the controls on the screen.
  const bool pad = GetParam() == Visitor::With::Gamepad;
  visitor.use("board/blacksmith");
  pad ? visitor.press("x") : visitor.use("butUpgradeBuilding");
  EXPECT_TRUE(isAsked());
  enter("Base");  // ignores the tutorial
  visitor.use("board/blacksmith");
  pad ? visitor.press("rightstick") : visitor.use("btn_dialogueActivate");
  Pupil pupil(GetParam());
  EXPECT_TRUE(pupil.learn());
  // The arsenal is explained in two parts that share one key: 1 after the fortress, 2 after the
  // hero screen.
  EXPECT_EQ(stored(keys::tut_arsenal), 1);
  enter("characters");
  EXPECT_TRUE(pupil.learn());
  EXPECT_EQ(stored(keys::tut_arsenal), 2);
  EXPECT_EQ(stored(keys::dialogue_arsenal), 1);
  EXPECT_TRUE(ItemsShopManager::Instance->Shop->isActiveInHierarchy());
  enter("characters");
  // Gives a lesson time to appear, so that the check below doesn't pass merely because it looked
  // too early.
  game.run(1);
  EXPECT_FALSE(isAsked());
}

TEST_F(Lessons, giveTheirPointsOnceHoweverOftenTheyAreHeard) {
  for (const char* key : {"bld_base", "bld_war", keys::tut_base}) Prefs::SetInt(key, 1);
  for (int visit = 0; visit < 2; ++visit) {
    // Makes the lesson play again on the second visit. The points have to stay at 3 then, not grow
    // to 6.
    Prefs::SetInt(keys::tut_charScreen, 0);
    enter("characters");
    Pupil pupil(With::Mouse);
    pupil.look = [] {
      const auto raise = engine::findFirst<ChoseCharsManager>()->atr_buttons[0];
      // The button and the stored points have to agree at each look, both before the points are
      // given and after.
      EXPECT_EQ(raise->interactable(), stored("curPoints0") > 0);
      const auto hero = engine::findFirst<CharacterStats_CharsScreen>();
      if (!hero) return;  // a skill is shown instead
      EXPECT_EQ(hero->txt_xpValue->text(),
                "0/" + std::to_string(Character::GetXPmax(stored("curPoints0"))));
    };
    EXPECT_TRUE(pupil.learn());
    EXPECT_EQ(stored("curPoints0"), 3);
  }
}

TEST_F(Lessons, keepTheHeroScreenOpenUntilTheyAreOver) {
  for (const char* key : {"bld_base", "bld_war", keys::tut_base}) Prefs::SetInt(key, 1);
  enter("characters");
  Pupil pupil(With::Mouse);
  const auto start = Visitor::find("NextButton")->get<engine::RectTransform>();
  pupil.look = [&] {
    // Presses NextButton only while the lesson is unfinished. Once the key is 1 the same press may
    // leave for the world, and the check of the scene's name would fail.
    if (stored(keys::tut_charScreen) == 0) Visitor(With::Mouse).point(start->onScreen().centre());
  };
  EXPECT_TRUE(pupil.learn());
  EXPECT_EQ(engine::scenes::active()->name(), "characters");
  EXPECT_EQ(stored(keys::tut_charScreen), 1);
}

TEST_F(Lessons, blockPressesOnDarkenedParts) {
  for (const char* key : {"bld_base", "bld_war"}) Prefs::SetInt(key, 1);
  enter("Base");
  Pupil pupil(With::Touch);
  bool wasTried = false;
  pupil.look = [&] {
    // One attempt is enough, and it has to wait for the mask. The check of wasTried at the end
    // keeps the test from passing if no mask ever came.
    if (wasTried || !engine::findFirst<TutorialMask_138>()) return;
    wasTried = true;
    const auto chosen = BaseManager::Instance->temp;
    const auto other = Visitor::find("board/base")->get<engine::RectTransform>();
    Visitor(With::Touch).point(other->onScreen().centre());
    // A touch that got through would choose board/base and so change temp.
    EXPECT_EQ(BaseManager::Instance->temp, chosen);
  };
  EXPECT_TRUE(pupil.learn());
  EXPECT_TRUE(wasTried);
  EXPECT_EQ(stored("bld_war"), 2);
}

TEST_F(Lessons, buildWhatTheyShowIfThePlayerLacksIt) {
  for (const char* key : {"bld_base", "bld_war"}) Prefs::SetInt(key, 1);
  enter("Base");
  Pupil pupil(With::Touch);
  pupil.look = [&] {
    // Waits for the mask, and does nothing more once the building has reached level 2.
    if (stored("bld_war") == 2 || !engine::findFirst<TutorialMask_138>()) return;
    // After the first 11 touches bld_war is still 1. In the second round another building is
    // chosen beforehand, and 11 more touches have to bring bld_war to 2 all the same.
    for (const int built : {1, 2}) {  // leads to the building first, whatever is on screen
      // Calls the handler directly, because the mask would stop a touch on this building.
      if (built == 2) Visitor::find("board/base")->get<engine::Button>()->onClick();
      for (int i = 0; i < 11; ++i) Visitor(With::Touch).point({5, 5});
      game.run(1);
      EXPECT_EQ(stored("bld_war"), built);
    }
  };
  EXPECT_TRUE(pupil.learn());
  EXPECT_EQ(stored(keys::tut_base), 1);
}

TEST_F(Lessons, leaveTheSecondPlayerHisTurn) {
  for (const char* key : {"bld_base", "bld_war", "bld_arch"}) Prefs::SetInt(key, 1);
  engine::input::fake::connectPad();
  enter("characters");
  Visitor visitor(With::Mouse);
  visitor.use("secondPlayer");
  // Set only after the second player has joined, since the secondPlayer button is hidden during
  // the lesson.
  Prefs::SetInt(keys::tut_base, 1);
  enter("characters");
  Pupil pupil(With::Mouse);
  pupil.look = [] { EXPECT_FALSE(Visitor::find("secondPlayer")); };
  EXPECT_TRUE(pupil.learn());
  EXPECT_TRUE(Visitor::find("secondPlayer"));
  EXPECT_EQ(stored("curPoints0"), 3);
  // The first press ends the first player's choice, the archer then counts for the second player,
  // and only the next press leaves for the world. Hence curChar stays 0 and curCharAlt becomes 1.
  visitor.use("NextButton");
  visitor.use("ArcherButton");
  visitor.use("NextButton");
  EXPECT_TRUE(arrivesAt("world"));
  EXPECT_EQ(stored("curChar"), 0);
  EXPECT_EQ(stored("curCharAlt"), 1);
}

// Resizing the window changes how much of the page is visible.
TEST_F(Lessons, followWhatTheyShowIntoAnotherWindow) {
  for (const char* key : {"bld_base", "bld_war", keys::tut_base}) Prefs::SetInt(key, 1);
  enter("characters");
  Pupil pupil(With::Mouse);
  bool wasSeen = false;
  pupil.look = [&] {
    const auto light = engine::findFirst<TutorialMask_138>();
    if (wasSeen || !light) return;
    wasSeen = true;
    // Another reference width moves and scales what the pages show, so a hole that kept its old
    // place could miss the hero.
    for (const auto& page : engine::findAll<engine::Canvas>()) page->referenceWidth = 1900;
    game.run(1);
    // Measured after the run, when the mask has had time to follow the new layout.
    const engine::Rect hole = light->GetMask()->get<engine::RectTransform>()->onScreen();
    const auto hero = Visitor::find("WarriorButton")->get<engine::RectTransform>();
    EXPECT_TRUE(hole.contains(hero->onScreen().centre()));
  };
  EXPECT_TRUE(pupil.learn());
  EXPECT_TRUE(wasSeen);
}

TEST_P(Tutorials, explainTheWorldOnceThereIsMoreThanOnePlace) {
  skipLessons();
  for (const char* key : {"bld_base", "bld_war", "catacombs"}) Prefs::SetInt(key, 1);
  enter("world");
  // With the catacombs alone there is nothing to explain yet. The button appears once
  // catacombsBoss is stored too, and goes away after the lesson.
  EXPECT_FALSE(Visitor::find("startTutorial"));
  Prefs::SetInt("catacombsBoss", 1);
  enter("world");
  Visitor(GetParam()).use("startTutorial");
  EXPECT_TRUE(Pupil(GetParam()).learn());
  EXPECT_EQ(stored(keys::tut_worldMap), 1);
  EXPECT_FALSE(Visitor::find("startTutorial"));
}

TEST_P(Tutorials, ofAnExperiencedPlayerAreOver) {
  for (const char* key : {"bld_base", "bld_war"}) Prefs::SetInt(key, 1);
  // With four raids both lessons count as heard: their keys become 1 although nothing is shown.
  Prefs::SetInt("maxRaids", 4);
  enter("Base");
  game.run(1);
  EXPECT_FALSE(isAsked());
  EXPECT_EQ(stored(keys::tut_base), 1);  // dialogues of the buildings require both tutorials
  EXPECT_EQ(stored(keys::tut_charScreen), 1);
}

TEST_P(Tutorials, ofTheOlderKindTurnTheirPages) {
  const auto page =
      engine::spawn(engine::resources::find<engine::SceneObject>("ui/tutorial/paged_tutorial"));
  page->add<engine::Canvas>();
  game.run(0.5);
  Visitor visitor(GetParam());
  engine::selection::set(Visitor::find("showPages"));
  visitor.use("showPages");
  // The pages stop the game's time. The press on the last page starts it again and stores sandbox.
  EXPECT_EQ(engine::time::scale(), 0);
  visitor.use("words");
  EXPECT_EQ(Visitor::find("words")->get<engine::Label>()->text(), "That was the last page.");
  visitor.use("words");
  EXPECT_EQ(engine::time::scale(), 1);
  EXPECT_EQ(stored("sandbox"), 1);
}
