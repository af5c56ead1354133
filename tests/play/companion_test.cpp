/*
 * Follows companions through the changes that could lose them: stairs, the end and resume of a
 * run, death, and the way to the camp. These tests drive a SavedRun, which is begun, then ended or
 * killed, then resumed, and they read the companions from the hero's controller again after each
 * change. The last test needs no saved run; it watches in a plain game how a companion walks
 * beside a fight.
 */
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/feeding.h"
#include "game/monsters/companion.h"
#include "tests/play/runs/resumed.h"
#include "tests/play/runs/saved_run.h"

using engine::Ref;
using Prefs = FileBasedPrefs;

// Skips empty places and pets that aren't a MobPet, so the size is the number of companions really
// there.
static std::vector<Ref<MobPet>> companions() {
  std::vector<Ref<MobPet>> all;
  for (const auto& object : GameManager::localHero()->ctrl->Pets)
    if (const auto pet = object ? object->get<MobPet>() : nullptr) all.push_back(pet);
  return all;
}

TEST(Companion, goesDownTheStairsAndIsThereAfterAResume) {
  SavedRun saved(5);
  // The hook is set before begin, so that the dog is in the preferences when the run is set up.
  saved.prepare = [] {
    Prefs::SetString("pet0", "dog0");
    Prefs::SetInt("dog0", 1);
    Prefs::SetInt("dog0_hp", 4);
    Prefs::SetInt("constantPetBehTemp0_dog", int(PetBehaviours::Defence));
  };
  saved.begin("floor_catacombs");
  // A failed assertion in here leaves only the lambda, and the test goes on.
  const auto expectDog = [&] {
    saved.game->run(0.5);
    const auto all = companions();
    ASSERT_EQ(all.size(), 1u);
    EXPECT_EQ(all[0]->creatureID, "dog");
    EXPECT_EQ(all[0]->lvl, 5);
    EXPECT_EQ(all[0]->petBehaviour, PetBehaviours::Defence);
    EXPECT_TRUE(all[0]->object().isActive());
    EXPECT_LT(distance(engine::Vec2(all[0]->object().position()),
                       engine::Vec2(GameManager::localHero()->object().position())),
              3);
  };
  expectDog();
  // Kept to show that the stairs bring along the same object and not a new one.
  const Ref<MobPet> dog = companions()[0];
  // Arriving on a new floor sets a positive counter back to 0 and keeps a negative one: min(1, 0)
  // is 0 and min(-1, 0) is -1.
  for (const int timesUp : {1, -1}) {  // negative: no limit
    dog->ChangeRessurectionCounter(timesUp);
    // Keeps the hero from dying before he arrives, which would end the test for another reason.
    GameManager::localHero()->Immortal = true;
    engine::findFirst<UO_Stairs>()->OnUse();
    ASSERT_TRUE(saved.arrive());
    expectDog();
    EXPECT_EQ(companions()[0], dog);
    EXPECT_EQ(dog->ressurectionCounter, std::min(timesUp, 0));
  }
  // Both passes must end with a counter of 1. The standing dog has it from the start and keeps its
  // 5 health; the fallen one begins at 0, uses up one revival and comes back with 40 percent of
  // its health.
  for (const bool lies : {false, true}) {
    SCOPED_TRACE(lies);
    companions()[0]->ChangeRessurectionCounter(lies ? 0 : 1);
    companions()[0]->HP = 5;
    if (lies) companions()[0]->OnDie();
    saved.end();
    ASSERT_TRUE(saved.resume());
    expectDog();
    EXPECT_TRUE(companions()[0]->alive);
    EXPECT_EQ(companions()[0]->ressurectionCounter, 1);
    EXPECT_NEAR(companions()[0]->HP, lies ? 0.4 * companions()[0]->HP_max() : 5, 1);
  }
  // The counter is already 1 after the resume above, so this death is final.
  companions()[0]->OnDie();  // once more than it can be revived on this floor
  saved.game->run(0.5);
  EXPECT_TRUE(companions().empty());
  // Loading the pets again brings the dog back from the preferences, with a fresh counter.
  as<PlayerController>(GameManager::localHero()->ctrl)->LoadPets();
  ASSERT_EQ(companions().size(), 1u);
  EXPECT_EQ(companions()[0]->ressurectionCounter, 0) << "raised, it has all its lives";
  // Now the final death comes before the run is closed, and the resume must not undo it.
  companions()[0]->ChangeRessurectionCounter(1);
  companions()[0]->OnDie();
  saved.game->run(0.5);
  saved.end();
  ASSERT_TRUE(saved.resume());
  saved.game->run(0.5);
  EXPECT_TRUE(companions().empty());
  EXPECT_EQ(resumed::errors(), 0);
}

TEST(Companion, aFreedPrisonerIsThereAfterAResume) {
  SavedRun saved(6);
  saved.begin("floor_prison", 3);
  const auto friendly =
      engine::spawn(engine::resources::find<engine::SceneObject>("Mobs/FreedChaplain"),
                    {GameManager::localHero()->object().position()});
  saved.game->run(0.1);
  befriend(*friendly->get<AIController>(), *as<PlayerController>(GameManager::localHero()->ctrl));
  // The prisoner has to survive several resumes in a row, since the second one depends on what was
  // saved after the first.
  for (const char* end : {"closed", "closed again", "killed on the way to the camp"}) {
    SCOPED_TRACE(end);
    if (std::string(end).starts_with("closed")) {
      saved.end();
    } else {
      // The gate is made by hand, because this floor needn't have a way to the camp near the hero.
      auto& gate = engine::createObject("gate")->add<UO_Move_to_Location>();
      gate.targetSceneID = "_shop";
      gate.OnUse();
      // Only a moment passes, so the run is killed when the move has just begun. The resume must
      // still lead to the camp, as the last check shows.
      saved.game->run(0.1);
      saved.kill();
    }
    ASSERT_TRUE(saved.resume());
    saved.game->run(0.5);
    ASSERT_EQ(companions().size(), 1u);
    EXPECT_EQ(companions()[0]->creatureID, "freedChaplain");
  }
  EXPECT_EQ(GameManager::Instance->location, Locations::_shop);
}

// A tamed beetle can be hired, and teaches a skill. The way to the camp may be long.
TEST(Companion, aTamedBeetleJoinsTheCamp) {
  SavedRun saved(6);
  saved.begin("floor_catacombs", 3);
  const auto master = as<PlayerController>(GameManager::localHero()->ctrl);
  const auto beetle =
      engine::spawn(engine::resources::find<engine::SceneObject>("Mobs/BugFireYoung"),
                    {master->object().position()});
  saved.game->run(0.1);
  befriend(*beetle->get<AIController>(), *master);
  saved.end();
  ASSERT_TRUE(saved.resume());
  // Set after the resume, on the hero that the resumed run has.
  GameManager::localHero()->Immortal = true;
  Fading::LoadScene("_shop", false, true, false);
  ASSERT_TRUE(saved.arrive());
  saved.game->run(2);
  // In the camp the beetle no longer follows him; what remains are the two entries checked below.
  EXPECT_TRUE(companions().empty());
  EXPECT_EQ(Prefs::GetInt("UnlPet_Bug"), 1);
  EXPECT_EQ(Prefs::GetInt("PetSkl_collector"), 1);
}

TEST(Companion, aTimidOneWalksSteadilyBesideAFight) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  engine::scenes::load("sandbox_heroes");
  game.run(1);
  // The sandbox's own enemies go first, so that the skeleton spawned below is the only opponent.
  for (const auto& dummy : engine::findAll<Mob>()) destroy(Ref(&dummy->object()));
  Character& hero = *GameManager::localHero();
  const auto join = [&](const char* name, engine::Vec2 offset) {
    const auto model = engine::resources::find<engine::SceneObject>(name);
    const engine::Vec2 here = hero.object().position();
    return engine::spawn(model, {here + offset})->get<AIController>();
  };
  join("Mobs/Skeleton", {3, 0});
  const auto chaplain = join("Mobs/FreedChaplain", {0, -1});
  game.frame();
  befriend(*chaplain, *as<PlayerController>(hero.ctrl));
  // Hero and chaplain get so much health that neither falls while the frames are counted.
  for (Creature* one : {static_cast<Creature*>(&hero), chaplain->_creature.get()})
    one->HP = one->hpMax = 1e5f;

  int steps = 0;
  bool walks = false;
  for (int frame = 0; frame < 20 * 60; ++frame) {
    game.frame();
    // Counts each change between walking and standing, so one walk adds two. The exchange stores
    // the new state and returns the old one for the comparison.
    steps += std::exchange(walks, chaplain->anim->getBool("Move")) != walks;
  }
  // The lower bound proves that he moves at all. The upper one means that, over 1200 frames,
  // changes come on average at least 15 frames apart.
  EXPECT_GT(steps, 5);
  EXPECT_LT(steps, 80) << "his legs twitch";
}
