/*
 * Fights the slime boss in its lair, partly with the automatic player and partly by setting its
 * fields to reach a given moment. A Lair is built for each fight and gives access to the slime and
 * the player. What must be in storage, such as an earlier victory or a fallen hero, has to be
 * written before the Lair is built. The tests cover the phases, the rise and end of the fight, the
 * fans of shots, the brood and the loot.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/render/renderer.h"
#include "engine/storage/json.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/usables/doors.h"
#include "game/foundation/music.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/mob.h"
#include "game/monsters/wind_up.h"
#include "tests/play/player/witness.h"
#include "tests/play/runs/lair.h"

using Phase = BossAI_Slime::BOSS_SLIME_PHASES;
using Music = MusicController::MUSIC_STATE;

class Slime : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};

  // Counts the enabled spawners; those that are present but switched off do not count.
  static auto spawnersAwake() {
    return std::ranges::count_if(engine::findAll<Spawner>(),
                                 [](const auto& one) { return one->isEnabled(); });
  }
  // Marks the damage as not the player's, unlike the hit in the last test, which names the hero as
  // its source.
  static void hit(Creature& creature, float damage) {
    creature.SetDamage(damage, {.critical = -100, .notPlayerDamage = true});
  }
};

// Phases are random, so heroes may need several slimes to see them all.
TEST_F(Slime, isBeatenByEveryHeroWhoSeesAllItsPhases) {
  for (const auto hero :
       {CharacterClasses::WARRIOR, CharacterClasses::ARCHER, CharacterClasses::WIZARD,
        CharacterClasses::HUNTER, CharacterClasses::BERSERKER, CharacterClasses::NECROM}) {
    std::set<Phase> seen;
    // Stops as soon as three phases were seen, and gives up after five fights.
    for (int fights = 0; fights < 5 && seen.size() < 3; ++fights) {
      // A stored victory would make the next slime stronger, so each fight starts without one.
      FileBasedPrefs::DeleteKey("SlimeBoss");
      Lair lair(game, hero);
      Witness witness;
      lair.fight([&] {
        seen.insert(lair.slime->BossPhase);
        witness.look(lair.player);
      });
      EXPECT_EQ(witness.faults, std::vector<std::string>{});
      ASSERT_FALSE(lair.slime->_creature->alive) << engine::enumName(hero);
    }
    EXPECT_EQ(seen.size(), 3) << engine::enumName(hero);
  }
}

// Follows one fight from the entrance to the reward. First the slime must not have started
// fighting; then its health is set by hand to reach each stage. A second Lair at the end shows
// what the stored victory changes.
TEST_F(Slime, holdsTheHeroThenFightsAndItsDeathIsStoredOnce) {
  Lair lair(game, CharacterClasses::WARRIOR);
  BossAI_Slime& slime = *lair.slime;
  Creature& body = *slime._creature;
  EXPECT_EQ(slime.textName->text(), "Slime King");
  EXPECT_EQ(MusicController::Instance->MusicState, Music::BOSS);
  EXPECT_EQ(lair.player.hero()->ctrl->staing, 0);
  EXPECT_FALSE(slime.FightStarted);
  EXPECT_TRUE(engine::findByTag("Stairs").empty());
  const float health = body.HP, damage = body.attackDamage;
  game.run(1.8);
  EXPECT_EQ(lair.player.hero()->ctrl->staing, 1);
  EXPECT_TRUE(CameraController::Instance->overrideTarget == &slime.object());

  // Sets the health just above and just below 60 percent: at 0.61 no spawner is awake, at 0.59 all
  // four are. The bar must show the same share.
  for (const auto& [share, awake] : {std::pair{0.61f, 0}, {0.59f, 4}}) {
    body.HP = share * health;
    game.run(0.1);
    EXPECT_EQ(spawnersAwake(), awake) << share;
    EXPECT_NEAR(slime.hp1->fillAmount(), share, 0.005);
  }
  game.run(7);
  for (const auto& drain : engine::findAll<Spawner>()) EXPECT_EQ(drain->spawnedCount, 1);

  const auto vault = engine::findFirst<UO_Door>();
  EXPECT_TRUE(vault->needKey && !vault->opened);
  // Counted before the death, so that the check below measures what the victory adds.
  const auto containers = engine::findAll<Container>().size();
  hit(body, 5 * health);
  // Called by hand after the deadly hit. The reward must still be two containers and one staircase
  // in all.
  slime.OnDeath();
  game.run(3);
  EXPECT_EQ(FileBasedPrefs::GetInt("SlimeBoss"), 2);
  EXPECT_EQ(FileBasedPrefs::GetInt(keys::prison), 1);
  EXPECT_EQ(engine::findAll<Container>().size(), containers + 2);
  EXPECT_EQ(engine::findByTag("Stairs").size(), 1);
  EXPECT_TRUE(vault->opened);
  EXPECT_EQ(spawnersAwake(), 0);
  EXPECT_FALSE(slime.hp1->object().isActiveInHierarchy());
  EXPECT_EQ(MusicController::Instance->MusicState, Music::DUNGEON);

  Lair next(game, CharacterClasses::WARRIOR);
  EXPECT_EQ(next.slime->textName->text(), "Slime King II");
  // Health grows in the ratio of 2 to 1.5: a first slime with 300 would be followed by one with
  // 400.
  EXPECT_FLOAT_EQ(next.slime->_creature->HP, health / 1.5f * 2);
  EXPECT_FLOAT_EQ(next.slime->_creature->attackDamage, damage + 2);
}

TEST_F(Slime, announcesFansThatWidenAsItWeakens) {
  for (const auto& [share, spits] : {std::pair{1.f, 1}, {0.8f, 3}, {0.5f, 5}, {0.1f, 7}}) {
    Lair lair(game, CharacterClasses::WARRIOR);
    // Keeps the slime in its phase and in its place, so that the number of shots depends on its
    // health alone.
    lair.slime->changePhaseChance = lair.slime->speed_move = 0;
    lair.slime->_creature->HP *= share;
    int warned = 0;
    for (int frame = 0; frame < 400 && !engine::findFirst<ArrowController>(); ++frame) {
      game.frame();
      warned += lair.slime->get<WindUp>()->isWindingUp();
    }
    // Gives the whole fan time to appear, as the loop stops at the first arrow.
    game.run(0.1);
    EXPECT_EQ(engine::findAll<ArrowController>().size(), spits) << share;
    // Counts frames of winding up before the shot, so a fan without a visible warning fails.
    EXPECT_GE(warned, 30) << "frames";
  }
}

TEST_F(Slime, splitsOnlyWhileGreenAndTakesItsBroodWithIt) {
  Lair lair(game, CharacterClasses::WARRIOR);
  BossAI_Slime& slime = *lair.slime;
  Creature& body = *slime._creature;
  lair.player.hero()->Immortal = true;
  slime.spawnersActive = true;  // so its slimes count as active, but not for the floor
  // Returns the whole brood alive after the hits, not the number added by them. The slime itself
  // is a Mob too and is subtracted.
  const auto broodAfterHits = [&](int hits, double pause) {
    for (int i = 0; i < hits; ++i) {
      hit(body, 1);
      game.run(pause);
    }
    return int(engine::findAll<Mob>().size()) - 1;
  };
  game.run(2);
  body.HP /= 2;
  slime.hpAggressive = 0;
  slime.timePoisoned = 100;
  slime.changePhaseChance = 1;
  EXPECT_EQ(broodAfterHits(1, 1), 0);  // turns green while still flashing from this hit
  EXPECT_EQ(body.heroSprite()->colour, (engine::Colour{0, 0.5f, 0, 0.9f}));
  // Five hits 0.25 seconds apart bring just one small slime: hits in quick succession do not each
  // split it.
  EXPECT_EQ(broodAfterHits(5, 0.25), 1);
  // Six slower hits raise the brood from 1 to 4 and no further.
  EXPECT_EQ(broodAfterHits(6, 1.6), 4);
  // Kills one of the four; the count of 4 after two more hits shows that its place was filled
  // again.
  hit(*slime.spawned[0]->get<Mob>(), 500);
  EXPECT_EQ(broodAfterHits(2, 1.6), 4);

  // The death of the slime must take the remaining brood along, so no Mob may be left.
  hit(body, 5000);
  game.run(0.5);
  EXPECT_TRUE(engine::findAll<Mob>().empty());
}

TEST_F(Slime, hasTheItemsOfAHeroWhomItKilled) {
  const DeadCharacterData fallen{
      .location = c::MapTypes::CATACOMBS_BOSS,
      .floor = 1,
      .equipment = std::vector<std::string>(40, R"({"path":"Items/Heads/hood"})")};
  // Stored before the Lair is built, so that the fallen hero's data is there when the floor loads.
  FileBasedPrefs::SetString("DeadCharacterData_0", engine::json::save(fallen));
  for (const char* key : {keys::maxRaids, keys::bld_blacksmith}) FileBasedPrefs::SetInt(key, 13);
  Lair lair(game, CharacterClasses::WARRIOR);
  game.run(0.5);
  FileBasedPrefs::SetFloat(keys::lastRecipeTime, -1000);  // so that the next find may be a recipe
  const auto hero = lair.player.hero();
  hero->eff_devouring = 50;
  // Names the hero as the source, so that the loot is dropped for a kill of his own.
  lair.slime->_creature->SetDamage(99999, {.critical = -100, .source = hero->ctrl});
  game.run(3);
  // The data must be used up, or the same items could be won again.
  EXPECT_FALSE(FileBasedPrefs::HasKey("DeadCharacterData_0"));
  // Recipes for a hood are left out of the count, so a recipe dropped in place of an item would
  // make it fall short of 40.
  EXPECT_EQ(std::ranges::count_if(engine::findAll<ItemDrop>(),
                                  [](const auto& drop) {
                                    return drop->item && drop->item->Name == "hood" &&
                                           !drop->recipe;
                                  }),
            40);
}
