#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/trader.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/player/player.h"
#include "tests/play/player/witness.h"

TEST(Camp, aVeteranWearsHisBestFindSellsTheRestBuysPotionsAndGoesOn) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  SettingsManager::StaticResetAllSettings();
  FileBasedPrefs::SetInt(keys::bld_trader, 4);
  Player player;
  Witness witness;
  engine::scenes::load("_shop");
  game.run(1.5);
  const auto hero = player.hero();
  const auto trader =
      engine::findByName("_Trader")->getInChildren<UO_Shop>(engine::SceneObject::Inactive::Include);
  trader->SetInventory({"Items/Heads/hood", "Items/Potions/healthPotion:3"});
  for (const char* name : {"rustySword", "gladius", "warAxe", "huntBow", "silver"})
    hero->AddItem(engine::resources::find<SO_Item>(name), {}, false, false);

  for (int frame = 0; frame < 1800 && player.doing() != "going down"; ++frame) {
    player.play();
    game.frame();
    witness.look(player);
  }
  EXPECT_EQ(witness.faults, std::vector<std::string>{});
  EXPECT_EQ(player.doing(), "going down");
  EXPECT_EQ(hero->Weapon->Name, "warAxe");
  EXPECT_EQ(trader->GetInventory(), std::vector<std::string>{"Items/Heads/hood"});
  // 65 % of 100, 280 and 480, all of 150; three potions at twice 60.
  EXPECT_EQ(GameManager::Instance->curMoney + GameManager::Instance->moneyMod,
            65 + 182 + 312 + 150 - 360);
}
