// Takes pictures of the camp at each stage of its buildings, and of the windows there.
#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/trader.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/ui/inventory/chest.h"
#include "game/ui/inventory/chest_slot.h"
#include "game/ui/kit/window.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/play/runs/resumed.h"

TEST_F(Pictures, ofTheCampAsItGrows) {
  SettingsManager::StaticResetAllSettings();
  // Puts all these buildings on the same level and loads the camp afterwards, so that it is set up
  // from the new values.
  const auto visit = [&](int level) {
    for (const char* key :
         {"bld_trader", "bld_campLevel", "bld_campForge", "bld_campForgeAlchemist",
          "bld_campForgeEnchanter", "bld_petTrapper", "bld_petSkills"})
      FileBasedPrefs::SetInt(key, level);
    // Off at levels 0 to 2 and on at 3 and 4.
    FileBasedPrefs::SetInt("waterDung", level > 2);
    FileBasedPrefs::SetInt("mercenary_mercenaryWarrior", 4);
    engine::scenes::load("_shop");
    game.run(3);
  };
  // The view is chosen by moving the hero. The game then runs on for a bit, so that the picture
  // doesn't catch the jump.
  const auto standAt = [&](engine::Vec2 place) {
    GameManager::localHero()->object().position(place);
    game.run(2);
  };
  for (const int level : {0, 1, 2, 3, 4}) {
    visit(level);
    standAt({11, -8});
    take("camp " + std::to_string(level));
    standAt({5.4f, -7.4f});
    take("camp " + std::to_string(level) + " west");
  }
  // The camp still has level 4, the last one of the loop.
  standAt({16, -8});
  take("camp 4 east");

  engine::findFirst<UO_CrystalShop>()->object().get<UsableObject>()->OnUse();
  game.run(1);
  take("exchange");
  GameManager::Instance->CrystalShop()->get<QDUI_Controller>()->Hide();
  game.run(1);

  const char* things[] = {"mace", "bread", "fireRing", "ruby", "chainMail"};
  for (int i = 0; i < 5; ++i) {
    // The index sets both the quality and the place in the chest: chainMail, the last, gets
    // Qualities(4) and place 4. Things that aren't equipment skip the change of quality but are
    // stored all the same.
    const auto item = resumed::make(things[i]);
    if (const auto gear = engine::as<SO_ItemEquip>(item))
      gear->ChangeQuality(Qualities(i), true, true);
    ChestItemSlot::SaveItem(item, i, "");
  }
  GameManager& run = *GameManager::Instance;
  // The language is switched while no window is open, so each one is opened with the new texts.
  // Both windows are closed again before the next language has its turn.
  for (const char* language : {"en", "de"}) {
    engine::texts::language(language);
    run.ShowChestScreen("", 0);
    game.run(1);
    take(std::string("chest ") + language);
    ChestContainer::Instance->ShowBuySlotWarning();
    game.run(1);
    take(std::string("chest's next place ") + language);
    ChestContainer::Instance->HideChest();
    game.run(1);
    // The hiring screen needs a creature to offer, so one is placed near the hero, three units
    // west of where he was put last.
    const auto sellsword =
        engine::spawn(engine::resources::find<engine::SceneObject>("Mobs/Mercenary_Warrior"),
                      {engine::Vec2{13, -8}});
    game.run(1);
    run.SelectHiringPet(sellsword->get<Creature>());
    game.run(1);
    take(std::string("hiring ") + language);
    // The screen is closed first, as it was opened for the sellsword who is destroyed next.
    // Without that, the second language would also start with two of them.
    run.ShowHiringScreen(false);
    engine::destroy(sellsword);
    game.run(1);
  }
}
