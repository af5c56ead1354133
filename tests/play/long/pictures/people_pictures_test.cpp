// Takes pictures of the growing camp, and of both views of a dialogue.
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "game/camp/people/dialogue_graph.h"
#include "game/camp/people/dialogue_view.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/long/pictures/pictures.h"

TEST_F(Pictures, ofTheCampsPeople) {
  SettingsManager::StaticResetAllSettings();
  // Moves the hero at once and then lets two seconds pass, so that a picture taken right after it
  // shows a scene that has settled around the new place.
  const auto standAt = [&](engine::Vec2 place) {
    GameManager::localHero()->object().position(place);
    game.run(2);
  };
  engine::scenes::load("_shop");
  game.run(3);
  standAt({7, -7.4f});
  take("camp without buildings");
  for (const char* key : {"bld_trader", "bld_campLevel", "bld_campForge", "bld_campForgeAlchemist",
                          "bld_campForgeEnchanter", "bld_petTrapper", "bld_petSkills",
                          "mysticInCamp", "catacombsEndless"})
    FileBasedPrefs::SetInt(key, 4);
  // The camp is loaded a second time because the prefs changed after the first load. The hero's
  // place from before is lost with it, so standAt follows again.
  engine::scenes::load("_shop");
  game.run(3);
  standAt({6, -7.4f});
  take("camp with its forge");
  standAt({14.5f, -8.6f});
  take("camp with its chests");

  standAt({13, -6.3f});
  // Uses the trader's dialogue object directly, so no key press is needed and the hero's exact
  // place matters only for the picture.
  engine::findByName("_Trader")->get<NPC>()->UO_Dialogue->OnUse();
  game.run(4);
  take("speech box");
  // Takes the hero away from the trader before the other view of a dialogue is opened.
  standAt({11, -9});

  const auto view =
      engine::spawn(engine::resources::find<engine::SceneObject>("ui/talk/dialogue_view"))
          ->get<VisualNovel_DialogueSystem>();
  view->ShowDialogue(engine::resources::find<DialogueGraph>("Fortress_Welcome"));
  // Each round waits, takes the picture and only then presses the key, which leads to what the
  // next name describes. The three names therefore follow the order of the dialogue graph.
  for (const char* picture : {"dialogue", "dialogue with a second speaker", "dialogue's answers"}) {
    game.run(4);
    take(picture);
    view->OnPressKey();
  }
}
