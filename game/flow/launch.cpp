#include "game/flow/launch.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/platform/device.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/kinds.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/persistence/stored_value_repair.h"
#include "game/ui/kit/display.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(OnGameLaunch, go_tvWarning_root, tmp_tvWarning, cameraTemplate, go_loadingIndicator)

using display::show;

namespace {

constexpr const char* menu = "mainMenu";

// Always uses the television's own language, but English instead of German.
void chooseLanguage() {
  constexpr int english = 0, german = 4;
  const int language = SettingsManager::SystemLanguage().value_or(english);
  FileBasedPrefs::SetInt(keys::lang, language == german ? english : language);
  SettingsManager::UpdateCurrentLocalization();
}

struct Controllers {
  bool gamepad = !engine::input::gamepads().empty();
  bool keyboard = engine::input::player(0).usesKeyboard;
  bool mouse = engine::input::player(0).usesMouse;

  bool any() const { return gamepad || keyboard || mouse; }
};

// With only a keyboard or only a mouse, the player's choice is kept.
void chooseInput(const Controllers& found) {
  if (found.gamepad)
    FileBasedPrefs::SetInt(keys::input, static_cast<int>(InputTypes::GAMEPAD));
  else if (found.keyboard && found.mouse)
    FileBasedPrefs::SetInt(keys::input, static_cast<int>(InputTypes::PC));
}

}  // namespace

void OnGameLaunch::created() {
  repairStoredValues();  // before anything reads the stored values
  show(go_tvWarning_root, false);
}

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
  if (!Controllers().any()) show(go_tvWarning_root, true);
  chooseLanguage();
  if (tmp_tvWarning) tmp_tvWarning->text(engine::texts::translate("UI/MainMenu/TVWarning"));
  while (!Controllers().any()) co_await engine::frameEnd();
  const Controllers found;
  for (int frames = 0; frames < 2; ++frames) co_await engine::frameEnd();
  chooseInput(found);
  show(go_tvWarning_root, true);
  while (!engine::input::anyInputHeld()) {
    if (tmp_tvWarning) {
      const auto wave = static_cast<float>(std::fmod(engine::time::unscaledNow(), 2));
      tmp_tvWarning->colour = {1, 1, 1, 0.35f + 1 - std::abs(wave - 1)};
    }
    co_await engine::frameEnd();
  }
  if (tmp_tvWarning) {
    tmp_tvWarning->colour = {1, 1, 1, 1};
    tmp_tvWarning->text(engine::texts::translate("UI/MainMenu/TVWarning_2"));
  }
  show(go_loadingIndicator, true);
  if (camera) engine::destroy(camera);
  engine::scenes::load(menu);
}
