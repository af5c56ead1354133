// Tests every creature that map authors can place, on a map of its own.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/store.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/run/game_manager.h"
#include "game/editor/core/editor_manager.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/music.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/input/player_input_manager.h"
#include "game/maps/model/map_model.h"
#include "game/maps/play.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"
#include "game/scenario/runtime/runtime.h"
#include "game/scenario/runtime/zone.h"
#include "game/ui/hud/target_frame.h"
#include "tests/maps/fixtures.h"

using engine::Ref;
using engine::Vec2;

namespace {

// A map with all creatures, each in its own place.
class PlacedCreatures : public testing::Test {
 protected:
  static constexpr int inRow = 12, apart = 9;
  static constexpr Vec2 amongBosses{40, 12}, farAway{3, 115};

  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  std::vector<std::pair<std::string, Ref<Mob>>> all;

  void play(float seconds) {
    for (int i = 0; i < int(seconds * 60); ++i) game.frame();
  }
  static Ref<Character> hero() { return GameManager::localHero(); }
  static QD_ScenarioRuntime& runtime() { return *CustomMapManager::Current()->scenarioRuntime; }

  void place(c::Factions side, Vec2 heroAt) {
    FileBasedPrefs::SetString(keys::customMapDATA, roomMap("", "", "", inRow * apart + 12));
    engine::scenes::load("CUSTOM_MAP");
    play(0.5f);
    hero()->Immortal = true;
    hero()->object().position(heroAt);
    hero()->hpMax = hero()->HP = 1e6f;
    ClustersManager::Instance->enableOptimization = false;  // or those far away would be inactive
    QuarrydeepMap map;
    const auto palettes = engine::resources::find<InEditor_Manager>("DB/MapPalettes");
    for (const auto& model : palettes->AllMobsList) {
      DungMob record;
      record.path = model->get<SavingObject>()->path;
      const int number = int(map.savingMobs.size());
      record.posInt = {(8 + number % inRow * apart) * 100, (8 + number / inRow * apart) * 100};
      const Vec2 size = model->localScale();
      record.szInt = {int(size.x * 100), int(size.y * 100)};
      record.mobPriority = int(model->get<Mob>()->mobPriority);
      record.autoSize = model->get<Mob>()->autoSetScale;
      record.faction = std::uint8_t(side);
      record.scenarioMapCreatureId = record.path;
      map.savingMobs.emplace_back(record).scenarioDisplayLabel = record.path;
    }
    map.LoadCreatures(false);
    for (const auto& record : map.savingMobs)
      all.emplace_back(record.path, engine::findByName(record.path)->get<Mob>());
    game.frame();
    game.frame();
  }
};

}  // namespace

TEST_F(PlacedCreatures, leaveTheHeroAloneAsAllies) {
  place(c::Factions::Human, amongBosses);
  hero()->Immortal = false;
  for (const auto& [name, mob] : all) mob->HP /= 2;  // because bosses wait until they are hurt
  const float health = hero()->HP;
  for (int i = 0; i < 5; ++i) {
    play(1);
    for (const auto& [name, mob] : all)
      EXPECT_FALSE(mob->get<AIController>()->_target == &hero()->object()) << name;
  }
  EXPECT_GE(hero()->HP, health);
}

TEST_F(PlacedCreatures, haveAHealthBarAndDieAlone) {
  place(c::Factions::Monster, farAway);
  const auto frame = PlayerInputManager::Instance->targetStatsUI.at(0);
  std::size_t living = all.size();
  for (const auto& [name, mob] : all) {
    frame->UpdateStats(mob);
    EXPECT_TRUE(frame->object().isActive()) << name;
    runtime().ExecuteEditCreatureAction(
        nullptr, std::make_shared<QD_ActionData>(QD_ActionData{
                     .type = QD_ActionData::ActionTypes::EditCreature,
                     .editCreatureSource = QD_CreatureSelectionSource::MapCreature,
                     .editCreatureMapCreatureId = name,
                     .editCreatureOperation = QD_EditCreatureOperations::KillInstantly}));
    play(0.05f);
    EXPECT_FALSE(mob && mob->alive) << name;
    const auto left = std::size_t(std::ranges::count_if(
        all, [](const auto& one) { return one.second && one.second->alive; }));
    EXPECT_EQ(left, --living) << name << " took others along";
    living = left;
  }
  for (const char* counter : {"SlimeBoss", "GhostBoss", "PaladinBoss"})
    EXPECT_FALSE(FileBasedPrefs::HasKey(counter)) << counter;
}

TEST_F(PlacedCreatures, goWhereTheScenarioSendsThem) {
  place(c::Factions::Monster, amongBosses);
  const auto action = std::make_shared<QD_ActionData>();
  action->spawnBehaviors = {std::make_shared<QD_SpawnBehaviorData>(QD_SpawnBehaviorData{
      .type = QD_SpawnBehaviorTypes::MoveToZone, .arriveDistance = 1, .ignoreAggro = true})};
  std::map<std::string, Vec2> goals;
  for (const auto& [name, mob] : all) {
    const Vec2 goal = goals[name] = Vec2(mob->object().position()) + Vec2{5, 0};
    const auto zone = engine::createObject(name + " zone");
    zone->position(goal);
    zone->add<QD_ScenarioZone>().SetZoneId(name);
    action->spawnBehaviors[0]->zoneId = name;
    runtime().ApplySpawnBehaviors(mob->get<AIController>(), action);
  }
  const auto hasArrived = [&](const auto& one) {
    const auto& [name, mob] = one;
    return name == "Bosses/H_DirtDungWorm" || name == "Objects/Dummy" ||  // these never move
           distance(Vec2(mob->object().position()), goals[name]) < 2;
  };
  for (int i = 0; i < 20 && !std::ranges::all_of(all, hasArrived); ++i) play(1);
  for (const auto& one : all) EXPECT_TRUE(hasArrived(one)) << one.first;
}

// The hero goes to each creature, one after the other, from far away. Bosses must hurt him, too.
TEST_F(PlacedCreatures, waitForTheHeroAndFightHim) {
  place(c::Factions::Monster, farAway);
  hero()->Immortal = false;
  play(3);
  EXPECT_EQ(Vec2(hero()->object().position()), farAway);
  EXPECT_EQ(hero()->ctrl->staing, 1);
  EXPECT_FALSE(CameraController::Instance->overrideTarget);
  for (const auto& [name, mob] : all) {
    if (mob->get<BossAI>()) EXPECT_FALSE(mob->get<AIController>()->_target) << name;
    mob->object().setActive(false);
  }
  for (const auto& [name, mob] : all) {
    if (name == "Objects/Dummy") continue;
    GameManager::Instance->NormalizeMobsList();
    mob->object().setActive(true);
    GameManager::Instance->AddMob(mob->get<AIController>(), true);
    hero()->object().position(Vec2(mob->object().position()) + Vec2{1.5f, 0});
    const float health = hero()->HP;
    const auto fights = [&] {
      return mob->get<BossAI>() ? hero()->HP < health
                                : mob->get<AIController>()->_target == &hero()->object();
    };
    for (int i = 0; i < 200 && !fights(); ++i) play(0.1f);
    EXPECT_TRUE(fights()) << name;
    mob->object().setActive(false);
  }
}

TEST_F(PlacedCreatures, keepTheMusicOfAFightUntilTheLastBossHasFallen) {
  using Music = MusicController::MUSIC_STATE;
  place(c::Factions::Monster, farAway);
  std::vector<Ref<Mob>> bosses;
  for (const auto& [name, mob] : all)
    if (name == "Bosses/Boss_Slime" || name == "Bosses/Boss_Ghost") bosses.push_back(mob);
  ASSERT_EQ(bosses.size(), 2u);
  play(4);  // until they have started
  for (const auto& boss : bosses) boss->HP /= 2;
  play(0.5f);
  for (const Music after : {Music::BOSS, Music::DUNGEON}) {
    EXPECT_EQ(MusicController::Instance->MusicState, Music::BOSS);
    bosses.back()->SetDamage(1e6f, {.ignoreShield = true, .ignoreDefencePersent = 100});
    bosses.pop_back();
    play(0.1f);
    EXPECT_EQ(MusicController::Instance->MusicState, after);
  }
}

// The level of the hero and the player's earlier kills must not matter.
TEST_F(PlacedCreatures, areAsStrongAndLargeAsTheirAuthorWants) {
  FileBasedPrefs::SetInt("SlimeBoss", 20);
  FileBasedPrefs::SetInt(keys::realLvl_ + std::string("0"), 50);
  FileBasedPrefs::SetString(keys::customMapDATA, roomMap(""));
  engine::scenes::load("CUSTOM_MAP");
  play(0.5f);
  QuarrydeepMap map;
  DungMob rat;
  rat.path = "Mobs/Rat";
  rat.posInt = {900, 300};
  rat.szInt = {200, 200};
  rat.autoSize = false;
  rat.levelingType = 2;
  rat.leveling_var_1 = 9;
  const auto add = [&](const char* name) {
    map.savingMobs.emplace_back(rat).scenarioDisplayLabel = name;
  };
  add("common");
  rat.mobUpgrade = int(MobUppers::HERO_CAPTAIN);
  add("captain");
  rat.mobUpgrade = 0;
  rat.leveling_var_1 = 30;  // at this level, some get special powers
  for (int i = 0; i < 15; ++i) add("strong");
  rat.path = "Bosses/Boss_Slime";
  rat.levelingType = 0;
  add("king");
  add("twin");
  map.LoadCreatures(false);
  play(0.1f);
  const auto common = engine::findByName("common")->get<Mob>(),
             captain = engine::findByName("captain")->get<Mob>();
  EXPECT_EQ(captain->Armor, common->Armor + 100);
  EXPECT_FLOAT_EQ(captain->ctrl->speed_move, common->ctrl->speed_move * 1.3f);
  EXPECT_EQ(captain->HP, captain->HP_max());
  int special = 0;
  for (const auto& mob : engine::findAll<Mob>()) {
    if (mob->object().name != "strong") continue;
    EXPECT_EQ(mob->object().localScale().x, 2) << engine::enumName(mob->upper);
    special += mob->upper != MobUppers::normal;
  }
  EXPECT_GT(special, 0);

  const auto king = engine::findByName("king")->get<Mob>(),
             twin = engine::findByName("twin")->get<Mob>();
  EXPECT_EQ(king->HP_max(), 1125);  // 50 % more than 750
  hero()->Immortal = true;
  GameManager::Instance->AddMob(king->get<AIController>(), true);
  GameManager::Instance->RemoveMob(twin->get<AIController>());
  king->HP = twin->HP = 100;
  king->hp_reg = twin->hp_reg = 10;
  play(3);
  EXPECT_GT(king->HP, 100);
  EXPECT_FLOAT_EQ(king->HP, twin->HP);  // heals in its own steps, and not also in those of the run
}
