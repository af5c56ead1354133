// Heroes must arrive in the dungeon as the hero screen has shown them.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "game/camp/preparation/hero_select.h"
#include "game/camp/preparation/hero_stats.h"
#include "game/heroes/hero_values.h"
#include "game/input/key_binding.h"
#include "game/items/item.h"
#include "game/ui/inventory/worn.h"
#include "tests/play/runs/whole_run.h"

using Lines = std::vector<std::string>;

// Looks are kept as lines of text, so that one comparison covers worn items and values together,
// and a failure prints the very line that differs.
class Arrival : public RunEnd {
 protected:
  static Lines looksOf(Character& hero) {
    Lines lines;
    // Counts down, so Ring1 must have the greatest number of the places compared and Art3 the
    // least. An empty place adds no line.
    for (int place = worn::Ring1; place >= worn::Art3; --place)
      if (const auto item = worn::at(hero, place))
        lines.push_back(fmt::format("{} at {}", item->Name, place));
    const std::pair<const char*, float> values[] = {
        {"health", hero.HP_max()},
        {"mana", hero.ST_max()},
        {"damage", float(ownDamage(hero))},
        {"blow", float(blowDamage(hero))},
        {"defence", float(armourAgainstHits(hero)) * (1 + hero.defenceMod)},
        {"poison", hero.PoisonMaxFull()},
        {"stone", hero.PertificationMaxFull()},
        {"blood", hero.BleedMaxFull()},
        {"pace", pace(hero)},
        {"speed", hero.AttackSpeed(1, true)}};
    // Two decimals hide rounding noise: 1.204 and 1.2 both become 1.20.
    for (const auto& [name, value] : values) lines.push_back(fmt::format("{} {:.2f}", name, value));
    return lines;
  }
  // Returns what each hero looked like on the hero screen.
  std::vector<Lines> setOut(const std::vector<int>& heroes) {
    Visitor visitor(Visitor::With::Mouse);
    engine::scenes::load("characters");  // skips what the fortress would explain
    EXPECT_TRUE(arrives("characters"));
    game.run(0.3);
    const auto screen = engine::findFirst<ChoseCharsManager>();
    // Pressed only if the party and the current mode disagree: for {0, 1} while the screen isn't
    // split, or for {5} while it still is.
    if ((heroes.size() > 1) != KeyBinding::isSplitScreen()) visitor.use("secondPlayer");
    std::vector<Lines> looks;
    for (const int hero : heroes) {
      click(screen->characterButtons.at(std::size_t(hero))->object());
      // Must come before NextButton, which leaves this hero and, after the last one, leads on to
      // the world.
      looks.push_back(looksOf(*screen->CharacterStats->character));
      visitor.use("NextButton");
    }
    EXPECT_TRUE(arrives("world"));
    game.run(0.3);
    visitor.use("Btn_Start");
    return looks;
  }
};

namespace {

// Stores a paused run, in which the hero has sold the weapon in his right hand.
void keepRaid(int hero) {
  // Each piece brings its own comma, so the JSON stays valid for the heroes who hold nothing.
  const std::string hands = hero == 0   ? R"("shield": {"path": "Items/Shields/roundShield"},)"
                            : hero == 4 ? R"("shieldWeapon": {"path": "Items/Axes/club"},)"
                                        : "";
  // The key ends with the hero's number, so two heroes of a party have separate records.
  Prefs::SetString("NeedLoading_ReturnToTheFortress_" + std::to_string(hero), "{" + hands + R"(
      "hp_cur": 20, "mp_cur": 9, "perksCounter": 9,
      "ring1": {"path": "Items/Rings/plainRing", "quality": 1},
      "art1": {"path": "Items/Artifacts/bullHorn"},
      "passiveSkillsList": [11, 17, 18], "skillsLvlsList": [0, 1, 2],
      "oneTimeBonusesList": [3, 5], "bonusesCountList": [2, 1]})");
}

}  // namespace

// Nine parties go down twice, first from home and then with a stored raid, which makes 18 runs in
// a row.
TEST_F(Arrival, everyHeroComesAsTheHeroScreenShowsHim) {
  pad = fake::connectPad();
  const std::vector<int> parties[] = {{0}, {1}, {2}, {3}, {4}, {5}, {0, 1}, {4, 2}, {3, 5}};
  for (const bool isWaiting : {false, true})
    for (const auto& party : parties) {
      SCOPED_TRACE(fmt::format("heroes {}, {}", fmt::join(party, " and "),
                               isWaiting ? "on a raid" : "at home"));
      storeProgress();
      for (const char* last : {"hood", "leatherArmor"}) Prefs::SetInt(last, 101);
      Prefs::SetInt("rustySword", isWaiting ? 1 : 110);
      Prefs::SetInt("warHammer", isWaiting ? 110 : 1);
      if (isWaiting) std::ranges::for_each(party, keepRaid);
      const auto shown = setOut(party);
      goDown();
      ASSERT_EQ(run().playerList.size(), party.size());
      // Looks are compared by index, so the heroes must also join the run in the order in which
      // they were chosen.
      for (std::size_t player = 0; player < party.size(); ++player)
        EXPECT_EQ(looksOf(*run().Player_Mine(int(player))), shown[player]);
      // The count began at 101, and a party of two must also lower it by one only, not by one for
      // each hero.
      EXPECT_EQ(Prefs::GetInt("hood"), 100) << "one run uses it up once";
      run().FinishGame();
      // The next party sets out from the fortress, so the test stops here if this one doesn't get
      // back.
      ASSERT_TRUE(goesHome());
    }
}
