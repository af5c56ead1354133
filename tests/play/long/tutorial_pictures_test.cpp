/*
 * Lets a pupil go through the lessons of the fortress, the heroes, the arsenal and the map, and
 * takes a numbered picture at each look.
 */
#include "engine/scene/scene.h"
#include "game/foundation/keys/tutorials.h"
#include "tests/play/long/pictures.h"
#include "tests/pupil.h"
#include "tests/start.h"

// Each thing that the tutorials ask for, as a new player sees it.
TEST_F(Pictures, ofTheTutorials) {
  Pupil pupil(Visitor::With::Mouse);
  const auto learn = [&](const char* scene, const std::string& lesson) {
    int step = 0;
    // Refers to the local step, so the numbers start at 1 in each lesson, and each lesson must set
    // its own function before the pupil learns.
    pupil.look = [&] {
      game.run(1.5);
      take("tutorial, " + lesson + " " + std::to_string(++step));
    };
    engine::scenes::load(scene);
    arrivesAt(scene);
    if (Visitor::find("startTutorial")) Visitor(Visitor::With::Mouse).use("startTutorial");
    pupil.learn();
  };
  for (const char* key : {"bld_base", "bld_war", "bld_arch"}) FileBasedPrefs::SetInt(key, 1);
  learn("Base", "fortress");
  learn("characters", "heroes");
  for (const char* key : {"bld_blacksmith", keys::tut_arsenal}) FileBasedPrefs::SetInt(key, 1);
  learn("characters", "arsenal");
  FileBasedPrefs::SetInt("catacombsBoss", 1);
  learn("world", "map");
}
