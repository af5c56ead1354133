// An evening with two players on one screen, whose gamepad is switched off and on.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <optional>

#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "game/camp/preparation/hero_select.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/flow/main_menu.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/items/equipment.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/result/death_screen.h"
#include "tests/amount.h"
#include "tests/play/long/sofa.h"
#include "tests/play/player/player.h"
#include "tests/play/runs/ledger.h"
#include "tests/visitor.h"

namespace fake = engine::input::fake;
using engine::Ref;
using States = GameManager::ScreenStates;

namespace {

// Plays evenings of raids with two simulated players and compares what their heroes own before and
// after each trip and restart. While the players act, frames go through step(), which lets them
// play, gets them past menus and stuck screens, advances the game and then notes in worn_ what is
// worn on a floor. play() and goOn() repeat step() until time is up or a condition holds, and
// raid() chains them. The gamepad number pad_ and the second player change together.
Ledger::Lines worn() {
  Ledger::Lines things;
  for (const auto& hero : GameManager::Instance->Player_Local())
    for (const Ref<SO_Item>& item : std::initializer_list<Ref<SO_Item>>{
             hero->Head, hero->Body, hero->Weapon, hero->Shield, hero->Ring1, hero->Ring2})
      if (item) ++things[engine::enumName(hero->charClass) + " " + item->savingObjectPath];
  return things;
}

// What both players own, including items on the floor around them, which they may pick up.
Ledger::Lines inReach() {
  Ledger::Lines things;
  // Cuts off what precedes the first space, so that "Warrior Items/Ring" becomes " Items/Ring" and
  // both heroes' counts add up. The space stays because floor lines are cut to the same form
  // below.
  for (const auto& [thing, count] : Ledger::ofHeroes())
    things[thing.substr(thing.find(' '))] += count;
  const auto ledger = Ledger::now();
  for (const auto& [line, count] : ledger ? ledger->here : Ledger::Lines())
    if (const auto item = line.find(" Items/"); item != line.npos)
      things[line.substr(item, line.rfind(' ') - item)] += count;
  return things;
}

class Evening : public Sofa {
 public:
  explicit Evening(std::uint64_t seed) : Sofa(seed) {
    start();
    enterFortress();
  }

  // Starts in the fortress and ends there.
  void raid(int number) {
    SCOPED_TRACE(fmt::format("raid {} of evening {}", number, seed_));
    const auto before = Ledger::ofHeroes();
    goOn("the way to the floor", 90, [] { return isOnFloor(); });
    game_->run(1);
    EXPECT_EQ(missing(before, Ledger::ofHeroes()), "") << "on the way down";

    play(60);
    // Raids 2, 4 and 6 are interrupted by a restart, unless the first minute has already ended the
    // run.
    if (number % 2 == 0 && isOnFloor()) restart();
    play(60);
    goOn("the stairs", 60, [] { return isOnFloor() || DeathScreenNew::isOpen() || isAt("Base"); });
    if (isOnFloor()) number % 3 == 0 ? run().ReturnToTheFortress() : run().FinishGame();
    goOn("the way home", 120, [] { return isAt("Base"); });
    // Compares with worn_ instead of a full ledger, so only the six places read by worn() must
    // survive the way home.
    EXPECT_EQ(missing(worn_, Ledger::ofHeroes()), "") << "on the way home";
    EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
  }

 private:
  static GameManager& run() { return *GameManager::Instance; }
  static bool isOnFloor() {
    return GameManager::Instance && run().IsInitialized() && run().Player_Mine() &&
           Fading::GameStarted() && !DeathScreenNew::isOpen() && Ledger::now();
  }

  void start() {
    startProgram();
    first_.emplace();
    first_->patience = 25;
    switchPad(dice_.percentChance(70));
  }

  void switchPad(bool on) {
    if (on == (pad_ >= 0)) return;
    // The second player holds the number of the gamepad, so it goes before that number becomes
    // invalid.
    second_.reset();
    if (on) {
      pad_ = fake::connectPad();
      second_.emplace(1, pad_);
    } else {
      fake::disconnectPad(std::exchange(pad_, -1));
    }
  }

  // Closes the window and starts again. The gamepad may be off by then.
  void restart() {
    letGo();
    const auto before = Ledger::ofHeroes(), around = inReach();
    closeProgram();
    // Needed because closeProgram() leaves pad_ negative: if start() then draws "off", switchPad()
    // returns at once and would keep the player of the old gamepad.
    second_.reset();
    start();
    engine::scenes::load("mainMenu");
    goOn("going on", 60, [] { return GameManager::Instance && Ledger::now(); });
    EXPECT_EQ(missing(before, Ledger::ofHeroes()), "") << "after the program was started again";
    // The arguments are swapped on purpose: nothing may be in reach now that was not there before.
    // Counting the floor too reveals an item that is both worn and lying around.
    EXPECT_EQ(missing(inReach(), around), "") << "is there twice";
  }

  void letGo() {
    first_->letGo();
    if (second_) second_->letGo();
    desk_.letGo();
  }

  void play(double seconds) {
    const double end = seconds * 60;
    for (int frame = 0; frame < end && isOnFloor(); ++frame) step();
  }

  // Checks the condition before each frame, so a condition that already holds costs no time.
  // FAIL() leaves only this method; the test's loop is what stops further raids.
  void goOn(const char* what, int seconds, const std::function<bool()>& isDone) {
    for (int frame = 0; frame < seconds * 60; ++frame) {
      if (isDone()) return;
      step();
    }
    FAIL() << what << " never ends: " << engine::scenes::active()->name() << ", split "
           << KeyBinding::isSplitScreen() << ", pad " << pad_ << ", " << first_->doing();
  }

  void step() {
    // Switches the gamepad about every 40 seconds on average, at 60 frames a second.
    if (dice_.range(0, 60 * 40) == 0) switchPad(pad_ < 0);
    if (GameManager::Instance) {
      first_->play();
      if (second_) second_->play();
      if (frame_ % 30 == 0) helpOut();
    } else if (frame_ % 30 == 0) {
      prepare();
    }
    // Taps begin on frames 0, 30, 60 and end here six frames later, well before the next one
    // begins.
    if (frame_ % 30 == 6) {
      desk_.endTaps();
      if (pad_ >= 0) fake::padButton(pad_, "start", false);
    }
    ++frame_;
    game_->frame();
    if (isOnFloor()) worn_ = worn();
  }

  // The first player closes what the other has left open, and ends runs that nobody can continue.
  void helpOut() {
    // Must come before the check of isOnFloor(), which is false while the death screen is open.
    if (DeathScreenNew::isOpen() && run().ButLeave->isUsable()) return use("ButLeave");
    // With the gamepad on, the second player can close things without help.
    if (!isOnFloor() || pad_ >= 0) return;
    if (PassiveSkillsUI::isActive() &&
        PassiveSkillsUI::Instance->_character == run().Player_Mine(1))
      return desk_.tapSubmit();
    if (run().screenState == States::INVENTORY && run().Inventory->playerID() == 1)
      return desk_.tapKey("Escape");
    // Nobody moves the second hero while the gamepad is off, so with the first one dead the run
    // would stand still.
    if (run().screenState == States::GAME && !run().Player_Mine(0)->alive) run().FinishGame();
  }

  void use(const char* name) {
    if (const auto found = Visitor::find(name))
      desk_.click(found->get<engine::RectTransform>()->onScreen().centre());
  }

  // Handles everything before and after a run.
  void prepare() {
    if (!Fading::GameStarted()) return;
    if (isAt("mainMenu")) {
      const auto menu = engine::findFirst<MainMenuManager>();
      if (menu->LoadDungWarn->isActive()) menu->LoadDungConfirm();
    } else if (isAt("Base")) {
      use("btn_next");
    } else if (isAt("characters")) {
      const auto& screen = *engine::findFirst<ChoseCharsManager>();
      if (pad_ >= 0 && KeyBinding::Instance->lastActivePlayer() == 1)
        fake::padButton(pad_, "start", true);
      else if (pad_ >= 0 && !KeyBinding::isSplitScreen())
        use("secondPlayer");
      else
        use(screen.classIndex == int(CharacterClasses::WARRIOR) ? "NextButton" : "WarriorButton");
    } else if (isAt("world")) {
      use("Btn_Start");
    }
  }

  long frame_ = 0;
  std::optional<Player> first_, second_;
  Ledger::Lines worn_;  // as of the last time on a floor
  Hands desk_;
};

}  // namespace

TEST(SofaEvening, bothKeepWhatIsTheirsWhileAGamepadGoesOffAndOn) {
  for (int seed = 1; seed <= amount(2, 10); ++seed) {
    Evening evening{std::uint64_t(seed)};
    for (int raid = 1; raid <= 6 && !testing::Test::HasFatalFailure(); ++raid) evening.raid(raid);
  }
}
