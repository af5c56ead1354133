/*
 * Checks how settings get their values: from the device, from a reset, from keys an earlier game
 * stored, and from the limits put on bad numbers. Each test starts its own game, writes raw keys
 * through FileBasedPrefs and reads them back through the static getters of SettingsManager. The
 * last test also adds the component itself and follows the values into its controls.
 */
#include <gtest/gtest.h>

#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/slider.h"
#include "game/foundation/prefs.h"
#include "game/ui/settings/settings_manager.h"

using engine::platform::Device;

TEST(Settings, beginAndResetAsTheDeviceNeedsThem) {
  // `first` is the input type before anything is stored and `reset` the one a reset writes. They
  // differ on a TV, which begins with STICK but is reset to PC.
  const struct {
    Device device;
    bool autoTarget;
    InputTypes first, reset;
  } cases[] = {{Device::PC, true, InputTypes::PC, InputTypes::PC},
               {Device::Phone, false, InputTypes::STICK, InputTypes::STICK},
               {Device::TV, false, InputTypes::STICK, InputTypes::PC}};
  for (const auto& [device, autoTarget, first, reset] : cases) {
    SCOPED_TRACE(int(device));
    // A new game per case empties the store. Otherwise the light switched on by the reset of the
    // previous case would break the check for false below.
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

    // No input type has the number 77, so the getter falls back to PC, even on the phone, whose
    // reset has just chosen STICK.
    FileBasedPrefs::SetInt("input", 77);
    EXPECT_EQ(SettingsManager::input_type(), InputTypes::PC);
    // Far too low numbers end at the lower limit of each setting, which is 0 for the brightness
    // and 0.5 for the cursor.
    for (const char* key : {"set_brightness", "inp_cursorSize"}) FileBasedPrefs::SetInt(key, -1000);
    EXPECT_EQ(SettingsManager::vid_brightness(), 0);
    EXPECT_EQ(SettingsManager::inp_cursorSize(), 0.5f) << "it can still be seen";
  }
}

TEST(Settings, ofAPhoneForgetTheKeysOfThePcThatWasPlayedOnBefore) {
  engine::Game game({.headless = true, .device = Device::Phone});
  FileBasedPrefs::SetInt("input", int(InputTypes::PC));
  // The same stored value is treated differently by the two calls: the first replaces it, the
  // second keeps it. FollowDevice therefore has to remember that it has already adapted to this
  // device.
  SettingsManager::FollowDevice();
  EXPECT_EQ(SettingsManager::input_type(), InputTypes::STICK);
  EXPECT_TRUE(SettingsManager::main_autoTarget());
  FileBasedPrefs::SetInt("input", int(InputTypes::PC));
  SettingsManager::FollowDevice();
  EXPECT_EQ(SettingsManager::input_type(), InputTypes::PC) << "this phone has a keyboard";
}

TEST(Settings, migrateOnceAndFillTheirControls) {
  engine::Game game({.headless = true});
  const std::pair<const char*, int> stored[] = {{"vibration", 0},
                                                {"uiMin", 0},
                                                {"autoTarget", 0},
                                                {"gamepadStyle", 1},
                                                {"gamepadStyle_forced", -1},
                                                {"set_cursorMod", 9},
                                                {"input", 1}};
  for (const auto& [key, value] : stored) FileBasedPrefs::SetInt(key, value);
  FileBasedPrefs::SetFloat("inp_cursorSize", 1.5f);
  // Adding the component converts the old keys, so they have to be stored before this line. The 0
  // under "autoTarget" becomes true here, whereas the 0 written further down stays, because the
  // conversion happens once.
  auto& settings = engine::createObject("settings")->add<SettingsManager>();
  EXPECT_FALSE(SettingsManager::NeedVibration(true) || SettingsManager::NeedVibration(false));
  EXPECT_TRUE(SettingsManager::inp_toggleMinUI() && SettingsManager::main_autoTarget());
  EXPECT_EQ(FileBasedPrefs::GetInt("input"), int(InputTypes::PC));
  EXPECT_EQ(SettingsManager::gamepadIconsType(), 1);

  const auto control = [] { return engine::createObject("control"); };
  settings._main_autoTarget = &control()->add<engine::Toggle>();
  settings._main_vibration = &control()->add<engine::Toggle>();
  settings._inp_cursorMod = &control()->add<engine::Dropdown>();
  settings._inp_cursorSize = &control()->add<engine::Slider>();
  // The slider shows ten times the stored size, so 1.5 becomes 15 and needs a range that reaches
  // that far.
  settings._inp_cursorSize->most = 20;
  settings._cam_speed = &control()->add<engine::Slider>();
  FileBasedPrefs::SetInt("autoTarget", 0);
  FileBasedPrefs::SetInt("gamepadVibration", 1);
  settings.Initialize();
  EXPECT_FALSE(settings._main_autoTarget->value()) << "what he chose afterwards holds";
  EXPECT_TRUE(settings._main_vibration->value());
  // The stored 9 is brought down to 2.
  EXPECT_EQ(settings._inp_cursorMod->value(), 2);
  EXPECT_FLOAT_EQ(settings._inp_cursorSize->value(), 15);
  EXPECT_FLOAT_EQ(settings._cam_speed->value(), 0.2f);
}
