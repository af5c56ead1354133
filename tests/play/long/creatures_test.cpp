// Each monster against heroes who don't fight back: `./test --long Creatures`.
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/assets/resources.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "tests/play/runs/prey.h"
#include "tests/together.h"

using engine::SceneObject;

namespace {

// The monster must have an AIController, as its list is read without a check.
bool has(const SceneObject& monster, BEHAVIORS behaviour) {
  return std::ranges::count(monster.get<AIController>()->behaviorsList, behaviour) > 0;
}

// Loading the models needs a running game, so this one lives just as long as the search. Only
// names are returned, and each hall can look up its monster by them later.
std::vector<std::string> monstersThat(bool (*matches)(const SceneObject&)) {
  const engine::Game game({.content = "content", .baked = "baked", .headless = true});
  std::vector<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator("content/Mobs")) {
    const std::string name = "Mobs/" + file.path().stem().string();
    const auto model = engine::resources::find<SceneObject>(name);
    const auto mob = model->get<Mob>();
    // Leaves out files without a Mob, humans, and mobs without an ID. The null check must come
    // first.
    const bool isMonster = mob && mob->faction != c::Factions::Human && !mob->creatureID.empty();
    if (isMonster && matches(*model)) names.push_back(name);
  }
  return names;
}

}  // namespace

// Slow monsters need some seconds to arrive. Those that charge or teleport pause in between.
TEST(Creatures, hurtHeroesWhoStandWalkAwayOrPressAgainstThem) {
  // The others run to the stairs with what they have stolen.
  const auto monsters =
      monstersThat([](const auto& one) { return !has(one, BEHAVIORS::ESCAPE_APPROACHING); });
  // Without this, a search that finds hardly any monsters would let the test pass.
  ASSERT_GT(monsters.size(), 80u);
  const auto results = doTogether(int(monsters.size()), 300, [&](int i) {
    PreyHall hall;
    std::string harmless;
    // One hall serves all three kinds of prey in turn. A longest peace of 12 is accepted and one
    // of 16 is reported, and an empty text means that the monster did well.
    for (const auto& [prey, what] : {std::pair{Prey::Stands, "who stands"},
                                     {Prey::WalksAway, "who walks away"},
                                     {Prey::PressesAgainstIt, "who presses against it"}})
      if (const double peace = hall.longestPeace(monsters[std::size_t(i)], prey, 40); peace > 15)
        harmless += std::string("leaves him alone ") + what + "; ";
    return harmless;
  });
  for (std::size_t i = 0; i < monsters.size(); ++i) EXPECT_EQ(results[i], "") << monsters[i];
}
