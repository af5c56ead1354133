/*
 * Plays the ambushes and lairs beside the main way, and takes a picture of each. The work of the
 * first two tests is done by the sides helpers, scene by scene.
 */
#include "tests/play/runs/side_places.h"

#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "tests/play/long/pictures/pictures.h"

namespace {

// Both lists serve the play tests and the pictures, so a scene added here gets both.
constexpr const char* ambushes[] = {"_ambush", "_ambush2", "_ambush3", "_ambush4_bridge"};
constexpr const char* lairs[] = {"subloc_undeadTomb", "subloc_beastLair", "subLocMini_ratLair",
                                 "subLocMini_altarLair", "subLocMini_goblinKitchen"};

}  // namespace

TEST(SidePlaces, everyAmbushIsSurvived) {
  for (const char* scene : ambushes) sides::surviveAmbush(scene);
}

TEST(SidePlaces, everyLairIsPlunderedOnce) {
  for (const char* scene : lairs) sides::plunderLair(scene);
}

TEST_F(Pictures, ofSidePlaces) {
  // The hero is made immortal after each load, as every scene has its own.
  const auto takeHere = [&](const std::string& scene) {
    engine::scenes::load(scene);
    game.run(1.2);
    GameManager::localHero()->Immortal = true;
    take(scene);
  };
  for (const char* scene : ambushes) takeHere(scene);
  for (const char* scene : lairs) takeHere(scene);
}
