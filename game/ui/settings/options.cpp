// SettingsManager: the options for game, picture, camera and sound.
#include "engine/platform/window.h"
#include "engine/render/light.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "game/camp/fortress/base_manager.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/floor/blood.h"
#include "game/dungeon/objects/extra_light.h"
#include "game/dungeon/run/frame_rate.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/touch_layout.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/music.h"
#include "game/foundation/sfx.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/monsters/mob.h"
#include "game/persistence/backend_login.h"
#include "game/ui/hud/popup_text_manager.h"
#include "game/ui/hud/top_bar.h"
#include "game/ui/kit/display.h"
#include "game/ui/settings/controls.h"
#include "game/ui/settings/settings_manager.h"

using controls::allow, controls::store;
using engine::Ref;
using Inactive = engine::SceneObject::Inactive;

namespace {

// Names for the makesSound argument of STORE, which would otherwise be a bare true or false.
constexpr bool clicks = true, silent = false;

}  // namespace

// Defines the handler of an option that only needs to be stored. The name gets an underscore to
// form the control, so cam_shake would use _cam_shake. The list also passes whenNew and
// afterReset, which play no part here. An option with further effects has its handler written out
// below.
#define STORE(name, key, whenNew, afterReset, handler, makesSound) \
  void SettingsManager::handler() {                                \
    if (makesSound) click();                                       \
    store(key, _##name);                                           \
  }
SETTINGS_PLAIN_TOGGLES(STORE)

// --- Game ---

void SettingsManager::Main_OnChangeLang() {
  click();
  store(keys::lang, _main_language);
  // The language must be switched before the calls below, which fill in texts again.
  UpdateCurrentLocalization();
  if (GameManager::Instance) GameManager::Instance->UpdateTranslation();
  if (BaseManager::Instance) BaseManager::Instance->UpdateTranslation();
  if (const auto account = BackendAccount())
    ShowAccount(account->login_success, account->PlayerName);
  translateChoices();
}

// Inp_SetInputType calls this too, after setting the toggle, because the toggle's state is what
// gets stored.
void SettingsManager::Main_OnChangeAutotarget() {
  click();
  store(keys::autoTarget, _main_autoTarget);
  if (const auto layout = TouchLayout::Instance)
    display::show(layout->sensChangeTargetButton,
                  input_type() <= InputTypes::ARROWS && !main_autoTarget());
}

void SettingsManager::Main_OnChangeFPSCounter() {
  click();
  store(keys::fps, _main_countFPS);
  if (const auto readout = engine::findFirst<FrameRate>()) readout->showFPS = main_countFPS();
}

void SettingsManager::Main_OnChangeHidePassEffs() {
  click();
  store(keys::hidePassEffs, _main_hidePassEffs);
  // Each local player has a list of effects of their own, so all of them are rebuilt.
  if (const auto hud = PlayerInputManager::Instance)
    for (int player = 0; player < KeyBinding::localPlayerCount(); ++player)
      hud->UpdateBuffsList(player);
}

void SettingsManager::Main_OnChangeBlood() {
  click();
  store(keys::blood, _main_blood);
  // Only switching off needs work at once, to remove the blood that is already there.
  if (BloodManager::Instance && !main_blood()) BloodManager::Instance->BloodListClear();
}

void SettingsManager::Main_OnChangeShowMapAndPets() {
  click();
  store(keys::set_showMapAndPets, _main_showMapAndPets);
  const auto run = GameManager::Instance;
  // The run is used right after this test without a null check of its own, so hasHero() must be
  // false when there is no run.
  if (!hasHero() || !run->rightBar) return;
  run->CheckPetsUiRightButton();
  run->rightBar->UpdateTabs();
}

void SettingsManager::Main_OnChangeHalfInventory() {
  click();
  store(keys::set_halfInventory, _main_halfInventory);
  // KeyBinding keeps its own copy of this option, which has to be updated with each change.
  KeyBinding::_splitScreenHalfInventory = main_halfInventory();
}

// --- Picture ---

// With vertical sync, the display sets the pace. The limit is for drivers that ignore the setting.
static void applyFrameCap() {
  // The stored option is a position in this list, not a rate: 1 means 60 frames. It must be from 0
  // to 3, as it is not checked here.
  constexpr int caps[] = {30, 60, 90, 120}, fastestDisplay = 360;
  engine::Game::current()->frameCap =
      SettingsManager::vid_vsync() ? fastestDisplay : caps[SettingsManager::vid_fps()];
}

// Works from the stored options, so callers store first. The first loop runs in any scene, the
// rest only during a run.
static void applyOtherLights() {
  for (const auto& light : engine::findAll<OtherLight_Enabled>()) light->enabled();
  if (!GameManager::Instance) return;
  const bool on = SettingsManager::vid_otherLight();
  for (const auto& object : engine::findByTag("OtherLight"))
    if (const auto light = object->getInChildren<engine::Light>()) light->setEnabled(on);
  // The heroes' own light goes the opposite way: 0.9 without the other lights and 0.76 with them.
  for (const auto& hero : GameManager::Instance->Player_Local())
    if (const auto light = hero->object().getInChildren<engine::Light>())
      light->intensity = on ? 0.76f : 0.9f;
}

void SettingsManager::Vid_Brigtness() {
  store(keys::set_brightness, _vid_brightness);
  if (CameraController::Instance) CameraController::Instance->ApplySettings();
}

void SettingsManager::Vid_SetFPS() {
  click();
  // Stores the position in the list, which applyFrameCap translates into a rate.
  if (_vid_fps) storeOption(keys::set_fps, int(_vid_fps->value()));
  applyFrameCap();
}

void SettingsManager::Vid_VSync() {
  click();
  store(keys::set_vsync, _vid_vsync);
  engine::window::verticalSync(vid_vsync());
  // The cap depends on the option stored above. The list of rates is disabled below because its
  // choice has no effect during vertical sync.
  applyFrameCap();
  allow(_vid_fps, !vid_vsync());
}

void SettingsManager::Vid_SetLight() {
  click();
  store(keys::set_light, _vid_light);
  if (CameraController::Instance) CameraController::Instance->UpdateGlobalLight(vid_light());
  if (GameManager::Instance) GameManager::Instance->UpdateLighting();
  // Whether this toggle shows on or off depends on the lighting, so it is refreshed after the
  // lighting has been stored.
  controls::setSilently(_vid_otherLight, vid_otherLight());
  allow(_vid_otherLight, vid_light());
  // While the settings are still being set up, the lights of the scene are left alone.
  if (initialized) applyOtherLights();
}

// While lighting is off, this toggle is off, too, whatever the player has chosen.
void SettingsManager::Vid_SetOtherLight() {
  click();
  // Keeps the player's choice while lighting is off. If the other lights were on, the toggle shows
  // off without storing that, and it is on again once lighting returns.
  if (vid_light()) store(keys::set_otherLight, _vid_otherLight);
  applyOtherLights();
}

void SettingsManager::Vid_SetCreaturesShadows() {
  store(keys::set_shadows, _vid_shadows);
  // Reaches the monsters that are in the scene now.
  for (const auto& monster : engine::findAll<Mob>()) monster->EnableShadows(vid_shadows());
}

void SettingsManager::Vid_Blur() {
  click();
  store(keys::set_blur, _vid_blur);
  if (CameraController::Instance) CameraController::Instance->ApplySettings();
  // Inactive backdrops are included, so that windows which are closed now also follow the option
  // when they open.
  for (const auto& backdrop : engine::findAll<engine::Backdrop>(Inactive::Include))
    backdrop->setEnabled(vid_blur());
  const auto run = GameManager::Instance;
  if (!run || !run->BlackScreen) return;
  run->BlackScreen->setActive(true);
  // Without blur, the screen is much more transparent: 0.4 instead of 0.9.
  run->BlackScreen->get<engine::Image>()->colour = {1, 1, 1, vid_blur() ? 0.9f : 0.4f};
}

void SettingsManager::Vid_Popups() {
  click();
  store(keys::set_popups, _vid_popups);
  if (const auto texts = engine::findFirst<PopupTextManager>()) texts->showPopup = vid_popups();
}

void SettingsManager::Vid_HDR() {
  store(keys::set_hdr, _vid_hdr);
  if (CameraController::Instance) CameraController::Instance->SetHDR(vid_hdr());
}

// --- Camera ---

void SettingsManager::Cam_OnChangeSpeed() {
  store(keys::CamSmooth, _cam_speed);
  // The camera holds its own copy of the value, so a running one has to be told. The next two
  // handlers do the same.
  if (CameraController::Instance) CameraController::Instance->smooth = cam_speed();
}

void SettingsManager::Cam_FollowDirection() {
  click();
  store(keys::camSmart, _cam_offset);
  if (CameraController::Instance) CameraController::Instance->smartCamera = cam_offset();
}

void SettingsManager::Cam_Shake() {
  click();
  store(keys::camShake, _cam_shake);
  if (CameraController::Instance) CameraController::Instance->shake = cam_shake();
}

// --- Sound ---

void SettingsManager::Sound_EnableMusic() {
  click();
  store(keys::set_enblMusic, _sound_toggleMusic);
  allow(_sound_volMusic, sound_toggleMusic());
  // Applies the toggle through the volume: 0 when music is off, otherwise the stored volume.
  Sound_ChangeVolumeMusic();
  // Music that started while muted has not been chosen yet.
  const auto music = MusicController::Instance;
  if (initialized && music && music->curClip == -1) music->ChangeState(music->MusicState);
}

// The click comes last, unlike in the other handlers, so that it is played with the new setting:
// heard when sound is switched on and silent when it is switched off.
void SettingsManager::Sound_EnableSFX() {
  store(keys::set_enblSound, _sound_toggleSound);
  allow(_sound_volSound, sound_toggleSound());
  Sound_ChangeVolumeSound();
  click();
}

void SettingsManager::Sound_ChangeVolumeMusic() {
  // The slider is not stored while music is off or during set-up. Muting passes 0 to the
  // controller but keeps the stored volume, which returns when music is switched on.
  if (sound_toggleMusic() && initialized) store(keys::music, _sound_volMusic);
  if (const auto music = MusicController::Instance)
    music->ChangeVolumeMusic(sound_toggleMusic() ? sound_volMusic() : 0);
}

void SettingsManager::Sound_ChangeVolumeSound() {
  if (sound_toggleSound() && initialized) store(keys::sound, _sound_volSound);
  if (const auto sounds = SFXController::Instance)
    sounds->ChangeVolumeSound(sound_toggleSound() ? sound_volSound() : 0);
  // The sample is for a player who is moving the slider. A call from Sound_EnableSFX, which clicks
  // by itself, normally ends here.
  if (!initialized || !_sound_volSound || !_sound_volSound->isSelected()) return;
  // Each step restarts the delay. With steps at 0, 0.05 and 0.10 seconds, the only sound comes at
  // 0.18. The real clock lets it play while the game is paused.
  cancel("sample");  // one sound each time the slider is moved, not for each step
  later(
      "sample", 0.08, [this] { click(); }, engine::Clock::Real);
}
