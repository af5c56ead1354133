// Takes pictures of the companions' bar and windows, on three screens and in three languages.
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/assets/resources.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/camp/people/pet_skills.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/shrines.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/companion.h"
#include "game/ui/companions/companion_bar.h"
#include "game/ui/companions/companion_choice.h"
#include "game/ui/companions/companion_panel.h"
#include "game/ui/companions/companion_upgrade.h"
#include "game/ui/companions/pet_ui_controller.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/visitor.h"

using engine::Ref;
using Prefs = FileBasedPrefs;

namespace {

// Spawns the page under the menu canvas and returns its Window component. It needs
// GameManager::Instance, so a scene must have been loaded first.
template <class Window>
Ref<Window> open(const char* page) {
  return engine::spawn(engine::resources::find<engine::SceneObject>(page),
                       GameManager::Instance->canvas_menu)
      ->get<Window>();
}

// Runs one whole game for one screen, language and device. The game is a local object, so it ends
// with the function and the next call starts another. The camp windows come first, in "_shop",
// then the bar in its own scene.
void walkThroughCompanions(engine::Int2 size, int language, Visitor::With device) {
  engine::Game game{{.content = "content",
                     .baked = "baked",
                     .width = size.x,
                     .height = size.y,
                     .headless = true,
                     .pictures = true,
                     .seed = 2}};
  // Frames are left undrawn except in look, which switches drawing on just for the picture.
  game.draws = false;
  SettingsManager::StaticResetAllSettings();
  // These values follow the reset, so it can't undo them, and precede the first scene, so they are
  // in place when it loads.
  for (const auto& [key, value] : std::map<std::string, int>{{"bld_petTrapper", 1},
                                                             {"bld_petSkills", 2},
                                                             {"bld_animals", 5},
                                                             {"dog0", 1},
                                                             {"lynx0", -1},
                                                             {"golem0", -1},
                                                             {"arma0", -1},
                                                             {"dog0_hp", 12},
                                                             {"dog0_dmg", 9},
                                                             {"curPoints0", 60},
                                                             {"gems", 3000},
                                                             {keys::RTB_state, 3},
                                                             {"lang", language}})
    Prefs::SetInt(key, value);
  Prefs::SetString("pet0", "dog0");
  Visitor player(device);
  // Lets 0.6 seconds pass so that a window can finish opening, then draws and saves, for example,
  // "pictures/companions 1280 bar.png". Only the width is in the name, so two screens of equal
  // width would overwrite each other's pictures.
  const auto look = [&](const std::string& name) {
    game.run(0.6);
    game.draws = true;
    game.frame();
    game.frame();
    game.draws = false;
    game.screenshot("pictures/companions " + std::to_string(size.x) + " " + name + ".png");
  };

  engine::scenes::load("_shop");
  game.run(2);
  const auto hero = GameManager::localHero();
  const auto camp = open<PetUpgradeInCamp>("ui/companions/camp");
  camp->Initialize(hero, {});
  look("camp");
  camp->petUI->Btn_PetSkillShop(1);
  look("skills");
  player.use("SkillSlot_0");
  look("one skill");
  // Goes back twice, from the single skill to the skills and from there to the camp window, which
  // the next call needs.
  player.back();
  player.back();
  camp->Btn_ShowPetsList();
  look("choice");
  player.back();
  player.back();
  game.run(1);
  // The sacrifice window is initialized with a statue's component, so a statue is spawned here for
  // it.
  const auto statue = engine::spawn(
      engine::resources::find<engine::SceneObject>("Usables/SacrificeStatue"), {{9, -9}});
  open<SacrificeCompanionUI>("ui/companions/sacrifice")
      ->Initialize(hero, statue->get<UO_SacrificeCompanion>());
  look("sacrifice");

  engine::scenes::load("sandbox_companions");
  game.run(1);
  // Time goes on while the pictures are taken, and the hero must live through all of them.
  GameManager::localHero()->Immortal = true;
  // Taken only after the second load, because it belongs to the current GameManager. The scene
  // must provide at least one companion, as pets[0] is read without a check.
  PetUI_container& bar = *GameManager::Instance->PetUI;
  look("bar");
  bar.ShowPetBehaviourSettings(engine::as<MobPet>(bar.pets[0]->creature));
  look("orders for one");
  bar.ShowGroupBehaviours();
  look("orders for all");
}

}  // namespace

// The folder must exist before the first screenshot, and it is no error if it already does. Each
// screen is paired with another device and language.
TEST(PicturesOfCompanions, onEveryScreen) {
  std::filesystem::create_directory("pictures");
  walkThroughCompanions({1280, 720}, 0, Visitor::With::Mouse);
  walkThroughCompanions({1024, 768}, 4, Visitor::With::Gamepad);
  walkThroughCompanions({2340, 1080}, 1, Visitor::With::Touch);
}
