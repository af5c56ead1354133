#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/kinds.h"
#include "game/ui/settings/toggles.h"

class BackendLogin;
class SavingData;
struct InputDataTriggers;

// The options and their window. Values can be read without the window. Controls have the names of
// their options, and store what the player chooses. The object itself always stays active.
class SettingsManager : public engine::Component {
 public:
  NESTED_ENUM(tabs, main = 0, input = 1, video = 2, camera = 3, sound = 4, destroyFilters = 5,
              account = 6)
  NESTED_ENUM(warningType, resolution = 0, input_reset = 1, main_reset = 2)
  NESTED_ENUM(ShowMapAndPetsState, Disabled = 0, Left = 1, Down = 2)
  NESTED_ENUM(CursorMods, Auto = 0, MainArrow = 1, Aim = 2)
  static constexpr int createdOrder = 3;
  static engine::Ref<SettingsManager> Instance;

  SettingsManager();
  ~SettingsManager() override;

  // Options
  static bool NeedVibration(bool UI);
  static float VibrationIntensity() { return inp_gamepadVibrIntens(); }
  static bool IsMusicEnabled();
  static bool IsSoundEnabled();
  static bool AutoLockOn();
  static InputTypes input_type();
  static InputTypes touchType();  // stick or arrows, whichever the player used last
  // 0 English, 1 Russian, 2 Ukrainian, 3 Brazilian Portuguese, 4 German
  static int main_language();
  static void UpdateCurrentLocalization();
  static std::optional<int> SystemLanguage();  // empty: not supported by the game
  static void FollowSystemLanguage();          // as long as the player has not chosen one
  static void FollowDevice();                  // a phone must not start with a PC's controls
  static void StaticResetAllSettings();
  static float BrightnessStrength();  // opacity of an overlay

  // Resolution
  static inline bool keepsWindow = false;  // the size was given at program start; loading keeps it
  static std::vector<engine::Int2> GetResolutionsForRatio(int ratioIndex);
  static int GetRatioIndexForResolution(float ratio);
  static int DefaultResolution();
  static void AutoSelectOptimalResolution();  // stores the size without applying it
  static void ApplySavedResolutionFromPrefs();
  static bool ValidateAndFixAspectRatioSettings();  // returns whether anything was wrong

  // For each toggle: its value, its control and the handler of the control
#define SETTINGS_MEMBERS(name, key, whenNew, afterReset, handler, ...) \
  static bool name();                                                  \
  engine::Ref<engine::Toggle> _##name;                                 \
  void handler();
  SETTINGS_TOGGLES(SETTINGS_MEMBERS)
#undef SETTINGS_MEMBERS

  // Main
  static ShowMapAndPetsState main_showMapAndPets();  // position of minimap and companion bar

  // Input
  static float inp_gamepadVibrIntens();
  static bool inp_toggleMinUI();
  static bool inp_showTips();
  static float inp_cursorSize();
  static CursorMods inp_cursorMod();
  static int gamepadIconsType();  // a KeyBinding::GamepadType, chosen by the player or detected
  static float inp_stickSens();
  static float inp_arrowsSize();

  // Video
  static float vid_brightness();  // 0: off
  static int vid_fps();           // 0 to 3: at most 30, 60, 90 or 120 frames per second
  static bool vid_otherLight();

  // Camera and sound
  static float cam_speed();
  static float sound_volSound();
  static float sound_volMusic();

  // Automatic destruction of items
  static int destr_equipQuality();  // for this quality and lower ones
  static int destr_equipPrice();

  // Screen
  engine::Ref<engine::SceneObject> SettingsGO;  // the window
  tabs _tab = tabs::main;
  std::vector<engine::Ref<engine::Image>> tabs_buttons;  // by tab
  std::vector<engine::Ref<engine::SceneObject>> tabs_objects;
  engine::Ref<engine::Dropdown> _main_language;
  engine::Ref<engine::Dropdown> inp_gamepadIconsType;
  std::vector<engine::Ref<engine::Button>> inp_types;  // by InputTypes
  std::vector<engine::Ref<engine::SceneObject>> inp_typeScreens;
  engine::Ref<engine::Dropdown> vid_resolutions;
  engine::Ref<engine::Dropdown> vid_screenRatios;
  engine::Ref<engine::SceneObject> warningGo;
  engine::Ref<engine::SceneObject> inp_keyBindingScreen;
  engine::Ref<engine::SceneObject> controlMapper;  // window for changing the bindings of any device
  engine::Ref<engine::SceneObject> controlMapperDefault;  // gets the focus in controlMapper
  engine::Ref<engine::ScrollBar> destr_scroll;
  engine::Ref<engine::SceneObject> def_settings;  // gets the focus when the window opens
  engine::Ref<engine::SceneObject> cursorSizeRow;
  engine::Ref<engine::SceneObject> inp_keyBindingButton, inp_stickButSettings;
  std::vector<engine::Ref<engine::SceneObject>> onlyOnPC, notOnPC;
  std::vector<engine::Ref<engine::Sound>> sfx_onChangeTab;

  // Main
  engine::Ref<engine::Dropdown> _main_showMapAndPets;

  // Input
  engine::Ref<engine::Slider> _inp_gamepadVibrIntens;
  std::vector<engine::Ref<engine::Toggle>> _inp_toggleMinUI;  // for gamepad and PC
  std::vector<engine::Ref<engine::Toggle>> _inp_showTips;     // for gamepad and PC
  engine::Ref<engine::Slider> _inp_cursorSize;
  engine::Ref<engine::Dropdown> _inp_cursorMod;
  engine::Ref<engine::Slider> _inp_stickSens;
  engine::Ref<engine::Slider> _inp_arrowsSize;

  // Video
  engine::Ref<engine::Slider> _vid_brightness;
  engine::Ref<engine::Slider> _vid_fps;
  engine::Ref<engine::Toggle> _vid_otherLight;

  // Camera and sound
  engine::Ref<engine::Slider> _cam_speed;
  engine::Ref<engine::Slider> _sound_volSound;
  engine::Ref<engine::Slider> _sound_volMusic;

  // Automatic destruction of items
  engine::Ref<engine::Dropdown> _destr_equipQuality;
  engine::Ref<engine::Slider> _destr_equipPrice;
  engine::Ref<engine::TextInput> destr_equipPriceValue;
  // Labels that are dimmed while their filter is off
  std::vector<engine::Ref<engine::Label>> destr_changeIfEquip, destr_changeIfUnused;

  // Account
  engine::Ref<engine::Toggle> login_gpgs, login_CloudSync, login_autosaveCloud, login_autosaveLocal,
      login_autosaveGameServices;
  engine::Ref<engine::SceneObject> login_inAccount, login_noAccount;
  engine::Ref<engine::Button> login_buttonChangeName, login_buttonChangeNameFinish,
      login_buttonSignUp;
  engine::Ref<engine::TextInput> login_fieldNewNickname;
  engine::Ref<engine::Label> login_onChangeNicknameWarning;
  engine::Ref<engine::Label> txt_link_deleteAccount, txt_link_privacy, txt_link_eula;

  // The question before a save replaces the other
  engine::Ref<engine::RectTransform> loadingWindow;
  engine::Vec2 loadingWindow_defPos;
  engine::Ref<engine::Image> img_loadingScreenBG, img_loadingArrow;
  engine::Colour color_loadingArrow_save, color_loadingArrow_load;
  engine::Ref<engine::Label> txt_panelTitle_Left, txt_panelTitle_Right, txt_panelText_Left,
      txt_panelText_Right, txt_description, txt_btn_loadConfirm;
  engine::Ref<engine::Sound> sfx_onShowLoadingWindow, sfx_onConfirmLoading, sfx_onCancelLoading;
  engine::Ref<SavingData> savingData;  // the save in the file or account
  bool loadingMode = false;            // true: load `savingData`; false: overwrite it
  bool cloudMode = false;
  std::function<void()> OnLoadingConfirm;
  bool loadingWindowIsActive = false;

  bool initialized = false;  // false while the controls are being filled
  bool isInitializing = false;
  bool silentMode = false;
  bool closed = true;  // no question is open
  warningType curWarnType = warningType::resolution;
  engine::RoutineHandle tempCoroutine;
  int oldResolutionIndex = 0;
  engine::Ref<engine::SceneObject> cachedSelectedObj;
  bool qualityWasCalled = false;

  // Screen
  void created() override;
  void started() override;
  void Initialize();
  void ShowSettings(bool show);
  void OnShowMethod();
  void Btn_Close();
  bool ReadButtons(const InputDataTriggers& pressed);  // returns true if the window should close
  void SelectTab(tabs tab);
  void Inp_ButKeyBinding();
  void Inp_CloseKeyBinding();
  void Inp_ResetKeyBinding();
  void SetKeyBindingSelectedObject();
  void Inp_StickPosSettings();

  // Warning
  void Inp_ResetBindingButton();  // asks the player first
  void ResetAllSettings();        // asks the player first
  void WarningShow();
  void WarningConfirm();
  void WarningClose();

  // Called when an option changes
  void CallAllFunctions();  // called after loading
  void Main_OnChangeLang();
  void Main_OnChangeShowMapAndPets();

  void Inp_SetInputType(int index);
  void ChangeInputType(int index);
  void GamepadUI_hide();
  void Inp_GamepadUI_min(int index);  // 0: gamepad, 1: PC
  void Inp_ControlTips(int index);    // 0: gamepad, 1: PC
  void Inp_GamepadVibrIntens();
  void Inp_RotateToMouse();
  void Inp_StickSensivity();
  void Inp_ArrowsSize();
  void Inp_GamepadIconsType();
  void Inp_CursorSize();
  void Inp_OnUpdateCursorMod();
  void Inp_OnChangeCursorMod();

  void Vid_OnScreenRatioChanged();
  void Vid_SetResolution();
  void SetScreenResolution();
  void Vid_Brigtness();
  void Vid_SetFPS();
  void Vid_SetOtherLight();

  void Cam_OnChangeSpeed();
  void Sound_ChangeVolumeMusic();
  void Sound_ChangeVolumeSound();

  void Destr_DropdownEquipQuality();
  void Destr_SliderEquipPrice();
  void Destr_InputEquipPrice();
  void Destr_EquipChangePrice();

  // Account
  engine::Ref<::BackendLogin> BackendAccount();
  void ShowAccount(bool signedIn, const std::string& name);
  void ShowAccountMessage(const std::string& text);  // instead of the account
  void Login_OnChangeGPGS();
  void Login_OnChange_AutosaveLocal();
  void Login_OnChange_AutosaveCloud();
  void Login_OnChange_CloudSync();
  void Login_OnChange_SaveGameServices();
  void Login_UpdateLinks();
  void LoginButton_SignUp();
  void LoginButton_ChangeNickname();
  void LoginInputField_OnChangeNickname();
  void LoginButton_ChangeNicknameFinish();
  void LoginButton_ChangeNicknameCancel();
  void ShowLoadingScreen(engine::Ref<SavingData> other, bool loading, bool cloud,
                         std::function<void()> onConfirm);
  void ConfirmLoading();
  void HideLoadingScreen();
  static std::string GetColoredText(const std::string& text, bool condition, bool invert);

 private:
  void click() const;
  void loadControls();
  void translateChoices();
  void showInputType(int index);
  engine::Routine countDown();
  void loadResolutions();  // runs migrations first
  void InitScreenRatios();
  void InitResolutions();
  void keepResolution();
  void showFullScreen();
  void allowResolutions();
  void revertResolution();
  void Destr_Init();
  engine::Routine UpdDestQuality();
  void loadAccount();
  void hideSaveWindow();
};
