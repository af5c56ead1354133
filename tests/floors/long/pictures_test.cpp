#include <gtest/gtest.h>

#include <filesystem>

#include "game/heroes/character.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/floors/inspect.h"

using engine::Int2;

namespace {

void photograph(FloorVisit& visit, engine::Vec2 from, const std::string& name) {
  std::filesystem::create_directories("pictures/rooms");
  SettingsManager::StaticResetAllSettings();
  GameManager::localHero()->Immortal = true;
  GameManager::localHero()->object().position(from);
  visit.game.draws = false;
  visit.game.run(4);  // the camera has come, and the floor's title is gone
  visit.game.draws = true;
  visit.game.frame();
  visit.game.screenshot("pictures/rooms/" + name + ".png");
}

}  // namespace

TEST(PicturesOfRooms, showEachSecretBeforeAndAfter) {
  for (const std::string name :
       {"Secret_Hoard", "Secret_Guarded", "Secret_Shrine", "Secret_Double", "Catacombs_Stores"}) {
    std::optional<FloorVisit> visit;
    const Generation::RoomSecret& secret = findSecret(visit, name, true);
    for (Int2 wall : secret.secretTilesCorridor)
      for (Int2 step : {Int2{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
        const Int2 before = wall + step;
        if (!secret.isSecret || !visit->floor().TileEquals(before.x, before.y, c::TileTypes::floor))
          continue;
        photograph(*visit, before, name + "_hidden");
        visit->generator().ShowSecretRoom(0, false);
      }
    photograph(*visit, secret.Center() - engine::Vec2{0.5f, 1.5f}, name + "_found");
  }
}

TEST(PicturesOfRooms, showAFurnishedFloor) {
  FloorVisit visit({.seed = 5, .depth = 3, .pictures = true});
  int number = 0;
  for (const auto& room : visit.generator().rooms)
    photograph(visit, engine::Int2{int(room->centerX()), room->y1 + 1},
               "room_" + std::to_string(++number));
}
