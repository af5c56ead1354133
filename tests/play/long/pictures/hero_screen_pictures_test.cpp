// Takes pictures of the hero screen.
#include "engine/core/types/enums.h"
#include "engine/scene/scene.h"
#include "game/camp/preparation/hero_select.h"
#include "game/foundation/prefs.h"
#include "game/heroes/statistics.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/play/runs/errands.h"
#include "tests/visitor.h"

using Prefs = FileBasedPrefs;

// Shows the hero screen twice: first with many values filled in, using a mouse, then with little
// unlocked, using a gamepad. The scene is loaded again in between, after the stored values have
// changed.
TEST_F(Pictures, ofTheHeroScreen) {
  using Statistics = CharacterStatisticDatabase;
  for (const char* building :
       {"bld_war", "bld_arch", "bld_wzrd", "bld_hunt", "bld_bers", "bld_necr", "bld_attributes"})
    Prefs::SetInt(building, 3);
  // Gives each hero a different number of points, 12, 29, 46 and so on, so that a mix-up between
  // heroes would show in the pictures.
  for (int hero = 0; hero < ChoseCharsManager::CHARACTERS_COUNT; ++hero)
    Prefs::SetInt("curPoints" + std::to_string(hero), 17 * hero + 12);
  Prefs::SetInt("WARRIOR_endurance", 8);
  Prefs::SetInt("WARRIOR_strength", 30);
  Prefs::SetInt("bld_war", 6);
  Prefs::SetInt("skill_spdAtckStun", 4);
  Prefs::SetInt("resetSkillPoints_137", 1);
  Prefs::SetInt("money", 1284);
  Prefs::SetInt("gems", 37);
  Prefs::SetString("DeadCharacterData_0", R"({"location": 0, "floor": 2, "equipment": ["{}"]})");
  // Gives every statistic a value first, so that none is left out of the list of deeds. The calls
  // below then give some of them larger ones.
  for (const auto& member : engine::enumTable<Statistics::StatisticTypes>().members)
    Statistics::UpdateValue_All(Statistics::StatisticTypes(member.value), 1, false);
  Statistics::UpdateValue_All(Statistics::StatisticTypes::timeInGame, 754, false);
  Statistics::UpdateValue_All(Statistics::StatisticTypes::killedCreatures, 1520, false);
  // The two kinds add up to the total above: 1508 + 12 = 1520.
  Statistics::UpdateValue_All(Statistics::StatisticTypesChilds::killed_normal, 1508, false);
  Statistics::UpdateValue_All(Statistics::StatisticTypesChilds::killed_bosses, 12, false);
  Statistics::UpdateValue_All(Statistics::StatisticTypes::maxFloor, 19, false);

  engine::scenes::load("characters");
  Prefs::SetInt("bld_tavern", 3);
  game.run(2);
  Visitor mouse(Visitor::With::Mouse);
  // Uses the controls in order, waits once and takes the picture. An empty list takes the screen
  // as it is. What one call opens stays open for the next, so the order of the calls matters.
  const auto show = [&](const char* picture, std::initializer_list<std::string> controls) {
    for (const std::string& control : controls) mouse.use(control);
    game.run(0.3);
    take(picture);
  };
  show("hero screen", {});
  show("hero screen with values", {"valuesTab"});
  show("hero screen with deeds", {"deedsTab", "killedCreatures"});
  show("hero screen with a skill", {"skill2"});
  show("hero screen of an archer", {"ArcherButton", "descriptionTab"});

  // Takes back the levels of the other five classes and sets the warrior's to 1 before the screen
  // is loaded again.
  for (const char* building : {"bld_arch", "bld_wzrd", "bld_hunt", "bld_bers", "bld_necr"})
    Prefs::SetInt(building, 0);
  Prefs::SetInt("curChar", 0);
  Prefs::SetInt("bld_war", 1);
  Prefs::SetInt("bld_tavern", 0);
  engine::scenes::load("characters");
  game.run(2);
  Visitor pad(Visitor::With::Gamepad);
  pad.reach("strength");
  game.run(0.3);
  take("hero screen with a gamepad");
  pad.use("skill5");
  pad.use("secondPlayer");
  game.run(0.3);
  take("hero screen for two");
}

// Takes the shop first, for a hero who is not on a run, then stores a run for hero 0 and shows his
// gear and perks.
TEST_F(Pictures, ofTheShopsOnTheHeroScreen) {
  Prefs::SetInt("resetSkillPoints_137", 1);
  Prefs::SetInt("lang", 4);  // German has the longest words
  Prefs::SetInt("gems", 300);
  for (const char* building : {"bld_war", "bld_blacksmith", "bld_arts", "bld_animals"})
    Prefs::SetInt(building, 3);
  for (const char* found : {"gladius", "ragePotion", "fireBottle", "pendant"})
    Prefs::SetInt(found, 1);
  Prefs::SetInt("rustySword", 103);
  Prefs::SetInt("healthPotion", 5);
  Prefs::SetInt("necklace", 2);
  // Loads the scene anew, so that the screen is built from the values stored just before.
  const auto enter = [&] {
    engine::scenes::load("characters");
    game.run(1.5);
  };
  Visitor mouse(Visitor::With::Mouse);
  // Unlike in the test above, time passes after every control, since a control may be on a page
  // that the one before it has just opened.
  const auto show = [&](const char* picture, std::initializer_list<std::string> controls) {
    for (const std::string& control : controls) {
      mouse.use(control);
      game.run(0.5);
    }
    take(picture);
  };
  enter();
  show("shop of gear", {"gearTab", "wornWeapon"});
  show("shop of potions", {"itemsTab", "openShop"});
  // Relies on the shop still being open from the call before.
  show("shop of scrolls", {"uniquePage"});
  show("shop that asks", {errands::wareOf("xpScroll")});
  // Describes a hero in the middle of a run: two worn items with their qualities, three perks and
  // the levels of his skills. It must be stored before enter, and after the shop pictures, which
  // show a hero without a run.
  Prefs::SetString("NeedLoading_ReturnToTheFortress_0",
                   R"({"head":{"path":"Items/Heads/barbute","quality":2},
                       "ring1":{"path":"Items/Rings/plainRing","quality":1},
                       "passiveSkillsList":[1,2,3],"skillsLvlsList":[0,2,4]})");
  enter();
  show("gear of a hero on a run", {"gearTab", "wornHead"});
  show("perk of a hero on a run", {"perksTab", "perk2"});
}
