// The forge and its two dialogs.
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/ui/forge/forge_work.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/long/pictures.h"

TEST_F(Pictures, ofTheForge) {
  SettingsManager::StaticResetAllSettings();
  // The buildings are stored before the camp is loaded, so that it starts with them.
  for (const char* key : {"bld_campForge", "bld_campForgeAlchemist", "bld_campForgeEnchanter"})
    FileBasedPrefs::SetInt(key, 4);
  engine::scenes::load("_shop");
  game.run(2);
  const auto make = [](const char* name) {
    return Character::ItemCopy(engine::resources::find<SO_Item>(name));
  };
  // Waits 0.6 seconds before each picture, so that the screen can catch up with the last change.
  const auto look = [&](const char* picture) {
    game.run(0.6);
    take(picture);
  };
  GameManager::Instance->AddMoney(12000, false, true, false);
  const auto screen = CraftingForgeUI::Instance;
  screen->Show(0);
  look("forge");

  const auto mace = engine::as<SO_ItemEquip>(make("mace"));
  mace->ChangeQuality(Qualities(2), true, true);
  screen->selectedItem_1 = mace;
  screen->selectedItem_2 = make("silver");
  // The two slots were filled directly, without a click, so the screen must be told to update.
  screen->UpdateStats();
  look("forge with an upgrade");
  // Calling back() requires that the mace has at least one effect of its own.
  screen->TryRemoveEffect(forge::ownEffects(mace).back());
  look("forge removing an effect");
  // Each dialog is hidden again, or it would still cover the forge in the next picture.
  screen->RemoveEffect_Hide();

  for (int i = 0; i < 5; ++i)
    GameManager::localHero()->AddItem(make("healthPotion"), {}, false, false);
  screen->CombinePotionWarning_Show();
  look("forge combining potions");
  screen->CombinePotionWarning_Hide();

  // Only the first slot changes; the silver from the upgrade stays in the second one.
  screen->selectedItem_1 = make("broadSword");
  screen->UpdateStats();
  screen->Btn_CreateNewItem(true);
  look("forge at work on an unknown recipe");
}
