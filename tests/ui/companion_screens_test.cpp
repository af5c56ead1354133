// Giving orders to companions, improving, teaching and exchanging them. All prices must be right.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/pet_skills.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/companion.h"
#include "game/ui/companions/companion_bar.h"
#include "game/ui/companions/companion_panel.h"
#include "game/ui/companions/companion_upgrade.h"
#include "game/ui/companions/pet_ui_controller.h"
#include "game/ui/companions/shop_cell.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/visitor.h"

using engine::Ref;
using engine::SceneObject;
using Prefs = FileBasedPrefs;
using With = Visitor::With;

// Starts from default settings, with RTB_state stored before a scene loads. An error in the log
// fails a test even if its own checks passed.
class CompanionScreens : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 2}};
  CompanionScreens() {
    SettingsManager::StaticResetAllSettings();
    Prefs::SetInt(keys::RTB_state, 3);
  }
  ~CompanionScreens() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }
};

TEST_F(CompanionScreens, giveOrdersToOneAndToAll) {
  engine::scenes::load("sandbox_companions");
  game.run(0.5);
  GameManager::localHero()->Immortal = true;
  const PetUI_container& bar = *GameManager::Instance->PetUI;
  ASSERT_EQ(bar.pets.size(), 6u);
  // Asks the creature for its order and not the bar, so a button that merely looks pressed doesn't
  // pass. The index is the place in the bar.
  const auto orderOf = [&](std::size_t i) {
    return as<MobPet>(bar.pets[i]->creature)->petBehaviour;
  };

  for (const With device : {With::Mouse, With::Touch}) {
    Visitor visitor(device);
    visitor.use("companion_panel");  // the first one that joined
    // tempSettingsCreature holds the companion whose orders are open and is empty once they are
    // closed.
    EXPECT_TRUE(bar.tempSettingsCreature);
    visitor.use("orderHunt");
    EXPECT_EQ(orderOf(0), PetBehaviours::Angry);
    // An order for one companion must not reach its neighbour, and the menu closes by itself after
    // the choice.
    EXPECT_EQ(orderOf(1), PetBehaviours::Normal);
    EXPECT_FALSE(Visitor::find("orderHunt"));
    visitor.use("allOfThem");
    visitor.use("orderWait");
    for (std::size_t i = 0; i < bar.pets.size(); ++i) EXPECT_EQ(orderOf(i), PetBehaviours::Stop);
    visitor.use("allOfThem");
    // Puts them back to Normal. The round with Touch needs this, as it checks again that companion
    // 1 is untouched by the order for companion 0.
    visitor.use("orderStay");
  }

  Visitor visitor(With::Gamepad);
  const int pad = engine::input::gamepads().at(0).id;
  // The bar takes gamepad input while the right trigger is held, so it stays down until the orders
  // are given. Letting it go must remove the preview.
  engine::input::fake::padAxis(pad, "righttrigger", 1);
  game.run(0.2);
  visitor.press("dpleft");  // from the button for all companions
  // A reference, so the checks below see each change of the camera's target without asking again.
  const auto& shown = CameraController::Instance->customTarget;
  // Holding the button for 0.6 seconds shows the companion through the camera. Letting go only
  // ends that view and must not open the orders, while the short press afterwards does open them.
  engine::input::fake::padButton(pad, "a", true);
  game.run(0.6);
  EXPECT_EQ(shown, &bar.pets[0]->creature->object());
  engine::input::fake::padButton(pad, "a", false);
  game.run(0.1);
  EXPECT_FALSE(shown || bar.tempSettingsCreature);
  visitor.press("a");
  ASSERT_EQ(bar.tempSettingsCreature, bar.pets[0]->creature);
  visitor.press("dpright");
  visitor.press("a");
  EXPECT_EQ(orderOf(0), PetBehaviours::IgnoreEnemies);
  engine::input::fake::padAxis(pad, "righttrigger", 0);
  game.run(0.2);
  EXPECT_FALSE(Visitor::find("gamepadPreviewContainer"));

  // Dead companions disappear from the bar.
  const Ref<Creature> first = bar.pets[0]->creature;
  GameManager::Instance->PetUI->OnDie(first);
  EXPECT_EQ(bar.pets.size(), 5u);
}

TEST_F(CompanionScreens, improveTeachAndExchangeThemInTheCamp) {
  // The saved state has to be complete before the scene loads, because the companions are created
  // from it. The entry pet0 names the one that goes along.
  for (const auto& [key, value] : std::map<std::string, int>{{"bld_petTrapper", 1},
                                                             {"bld_petSkills", 2},
                                                             {"bld_animals", 4},
                                                             {"dog0", 1},
                                                             {"lynx0", -1},
                                                             {"dog0_hp", 19},
                                                             {"curPoints0", 60},
                                                             {"gems", 3000}})
    Prefs::SetInt(key, value);
  Prefs::SetString("pet0", "dog0");
  engine::scenes::load("_shop");
  game.run(1.5);
  GameManager& run = *GameManager::Instance;
  const auto hero = GameManager::localHero();
  const auto along = [&] {
    std::vector<std::string> names;
    for (const auto& pet : hero->ctrl->GetRealPets()) names.push_back(pet->creatureID);
    return names;
  };
  ASSERT_EQ(along(), std::vector<std::string>{"dog"});

  // Counts the lessons given so far. Prefs and skill levels carry over from one device to the
  // next, so each round expects a level one higher than the last.
  int lesson = 0;
  for (const With device : Visitor::everyDevice) {
    SCOPED_TRACE(int(device));
    Visitor visitor(device);
    const auto window =
        engine::spawn(engine::resources::find<SceneObject>("ui/companions/camp"), run.canvas_menu)
            ->get<PetUpgradeInCamp>();
    window->Initialize(hero, {});
    game.run(0.5);
    // Level 4 comes last on purpose: the raise below needs the button that level 2 blocks.
    for (const int animalHouse : {2, 4}) {  // each of its levels allows ten for companions
      Prefs::SetInt("bld_animals", animalHouse);
      window->petUI->CheckUPD();
      EXPECT_EQ(window->petUI->upd_buttons.at(1)->isUsable(), animalHouse == 4);
    }
    // The next level costs as many points as its number: from 0 to 1 takes one point, from 1 to 2
    // takes two. The hero's level must drop together with the saved points.
    const int points = Prefs::GetInt("curPoints0"), level = Prefs::GetInt("dog0_dmg");
    visitor.use("raiseDamage/raise");
    EXPECT_EQ(Prefs::GetInt("dog0_dmg"), level + 1);
    EXPECT_EQ(Prefs::GetInt("curPoints0"), points - (level + 1));
    EXPECT_EQ(hero->lvl, points - (level + 1));

    visitor.use("learnt1");
    // Going back from the choice of skills must lead to the companion's skills and not close the
    // whole window.
    visitor.back();
    EXPECT_TRUE(window->petUI->container_skills->isActiveInHierarchy());
    const MobPet& dog = *window->petUI->loadedPet;
    // Opens a slot and picks the first skill offered. Mouse and touch then use a button on the
    // screen, while the gamepad has a key of its own for each action: x raises, a chooses.
    const auto learn = [&](const char* slot, const char* button, const char* padButton) {
      visitor.use(slot);
      visitor.use("SkillSlot_0");
      device == With::Gamepad ? visitor.press(padButton) : visitor.use(button);
    };
    // Both purses are read just before the lesson, as the raise of the damage has already taken
    // points.
    const int free = Prefs::GetInt("curPoints0"), gems = Prefs::GetInt("gems");
    learn("learnt1", "raiseSkill", "x");
    const Ref<PetSkill> skill = dog.GetPetSkills().at(1);
    ASSERT_TRUE(skill);
    // Levels count from 0, so the first lesson leaves level 0, and its price is the one listed for
    // that same level. That is why lesson grows only after these checks.
    EXPECT_EQ(dog.GetPetSkillsLvls().at(1), lesson);
    EXPECT_EQ(free - Prefs::GetInt("curPoints0"), skill->GetPricePoints(lesson));
    EXPECT_EQ(gems - Prefs::GetInt("gems"), skill->GetPriceGems(lesson));
    // The gems in the running game and the saved ones must not drift apart.
    EXPECT_EQ(run.curGems, Prefs::GetInt("gems"));
    ++lesson;
    learn("learnt2", "chooseSkill", "a");  // moves the skill to another slot
    EXPECT_FALSE(dog.GetPetSkills().at(1));
    EXPECT_EQ(dog.GetPetSkills().at(2), skill);

    visitor.use("btn_showPetsList");
    // The first step back closes the list, the second the window.
    visitor.back();
    visitor.back();
    game.run(1);
    // The reference turns false once the window has been destroyed.
    EXPECT_FALSE(window);
    EXPECT_EQ(run.screenState, GameManager::ScreenStates::GAME);
    EXPECT_TRUE(run.showGems) << "the purse lost its gems";
  }
}

TEST_F(CompanionScreens, offerNothingThatRulesOutTheSkillOfItsBirth) {
  Prefs::SetInt("PetSkl_ferocity", 1);
  engine::scenes::load("_shop");
  game.run(1.5);
  const auto window = engine::spawn(engine::resources::find<SceneObject>("ui/companions/camp"),
                                    GameManager::Instance->canvas_menu)
                          ->get<PetUpgradeInCamp>();
  window->Initialize(GameManager::localHero(), {});
  // The dog is the control case: without it, a shop that offered nothing at all would pass for the
  // golem.
  for (const auto& [pet, isOffered] : {std::pair{Pets::dog, true}, {Pets::golem, false}}) {
    window->petUI->SelectPet(int(pet));
    window->petUI->Btn_PetSkillShop(1);
    game.run(0.5);
    const auto titles = engine::findAll<ShopCellObject>();
    // Searches the visible titles, so the test depends on the English name of the skill.
    EXPECT_EQ(std::ranges::any_of(titles,
                                  [](const auto& cell) {
                                    return cell->txt_title->text().find("Ferocity") !=
                                           std::string::npos;
                                  }),
              isOffered);
  }
}
