// The whole story, played by heroes who can die. After each run, they spend what they have earned.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <iostream>
#include <sstream>

#include "engine/core/types/enums.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "tests/amount.h"
#include "tests/play/player/player.h"
#include "tests/play/runs/errands.h"
#include "tests/play/runs/journey.h"
#include "tests/start.h"
#include "tests/together.h"
#include "tests/visitor.h"

using Prefs = FileBasedPrefs;

namespace {

// In the order of play. A chapter is over once its key is no longer 0, and arrivals in its scene
// are counted as fights. The places in deepestPlace use the same index, so both lists must keep
// the same order.
constexpr struct Chapter {
  const char *end, *scene, *isOverKey;
} chapters[] = {{"slime", "floor_catacombsBoss", keys::catacombsEndless},
                {"ghost", "floor_prisonBoss", keys::prisonEndless},
                {"paladin", "floor_waterDungBoss", keys::waterDungEndless},
                {"borderlands", "floor_ruins", keys::ruinsEndless}};

// One hero's way through the story, raid after raid, until the hours or the chapters are used up.
// During a raid, look copies the state of the living hero into the fields in each frame, and raid
// prints them afterwards.
class Career {
 public:
  static constexpr const char* gotStuck = "got stuck";

  Career(std::uint64_t seed, CharacterClasses hero) : seed_(seed), wanted_(hero) {}

  // Returns a line for each finished chapter, an empty line, and a line for each run.
  std::string play(double hours) {
    engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = seed_});
    Prefs::SetInt("helloWorld", 1);  // the greeting was shown
    while (hours_ < hours && chapter_ < std::size(chapters)) raid(game);
    return passed_ + "\n" + raids_;
  }

 private:
  void raid(engine::Game& game) {
    ++raid_;
    // Other heroes can only be selected once their buildings stand.
    hero_ = Prefs::GetInt(errands::houseOf(wanted_)) > 0 ? wanted_ : CharacterClasses::WARRIOR;
    // Reset for each raid, so that an earlier killer isn't named again. It stays like this if the
    // death has no Controller behind it.
    killer_ = "something";
    // Seed 2 in raid 3 gives 203, so two seeds share no floors in their first 100 raids.
    game.reseed(100 * seed_ + std::uint64_t(raid_));  // different floors in each run
    const double before = hours_;
    const Journey::End end =
        Journey{.seed = seed_,
                .hero = hero_,
                .place = deepestPlace(),
                .isNew = true,
                .lastFloor = 60,
                .minutes = 60,
                .endsRun = true,
                .draws = false,
                .prepare = [&] { errands::equip(hero_); },
                .look =
                    [&](const Player& player, long frame) {
                      // The frame count starts anew with each journey, so it is added to the hours
                      // before it. At 60 frames a second, 216000 frames are one hour.
                      hours_ = before + double(frame) / 3600 / 60;
                      look(*player.hero());
                    },
                .isDone = [&](const Player& player) { return goesHome(player); }}
            .play(game);
    Visitor(Visitor::With::Mouse).use("ButLeave");
    // The errands and the next raid start from the fortress, so the career can't go on from
    // anywhere else.
    if (!arrivesAt("Base")) throw std::runtime_error("he never came home");
    // Death comes first: a hero who died is not reported as stuck, even if the faults also name
    // the time. The test searches the reports for the text of gotStuck.
    const std::string fate = end.died ? "killed by " + killer_
                             : std::ranges::count(end.faults, "ran out of time") ? gotStuck
                                                                                 : "came home";
    // Made before the errands spend the gold, so the line shows what he brought home. The scene,
    // floor, level and health are from the last frame in which he lived.
    const std::string line =
        fmt::format("{:4}, {:4.1f} h: {} on {} {}, level {}, {:.0f} health, {} gold\n", raid_,
                    hours_, fate, scene_, floor_, level_, health_, Prefs::GetInt(keys::money));
    std::cerr << engine::enumName(wanted_) << line;  // shows progress, as the test takes an hour
    if (fate == gotStuck) std::cerr << end.text() << "\n";
    raids_ += line;
    errands::build(wanted_);
  }

  // Returns the deepest place that the story has opened, or an empty text if a paused run goes on.
  std::string deepestPlace() const {
    // One place for each chapter. The index is in range because play starts no raid after the last
    // chapter.
    constexpr const char* places[] = {"catacombs", "prison", "waterDung", "ruins"};
    // The key ends with the hero's number, so each class has a paused run of its own.
    const std::string raid = keys::NeedLoading_ReturnToTheFortress_ + std::to_string(int(hero_));
    return Prefs::GetString(raid, "").empty() ? places[chapter_] : "";
  }

  // True at the story's end, and in the camp if the gold is enough to buy something. The run
  // continues later.
  bool goesHome(const Player& player) const {
    const GameManager& run = *GameManager::Instance;
    // At the story's end he still goes on until he is below floor 5. In the camp he leaves only
    // when he is about to go down, with at least 1501 gold.
    return (chapter_ == std::size(chapters) && floor_ > 5) ||
           (run.location == Locations::_shop && player.doing() == "going down" &&
            run.curMoney > 1500);
  }

  void look(Character& hero) {
    // Only a new hero object gets a listener; without this check, one more would be added in each
    // frame.
    if (known_ != &hero) {
      known_ = &hero;
      Creature::OnAnyCreatureDiedEvent.add(
          &hero, std::function([this](engine::Ref<Creature> dead, engine::Ref<engine::Object> by) {
            const auto killer = engine::as<Controller>(by);
            // Other creatures die all the time, so only the hero's own death may set the killer.
            if (dead == known_ && killer) killer_ = killer->_creature->creatureID;
          }));
    }
    // A dead hero changes nothing any more, so the fields keep the place of his death and he can't
    // finish a chapter.
    if (!hero.alive) return;
    // Counts arrivals, not frames or floors: going from floor to floor within the same scene adds
    // nothing. The check of chapter_ comes first, as there is no scene to compare after the last
    // chapter.
    if (const std::string scene = engine::scenes::active()->name(); scene != scene_) {
      scene_ = scene;
      fights_ += chapter_ < std::size(chapters) && scene == chapters[chapter_].scene;
    }
    floor_ = GameManager::Instance->curDungLvl;
    level_ = hero.realLvl;
    health_ = hero.HP_max();
    if (chapter_ == std::size(chapters) || Prefs::GetInt(chapters[chapter_].isOverKey) == 0) return;
    // The test reads these five values back in this order. A line such as "slime 7 1.3 2 9" means
    // that the slime fell in raid 7 after 1.3 hours, on the second arrival at its scene, at level
    // 9. The count of fights starts again at 0 for the next chapter.
    passed_ += fmt::format("{} {} {:.1f} {} {}\n", chapters[chapter_++].end, raid_, hours_,
                           std::exchange(fights_, 0), level_);
  }

  std::uint64_t seed_;
  CharacterClasses wanted_, hero_{};
  std::size_t chapter_ = 0;
  int raid_ = 0, fights_ = 0, level_ = 0, floor_ = 0;
  float health_ = 0;
  double hours_ = 0;
  engine::Ref<Character> known_;
  std::string scene_, killer_, passed_, raids_;
};

}  // namespace

TEST(Story, isPlayedToItsEndByHeroesWhoCanDie) {
  constexpr int classes = 6;
  constexpr double hours = 8;  // of game time
  // Career i plays class i % 6 with seed i / 6 + 1, so career 7 is class 1 with seed 2. The table
  // below uses the same formula.
  const int careers = classes * amount(1, 3);
  const auto reports = doTogether(careers, 3600, [](int i) {
    return Career(std::uint64_t(i / classes + 1), CharacterClasses(i % classes)).play(hours);
  });
  std::printf("| end of | hero | raids | hours | times there | level |\n|-|-|-|-|-|-|\n");
  for (int i = 0; i < careers; ++i) {
    std::istringstream lines(reports[std::size_t(i)]);
    std::string line;
    std::size_t passed = 0;
    // Reads only the part before the empty line. If no chapter was finished, the report starts
    // with that empty line and passed stays 0.
    for (; std::getline(lines, line) && !line.empty(); ++passed) {
      std::string end;
      int raids = 0, fights = 0, level = 0;
      double spent = 0;
      std::istringstream(line) >> end >> raids >> spent >> fights >> level;
      std::printf("| %s | %s %d | %d | %.1f | %d | %d |\n", end.c_str(),
                  std::string(engine::enumName(CharacterClasses(i % classes))).c_str(),
                  i / classes + 1, raids, spent, fights, level);
    }
    EXPECT_EQ(passed, std::size(chapters)) << reports[std::size_t(i)];
    EXPECT_EQ(reports[std::size_t(i)].find(Career::gotStuck), std::string::npos);
  }
  for (const std::string& report : reports) std::printf("%s\n", report.c_str());
}
