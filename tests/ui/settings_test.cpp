#include <gtest/gtest.h>

#include "engine/scene/game.h"
#include "game/foundation/prefs.h"
#include "game/ui/settings/settings_manager.h"

using engine::platform::Device;

TEST(Settings, beginAndResetAsTheDeviceNeedsThem) {
  const struct {
    Device device;
    bool autoTarget;
    InputTypes first, reset;
  } cases[] = {{Device::PC, true, InputTypes::PC, InputTypes::PC},
               {Device::Phone, false, InputTypes::STICK, InputTypes::STICK},
               {Device::TV, false, InputTypes::STICK, InputTypes::PC}};
  for (const auto& [device, autoTarget, first, reset] : cases) {
    SCOPED_TRACE(int(device));
    engine::Game game({.headless = true, .device = device});
    EXPECT_EQ(SettingsManager::main_autoTarget(), autoTarget);
    EXPECT_EQ(SettingsManager::input_type(), first);
    EXPECT_FALSE(SettingsManager::vid_light());
    EXPECT_FLOAT_EQ(SettingsManager::BrightnessStrength(), 2.9f);

    FileBasedPrefs::SetInt("set_shadows", 0);
    SettingsManager::StaticResetAllSettings();
    EXPECT_TRUE(SettingsManager::main_autoTarget());
    EXPECT_EQ(SettingsManager::input_type(), reset);
    EXPECT_TRUE(SettingsManager::vid_light());
    EXPECT_FLOAT_EQ(SettingsManager::BrightnessStrength(), 3.2f);
    EXPECT_FALSE(SettingsManager::vid_shadows()) << "some choices outlast a reset";

    FileBasedPrefs::SetInt("input", 77);
    EXPECT_EQ(SettingsManager::input_type(), InputTypes::PC);
  }
}
