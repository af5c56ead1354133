// Takes pictures of the forge and its two dialogs, on three screens and in three languages.
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/assets/resources.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/ui/forge/forge_work.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/visitor.h"

namespace {

// Returns a copy, so that raising its quality or removing its effects leaves the resource as it
// was.
engine::Ref<SO_Item> make(const char* name) {
  return Character::ItemCopy(engine::resources::find<SO_Item>(name));
}

// Runs one whole game for one screen, language and device. The forge is opened once, and lay then
// changes what is in it from picture to picture.
void walkThroughForge(engine::Int2 size, int language, Visitor::With device) {
  engine::Game game{{.content = "content",
                     .baked = "baked",
                     .width = size.x,
                     .height = size.y,
                     .headless = true,
                     .pictures = true,
                     .seed = 2}};
  game.draws = false;
  SettingsManager::StaticResetAllSettings();
  for (const char* key : {"bld_campForge", "bld_campForgeAlchemist", "bld_campForgeEnchanter"})
    FileBasedPrefs::SetInt(key, 4);
  FileBasedPrefs::SetInt("lang", language);
  const Visitor player(device);
  engine::scenes::load("_shop");
  game.run(2);
  // Runs 0.6 seconds without drawing, so that the window can settle, then draws and saves. The
  // name holds only the width, so the screens need different widths.
  const auto look = [&](const std::string& name) {
    game.run(0.6);
    game.draws = true;
    game.frame();
    game.frame();
    game.draws = false;
    game.screenshot("pictures/forge " + std::to_string(size.x) + " " + name + ".png");
  };
  GameManager::Instance->AddMoney(12000, false, true, false);
  const auto screen = CraftingForgeUI::Instance;
  // Fills both places directly instead of picking items by hand. UpdateStats must follow, because
  // plain assignments don't refresh the window. An empty reference leaves a place empty.
  const auto lay = [&](const engine::Ref<SO_Item>& first, const engine::Ref<SO_Item>& second) {
    screen->selectedItem_1 = first;
    screen->selectedItem_2 = second;
    screen->UpdateStats();
  };
  screen->Show(0);
  look("empty");

  const auto mace = engine::as<SO_ItemEquip>(make("mace"));
  mace->ChangeQuality(Qualities(2), true, true);
  lay(mace, make("silver"));
  look("upgrade");
  lay(mace, make("ruby"));
  look("setting a gem");
  lay(mace, {});
  look("effects to remove");
  // Calling back() needs at least one effect on the mace, whose quality was raised above.
  screen->TryRemoveEffect(forge::ownEffects(mace).back());
  look("removing an effect");
  screen->RemoveEffect_Hide();
  for (const auto& effect : screen->allEffects) screen->EffectState_Set(effect, true);
  // Merging takes two items, so each place gets a copy of its own.
  lay(make("topaz"), make("topaz"));
  look("merging gems");
  // Lowers the enchanter from 4 to 2 without loading the scene again. Laying the gems once more
  // calls UpdateStats with the new level in place.
  FileBasedPrefs::SetInt("bld_campForgeEnchanter", 2);
  lay(make("topaz"), make("topaz"));
  look("merging gems without the enchanter");

  for (int i = 0; i < 5; ++i)
    GameManager::localHero()->AddItem(make("healthPotion"), {}, false, false);
  screen->CombinePotionWarning_Show();
  look("combining potions");
  screen->CombinePotionWarning_Hide();

  lay(make("broadSword"), make("silver"));
  look("unknown recipe");
  // The look that follows runs only 0.6 seconds, so it still catches the work going on. Another 3
  // seconds bring the result.
  screen->Btn_CreateNewItem(true);
  look("at work");
  game.run(3);
  look("new recipe");
  const auto gem = make("ruby");
  // Empties the inventory, potions included, so that the ruby is the only item to pick from.
  GameManager::localHero()->inventory.clear();
  GameManager::localHero()->AddItem(gem, {}, false, false);
  screen->SelectForgeItem(false);
  look("picking a gem");
}

}  // namespace

// Makes the folder before the first screenshot, then plays the same steps with three devices.
TEST(PicturesOfForge, onEveryScreen) {
  std::filesystem::create_directory("pictures");
  walkThroughForge({1280, 720}, 0, Visitor::With::Mouse);
  walkThroughForge({1024, 768}, 4, Visitor::With::Gamepad);
  walkThroughForge({2340, 1080}, 4, Visitor::With::Touch);
}
