// Exchanging, hiring, sacrificing and taming companions with every input device.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/hiring.h"
#include "game/dungeon/usables/shrines.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/companion.h"
#include "game/ui/companions/companion_bar.h"
#include "game/ui/companions/companion_panel.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/visitor.h"

using engine::as, engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using Names = std::vector<std::string>;
using Prefs = FileBasedPrefs;
using With = Visitor::With;

// Runs each test once per input device. The gamepad has keys where mouse and touch have buttons,
// hence the many choices by pad.
class CompanionsByHand : public testing::TestWithParam<With> {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  Ref<Character> hero;
  const bool pad = GetParam() == With::Gamepad;

  CompanionsByHand() { SettingsManager::StaticResetAllSettings(); }
  ~CompanionsByHand() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  void arrive(const char* scene) {
    engine::scenes::load(scene);
    game.run(1.5);
    hero = GameManager::localHero();
    // The hero can't die, so a fight nearby doesn't end the test early.
    hero->Immortal = true;
  }
  Ref<SceneObject> put(const char* path, Vec2 at) {
    const auto thing = engine::spawn(engine::resources::find<SceneObject>(path), {at});
    game.run(0.5);
    return thing;
  }
  // Starts 4 units away and then steps up to 0.8, so that a second visit to the same thing counts
  // as a new approach. Touch has a button for using things, the others a key.
  void walkUpToAndUse(Vec2 thing) {
    for (const float away : {4.f, 0.8f}) {
      hero->object().position(thing - Vec2{away, 0});
      game.run(0.3);
    }
    GetParam() == With::Touch ? visitor.use("btn_useObject") : visitor.press(pad ? "a" : "E");
    game.run(0.3);
  }
  Names along() const {
    Names names;
    for (const auto& pet : hero->ctrl->GetRealPets()) names.push_back(pet->creatureID);
    return names;
  }
  static Names inTheBar() {
    Names names;
    for (const auto& panel : GameManager::Instance->PetUI->pets)
      names.push_back(panel->creature->creatureID);
    return names;
  }
  // After a window closes, the game must be running again and must listen to the gamepad. The
  // second lasts long enough for closing animations.
  void expectToPlayOn() {
    game.run(1);
    EXPECT_TRUE(GameManager::isInGame());
    EXPECT_FALSE(GameManager::Instance->lockGamepadInput());
  }

  // Declared after game, so it is built when the engine is up and destroyed before the engine
  // goes.
  Visitor visitor{GetParam()};
};
INSTANTIATE_TEST_SUITE_P(EveryDevice, CompanionsByHand, testing::ValuesIn(Visitor::everyDevice));

TEST_P(CompanionsByHand, takeTurnsAndAreHiredAndSacrificed) {
  for (const auto& [key, value] : std::map<std::string, int>{{"bld_petTrapper", 1},
                                                             {"bld_petSkills", 2},
                                                             {"metTrapper", 1},
                                                             {"trapperPraisedDog", 1},
                                                             {"trapperAdvisedDog", 1},
                                                             {"dog0", 1},
                                                             {"lynx0", -1},
                                                             {"gems", 100},
                                                             {"waterDung", 1}})
    Prefs::SetInt(key, value);
  Prefs::SetString("pet0", "dog0");
  arrive("_shop");

  // The fence in the camp shows the animals that stayed behind, so it must be the opposite of
  // along().
  const auto isInTheFence = [](const char* kind) {
    return engine::findByName("trapperFence_normal")->parent()->child(kind)->isActive();
  };
  const auto choose = [&](const char* kind) {
    visitor.use("btn_showPetsList");
    const auto rows = Visitor::find("choiceList")->getAllInChildren<engine::Button>();
    ASSERT_EQ(rows.size(), 2u);
    // The rows have no names of their own to search for, so the wanted one is renamed first: row 0
    // is the dog, row 1 the lynx. This is why exactly two rows are required.
    rows[kind == std::string("lynx")]->object().name = kind;
    visitor.use(kind);
    game.run(0.5);
  };
  walkUpToAndUse(engine::findByName("NPC_Trapper")->position());
  choose("lynx");
  // Only one can go along, so choosing the lynx sends the dog to the fence.
  EXPECT_EQ(along(), Names{"lynx"});
  EXPECT_EQ(inTheBar(), Names{"lynx"});
  EXPECT_TRUE(isInTheFence("dog") && !isInTheFence("lynx"));
  choose("lynx");  // leaves it in the camp
  EXPECT_EQ(along(), Names{});
  choose("dog");
  visitor.back();
  expectToPlayOn();
  EXPECT_EQ(along(), Names{"dog"});

  GameManager& run = *GameManager::Instance;
  run.AddMoney(2000, false, true, false);
  // Money that was just added or paid may still wait in moneyMod, so the sum of both is the true
  // amount.
  const auto gold = [&] { return run.curMoney + run.moneyMod; };
  const Vec2 spot{9, -9};
  for (const bool forGems : {false, true}) {
    Prefs::SetInt("mercenary_mercenaryWarrior", 4);  // makes him available
    const auto man = put("People/Hire_Warrior", spot);
    const auto price = man->get<Mob>()->mobPrice;
    // Both men come from the same resource. Different names make them distinguishable in the bar.
    man->get<Creature>()->creatureID = forGems ? "second" : "first";
    walkUpToAndUse(spot);
    // Leaving without hiring must cost nothing: the first time the 2000 are untouched, the second
    // time only the price of the first man is missing.
    visitor.back();
    EXPECT_EQ(gold(), 2000 - (forGems ? price : 0));
    walkUpToAndUse(spot);
    pad ? visitor.press(forGems ? "y" : "x") : visitor.use(forGems ? "hireForGems" : "hireForGold");
    expectToPlayOn();
    // Gold falls once, for the first man. The second is paid with 30 gems, 100 - 30 = 70, and
    // leaves the gold alone.
    EXPECT_EQ(gold(), 2000 - price);
    EXPECT_EQ(Prefs::GetInt("gems"), forGems ? 70 : 100);
  }
  EXPECT_EQ(inTheBar(), (Names{"dog", "first", "second"}));

  // The other companions see how the dog is sacrificed.
  const auto statue = put("Usables/SacrificeStatue", spot)->get<UO_SacrificeCompanion>();
  // A chance of 0 takes luck out of the sacrifice.
  statue->chanceResist = 0;
  walkUpToAndUse(spot);
  // Turning away first must leave the statue usable, which the second visit proves.
  visitor.back();
  expectToPlayOn();
  walkUpToAndUse(spot);
  visitor.use("companion_cell");
  expectToPlayOn();
  // Hired men aren't listed by along(), so without the dog it is empty.
  EXPECT_EQ(along(), Names{});
  EXPECT_TRUE(statue->finished);
  EXPECT_EQ(Prefs::GetInt(keys::trapperAngry), 1);
  EXPECT_EQ(
      std::ranges::count_if(engine::findAll<ItemDrop>(),
                            [](const auto& drop) { return drop->item && drop->item->isCursed; }),
      1);
  // A statue that has had its sacrifice must not ask again.
  walkUpToAndUse(spot);
  EXPECT_FALSE(Visitor::find("choiceWindow"));
}

TEST_P(CompanionsByHand, aWildOneFollowsForFoodFromTheBag) {
  arrive("sandbox_companions");
  // The hero's own companions wait far away, or they might attack the beetle while it is still a
  // monster.
  for (const auto& pet : hero->ctrl->GetRealPets()) {
    as<MobPet>(pet)->ChangeBegaviour(PetBehaviours::Stop, true);
    pet->object().position({18, -4});
  }
  const auto beetle = engine::findByName("BugFireYoung")->get<MobPet>();
  hero->object().position(Vec2(beetle->object().position()) + Vec2{1.5f, 0});
  const auto meat = Character::ItemCopy(engine::resources::find<SO_Item>("meat"));
  as<SO_ItemUsable>(meat)->count = 2;
  hero->inventory = {meat};
  // One meal isn't enough: at the start of the second round the beetle must still belong to the
  // monsters, and only after the second piece does it change sides.
  for (int bite = 0; bite < 2; ++bite) {
    EXPECT_EQ(beetle->faction, c::Factions::Monster);
    pad ? visitor.press("back") : visitor.use("openBag");
    pad ? visitor.reach("cell0") : visitor.use("cell0");
    pad ? visitor.press("x") : visitor.use("butDrop");
    pad ? visitor.back() : visitor.use("closeBag");
    hero->object().position({6, -7});  // or he would pick it up again
    // Five seconds give the beetle time to find the meat and eat it. Afterwards the hero returns
    // to its side, wherever it has gone.
    game.run(5);
    hero->object().position(Vec2(beetle->object().position()) + Vec2{1.5f, 0});
  }
  EXPECT_EQ(beetle->faction, c::Factions::Human);
  // A newcomer is added at the end of the bar.
  EXPECT_EQ(inTheBar().back(), "bugFireYoung");
}
