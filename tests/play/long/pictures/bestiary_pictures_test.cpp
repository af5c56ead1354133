/*
 * Stores made-up progress and kills, then opens the bestiary from the fortress, from the map of
 * the world and from the hero's bag, taking pictures of its pages on the way. The preferences are
 * written before the fortress is loaded, so that the game finds them there. After a page is opened
 * or changed, the game runs for a while before the picture is taken.
 */
#include "engine/scene/scene.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/creature_details.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/monsters/mob.h"
#include "game/ui/pages/bestiary_list.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/start.h"
#include "tests/visitor.h"

TEST_F(Pictures, ofTheBestiary) {
  using Prefs = FileBasedPrefs;
  // The first entry names std::pair, which fixes the type for the bare braces after it.
  for (const auto& [key, value] : {std::pair{"bld_base", 1},
                                   {"bld_bestiary", 5},
                                   {"catacombs", 1},
                                   {"catacombsEndless", 12},
                                   {"prison", 1},
                                   {"maxRaids", 9}})
    Prefs::SetInt(key, value);
  // Kills are stored per creature, under the prefix followed by its id. They range from 3 for the
  // ghost to 1234 for the rat, so the pages have small and large numbers to show.
  for (const auto& [id, kills] : {std::pair{"rat", 1234},
                                  {"skeleton", 260},
                                  {"goblinSwordsman", 77},
                                  {"spider1", 12},
                                  {"slime", 420},
                                  {"goblinWizard1", 205},
                                  {"ghost", 3},
                                  {"troll", 51},
                                  {"bossSlime", 4}})
    Prefs::SetInt(keys::besty_count_ + std::string(id), kills);
  // Gives keys such as besty_upper_big_goblinSwordsman. The same creature is opened tab by tab
  // below, so it gets more data than the others.
  for (const char* affix : {"big", "mad", "cursed"})
    Prefs::SetInt("besty_upper_" + std::string(affix) + "_goblinSwordsman", 3);
  Prefs::SetInt("besty_max_goblinSwordsman", 31);
  Prefs::SetInt("besty_rankReward_rat", 5);
  // The prey screen below is opened for a hunter, with a maximum of two and the rat already stored
  // as prey.
  Prefs::SetInt(keys::curChar, int(CharacterClasses::HUNTER));
  Prefs::SetInt(keys::hunterPreyMax, 2);
  Prefs::SetString("besty_prey_0", "rat");

  skipLessons();
  engine::scenes::load("Base");
  arrivesAt("Base");
  game.run(1);
  Visitor visitor(Visitor::With::Mouse);
  visitor.back();  // closes the daily quests
  game.run(1);
  take("fortress with a library");
  visitor.use("bestiaryButton");
  game.run(1);
  take("bestiary");
  const auto list = BasicListAdapterBestiary::Instance;
  // Selects a creature by its id, because its index depends on how the list is sorted. An id that
  // isn't in the list leaves the selection as it was and reports nothing, so the picture would
  // show the creature chosen before.
  const auto show = [&](const char* id) {
    for (int i = 0; i < int(list->SortedMobs.size()); ++i)
      if (list->SortedMobs[std::size_t(i)]->creatureID == id) return list->CreatureSelect(i);
  };
  show("skeleton");
  game.run(1);
  take("bestiary, skeleton");
  show("goblinSwordsman");
  for (const char* tab : {"locationsTab", "upgradesTab", "skillsTab", "dropTab"}) {
    visitor.use(tab);
    game.run(0.5);
    take(std::string("bestiary, ") + tab);
  }
  show("rat");
  visitor.use("skillsTab");
  game.run(0.5);
  take("bestiary, rat");
  visitor.use("descriptionTab");
  // Calls the button's handler directly, on the page of the rat that was selected above.
  BestiaryDetailsManager::Instance->Btn_ShowPreyScreen();
  game.run(1);
  take("bestiary, prey");
  visitor.back();
  game.run(1);
  visitor.use("choosePlaces");
  game.run(1);
  take("bestiary, places");
  visitor.back();
  visitor.use("bossesTab");
  game.run(1);
  take("bestiary, bosses");
  engine::scenes::load("world");
  arrivesAt("world");
  game.run(1);
  visitor.use("bestiaryButton1");
  game.run(1);
  take("bestiary on the map");
  engine::scenes::load("floor_catacombs");
  arrivesAt("floor_catacombs");
  game.run(1);
  GameManager::Instance->ShowInventory(true, 0, false);
  game.run(1);
  visitor.use("bestiaryTab");
  game.run(1);
  take("bestiary in the bag");
}
