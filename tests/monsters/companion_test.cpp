// What companions do, tested in their sandbox.
#include "game/monsters/companion.h"

#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/physics/body.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/camp/people/pet_skills.h"
#include "game/camp/people/pets_db.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

// Each test gets a newly loaded sandbox with a local hero and six companions. Tests move them by
// hand, let the game run for a while and then compare positions, health or the list of pets.
class Pack : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 2}};
  Ref<Character> hero;
  Ref<PlayerController> master;

  Pack() {
    SettingsManager::StaticResetAllSettings();
    engine::scenes::load("sandbox_companions");
    // The hero is looked up only after the scene has run for half a second, and his controller is
    // reached through him.
    game.run(0.5);
    hero = GameManager::localHero();
    master = as<PlayerController>(hero->ctrl);
    // Keeps stray fights from ending a test. Tests about his wounds or death have to switch this
    // off first.
    hero->Immortal = true;
  }
  // A logged error fails the test even if its own expectations hold.
  ~Pack() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // Removes whatever is not on the human side, so the companions stay. The wild beetle and the
  // sandbox's rat would go too, which is why the tests that need them do not call this.
  void clear() {
    for (const auto& mob : engine::findAll<Mob>())
      if (mob->faction != c::Factions::Human) engine::destroy(Ref(&mob->object()));
  }
  // Looks only among the pets that the hero leads now, and gives an empty Ref if none has this id.
  Ref<MobPet> pet(const char* id) {
    for (const Ref<SceneObject>& object : master->Pets)
      if (object->get<MobPet>()->creatureID == id) return object->get<MobPet>();
    return {};
  }
  float distanceTo(const Ref<MobPet>& companion) {
    return distance(Vec2(companion->object().position()), Vec2(hero->object().position()));
  }
};

TEST_F(Pack, followsRoundTheCornerAndDoesNotPushItsHero) {
  clear();
  ASSERT_EQ(master->Pets.size(), 6u);
  hero->object().position({18.5f, -3.4f});  // behind a wall with one gap
  game.run(8);
  for (const Ref<SceneObject>& object : master->Pets)
    EXPECT_LT(distanceTo(object->get<MobPet>()), 3) << object->name;

  hero->object().position({10.5f, -4.5f});  // in the gap, with all companions around him
  game.run(1);
  // Taken after the companions have had a second to crowd around him. If they blocked or pushed
  // him, half a second of walking would not bring him more than 1 to the left.
  const Vec2 before = hero->object().position();
  engine::input::fake::key("A", true);
  game.run(0.5);
  engine::input::fake::key("A", false);
  EXPECT_LT(hero->object().position().x, before.x - 1);
}

TEST_F(Pack, staysNearItsHero) {
  clear();
  const Ref<MobPet> dog = pet("dog");
  hero->object().position({2.5f, -2.5f});
  dog->object().position({3.5f, -2.5f});
  const auto rat =
      engine::spawn(engine::resources::find<SceneObject>("Mobs/Rat"), {{14.5f, -2.5f}});
  // The target is set by hand, so a few frames are enough to see the dog give it up. The rat is 12
  // away from the hero.
  dog->get<AIController>()->_target = rat;
  game.run(0.1);
  EXPECT_FALSE(dog->get<AIController>()->HasTarget()) << "it chases a rat that attacks nobody";

  engine::destroy(rat);
  // This is 16 away from the hero, too far to walk in 0.1 seconds, so the dog has to be brought to
  // him at once.
  dog->object().position({18.5f, -2.5f});
  game.run(0.1);
  EXPECT_LT(distanceTo(dog), 2) << "it has to walk the whole way";
}

TEST_F(Pack, obeysItsOrders) {
  clear();
  const Ref<MobPet> dog = pet("dog");
  const auto ai = dog->get<AIController>();
  // Remembered before the first order, to show at the end that Normal brings back the usual speed
  // after the other behaviours.
  const float speed = ai->speed_move;
  // Gives the order to every pet and lets it take effect before the test goes on.
  const auto order = [&](PetBehaviours behaviour) {
    for (const Ref<SceneObject>& object : master->Pets)
      object->get<MobPet>()->ChangeBegaviour(behaviour, true);
    game.run(0.2);
  };
  game.run(1);
  order(PetBehaviours::Stop);
  // Taken after the order to stop. The hero then moves away, and the dog may drift by less than
  // 0.5 in two seconds.
  const Vec2 place = dog->object().position();
  hero->object().position({2.5f, -2.5f});
  game.run(2);
  EXPECT_LT(distance(place, Vec2(dog->object().position())), 0.5f);

  order(PetBehaviours::IgnoreEnemies);
  const auto rat = engine::spawn(engine::resources::find<SceneObject>("Mobs/Rat"), {{5.f, -2.5f}});
  game.run(1);
  for (const Ref<SceneObject>& object : master->Pets)
    EXPECT_FALSE(object->get<AIController>()->HasTarget()) << object->name;
  order(PetBehaviours::Angry);
  game.run(6);
  EXPECT_TRUE(!rat || !rat->isActive());  // killed without the hero's help

  order(PetBehaviours::Normal);
  EXPECT_FLOAT_EQ(ai->speed_move, speed);
}

TEST_F(Pack, doesNotWaitInAFire) {
  clear();
  const Ref<MobPet> dog = pet("dog");
  // The others stay behind, so only the dog follows the hero to each trap.
  for (const Ref<SceneObject>& object : master->Pets)
    if (object != &dog->object()) object->get<MobPet>()->ChangeBegaviour(PetBehaviours::Stop, true);
  for (const auto& [trap, x] : {std::pair{"TrapFire", 5.f}, {"TrapFireVent", 9.f}}) {
    hero->object().position({x, -2.5f});
    game.run(4);
    // Burns from the first trap must not count against the dog in the second round.
    dog->HP = dog->HP_max();
    // The fire starts exactly where the dog stands, so a distance above 0.4 afterwards means that
    // it stepped out by itself.
    const auto fire =
        engine::spawn(engine::resources::find<SceneObject>(trap), {dog->object().position()});
    game.run(10);
    ASSERT_TRUE(dog && dog->alive) << trap;
    EXPECT_GT(distance(Vec2(fire->position()), Vec2(dog->object().position())), 0.4f) << trap;
    engine::destroy(fire);
  }
}

TEST_F(Pack, liesDownInsteadOfDyingAsOftenAsItHasLearnt) {
  const Ref<MobPet> dog = pet("dog");
  // Kept apart from the dog, because after the last death the object may be either destroyed or
  // just inactive, and the check accepts both.
  const Ref<SceneObject> body = &dog->object();
  dog->SetPetSkill(0, dog->petSkillDefault, 1);  // revives twice per floor, after 13 seconds
  // Shield and defence are bypassed, so a single strike is enough to bring the dog down.
  const auto strike = [&] {
    dog->SetDamage(9999, {.ignoreShield = true, .ignoreDefencePersent = 100});
    game.run(0.1);
  };
  // Each round uses up one revival. The checks come about 12.1 and 13.6 seconds after the strike,
  // on both sides of the 13 seconds, and meanwhile the dog must not be open to targeting.
  for (int time = 0; time < 2; ++time) {
    strike();
    EXPECT_FALSE(dog->alive);
    EXPECT_FALSE(dog->lockAsTarget);
    game.run(12);
    EXPECT_FALSE(dog->alive);
    game.run(1.5);
    EXPECT_TRUE(dog->alive);
    EXPECT_GT(dog->HP_persent(), 50);
    game.run(1);
  }
  // The third strike finds no revival left, so the dog is gone and five of the six pets remain.
  strike();
  game.run(0.3);
  EXPECT_FALSE(body && body->isActive());
  EXPECT_EQ(master->Pets.size(), 5u);
}

TEST_F(Pack, aWildBeetleFollowsAHeroWhoFeedsItTwice) {
  Ref<MobPet> beetle;
  // The beetle does not belong to the hero yet, so it is sought among all pets in the scene
  // instead of with pet().
  for (const auto& one : engine::findAll<MobPet>())
    if (one->creatureID == "bugFireYoung") beetle = one;
  ASSERT_TRUE(beetle);
  for (const Ref<SceneObject>& object : master->Pets) {  // otherwise, they would kill the beetle
    object->get<MobPet>()->ChangeBegaviour(PetBehaviours::Stop, true);
    object->position({18, -4});
  }
  GameManager& run = *GameManager::Instance;
  run.location = Locations::_ambush;  // a place that can be cleared
  const int mobs = run.mobsCount;
  // Leaves the beetle as the one enemy on the list, so the floor counts as cleared when it changes
  // sides.
  std::erase_if(run.mobsGo, [&](const auto& one) { return one != &beetle->object(); });
  // The beetle eats three pieces, but the first does not count because it is not the hero's. The
  // checks at the top therefore still find a wild beetle before the third piece, after one meal
  // from the hero.
  for (int meal = 0; meal < 3; ++meal) {
    EXPECT_EQ(beetle->faction, c::Factions::Monster);
    EXPECT_FALSE(run.floorWasCleared);
    const auto meat = engine::resources::find<SO_Item>("meat")->CreateDrop(
        Vec2(beetle->object().position()) + Vec2{1.2f, 0.3f}, false);
    meat->get<ItemDrop>()->isPlayerDrop = meal > 0;  // the first piece was not dropped by the hero
    game.run(5);
    EXPECT_FALSE(meat->isActive());
  }
  EXPECT_EQ(beetle->faction, c::Factions::Human);
  // It must be listed once, not once per meal.
  EXPECT_EQ(std::ranges::count(master->Pets, Ref(&beetle->object())), 1);
  EXPECT_EQ(run.mobsCount, mobs - 1);
  EXPECT_TRUE(run.floorWasCleared);  // the beetle was the last enemy
}

TEST_F(Pack, showsItsLevelAndWhatItHasLearnt) {
  const Ref<MobPet> dog = pet("dog");
  const Ref<SceneObject> body = dog->object().child("Hero_warrior");
  // Levels 14 and 15 lie on both sides of the change to the grown look.
  const std::pair<int, const char*> looks[] = {
      {1, "art/pet_dog"}, {14, "art/pet_dog"}, {15, "art/pet_dog_grown"}, {40, "art/pet_dog_old"}};
  for (const auto& [level, picture] : looks) {
    dog->lvl = level;
    // The level is written directly, so the body is switched off and on to make it choose its look
    // again.
    body->setActive(false);
    body->setActive(true);
    game.run(0.1);
    EXPECT_EQ(body->get<engine::Sprite>()->picture,
              engine::resources::find<engine::Picture>(picture))
        << level;
    // The count must stay at 1 although the body has been switched on again in each round, so the
    // overlays must not pile up.
    EXPECT_EQ(std::ranges::count(body->children(), "Override sprite [revive]",
                                 [](const auto& child) { return child->name; }),
              1);
    EXPECT_FALSE(body->child("Override sprite [guardian]"));
  }
}

TEST_F(Pack, usesInAFightWhatItHasLearnt) {
  clear();
  const Ref<MobPet> dog = pet("dog");
  const auto rat =
      engine::spawn(engine::resources::find<SceneObject>("Mobs/Rat"), {{9, -8}})->get<Mob>();
  game.run(0.1);
  dog->HP = dog->HP_max() / 2;
  // The victim starts each blow at half health, so it survives a hundred of them and healing has
  // room to show. Critical hits are ruled out.
  const auto strike = [](Creature& victim, const Creature& by) {
    victim.HP = victim.HP_max() / 2;
    victim.SetDamage(1, {.critical = 0, .source = by.ctrl});
  };
  // Makes a check to be called later. The debuff is captured by value because the parameter is
  // gone by then, while the rat outlives the checks.
  const auto has = [&](DebuffTypes debuff) {
    return [&rat, debuff] { return rat->BuffsContainsType(debuff); };
  };
  const struct {
    const char* skill;
    // True if the dog takes the blow, false if it deals it.
    bool isStruck;
    std::function<bool()> isSeen;
  } cases[] = {
      {"bloodthirst", false, [&] { return dog->HP > dog->HP_max() / 2; }},
      {"stunBite", false, has(DebuffTypes::Stun)},
      {"tracker", true, has(DebuffTypes::HunterSign)},
      {"thickHide", true, [&] { return rat->get<engine::Body>()->velocity().length() > 4; }}};
  for (const auto& [skill, isStruck, isSeen] : cases) {
    // The sign must be absent before the skill is learnt, or the blows below would prove nothing.
    EXPECT_FALSE(isSeen()) << skill;
    dog->SetPetSkill(1, PetSkillsDB::Instance()->GetByIdentifier(skill), 2);
    // An effect may need several blows to appear. No frame runs between them, so one that has
    // appeared cannot run out before it is seen.
    for (int blows = 0; blows < 100 && !isSeen(); ++blows) {
      dog->HP = dog->HP_max() / 2;
      isStruck ? strike(*dog, *rat) : strike(*rat, *dog);
    }
    EXPECT_TRUE(isSeen()) << skill;
  }
  EXPECT_GE(rat->debuffGetDamageMod, 10) << "percent";

  for (const Ref<SceneObject>& each : master->Pets) {
    each->get<MobPet>()->SetPetSkill(1, PetSkillsDB::Instance()->GetByIdentifier("rescuer"), 2);
    // Puts them 30 away, so that after the next steps only the dog is close enough to be the
    // nearest rescuer.
    each->position(Vec2(hero->object().position()) + Vec2{30, 0});
  }
  std::ranges::reverse(master->Pets);  // so the nearest one is not the first
  dog->object().position(hero->object().position());
  hero->Immortal = false;
  hero->canRegen = false;  // health that comes back would hide his death
  hero->HP = 1;            // no single hit can kill a healthy hero
  int deaths = 0;
  // Counts deaths, because a hero who died and was revived would also be alive at the end. The
  // rescue has to come before the event.
  hero->OnDieEvent.add(hero.get(), [&] { ++deaths; });
  hero->SetDamage(9999, {.ignoreShield = true, .ignoreDefencePersent = 100});
  game.run(4);
  ASSERT_TRUE(hero && hero->alive);
  EXPECT_GT(hero->HP, 1);
  EXPECT_EQ(deaths, 0);
}

TEST_F(Pack, strikesAsFastAsItHasLearntAlsoAfterARun) {
  clear();
  const Ref<MobPet> dog = pet("dog");
  const auto ai = dog->get<AIController>();
  const float before = ai->animSpeed;
  dog->SetPetSkill(1, PetSkillsDB::Instance()->GetByIdentifier("sharpClaws"), 2);
  // Loading the pet again must neither lose the bonus nor apply it twice, which would give 1.15 *
  // 1.15 = 1.32.
  PetsDB::Instance()->LoadPet(Pets::dog);
  EXPECT_FLOAT_EQ(ai->animSpeed, 1.15f * before);
  const auto troll =
      engine::spawn(engine::resources::find<SceneObject>("Mobs/Troll"), {{9, -8}})->get<Mob>();
  game.run(0.1);
  troll->Immortal = true;
  dog->object().position(troll->object().position() - engine::Vec3{4.5f, 0});
  ai->_target = &troll->object();
  ai->RA_mainCD = 0;  // so that it runs there
  // Gives the dog a bonus for running after gold, so that switching it on has something to change.
  dog->petSkillsSystem->AddParams(PetBonusTypes::GoldCollect_speedBonus, 40);
  dog->ActivateGoldCollectSpeed(true);  // as if it had been running for a coin
  bool ran = false;
  for (int frame = 0; frame < 300; ++frame) {
    game.frame();
    ran = ran || ai->run;
    // Checked in every frame, because the speed could drop during the run and be right again at
    // its end. The bound of 1.149 leaves room for rounding.
    ASSERT_GE(ai->animSpeed, 1.149f * before);
  }
  // The dog must have run at some time and have stopped by now, otherwise the loop has not covered
  // the change between both.
  EXPECT_TRUE(ran && !ai->run);
  dog->ActivateGoldCollectSpeed(false);
  EXPECT_FLOAT_EQ(ai->animSpeed, 1.15f * before);
  EXPECT_EQ(ai->speed_mod, 1);
}

TEST_F(Pack, keepsAnEffectAsLongAsTheSkillThatGaveIt) {
  const Ref<MobPet> dog = pet("dog");
  const float before = float(dog->Damage());
  dog->SetPetSkill(1, PetSkillsDB::Instance()->GetByIdentifier("ferocity"), 0);
  // An effect that fades within 12 seconds would be noticed here. Below, the empty skill with
  // level -1 must take the bonus away at once, without a frame in between.
  game.run(12);
  EXPECT_NEAR(float(dog->Damage()), 1.21f * before, 0.01f);
  dog->SetPetSkill(1, {}, -1);
  EXPECT_NEAR(float(dog->Damage()), before, 0.01f);
}

TEST_F(Pack, isJoinedByFreedPrisoners) {
  clear();
  game.run(1);
  const auto cage = engine::spawn(engine::resources::find<SceneObject>("Objects/PrisonerCage"),
                                  {Vec2(hero->object().position()) + Vec2{1.2f, 0}});
  game.run(0.1);
  cage->get<Container>()->SetDamage(100, true, false, {});
  game.run(1);
  const Ref<MobPet> chaplain = pet("freedChaplain");
  ASSERT_TRUE(chaplain);
  EXPECT_EQ(chaplain->petBehaviour, PetBehaviours::Defence);
  hero->HP = hero->HP_max() / 2;
  game.run(3);
  EXPECT_GT(hero->HP, hero->HP_max() / 2);

  const auto rat = engine::spawn(engine::resources::find<SceneObject>("Mobs/Rat"),
                                 {Vec2(chaplain->object().position()) + Vec2{1, 0}});
  // The others are told to leave enemies alone, so that a wound on the rat would point to the
  // chaplain.
  for (const Ref<SceneObject>& object : master->Pets)
    if (object != &chaplain->object())
      object->get<MobPet>()->ChangeBegaviour(PetBehaviours::IgnoreEnemies, true);
  game.run(4);
  EXPECT_EQ(rat->get<Mob>()->HP, rat->get<Mob>()->HP_max());  // the chaplain never attacks
}

TEST_F(Pack, leadsOnlySoManyDead) {
  const auto model = engine::resources::find<SceneObject>("Mobs/Summon_UndeadPet");
  Ref<Mob> rat;
  // The sandbox's own rat serves as the dead one to be raised.
  for (const auto& mob : engine::findAll<Mob>())
    if (mob->creatureID == "rat") rat = mob;
  hero->Att_Intelegence(14);
  // An intelligence of 14 gives 14 / 7 + 1 = 3. The loop then raises five, and the expected sizes
  // are 1, 2, 3, 3 and 3.
  const auto limit = std::size_t(hero->Att_Intelegence() / 7 + 1);
  for (std::size_t i = 0; i < limit + 2; ++i) {
    master->AddPetResSkeleton(model, rat);
    game.run(0.1);
    EXPECT_EQ(master->RessurectedSkeletons.size(), std::min(i + 1, limit));
  }
  // Skeletons over the limit must also leave the list of pets, not just the list of the raised.
  EXPECT_EQ(master->Pets.size(), 6 + limit);
  EXPECT_GE(master->Pets.back()->get<Mob>()->lvl, 14);
  master->KillAll_RessurectedSkeletons();
  game.run(0.3);
  EXPECT_EQ(master->Pets.size(), 6u);
}

TEST_F(Pack, mayTurnAgainstItsHero) {
  clear();
  const Ref<MobPet> golem = pet("golem");
  master->SetPetAsEnemy(golem);
  hero->Immortal = false;
  const float health = hero->HP;
  game.run(4);
  EXPECT_EQ(master->Pets.size(), 5u);
  // The golem fights the other companions or the hero.
  EXPECT_TRUE(hero->HP < health || !golem || golem->HP < golem->HP_max());

  const Ref<MobPet> dog = pet("dog");
  master->BringPet(Pets::dog);
  master->SetPetAsEnemy(dog);
  // A dog that has turned enemy must not be handed out again. The new one is another object on the
  // human side.
  const auto other = PetsDB::Instance()->InstantiatePet(Pets::dog);
  EXPECT_TRUE(&dog->object() != other && other->get<Mob>()->faction == c::Factions::Human);
}
