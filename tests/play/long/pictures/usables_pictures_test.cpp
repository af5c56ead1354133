/*
 * Pictures things that a hero can use, in the sandbox, the camp and a dungeon. Both tests put the
 * hero at fixed coordinates, wait until the thing can be offered, and press Use for a tenth of a
 * second. The coordinates belong to the layout of the scenes, so an object moved there needs a new
 * place here. The order of uses matters too, because opened doors and struck things stay as they
 * are for later pictures.
 */
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/play/player/hands.h"

TEST_F(Pictures, ofDoorsAndAltars) {
  SettingsManager::StaticResetAllSettings();
  FileBasedPrefs::SetInt("helloWorld", 1);
  engine::scenes::load("sandbox_usables");
  game.run(5);
  const auto hero = GameManager::localHero();
  hero->Immortal = true;
  Hands hands;
  // The hero is fetched once outside, which is enough because this test stays in one scene.
  const auto useAt = [&](engine::Vec2 place) {
    hero->object().position(place);
    game.run(0.3);
    hands.tap(Hands::Deed::Use);
    game.run(0.1);
    hands.endTaps();
  };

  useAt({11.2f, -4});
  useAt({3, -2.9f});
  useAt({1.2f, -4.3f});
  // The hero must carry the torch before the next use, which is the one that needs it.
  hero->AddEffect(engine::resources::find<Buff>("Effects/Usables/CarriedTorch"));
  useAt({7, -2.9f});
  useAt({6.2f, -6.2f});
  take("open doors, a torch and a blessing");

  useAt({2.6f, -4.2f});
  game.run(1);
  take("cursed altar");
  // Monsters are killed once a second for 14 s, so those that appear after one round fall in the
  // next.
  for (int second = 0; second < 14; ++second) {
    for (const auto& mob : engine::findAll<Mob>()) mob->Debug_Kill();
    game.run(1);
  }
  take("cleansed altar");
}

TEST_F(Pictures, ofThingsToLookAtAndToStroke) {
  SettingsManager::StaticResetAllSettings();
  FileBasedPrefs::SetInt("helloWorld", 1);
  Hands hands;
  // The hero is looked up at each use, because this test loads three scenes and each has its own.
  // The time in then chooses the moment to show.
  const auto useAt = [&](engine::Vec2 place, float then) {
    GameManager::localHero()->object().position(place);
    game.run(0.3);
    hands.tap(Hands::Deed::Use);
    game.run(0.1);
    hands.endTaps();
    game.run(then);
  };
  engine::scenes::load("sandbox_usables");
  game.run(5);
  GameManager::localHero()->Immortal = true;
  GameManager::localHero()->object().position({1.3f, -5});
  game.run(0.3);
  take("gong offered");
  useAt({1.4f, -5.1f}, 0.1);
  take("gong struck");
  useAt({7.4f, -6}, 0.1);
  take("cage opened");
  useAt({1.4f, -3}, 0.6);
  take("painting by day");
  // The help opened by the first painting is closed before the hero turns to the next one.
  GameManager::Instance->HelpClose();
  game.run(0.5);
  useAt({12.7f, -5}, 0.6);
  take("painting by night");

  engine::scenes::load("_shop");
  game.run(5);
  useAt({10.4f, -8.3f}, 1.3);
  take("dog of the camp");

  engine::scenes::load("floor_catacombs");
  game.run(5);
  const engine::Vec2 here = GameManager::localHero()->object().position();
  // The table is put where the hero stands, so the use needs only a small step aside and no
  // knowledge of the generated floor.
  engine::spawn(engine::resources::find<engine::SceneObject>("Usables/MapTable"), {here});
  useAt(here + engine::Vec2{0.3f, 0}, 1);
  take("map on a table");
}
