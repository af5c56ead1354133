// The backup of all progress that the fortress makes on its own.
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/storage/files.h"
#include "game/camp/fortress/base_manager.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/prefs.h"
#include "game/persistence/snapshot.h"

using Prefs = FileBasedPrefs;

TEST(HourlySave, keepsTheFurtherProgressAndGivesUpWhereNothingCanBeWritten) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  const auto levelSavedAt = [](int day, int hour, int bestiary) {
    engine::Date::pretend(engine::Date::of(2026, 5, day, hour));
    Prefs::SetInt(keys::bld_bestiary, bestiary);
    BaseManager::Autosave_Local();
    return SavingData::GetDATA()->guildLvl();
  };
  const int first = levelSavedAt(11, 9, 2);
  EXPECT_EQ(levelSavedAt(11, 9, 3), first);  // only once per hour
  EXPECT_EQ(levelSavedAt(12, 9, 3), first + 1);
  EXPECT_EQ(levelSavedAt(12, 10, 1), first + 1);
  EXPECT_EQ(levelSavedAt(12, 11, 4), first + 2);

  engine::files::remove(SavingData::path);
  const std::string place = engine::files::dataFolder() + "/" + SavingData::path;
  std::filesystem::create_directory(place);
  engine::Date::pretend(engine::Date::of(2026, 5, 12, 12));
  BaseManager::Autosave_Local();
  EXPECT_EQ(Prefs::GetInt(keys::set_autosaveLocal, 1), 0);
  std::filesystem::remove(place);
  engine::Date::pretend({});
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}
