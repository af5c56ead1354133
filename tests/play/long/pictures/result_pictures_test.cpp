// Takes pictures of the end of a run.
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/objects/dead_body.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/statistics.h"
#include "game/items/equipment.h"
#include "game/items/item.h"
#include "game/monsters/mob.h"
#include "game/ui/result/death_screen.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/long/pictures/pictures.h"

using engine::Ref;
using Statistics = CharacterStatisticDatabase;

namespace {

// Sets values for every line of the result.
Ref<Character> arrive(engine::Game& game) {
  SettingsManager::StaticResetAllSettings();
  // These prefs go in before the floor is loaded, while the hero's own counts below have to wait
  // until the load has made a hero to hold them.
  for (const char* key : {"helloWorld", "Endless"}) FileBasedPrefs::SetInt(key, 1);
  for (const char* key : {"realDeep", "maxRaids"}) FileBasedPrefs::SetInt(key, 4);
  engine::scenes::load("floor_catacombs");
  game.run(4);
  const auto hero = GameManager::localHero();
  hero->killedMobs_normal = 87;
  hero->killedMobs_elite = 3;
  hero->get<PlayerController>()->clearedFloors = 4;
  hero->get<PlayerController>()->AddScore(48210);
  using enum Statistics::StatisticTypes;
  // Only the first entry spells out std::pair. The loop takes the element type from it, and the
  // entries in plain braces are converted to that type.
  for (const auto& [type, amount] : {std::pair{skillPoints, 3}, {coins, 1284}, {gems, 7}})
    Statistics::AddValue_All(type, amount, false);
  return hero;
}

}  // namespace

TEST_F(Pictures, ofADeath) {
  const auto hero = arrive(game);
  // The pause menu is photographed first and closed with Continue, so that the game runs on for
  // the death.
  GameManager::Instance->ShowPauseMenu(true);
  game.run(0.5);
  take("pause with its four buttons");
  GameManager::Instance->Continue();
  // Below the 87 normal kills that arrive gave the hero, which leaves a difference of 7 between
  // the two numbers.
  FileBasedPrefs::SetInt("raidBaseline_0_killed_normal", 80);
  FileBasedPrefs::SetString("DeadCharacterData_0",
                            R"({"location": 1, "floor": 2, "equipment": ["{}"]})");
  hero->Weapon = engine::as<SO_ItemWeapon>(
      Character::ItemCopy(engine::resources::find<SO_Item>("warAxe")));  // stays with his body
  // The blows need a source with a Controller, so a skeleton is spawned as the killer and gets 0.1
  // seconds in the scene before its controller is used.
  const auto killer = engine::spawn(engine::resources::find<engine::SceneObject>("Mobs/Skeleton"));
  game.run(0.1);
  // Stops as soon as the hero is dead. One blow of 9999 that ignores the shield may still not kill
  // him, so up to five follow one another without game time between them.
  for (int blow = 0; blow < 5 && hero->alive; ++blow)
    hero->SetDamage(9999, {.source = killer->get<Controller>(), .ignoreShield = true});
  game.run(14);
  take("result of a death");
}

TEST_F(Pictures, ofAHomecoming) {
  const auto hero = arrive(game);
  // The items are put straight into the inventory, to give the result screen something to sell.
  for (const char* name : {"warHammer", "breastplate", "skullRing"})
    hero->inventory.push_back(Character::ItemCopy(engine::resources::find<SO_Item>(name)));
  // Two entries of progress, for the two unlock pictures that are taken below.
  for (const char* key : {"ir^runeSword", "tm^2"}) hero->AddUnlockProgress(key);
  GameManager::Instance->ReturnToTheFortress();
  // The moment is chosen so that the sale is still going on. A longer or shorter wait would show
  // another stage of the result.
  game.run(8.4);
  take("result while the bag is sold");
  // The unlocks come one after the other. Each is given 8 seconds, photographed and then dismissed
  // by setting the flag of a pressed button, which lets the next one or the final result appear.
  for (const char* name : {"unlocked blueprint", "unlocked modifier"}) {
    game.run(8);
    take(name);
    DeathScreenNew::Instance->_pressButton = true;
  }
  game.run(3);
  take("result of a homecoming");
}

TEST_F(Pictures, ofAFallenHero) {
  // Written before arrive, because the floor is loaded there and the body has to be found on it.
  // Each entry of equipment is itself a JSON text inside a string, hence the escaped quotes: the
  // entry reads {"path": "mace"}.
  FileBasedPrefs::SetString("DeadCharacterData_0",
                            R"({"floor": 1, "equipment": ["{\"path\": \"mace\"}"]})");
  const auto hero = arrive(game);
  const auto& body = engine::findFirst<SavingObject_CharacterDeadBody>()->object();
  // Clears the floor of monsters, so that none walks into the picture or attacks the hero while he
  // stands at the body.
  for (const Ref<Mob>& monster : engine::findAll<Mob>()) engine::destroy(Ref(&monster->object()));
  // Puts the hero 1.1 units behind the body, against its forward direction. If forward is (0, 1),
  // he stands 1.1 below it.
  hero->object().position(body.position() - engine::Vec3(body.forward() * 1.1f));
  game.run(3);
  take("fallen hero");
  GameManager::Instance->HelpShow(engine::texts::translate("Tips/LoadingScreen_1"));
  game.run(0.5);
  take("tip on a scroll");
}
