// Takes pictures of the camp and of trading there.
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/trader.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/item.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/long/pictures/pictures.h"
#include "tests/visitor.h"

TEST_F(Pictures, ofTheCampAndItsTraders) {
  SettingsManager::StaticResetAllSettings();
  // These values are written before _shop is loaded, so the scene starts with them already in
  // place.
  FileBasedPrefs::SetInt(keys::bld_trader, 4);
  FileBasedPrefs::SetInt(keys::bld_shopUnlocks, 2);
  FileBasedPrefs::SetInt(keys::gems, 300);
  for (const char* key : {"metTrader", "metStrangeMerchant"}) FileBasedPrefs::SetInt(key, 1);
  engine::scenes::load("_shop");
  game.run(4);
  take("camp");

  // The goods go into the bag before the first visit, with two gladius and two bread entries added
  // by separate calls. The cells pressed below depend on what lies in the bag, so a change to this
  // list can move them.
  for (const char* name : {"gladius", "gladius", "broadSword", "bread", "bread", "silver"})
    GameManager::localHero()->AddItem(engine::resources::find<SO_Item>(name), {}, false, false);
  Visitor mouse(Visitor::With::Mouse);
  // Uses the controls in order and takes one picture at the end, so only the state after the last
  // control is seen.
  const auto show = [&](const char* picture, std::initializer_list<const char*> controls) {
    for (const char* control : controls) mouse.use(control);
    take(picture);
  };
  // Calls OnUse on the person's shop directly, so the hero need not walk there. The 0.4 s let the
  // window appear.
  const auto visit = [&](const char* person) {
    engine::findByName(person)->getInChildren<UO_Shop>()->OnUse();
    game.run(0.4);
  };
  visit("_Trader");
  show("trader buys", {"cell2", "butSell", "cell0"});
  show("quick sale", {"but_quickSell", "sale1"});
  show("trader sells", {"keepAll", "tradeTab", "cell0"});
  mouse.use("closeBag");
  visit("NPC_StrangeMerchant");
  show("unknown goods", {"tradeTab", "cell0"});
  mouse.use("butSell");
  // The sale needs these 7 s before its result can be pictured.
  game.run(7);
  take("unknown goods revealed");
}
