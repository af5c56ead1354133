/*
 * Pretends a date, loads a floor and checks which seasonal monsters, decorations and snow the
 * generation brings. arrive does the first two steps, and guests then reads the mob list of the
 * floor just made. The last test goes further: it spawns each guest with meet, waits until it has
 * hurt the hero, and then lets the automatic player fight them together. Everything goes through
 * the Instance objects of the loaded floor, so arrive must come first.
 */
#include <gtest/gtest.h>

#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/physics/path.h"
#include "engine/render/tilemap.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/surfaces.h"
#include "game/flow/places.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"
#include "tests/play/player/player.h"

using engine::Date;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

// Compared as a whole with the result of guests, so a monster added to the season must be added
// here too.
const std::set<std::string> autumnGuests = {"HalloweenPumpkin", "HalloweenWitch",
                                            "HalloweenNightmare", "Pumpkin"};
const std::set<std::string> winterGuests = {"ChristmasSnowMan", "Santa", "SantasElf",
                                            "RatChristmas"};

class Seasons : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 2}};

  ~Seasons() override {
    // The pretended date is set through a static call and would outlive the fixture, so it is
    // reset for the next test.
    Date::pretend({});
    EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
  }

  // The date must be set before the scene loads, because the floor's guests depend on it.
  void arrive(int month, int day, const std::string& place = "catacombs") {
    Date::pretend(Date::of(2030, month, day, 12));
    engine::scenes::load("floor_" + place);
    game.run(0.3);
  }

  // Returns the visitors of both seasons that may appear on this floor.
  static std::set<std::string> guests() {
    std::set<std::string> found;
    // The list may hold usual monsters as well, so only names from the two sets are kept.
    for (const auto& one : Generation::Instance->GenerateOnAnyFloor.mobsList)
      if (autumnGuests.contains(one->name) || winterGuests.contains(one->name))
        found.insert(one->name);
    return found;
  }

  // The name must come from guests, since the search result is used as found.
  static Ref<Creature> meet(const std::string& name, Vec2 hero) {
    const auto model = std::ranges::find(Generation::Instance->GenerateOnAnyFloor.mobsList, name,
                                         [](const auto& one) { return one->name; });
    // Asks the path grid for a place up to 1.2 to the right of the hero, as the plain offset might
    // lie in a wall.
    const Vec2 beside = engine::PathGrid::Instance->reachable(hero, hero + Vec2{1.2f, 0});
    const auto guest = engine::spawn(*model, {.position = beside});
    guest->get<Creature>()->Init();
    GameManager::Instance->AddMob(guest->get<AIController>(), true);
    return guest->get<Creature>();
  }

  static bool isAlive(const Ref<Creature>& guest) { return guest && guest->alive; }

  static bool hasThing(const std::vector<Ref<SceneObject>>& list, const std::string& name) {
    return std::ranges::any_of(list, [&](const auto& one) { return one->name == name; });
  }
};

}  // namespace

TEST_F(Seasons, bringTheirGuestsAndTakeThemAway) {
  // Autumn is tried on its first and last day, 25 October and 5 November, and on the days just
  // outside. Winter is tried on 20 December, 10 January and the day after. The year is the same
  // for all rows, as each floor is made afresh.
  const struct {
    int month, day;
    std::set<std::string> guests;
  } days[] = {{10, 24, {}}, {10, 25, autumnGuests}, {11, 5, autumnGuests}, {11, 6, {}},
              {6, 1, {}},   {12, 20, winterGuests}, {1, 10, winterGuests}, {1, 11, {}}};
  for (const auto& [month, day, expected] : days) {
    arrive(month, day);
    EXPECT_EQ(guests(), expected) << month << "/" << day;
    const Generation& floor = *Generation::Instance;
    // Checks both ways: the lantern must be there in autumn and must be missing on all other days.
    EXPECT_EQ(hasThing(floor.decorations, "PumpkinLantern"), expected == autumnGuests);
    EXPECT_EQ(hasThing(floor.destrObjects1, "ChristmasTree"), expected == winterGuests);
  }
  for (const char* place : {"crypt", "prison", "tomb", "waterDung", "ruins", "dirtDung"}) {
    arrive(12, 31, place);
    EXPECT_EQ(guests(), winterGuests) << place;
  }
}

TEST_F(Seasons, midwinterSnowActsAsSnowInEveryLand) {
  for (const WorldPlace& place : WorldPlace::all()) {
    arrive(12, 31, place.name());
    const auto layer = Generation::Instance->gridController->tilemap_speedModifier();
    EXPECT_EQ(layer->object().get<TilemapTrigger_CustomMoveSpeed>()->surfaceType,
              FloorSurfaceTypes::Snow)
        << place.name();
    const auto steps = layer->object().get<TilemapTrigger_CustomAppearance>()->customStepsParticles;
    // Exactly one entry, so that no other step effect is mixed with the snow's.
    ASSERT_EQ(steps.size(), 1u) << place.name();
    EXPECT_EQ(steps[0]->name, "SnowStep");
  }
}

TEST_F(Seasons, guestsStrikeAndFall) {
  FileBasedPrefs::SetInt(keys::bld_veterans, 1);
  for (const int month : {10, 12}) {
    arrive(month, 31);
    // Loops over a copy, since destroying monsters may change mobsAI during the loop.
    for (const Ref<AIController>& usual : std::vector(GameManager::Instance->mobsAI))
      engine::destroy(Ref(&usual->object()));
    for (const auto& obstacle : engine::findAll<Container>())
      engine::destroy(Ref(&obstacle->object()));
    Player player;
    Character& hero = *player.hero();
    std::vector<Ref<Creature>> met;
    for (const std::string& name : guests()) {
      met.push_back(meet(name, hero.object().position()));
      // Restores full health for each guest, so that a loss is put down to the one just met.
      hero.HP = hero.hpMax = 400;
      for (int frame = 0; frame < 30 * 60 && hero.HP == hero.hpMax; ++frame) game.frame();
      EXPECT_LT(hero.HP, hero.hpMax) << name << " only looks";
      // Put aside once it has struck, so that it cannot strike in the next guest's place. All
      // return together for the fight below.
      met.back()->object().setActive(false);
    }
    for (const auto& guest : met) guest->object().setActive(true);
    // Stops early when no guest is left alive, and otherwise after 7200 frames.
    for (int frame = 0; frame < 120 * 60 && std::ranges::any_of(met, isAlive); ++frame) {
      player.play();
      game.frame();
    }
    for (const auto& guest : met)
      EXPECT_FALSE(isAlive(guest)) << guest->object().name << " while he is " << player.doing();
    // Lets go of the input before the next month's floor is loaded.
    player.letGo();
  }
}
