/*
 * Plays the tutorial in headless games, from the launch scene until the hero stands in the
 * catacombs, and checks the hints on the way. A Recruit brings the script to a wanted state, and
 * the tests go on from there. The longer courses are functions that return "done" or a sentence
 * about the first thing that went wrong, so that doTogether can run several of them and the tests
 * compare the texts. A game must exist before scenes are loaded, and the first one must be gone
 * before another opens the same data folder.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/platform/device.h"
#include "engine/render/camera.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/dialogue_system.h"
#include "game/camp/people/dialogue_view.h"
#include "game/dungeon/places/tutorial_new.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/statistics.h"
#include "game/items/item.h"
#include "game/monsters/mob.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/popups/popup_events_manager.h"
#include "tests/play/runs/recruit.h"
#include "tests/pupil.h"
#include "tests/scratch.h"
#include "tests/start.h"
#include "tests/together.h"

using Prefs = FileBasedPrefs;
using States = Recruit::States;

namespace {

// The fixed seed makes luck repeatable. Two games that get the same data folder share what is
// stored there, which is how a return after leaving is played.
engine::GameOptions options(const std::string& data = {}) {
  return {.content = "content", .baked = "baked", .data = data, .headless = true, .seed = 5};
}

// The device is what the recruit plays with, and the machine is what the engine is told it runs
// on. The choice is the class that the hero must have at the end.
struct Case {
  Visitor::With device;
  engine::platform::Device machine;
  CharacterClasses choice;
  int raids;  // leaving the first dungeon early counts as one
};
constexpr Case cases[] = {
    {Visitor::With::Mouse, engine::platform::Device::PC, CharacterClasses::WIZARD, 0},
    {Visitor::With::Touch, engine::platform::Device::Phone, CharacterClasses::WARRIOR, 1},
    {Visitor::With::Gamepad, engine::platform::Device::PC, CharacterClasses::ARCHER, 0}};

// The language is set before the scene loads, because the tests compare English texts.
bool beginsWithTheTutorial() {
  setenv("LANGUAGE", "en", 1);
  engine::scenes::load("launch");
  return arrivesAt("_tutorial_light");
}

std::string report(const Recruit& recruit) {
  return "stuck in " + std::string(engine::enumName(Recruit::state())) + ", " + recruit.doing;
}

// Whether the task's title covers the officer, whom it tells the player to defeat.
bool hidesOfficer() {
  // Outside this fight, the script may be another one or the officer may not matter, so nothing
  // else is looked at.
  if (Recruit::state() != States::KillBossProcess) return false;
  const auto title = FloorMessages::Instance->rich_messageText;
  const auto officer = engine::as<LocationManager_TutorialLight>(ScriptManager::Instance)->Boss;
  // A title that has almost faded out, with an alpha below 0.1, hides nobody.
  if (!officer || title->colour.a < 0.1f) return false;
  const auto camera = engine::CameraView::main();
  // The officer counts as one unit wide and 1.2 high above his feet. At (5, 2), he covers (4.5, 2)
  // to (5.5, 3.2). Both corners are converted to the screen, where the title's rectangle is
  // measured too.
  const engine::Vec2 feet = officer->object().position();
  return engine::Rect::between(camera->toScreen(feet - engine::Vec2{0.5f, 0}),
                               camera->toScreen(feet + engine::Vec2{0.5f, 1.2f}))
      .overlaps(title->get<engine::RectTransform>()->onScreen());
}

// Whether the task's title and the small line that replaces it are visible at the same time.
bool showsTaskTwice() {
  // Elsewhere there is no such script, so the cast gives null and the answer is no before the
  // small line is touched.
  const auto script = engine::as<LocationManager_TutorialLight>(ScriptManager::Instance);
  return script && script->QuestText->object().isActiveInHierarchy() &&
         FloorMessages::Instance->rich_messageText->colour.a > 0.1f;
}

// Plays the whole tutorial as one of the cases. The checks stop at the first failure, because
// later ones would only repeat its consequences.
std::string playThrough(const Case& c) {
  engine::GameOptions own = options();
  own.device = c.machine;
  engine::Game game(own);
  Prefs::SetInt(keys::maxRaids, c.raids);
  if (!beginsWithTheTutorial()) return "no way leads there";
  game.run(1);
  if (Visitor::find("messageRight/words/speaker")->get<engine::Label>()->text() != "MENTOR")
    return "who speaks is not called as in his dialogues";
  Recruit recruit(c.device);
  bool wasHidden = false, wasDoubled = false;
  // Tells when the recruit has arrived below, and on the way remembers whether one of the two
  // mistakes was seen. The flags are never reset, so a fault that shows only briefly is still
  // reported after the arrival.
  const auto isBelow = [&] {
    wasHidden = wasHidden || hidesOfficer();
    wasDoubled = wasDoubled || showsTaskTwice();
    return engine::scenes::active()->name() == "floor_catacombs";
  };
  if (!recruit.playUntil(isBelow, 8)) return report(recruit);
  if (wasHidden) return "a title covers the officer";
  if (wasDoubled) return "a task is written twice in the same place";
  if (!arrivesAt("floor_catacombs")) return "the curtain stays closed";
  const auto hero = GameManager::localHero();
  if (!hero || hero->charClass != c.choice) return "he is not what he chose";
  using Statistics = CharacterStatisticDatabase;
  // The raid must be counted once for the chosen class, even in the case that starts with an
  // earlier raid.
  if (Statistics::GetValue_Main(Statistics::StatisticTypes::allRaids, c.choice) != 1)
    return "his first raid is not counted";
  game.run(1);
  if (!PopupEventsManager::Instance()->IsActive()) return "nobody praises him";
  // The tutorial must be marked as finished by now, or the next start would offer it again.
  if (Prefs::GetInt(keys::tutorialCheck) != 1) return "he would have to do it again";
  if (const int errors = engine::log::count(engine::log::Level::Error))
    return std::to_string(errors) + " errors in the log";
  return "done";
}

// After the boss, he has not yet chosen a class.
std::string choosesHisClassAtHome() {
  // Needs a running game that has loaded the launch scene, as it works on the current one.
  if (!arrivesAt("Base")) return "no way leads to the fortress";
  const auto talk = engine::findFirst<VisualNovel_DialogueSystem>();
  const engine::SceneObject& answers = talk->rect_answersRoot->object();
  // Waits up to ten seconds, 20 times 0.5, until the three classes are offered as answers.
  for (int i = 0; i < 20 && answers.childCount() < 3; ++i) engine::Game::current()->run(0.5);
  if (answers.childCount() != 3) return "nobody asks for his class";
  engine::Game::current()->run(1.5);
  Visitor(Visitor::With::Mouse).press("3");
  if (!Pupil(Visitor::With::Mouse).learn()) return "the lesson does not end";
  // The third answer is the wizard: his number is 2, as counting starts at 0. The warrior's
  // building must stay at 0, so that only the chosen class was given.
  const bool isWizard = Prefs::GetInt(keys::curChar) == 2 && Prefs::GetInt("bld_wzrd") == 2;
  return isWizard && Prefs::GetInt("bld_war") == 0 ? "done" : "he has not got the class he chose";
}

// Leaves the tutorial in each of these states. The next start must offer it again.
std::string leaveAndReturn(States leftIn) {
  const std::string folder = newScratchFolder();
  {
    engine::Game game(options(folder));
    if (!beginsWithTheTutorial()) return "no way leads there";
    Recruit recruit(Visitor::With::Mouse);
    if (!recruit.reach(leftIn)) return report(recruit);
    // Quitting is followed by one more frame, so that the game can act on it. The end of the block
    // then destroys this game before the next one opens the folder.
    game.quit();
    game.frame();
  }
  engine::Game game(options(folder));
  engine::scenes::load("launch");
  // This relies on the order of the states: from RUN on, the boss is beaten, so the way leads home
  // instead of back into the tutorial.
  if (leftIn >= States::RUN) return choosesHisClassAtHome();
  game.run(4);
  Visitor visitor(Visitor::With::Mouse);
  if (!Visitor::find("LoadTutorialWarn")) return "nothing is offered";
  visitor.press("E");
  if (!arrivesAt("_tutorial_light")) return "it does not begin again";
  // Reaching an early state again is enough to show that the second attempt is not blocked by what
  // the first one stored.
  Recruit recruit(Visitor::With::Mouse);
  if (!recruit.reach(States::ReturnAfterLightStrike)) return "again " + report(recruit);
  return engine::log::count(engine::log::Level::Error) ? "errors in the log" : "done";
}

}  // namespace

TEST(Tutorial, isPlayedOnEachDevice) {
  const auto ends = doTogether(3, 900, [](int i) { return playThrough(cases[i]); });
  for (int i = 0; i < 3; ++i) EXPECT_EQ(ends[std::size_t(i)], "done") << "device " << i;
}

TEST(Tutorial, canBeLeftAtAnyStep) {
  // The first four steps lie before RUN and must lead to the offer to begin again. Only the last
  // one takes the way home.
  constexpr States steps[] = {States::Initialize, States::EquipAxeShowInventory,
                              States::KillThisRats, States::KillBossStart, States::RUN};
  const auto ends =
      doTogether(std::size(steps), 900, [&](int i) { return leaveAndReturn(steps[i]); });
  for (std::size_t i = 0; i < std::size(steps); ++i)
    EXPECT_EQ(ends[i], "done") << engine::enumName(steps[i]);
}

// The player has nothing to lose yet, and doesn't know the places in the usual warning.
TEST(Tutorial, isLeftAfterOneQuestion) {
  engine::Game game(options());
  ASSERT_TRUE(beginsWithTheTutorial());
  ASSERT_TRUE(Recruit(Visitor::With::Mouse).reach(States::MoveToMe));
  Visitor visitor(Visitor::With::Mouse);
  visitor.press("Escape");
  visitor.use("BtnLeave");
  // This one confirmation must be enough to get home, without a second question.
  visitor.use("WarningPopup/btn_confirm");
  EXPECT_TRUE(arrivesAt("Base"));
}

// On touch screens, most controls are visible, but nobody would know that one of them is the stick.
TEST(Tutorial, explainsWalkingIfTheHeroStandsStill) {
  for (const Case& c : cases) {
    engine::GameOptions own = options();
    own.device = c.machine;
    engine::Game game(own);
    ASSERT_TRUE(beginsWithTheTutorial());
    ASSERT_TRUE(Recruit(c.device).reach(States::MoveToMe));
    // The hero does nothing for four seconds, which must bring up the hint.
    game.run(4);
    const auto& lesson = *engine::findFirst<TutorialNew>();
    EXPECT_TRUE(lesson.isHintShown());
    // The touch hint must match as a whole, while the others only have to contain "Walk with", as
    // the names of the keys differ.
    EXPECT_THAT(lesson.tutMessage_Rich->text(),
                testing::AnyOf(testing::HasSubstr("Walk with"), "Push the stick to walk"));
  }
}

// Hints may only mention items that the hero has, and must disappear once they were followed.
TEST(Tutorial, saysHowToUseGearOnceHeHasIt) {
  engine::Game game(options());
  ASSERT_TRUE(beginsWithTheTutorial());
  ASSERT_TRUE(Recruit(Visitor::With::Mouse).reach(States::KillThemAll2));
  // Lets the lesson react for 0.3 seconds and returns its hint, or an empty text if none is shown.
  const auto hint = [&] {
    game.run(0.3);
    const auto& lesson = *engine::findFirst<TutorialNew>();
    return lesson.isHintShown() ? lesson.tutMessage_Rich->text() : "";
  };
  Character& hero = *GameManager::localHero();
  // Puts a copy of the item straight into the bag, at its end.
  const auto find = [&](const char* name) {
    hero.inventory.push_back(Character::ItemCopy(engine::resources::find<SO_Item>(name)));
  };
  EXPECT_EQ(hint(), "");
  find("gladius");
  find("checkedShield");
  EXPECT_THAT(hint(), testing::HasSubstr("put on the shield"));
  // The bag is used directly, without opening its window, so it has to be told whose it is before
  // something is equipped.
  InventoryManager& bag = *GameManager::Instance->Inventory;
  bag.SetCharacter(&hero);
  bag.selectedIndex = 0;  // as when the inventory opens
  bag.EquipThisItemButton();
  EXPECT_THAT(hint(), testing::HasSubstr("Raise your shield"));
  Hands hands;
  hands.tap(Hands::Deed::Special);
  EXPECT_EQ(hint(), "");
  hands.endTaps();
  // Half the health alone must not bring the hint, as he has no potion yet.
  hero.HP = hero.HP_max() / 2;
  EXPECT_EQ(hint(), "");
  // Two potions, so that one is left after the first is gone. With a single one, the hint might
  // only disappear because the bag holds none.
  find("healthPotion");
  find("healthPotion");
  EXPECT_THAT(hint(), testing::HasSubstr("drink a potion"));
  hero.inventory.pop_back();
  EXPECT_EQ(hint(), "") << "he has drunk one";
}

// Characters outside the view become inactive, and look around when they are active again.
TEST(Tutorial, theMentorLeavesTheStrawManAloneAfterARest) {
  engine::Game game(options());
  ASSERT_TRUE(beginsWithTheTutorial());
  Recruit recruit(Visitor::With::Mouse);
  ASSERT_TRUE(recruit.reach(States::FightLightStrike));
  engine::SceneObject& hero = GameManager::localHero()->object();
  const engine::Vec2 here = hero.position();
  // Takes the hero 200 units away, far out of the mentor's view, and back again, with two seconds
  // at both places for the characters to go to rest and wake up.
  for (const engine::Vec2 place : {here + engine::Vec2{200, 0}, here}) {
    hero.position(place);
    game.run(2);
  }
  // The same recruit plays on. If the mentor attacked the straw man after waking, the lesson could
  // not reach the next state.
  EXPECT_TRUE(recruit.reach(States::GiveAxe)) << report(recruit);
}

// The arrow points to the stairs, and players can take them without answering.
TEST(Tutorial, namesTheStairsOnceTheMentorHasBeenHeard) {
  engine::Game game(options());
  ASSERT_TRUE(beginsWithTheTutorial());
  ASSERT_TRUE(Recruit(Visitor::With::Mouse).reach(States::RUN));
  const auto script = engine::as<LocationManager_TutorialLight>(ScriptManager::Instance);
  game.run(5);
  EXPECT_EQ(script->QuestText->text(), "Talk to the mentor");
  Hands hands;
  hands.tap(Hands::Deed::Use);
  game.run(0.5);
  hands.endTaps();
  ASSERT_TRUE(DialogueSystem::isOpen());
  engine::SceneObject& hero = GameManager::localHero()->object();
  // Three units away from the mentor, the talk must close by itself. The state must stay RUN
  // although no answer was given, and the task must now name the stairs.
  hero.position(engine::Vec2(hero.position()) - engine::Vec2{3, 0});
  game.run(0.5);
  EXPECT_FALSE(DialogueSystem::isOpen());
  EXPECT_EQ(Recruit::state(), States::RUN);
  EXPECT_EQ(script->QuestText->text(), "Take the stairs to the catacombs");
}
