/*
 * Pictures two treasury gates in the catacombs and then six treasury scenes. Each part starts with
 * enter, which loads a scene and makes its hero immortal; the other helpers need that hero and the
 * named things of the scene. The helpers place the hero beside a thing instead of walking him
 * there, then either take a picture or press Use. The pictures of a scene build on each other,
 * since a pulled lever stays pulled until the next enter.
 */
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/play/player/hands.h"

class TreasuryPictures : public Pictures {
 protected:
  Hands hands;

  // Preferences are set before the load. Immortality comes after it, because it belongs to the
  // hero of the loaded scene and must be given again in each one.
  void enter(const char* scene) {
    SettingsManager::StaticResetAllSettings();
    FileBasedPrefs::SetInt("helloWorld", 1);
    engine::scenes::load(scene);
    game.run(5);
    GameManager::localHero()->Immortal = true;
  }
  void standAt(const std::string& thing, engine::Vec2 beside) {
    const engine::Vec2 place = engine::findByName(thing)->position();
    GameManager::localHero()->object().position(place + beside);
  }
  // The default offset puts the hero one unit below the thing in y. Other offsets move him, and so
  // the view, to where more of the place is seen.
  void look(const std::string& name, const std::string& thing, engine::Vec2 beside = {0, -1}) {
    standAt(thing, beside);
    game.run(1.5);
    take(name);
  }
  // The key is held for 0.1 s between tap and endTaps. The time in then passes after the release
  // and decides which moment of the outcome a following take shows.
  void use(const std::string& thing, float then = 0.1f) {
    standAt(thing, {0, -0.7f});
    game.run(0.3);
    hands.tap(Hands::Deed::Use);
    game.run(0.1);
    hands.endTaps();
    game.run(then);
  }
};

TEST_F(TreasuryPictures, all) {
  enter("floor_catacombs");
  const engine::Vec2 here = GameManager::localHero()->object().position();
  for (const char* gate : {"Gates_u_Treasury", "Gates_u_Treasury_Spent"}) {
    // Nothing has been taken yet, so the first gate gets -1.4 and the second 1.4: they stand 2.8
    // apart with the hero between them.
    const float side = taken.empty() && std::string(gate) == "Gates_u_Treasury" ? -1.4f : 1.4f;
    engine::spawn(engine::resources::find<engine::SceneObject>(gate),
                  {here + engine::Vec2{side, 0.6f}});
  }
  game.run(0.5);
  take("treasury gate");
  enter("_treasury1");
  take("treasury 1");
  look("treasury 1 vaults", "leverGold", {1.6f, 0});
  use("leverGold", 0.9f);
  take("treasury 1 chosen");
  enter("_treasury3");
  take("treasury 3");
  look("treasury 3 vaults", "doorIron");
  look("treasury 3 closet", "closet", {2, 1.6f});
  enter("_treasury4");
  take("treasury 4");
  use("crystal2", 0.6f);
  take("treasury 4 first crystal");
  enter("_treasury5");
  take("treasury 5");
  look("treasury 5 idol", "idolLeft", {1, 0});
  enter("_treasury6");
  take("treasury 6");
  look("treasury 6 vault", "doorLeft");
  look("treasury 6 wing", "leverLeft", {3.6f, 0});
  look("treasury 6 cloud", "leverRight", {-5.5f, 0});
  enter("_treasury7");
  take("treasury 7");
  look("treasury 7 cell", "portal b");
}
