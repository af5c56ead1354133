/*
 * Plays short scenes against single bosses, each in a new headless game with the same seed.
 * enter() sets up an arena from a row of bossCases, and the tests then write health, states and
 * timers straight into the boss to bring about the moment they need. After that they run frames
 * and look at what has become of its parts. Waits for an animation have a limit of frames, so a
 * move that doesn't come fails the test instead of hanging it. The game is declared before its
 * arena and so outlives it.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/audio/sound.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/asset_holder.h"
#include "game/foundation/music.h"
#include "game/monsters/bosses/beam.h"
#include "game/monsters/bosses/boss_monk.h"
#include "game/monsters/masters/boss_butcher.h"
#include "game/monsters/masters/boss_pumpkin.h"
#include "game/monsters/masters/boss_spider.h"
#include "game/monsters/masters/boss_wizard.h"
#include "game/monsters/mob.h"
#include "tests/play/player/witness.h"
#include "tests/play/runs/boss_cases.h"

namespace {

engine::GameOptions newGame(int seed = 2) {
  return {.content = "content", .baked = "baked", .headless = true, .seed = std::uint64_t(seed)};
}

// The name must be in bossCases, since the result of the search is dereferenced at once.
const BossCase& caseOf(const std::string& boss) {
  return *std::ranges::find_if(bossCases, [&](const BossCase& c) { return c.boss == boss; });
}

// The effect shows in the boss only after some frames, so callers run the game before they check.
void stun(Creature& creature) {
  creature.AddEffect(AssetsContainerManager::shared(&AssetsContainerManager::eff_d_stun));
}

}  // namespace

TEST(Masters, areBeatenAndLeaveTheWayOpen) {
  for (const BossCase& c : bossCases) {
    // The table holds other bosses too; the prefix of the scene picks out the masters.
    if (!std::string(c.scene).starts_with("_miniBoss_")) continue;
    SCOPED_TRACE(c.boss);
    engine::Game game(newGame());
    Arena arena = enter(game, c, CharacterClasses::WARRIOR);
    arena.player.hero()->HP = arena.player.hero()->hpMax = 2000;
    // No stairs before the fight and exactly one afterwards show that it is the victory that opens
    // the way.
    EXPECT_TRUE(engine::findByTag("Stairs").empty());
    Witness witness;
    arena.fight([&] { witness.look(arena.player); });
    game.run(1);
    EXPECT_EQ(witness.faults, std::vector<std::string>{});
    ASSERT_FALSE(arena.boss->_creature->alive);
    EXPECT_EQ(engine::findByTag("Stairs").size(), 1);
  }
}

TEST(Masters, haveATuneOfTheirOwnAndRicherChestsWithTheirLevel) {
  // The set drops duplicates, so two masters with the same first tune would make it smaller than
  // six.
  std::set<std::string> tunes;
  for (const BossCase& c : bossCases) {
    if (!std::string(c.scene).starts_with("_miniBoss_")) continue;
    SCOPED_TRACE(c.boss);
    engine::Game game(newGame());
    const Arena arena = enter(game, c, CharacterClasses::WARRIOR);
    game.run(0.5);
    const auto& music = CustomAmbienceOnScene::Instance->musicList;
    // Any piece of the list may be playing, while the comparison between the masters uses the
    // first one.
    EXPECT_NE(std::ranges::find(music, MusicController::Instance->AS->clip), music.end());
    tunes.insert(music.front()->path());
    int chests = 0;
    // The rewards may include other things than chests, which are skipped. At least one chest has
    // to be among them.
    for (const auto& reward : arena.boss->ActiveOnDeath)
      if (const auto chest = reward->get<Container>()) {
        const auto model = engine::resources::find<engine::SceneObject>(
            reward->name == "royalChest" ? "Objects/Chest3" : "Objects/Chest2");
        // The price is compared with that of the template the chest was made from: 100 there has
        // to be 115 here.
        EXPECT_FLOAT_EQ(chest->price, 1.15f * model->get<Container>()->price);
        ++chests;
      }
    EXPECT_GT(chests, 0);
  }
  EXPECT_EQ(tunes.size(), 6);
}

TEST(Masters, darkWizardTearsDownHisHallAsHeWeakens) {
  engine::Game game(newGame());
  Arena arena = enter(game, caseOf("MiniBoss_DARK_WIZARD"), CharacterClasses::WARRIOR);
  auto& wizard = *arena.boss->get<BossAI_M_DarkWizard>();
  game.run(4);
  arena.player.hero()->Immortal = true;
  EXPECT_TRUE(wizard.FightStarted);
  // Counts the pillars by the cells that can't be walked on: two columns with three rows each make
  // six while all stand.
  const auto pillars = [] {
    int standing = 0;
    for (const int x : {8, 20})
      for (const int y : {-10, -13, -16})
        standing += !engine::PathGrid::Instance->isWalkable({x, y});
    return standing;
  };
  // The first two shares lie on either side of a threshold: at 0.81 all six pillars stand, at 0.79
  // two have fallen. The others check that two more fall each time until none is left.
  for (const auto& [health, left] : {std::pair{0.81f, 6}, {0.79f, 4}, {0.54f, 2}, {0.39f, 0}}) {
    wizard._creature->HP = health * wizard._creature->HP_max();
    game.run(8);
    EXPECT_EQ(pillars(), left) << health;
  }
}

// Strong blows count twice. Any hit also ends the beams from his hands.
TEST(Masters, darkWizardsShieldBreaksAfterFivePoints) {
  engine::Game game(newGame());
  Arena arena = enter(game, caseOf("MiniBoss_DARK_WIZARD"), CharacterClasses::WARRIOR);
  auto& wizard = *arena.boss->get<BossAI_M_DarkWizard>();
  game.run(1);
  // Five plain blows make five points. Two strong ones make four, so it takes a third. The second
  // round also shows that a new shield starts counting afresh, since points left from the first
  // would break it sooner.
  for (const auto& [strong, blows] : {std::pair{false, 5}, {true, 3}}) {
    wizard.Event_EnableShield();
    wizard.BeamSetActive(true);
    int struck = 0;
    // The limit of nine ends the loop if the shield doesn't break, and the count then differs from
    // the expected one.
    for (; wizard.wizShield->isActive() && struck < 9; ++struck)
      wizard._creature->SetDamage(1, {.source = arena.player.hero()->ctrl, .strAttack = strong});
    EXPECT_EQ(struck, blows);
    EXPECT_FALSE(wizard.beamL->object().isActive());
  }
}

TEST(Masters, butcherPullsHimselfToAHeroAtAWall) {
  engine::Game game(newGame());
  Arena arena = enter(game, caseOf("MiniBoss_BUTCHER"), CharacterClasses::WARRIOR);
  auto& butcher = *arena.boss->get<BossAI_M_Butcher>();
  EXPECT_EQ(butcher.staing, 0);  // he is sharpening his blades
  game.run(2.5);
  EXPECT_EQ(butcher.staing, 1);
  Character& hero = *arena.player.hero();
  hero.Immortal = true;
  // The two stand six units apart, so a distance below three after the pull means that he has
  // covered at least half of it.
  hero.object().position({5, -12});
  butcher.object().position({11, -12});
  butcher._target = &hero.object();
  // The state and the trigger together start the move at once, without waiting for the boss to
  // choose it.
  butcher.chainDushState = BossAI_M_Butcher::ChainDushState::StartAxeChain;
  butcher.anim->trigger("attackChainDush_start");
  game.run(1.6);
  EXPECT_LT(distance(butcher.object().position(), hero.object().position()), 3);
  game.run(2);
  EXPECT_EQ(butcher.chainDushState, BossAI_M_Butcher::ChainDushState::_none);
}

TEST(Masters, aStunnedButcherLetsGoOfHisChainAndStands) {
  engine::Game game(newGame());
  Arena arena = enter(game, caseOf("MiniBoss_BUTCHER"), CharacterClasses::WARRIOR);
  auto& butcher = *arena.boss->get<BossAI_M_Butcher>();
  game.run(2.5);
  arena.player.hero()->Immortal = true;
  butcher.chainDushState = BossAI_M_Butcher::ChainDushState::StartAxeChain;
  butcher.anim->trigger("attackChainDush_start");
  game.run(0.9);
  // The axe must be out when the stun comes, or the checks below would pass without anything
  // having been interrupted.
  ASSERT_TRUE(butcher.dummyAxe_Temp->isActive());
  stun(*butcher._creature);
  game.run(0.3);
  EXPECT_EQ(butcher.chainDushState, BossAI_M_Butcher::ChainDushState::_none);
  EXPECT_FALSE(butcher.dummyAxe_Temp->isActive());
  EXPECT_EQ(butcher.staing, 0);
  game.run(3);
  // He has to recover, too: a stun that never ended would spoil the two attacks that follow.
  EXPECT_NE(butcher.anim->state(), "Stunned");

  butcher.secondPhase = true;  // now he also throws them as an attack
  // The trigger is set again in each frame until the state is reached, because the animator may be
  // busy with another move.
  for (int i = 0; i < 300 && butcher.anim->state() != "ChainBlade"; ++i) {
    butcher.anim->trigger("attackChainBlade");
    game.frame();
  }
  game.run(1);
  ASSERT_TRUE(butcher.dummyBlade_Temp->isActive());
  stun(*butcher._creature);
  game.run(0.3);
  EXPECT_FALSE(butcher.dummyBlade_Temp->isActive());

  game.run(3);
  // The blade hurts only during part of the swing, so the loop waits for the collider rather than
  // for the state. The trigger is left alone while the swing is running.
  for (int i = 0; i < 300 && !butcher.collAxe2->isEnabled(); ++i) {
    if (butcher.anim->state() != "Axe") butcher.anim->trigger("axeAttack");
    game.frame();
  }
  ASSERT_TRUE(butcher.collAxe2->isEnabled());
  stun(*butcher._creature);
  game.run(0.1);
  EXPECT_FALSE(butcher.collAxe2->isEnabled());  // and he doesn't hurt enemies who walk into him
}

TEST(Masters, giantSpiderHidesAndLandsOnItsPrey) {
  engine::Game game(newGame());
  Arena arena = enter(game, caseOf("MiniBoss_GIANT_SPIDER"), CharacterClasses::WARRIOR);
  auto& spider = *arena.boss->get<BossAI_M_GiantSpider>();
  Character& hero = *arena.player.hero();
  hero.HP = hero.hpMax = 2000;
  // The armour is noted before the health drops, so the gain of 125 in the second phase can be
  // measured.
  const int armour = spider.mob->Armor;
  spider._creature->HP = 0.6f * spider._creature->HP_max();
  game.run(8);
  ASSERT_TRUE(spider.secondPhase);
  EXPECT_EQ(spider.mob->Armor, armour + 125);
  for (int i = 0; i < 1500 && !spider.jumpHideState; ++i) game.frame();
  ASSERT_TRUE(spider.jumpHideState);
  // Health is noted only once the spider is in hiding, so what the hero lost earlier doesn't count
  // as damage from the landing. He must not be immortal here, as his loss is what is checked.
  const float health = hero.HP;
  for (int i = 0; i < 400 && spider.jumpHideState; ++i) game.frame();
  // This is checked right after the hiding ends, before the spider walks on.
  EXPECT_LT(distance(spider.object().position(), hero.object().position()), 1);
  game.run(2);
  EXPECT_LT(hero.HP, health);
  EXPECT_TRUE(spider.canMove);
}

TEST(Masters, giantSpiderTurnsToHeroesBehindIt) {
  engine::Game game(newGame());
  Arena arena = enter(game, caseOf("MiniBoss_GIANT_SPIDER"), CharacterClasses::WARRIOR);
  auto& spider = *arena.boss->get<BossAI_M_GiantSpider>();
  arena.player.hero()->Immortal = true;
  game.run(1);
  spider.curState = BossAI_M_GiantSpider::States::AttackMelee;
  // An endless timer keeps the boss in the state that was set, so it can't go on to another before
  // the hero is behind it.
  spider.nextStateTimer = engine::infinity;
  // The direction is stored before the turn. Afterwards the spider has to look along it: for unit
  // vectors a product above 0.9 means less than about 26 degrees off.
  const engine::Vec2 back = -spider.object().forward();
  arena.player.hero()->object().position(engine::Vec2(spider.object().position()) + back * 1.6f);
  game.run(0.2);
  EXPECT_EQ(spider.anim->state(), "Turn");
  game.run(0.5);
  EXPECT_GT(dot(spider.object().forward(), back), 0.9f);
}

TEST(Masters, giantSpiderDoesNotLeapAgainstTheEdgeOfAWall) {
  engine::Game game(newGame());
  Arena arena = enter(game, caseOf("MiniBoss_GIANT_SPIDER"), CharacterClasses::WARRIOR);
  auto& spider = *arena.boss->get<BossAI_M_GiantSpider>();
  arena.player.hero()->Immortal = true;
  game.run(1);
  arena.player.hero()->object().position({14.28f, -17.9f});
  const engine::Vec2 edge{17.7f, -17.96f};
  spider.object().position(edge);
  spider.object().angle(180);
  spider.curState = BossAI_M_GiantSpider::States::MoveArena_lookTarget;
  spider.nextStateTimer = engine::infinity;
  spider.nextAttack = 0;
  game.run(4);
  // A spider that kept leaping against the wall would still be near the edge after four seconds.
  EXPECT_GT(distance(engine::Vec2(spider.object().position()), edge), 1);
}

TEST(Masters, pumpkinHeadWaitsUntilAHeroStepsIn) {
  for (const bool isShot : {false, true}) {
    engine::Game game(newGame());
    Arena arena = enter(game, caseOf("MiniBoss_JACK_KILLER"), CharacterClasses::WARRIOR);
    Character& hero = *arena.player.hero();
    game.run(1);
    EXPECT_FALSE(arena.boss->FightStarted);
    // A blow has to wake him even though the hero stays where he is; in the other round it is the
    // step inside that does.
    if (isShot)
      arena.boss->_creature->SetDamage(1, {.source = hero.ctrl});
    else
      hero.object().position({13, -18});
    game.run(0.2);
    EXPECT_TRUE(arena.boss->FightStarted);
  }
}

// The stun ends the animation in which he would have changed.
TEST(Masters, pumpkinHeadsShowWhatTheyAreAlsoAfterAStun) {
  for (const bool isHunter : {false, true})
    for (const bool isStunned : {false, true}) {
      SCOPED_TRACE(isHunter ? "hunter" : "killer");
      engine::Game game(newGame());
      Arena arena = enter(game, caseOf(isHunter ? "MiniBoss_JACK_HUNTER" : "MiniBoss_JACK_KILLER"),
                          CharacterClasses::WARRIOR);
      auto& jack = *arena.boss->get<BossAI_M_PumpkinHead>();
      arena.player.hero()->Immortal = true;
      game.run(0.5);
      jack.StartFight();
      game.run(0.1);
      EXPECT_FALSE(jack.leftKillerHand->isActive());
      // The pause between attacks is noted before the change, which shortens it to 0.7 of its
      // length: 2 seconds would become 1.4.
      const float pause = jack._creature->attackCD;
      jack._creature->HP = 0.64f * jack._creature->HP_max();
      for (int i = 0; i < 300 && jack.anim->state() != "Changes"; ++i) game.frame();
      ASSERT_EQ(jack.anim->state(), "Changes");
      EXPECT_FLOAT_EQ(jack._creature->attackCD, 0.7f * pause);
      // The stun has to fall into the running animation. The round without it shows that both ways
      // lead to the same look.
      game.run(0.3);
      if (isStunned) stun(*jack._creature);
      game.run(5);
      EXPECT_TRUE(jack.leftKillerHand->isActive());
      EXPECT_FALSE(jack.leftDefHand->isActive());
      EXPECT_FALSE(jack.crossbowOnBack);
    }
}

TEST(Masters, onePumpkinHeadSowsThornsAndTheOtherShootsAndBacksAway) {
  for (const bool isHunter : {false, true}) {
    SCOPED_TRACE(isHunter ? "hunter" : "killer");
    engine::Game game(newGame());
    Arena arena = enter(game, caseOf(isHunter ? "MiniBoss_JACK_HUNTER" : "MiniBoss_JACK_KILLER"),
                        CharacterClasses::WARRIOR);
    auto& jack = *arena.boss->get<BossAI_M_PumpkinHead>();
    arena.player.hero()->Immortal = true;
    game.run(0.5);
    jack.StartFight();
    jack._creature->HP = 0.6f * jack._creature->HP_max();
    arena.player.hero()->object().position({15, -14});
    // Thorns and bolts may be gone again before the end, so each frame adds to the flags. The same
    // flags also prove what the other pumpkin head doesn't do during these 3600 frames.
    bool hasSown = false, hasShot = false, hasBackedAway = false;
    for (int frame = 0; frame < 60 * 60; ++frame) {
      game.frame();
      hasSown |= bool(engine::findByName("VineSpike (Clone)"));
      hasShot |= bool(engine::findByName("JackBolt (Clone)"));
      hasBackedAway |= jack.hunterBackMove;
    }
    EXPECT_EQ(hasSown, !isHunter);
    EXPECT_EQ(hasShot, isHunter);
    EXPECT_EQ(hasBackedAway, isHunter);
  }
}

TEST(Masters, aStunnedPumpkinHeadLowersHisHands) {
  engine::Game game(newGame());
  Arena arena = enter(game, caseOf("MiniBoss_JACK_KILLER"), CharacterClasses::WARRIOR);
  auto& jack = *arena.boss->get<BossAI_M_PumpkinHead>();
  arena.player.hero()->Immortal = true;
  game.run(0.5);
  jack.StartFight();
  jack.anim->trigger("atckStr");
  // Waits for the moment at which the hand can hurt; a stun before it would prove nothing.
  for (int i = 0; i < 300 && !jack.rightHandCollider->isEnabled(); ++i) game.frame();
  ASSERT_TRUE(jack.rightHandCollider->isEnabled());
  stun(*jack._creature);
  game.run(0.1);
  EXPECT_FALSE(jack.rightHandCollider->isEnabled());
}

TEST(Masters, pumpkinsGrowAfterAWhileAndDieWithTheirMaster) {
  engine::Game game(newGame());
  Arena arena = enter(game, caseOf("MiniBoss_JACK_HUNTER"), CharacterClasses::WARRIOR);
  auto& jack = *arena.boss->get<BossAI_M_PumpkinHead>();
  arena.player.hero()->Immortal = true;
  game.run(0.5);
  jack.StartFight();
  arena.player.hero()->object().position({15, -14});
  // None may grow during the first 14 seconds; the loop then allows 60 * 0.5 = 30 more for the
  // first.
  game.run(14);
  EXPECT_TRUE(jack.pumpkins.empty());
  for (int i = 0; i < 60 && jack.pumpkins.empty(); ++i) game.run(0.5);
  ASSERT_FALSE(jack.pumpkins.empty());
  // The reference follows one pumpkin, whatever happens to the list, so its own movement can be
  // measured.
  const engine::Ref<AIController> one = jack.pumpkins.front();
  const engine::Vec2 from = one->object().position();
  game.run(2);
  EXPECT_GT(engine::distance(engine::Vec2(one->object().position()), from), 0.5f);
  // One blow kills the master, and within a second no mob may be left alive.
  jack._creature->SetDamage(9999, {.source = arena.player.hero()->ctrl});
  game.run(1);
  for (const auto& mob : engine::findAll<Mob>()) EXPECT_FALSE(mob->alive) << mob->creatureID;
}

TEST(Masters, aStunnedMonkBurnsAllTheSame) {
  engine::Game game(newGame());
  Arena arena = enter(game, caseOf("MiniBoss_SUN_MONK"), CharacterClasses::WARRIOR);
  auto& monk = *arena.boss->get<BossAI_M_SunMonk>();
  arena.player.hero()->Immortal = true;
  game.run(1);
  monk._creature->HP = 0.69f * monk._creature->HP_max();
  for (int i = 0; i < 900 && monk.anim->state() != "Kindles"; ++i) game.frame();
  ASSERT_EQ(monk.anim->state(), "Kindles");
  game.run(0.3);
  stun(*monk._creature);
  game.run(0.3);
  // The stun has cut the animation short before the flame appeared. The checks after six seconds
  // show that the second phase is completed all the same, with its flame and its projectile.
  EXPECT_FALSE(monk.secondPhase_headFlameGo->isActive());
  game.run(6);
  EXPECT_TRUE(monk.secondPhase_headFlameGo->isActive());
  EXPECT_EQ(monk.arrowGo, monk.secondPhase_projectileTemplate);
}
