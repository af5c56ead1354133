// Saving from the camp, and the messages about it.
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/ui/text/label.h"
#include "game/persistence/snapshot.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/start.h"
#include "tests/visitor.h"

class SavingByHand : public testing::TestWithParam<Visitor::With> {};
INSTANTIATE_TEST_SUITE_P(EveryDevice, SavingByHand, testing::ValuesIn(Visitor::everyDevice));

TEST_P(SavingByHand, writesTheFileAndSaysWhere) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  SettingsManager::StaticResetAllSettings();
  skipLessons();
  engine::scenes::load("Base");
  game.run(4);
  engine::files::remove(SavingData::path);
  Visitor visitor(GetParam());
  visitor.use("saveByHand");
  EXPECT_TRUE(engine::files::exists(SavingData::path));
  ASSERT_TRUE(Visitor::find("words"));
  EXPECT_NE(Visitor::find("words")->get<engine::Label>()->text().find(SavingData::path),
            std::string::npos);
  visitor.use("understood");
  game.run(0.5);
  EXPECT_FALSE(Visitor::find("words"));
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}
