// Takes pictures of the settings, on three screens and in three languages.
#include <filesystem>

#include "game/persistence/snapshot.h"
#include "tests/ui/settings_support.h"

TEST(PicturesOfSettings, onEveryScreen) {
  using Device = SettingsScene::Device;
  using With = Visitor::With;
  // Each row pairs a screen with a language, a device and a way of input, so three rounds cover
  // these without trying all combinations.
  const struct {
    engine::Int2 size;
    int language;
    Device device;
    With hands;
  } screens[] = {{{1280, 720}, 0, Device::PC, With::Mouse},
                 {{1024, 768}, 4, Device::PC, With::Gamepad},
                 {{2340, 1080}, 1, Device::Phone, With::Touch}};
  std::filesystem::create_directory("pictures");
  for (const auto& screen : screens) {
    // Each round has a scene of its own, made for the row's size and device. The language is
    // stored before the scene loads.
    SettingsScene scene(screen.device, screen.size, true);
    FileBasedPrefs::SetInt("lang", screen.language);
    scene.load();
    // These tests don't use the Pictures fixture, so drawing is switched on here for two frames in
    // the same way. The width keeps the rounds apart, as in "settings 1280 main.png" and "settings
    // 1024 main.png", so two rows must not share one.
    const auto take = [&](const std::string& name) {
      scene.game.draws = true;
      scene.game.frame();
      scene.game.frame();
      scene.game.draws = false;
      scene.game.screenshot("pictures/settings " + std::to_string(screen.size.x) + " " + name +
                            ".png");
    };
    Visitor player(screen.hands);
    scene.open();
    for (const char* tab :
         {"main", "video", "camera", "sound", "destroyFilters", "account", "input"}) {
      player.use(std::string("tab_") + tab);
      take(tab);
    }
    // Touch has a layout of buttons where the others have key bindings, so the controls to use
    // differ. After the layout is finished, touch also closes the settings and uses DefPause, and
    // its picture "after" shows that state.
    const bool isTouched = screen.hands == With::Touch;
    player.use(isTouched ? "inp_stickButSettings" : "inp_keyBindingButton");
    take("own controls");
    player.use(isTouched ? "finishLayout" : "resetKeys");
    if (isTouched)
      for (const char* name : {"closeSettings", "DefPause"}) player.use(name);
    take("after");

    // Loads again, so that the question about two saves doesn't lie over what the steps above left
    // open.
    scene.load();
    const auto save = SavingData::fresh();
    // The touch round offers a save of game version 1.2, the two others one of 0.9, so the
    // pictures cover both.
    save->SetData(SavingDataClass{
        .gameVersion = isTouched ? "1.2" : "0.9", .date_year = 2024, .buildingsLvls = {12}});
    // The second argument is false for the gamepad round only, which shows the screen's other form
    // as well.
    scene.settings().ShowLoadingScreen(save, screen.hands != With::Gamepad, false, {});
    scene.game.run(0.4);
    take("two saves");
  }
}
