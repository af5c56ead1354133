#include "game/flow/launch.h"

#include "engine/core/time.h"
#include "engine/core/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/label.h"
#include "game/dungeon/kinds.h"
#include "game/foundation/prefs.h"

COMPONENT(OnGameLaunch, go_tvWarning_root, tmp_tvWarning, cameraTemplate, go_loadingIndicator)

namespace {

constexpr const char* menu = "mainMenu";

void show(const engine::Ref<engine::SceneObject>& object, bool on) {
  if (object) object->setActive(on);
}

// Languages as saves store them.
void chooseLanguage() {
  constexpr std::tuple<std::string_view, const char*, int> known[] = {
      {"pt", "pt-BR", 3}, {"ru", "ru", 1}, {"uk", "uk", 2}, {"", "en", 0}};
  const char* device = std::getenv("LANG");
  for (const auto& [prefix, code, index] : known)
    if (std::string_view(device ? device : "").starts_with(prefix)) {
      FileBasedPrefs::SetInt("lang", index);
      return engine::texts::language(code);
    }
}

}  // namespace

void OnGameLaunch::created() { show(go_tvWarning_root, false); }

void OnGameLaunch::started() {
  if (IsRequiredControllerOrKeyboard())
    start(WaitController());
  else
    engine::scenes::load(menu);
}

// Computers and phones are none.
bool OnGameLaunch::IsRequiredControllerOrKeyboard() { return isTV = false; }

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
    FileBasedPrefs::SetInt("input", static_cast<int>(InputTypes::GAMEPAD));
  if (tmp_tvWarning) {
    tmp_tvWarning->colour = {1, 1, 1, 1};
    tmp_tvWarning->text(engine::texts::translate("UI/MainMenu/TVWarning_2"));
  }
  show(go_loadingIndicator, true);
  if (camera) engine::destroy(camera);
  engine::scenes::load(menu);
}
