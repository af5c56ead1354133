#include "game/flow/launch.h"

#include "engine/core/time.h"
#include "engine/core/type.h"
#include "engine/input/devices.h"
#include "engine/platform/device.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/label.h"
#include "game/dungeon/kinds.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(OnGameLaunch, go_tvWarning_root, tmp_tvWarning, cameraTemplate, go_loadingIndicator)

namespace {

constexpr const char* menu = "mainMenu";

void show(const engine::Ref<engine::SceneObject>& object, bool on) {
  if (object) object->setActive(on);
}

// A television's own, whatever was chosen before; German ones get English.
void chooseLanguage() {
  constexpr int english = 0, german = 4;
  const int language = SettingsManager::SystemLanguage().value_or(english);
  FileBasedPrefs::SetInt(keys::lang, language == german ? english : language);
  SettingsManager::UpdateCurrentLocalization();
}

}  // namespace

void OnGameLaunch::created() { show(go_tvWarning_root, false); }

void OnGameLaunch::started() {
  if (IsRequiredControllerOrKeyboard())
    start(WaitController());
  else
    engine::scenes::load(menu);
}

bool OnGameLaunch::IsRequiredControllerOrKeyboard() {
  return isTV = engine::platform::device() == engine::platform::Device::TV;
}

engine::Routine OnGameLaunch::WaitController() {
  const auto camera =
      cameraTemplate ? engine::spawn(cameraTemplate) : engine::Ref<engine::SceneObject>();
  show(go_loadingIndicator, false);
  chooseLanguage();
  show(go_tvWarning_root, true);
  if (tmp_tvWarning) tmp_tvWarning->text(engine::texts::translate("UI/MainMenu/TVWarning"));
  while (!engine::input::anythingHeld()) {
    if (tmp_tvWarning) {
      const auto wave = static_cast<float>(std::fmod(engine::time::unscaledNow(), 2));
      tmp_tvWarning->colour.a = 0.35f + 1 - std::abs(wave - 1);
    }
    co_await engine::frameEnd();
  }
  if (!engine::input::gamepads().empty())
    FileBasedPrefs::SetInt(keys::input, static_cast<int>(InputTypes::GAMEPAD));
  if (tmp_tvWarning) {
    tmp_tvWarning->colour = {1, 1, 1, 1};
    tmp_tvWarning->text(engine::texts::translate("UI/MainMenu/TVWarning_2"));
  }
  show(go_loadingIndicator, true);
  if (camera) engine::destroy(camera);
  engine::scenes::load(menu);
}
