#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/forward.h"
#include "game/dungeon/kinds.h"
#include "game/persistence/forward.h"

class BackendLogin;
class SavingData;
struct InputDataTriggers;

// The options and their screen. The values can be asked without a screen; the controls bear the
// same names and store what the player chooses. Its own object stays active while the screen below
// it comes and goes.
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
  static int
  main_language();  // 0 English, 1 Russian, 2 Ukrainian, 3 Brazilian Portuguese, 4 German
  static void UpdateCurrentLocalization();
  static std::optional<int> SystemLanguage();  // none: the game does not speak it
  static void FollowSystemLanguage();          // until the player has chosen one
  static void StaticResetAllSettings();
  static float BrightnessStrength();  // of the cameras' overlay

  // Resolution
  static inline bool keepsWindow = false;  // its size was given at the start: loading leaves it
  static std::vector<engine::Int2> GetResolutionsForRatio(int ratioIndex);
  static int GetRatioIndexForResolution(float ratio);
  static int DefaultResolution();
  static void AutoSelectOptimalResolution();  // only stores it
  static void ApplySavedResolutionFromPrefs();
  static bool ValidateAndFixAspectRatioSettings();  // whether it had to

  // Main
  static bool main_autoTarget();
  static bool main_countFPS();
  static bool main_autoGetDrop();
  static bool main_blood();  // blood stays on the ground
  static bool main_autoEquip();
  static bool main_destrWithoutWarn();
  static bool main_hidePassEffs();
  static ShowMapAndPetsState main_showMapAndPets();  // where minimap and companion bar go
  static bool main_targetSelection();
  static bool main_autoSave();
  static bool main_halfInventory();  // on a shared screen a bag keeps to its player's half

  // Input
  static bool main_vibration();
  static bool main_vibration_UI();
  static float inp_gamepadVibrIntens();
  static bool inp_toggleMinUI();
  static bool inp_showTips();
  static bool inp_forcedLockOn();
  static bool inp_stickFloat();  // the touch stick appears under the thumb
  static bool inp_stickRun();
  static bool inp_altStickMod();
  static bool inp_viewWithStick();
  static bool inp_gamepadManualSprint();
  static bool inp_cursorSystem();
  static float inp_cursorSize();
  static CursorMods inp_cursorMod();
  static int gamepadIconsType();  // a KeyBinding::GamepadType: the chosen one, or what was detected
  static bool inp_autoSwitchGamepad();
  static float inp_stickSens();
  static float inp_arrowsSize();

  // Video
  static float vid_brightness();  // 0: off
  static int vid_fps();           // 0 to 3: at most 30, 60, 90, 120 frames a second
  static bool vid_fullscreen();
  static bool vid_vsync();
  static bool vid_light();
  static bool vid_otherLight();
  static bool vid_shadows();
  static bool vid_hdr();
  static bool vid_blur();  // menus dim what is behind them
  static bool vid_efPoisn();
  static bool vid_efDmg();
  static bool vid_popups();
  static bool vid_showLegs();
  static bool vid_otherEffects();
  static bool vid_pixelPerfect();
  static bool vid_destrContainer();
  static bool vid_deadBodies();

  // Camera and sound
  static float cam_speed();
  static bool cam_offset();  // shows hero and target
  static bool cam_offset_sprint();
  static bool cam_shake();
  static float sound_volSound();
  static float sound_volMusic();
  static bool sound_toggleSound();
  static bool sound_toggleMusic();

  // Destroying what is picked up
  static bool destr_enableFilters();
  static bool destr_filtEquip();
  static int destr_equipQuality();  // destroys this quality and lower ones
  static int destr_equipPrice();
  static bool destr_filtEquipIfBad();
  static bool destr_filtEquipIfNotDuplicate();
  static bool destr_equipRings();
  static bool destr_unusedArts();
  static bool destr_filtUnused();
  static bool destr_unusedGems();
  static bool destr_unusedIngots();

  // Screen
  engine::Ref<engine::SceneObject> SettingsGO;  // the window
  tabs _tab = tabs::main;
  std::vector<engine::Ref<engine::Image>> tabs_buttons;  // by tab
  std::vector<engine::Ref<engine::SceneObject>> tabs_objects;
  engine::Ref<engine::Dropdown> _main_language;
  engine::Ref<engine::Dropdown> inp_gamepadIconsType;
  std::vector<engine::Ref<engine::Button>> inp_types;  // by input type
  std::vector<engine::Ref<engine::SceneObject>> inp_typeScreens;
  engine::Ref<engine::Dropdown> vid_resolutions;
  engine::Ref<engine::Dropdown> vid_screenRatios;
  engine::Ref<engine::SceneObject> warningGo;
  engine::Ref<engine::SceneObject> inp_keyBindingScreen;
  engine::Ref<engine::SceneObject> controlMapper;         // the screen that rebinds any device
  engine::Ref<engine::SceneObject> controlMapperDefault;  // its first control
  engine::Ref<engine::ScrollBar> destr_scroll;
  engine::Ref<engine::SceneObject> def_settings;  // selected when the screen opens
  engine::Ref<engine::SceneObject> cursorSizeRow;
  engine::Ref<engine::SceneObject> inp_keyBindingButton, inp_stickButSettings;
  std::vector<engine::Ref<engine::SceneObject>> onlyOnPC, notOnPC;
  std::vector<engine::Ref<engine::Sound>> sfx_onChangeTab;

  // Main
  engine::Ref<engine::Toggle> _main_autoTarget;
  engine::Ref<engine::Toggle> _main_countFPS;
  engine::Ref<engine::Toggle> _main_autoGetDrop;
  engine::Ref<engine::Toggle> _main_blood;
  engine::Ref<engine::Toggle> _main_autoEquip;
  engine::Ref<engine::Toggle> _main_destrWithoutWarn;
  engine::Ref<engine::Toggle> _main_hidePassEffs;
  engine::Ref<engine::Dropdown> _main_showMapAndPets;
  engine::Ref<engine::Toggle> _main_targetSelection;
  engine::Ref<engine::Toggle> _main_autoSave;
  engine::Ref<engine::Toggle> _main_halfInventory;

  // Input
  engine::Ref<engine::Toggle> _main_vibration;
  engine::Ref<engine::Toggle> _main_vibration_UI;
  engine::Ref<engine::Slider> _inp_gamepadVibrIntens;
  std::vector<engine::Ref<engine::Toggle>> _inp_toggleMinUI;  // of gamepad and PC
  std::vector<engine::Ref<engine::Toggle>> _inp_showTips;     // of gamepad and PC
  engine::Ref<engine::Toggle> _inp_forcedLockOn;
  engine::Ref<engine::Toggle> _inp_stickFloat;
  engine::Ref<engine::Toggle> _inp_stickRun;
  engine::Ref<engine::Toggle> _inp_altStickMod;
  engine::Ref<engine::Toggle> _inp_viewWithStick;
  engine::Ref<engine::Toggle> _inp_gamepadManualSprint;
  engine::Ref<engine::Toggle> _inp_cursorSystem;
  engine::Ref<engine::Slider> _inp_cursorSize;
  engine::Ref<engine::Dropdown> _inp_cursorMod;
  engine::Ref<engine::Toggle> _inp_autoSwitchGamepad;
  engine::Ref<engine::Slider> _inp_stickSens;
  engine::Ref<engine::Slider> _inp_arrowsSize;

  // Video
  engine::Ref<engine::Slider> _vid_brightness;
  engine::Ref<engine::Slider> _vid_fps;
  engine::Ref<engine::Toggle> _vid_fullscreen;
  engine::Ref<engine::Toggle> _vid_vsync;
  engine::Ref<engine::Toggle> _vid_light;
  engine::Ref<engine::Toggle> _vid_otherLight;
  engine::Ref<engine::Toggle> _vid_shadows;
  engine::Ref<engine::Toggle> _vid_hdr;
  engine::Ref<engine::Toggle> _vid_blur;
  engine::Ref<engine::Toggle> _vid_efPoisn;
  engine::Ref<engine::Toggle> _vid_efDmg;
  engine::Ref<engine::Toggle> _vid_popups;
  engine::Ref<engine::Toggle> _vid_showLegs;
  engine::Ref<engine::Toggle> _vid_otherEffects;
  engine::Ref<engine::Toggle> _vid_pixelPerfect;
  engine::Ref<engine::Toggle> _vid_destrContainer;
  engine::Ref<engine::Toggle> _vid_deadBodies;

  // Camera and sound
  engine::Ref<engine::Slider> _cam_speed;
  engine::Ref<engine::Toggle> _cam_offset;
  engine::Ref<engine::Toggle> _cam_offset_sprint;
  engine::Ref<engine::Toggle> _cam_shake;
  engine::Ref<engine::Slider> _sound_volSound;
  engine::Ref<engine::Slider> _sound_volMusic;
  engine::Ref<engine::Toggle> _sound_toggleSound;
  engine::Ref<engine::Toggle> _sound_toggleMusic;

  // Destroying what is picked up
  engine::Ref<engine::Toggle> _destr_enableFilters;
  engine::Ref<engine::Toggle> _destr_filtEquip;
  engine::Ref<engine::Dropdown> _destr_equipQuality;
  engine::Ref<engine::Slider> _destr_equipPrice;
  engine::Ref<engine::Toggle> _destr_filtEquipIfBad;
  engine::Ref<engine::Toggle> _destr_filtEquipIfNotDuplicate;
  engine::Ref<engine::Toggle> _destr_equipRings;
  engine::Ref<engine::Toggle> _destr_unusedArts;
  engine::Ref<engine::Toggle> _destr_filtUnused;
  engine::Ref<engine::Toggle> _destr_unusedGems;
  engine::Ref<engine::Toggle> _destr_unusedIngots;
  engine::Ref<engine::TextInput> destr_equipPriceValue;
  std::vector<engine::Ref<engine::Label>> destr_changeIfEquip, destr_changeIfUnused;  // dimmed

  // Account
  engine::Ref<engine::Toggle> login_gpgs, login_CloudSync, login_autosaveCloud, login_autosaveLocal,
      login_autosaveGameServices;
  engine::Ref<engine::SceneObject> login_inAccount, login_noAccount;
  engine::Ref<engine::Button> login_buttonChangeName, login_buttonChangeNameFinish,
      login_buttonSignUp;
  engine::Ref<engine::TextInput> login_fieldNewNickname;
  engine::Ref<engine::Label> login_onChangeNicknameWarning;
  engine::Ref<engine::Label> txt_link_deleteAccount, txt_link_privacy, txt_link_eula;

  // The question before one progress replaces another
  engine::Ref<engine::RectTransform> loadingWindow;
  engine::Vec2 loadingWindow_defPos;
  engine::Ref<engine::Image> img_loadingScreenBG, img_loadingArrow;
  engine::Colour color_loadingArrow_save, color_loadingArrow_load;
  engine::Ref<engine::Label> txt_panelTitle_Left, txt_panelTitle_Right, txt_panelText_Left,
      txt_panelText_Right, txt_description, txt_btn_loadConfirm;
  engine::Ref<engine::Sound> sfx_onShowLoadingWindow, sfx_onConfirmLoading, sfx_onCancelLoading;
  engine::Ref<SavingData> savingData;  // the other one
  bool loadingMode = false;            // false: it is overwritten
  bool cloudMode = false;
  std::function<void()> OnLoadingConfirm;
  bool loadingWindowIsActive = false;

  // Caches
  bool initialized = false;  // off while the controls are being filled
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
  bool ReadButtons(const InputDataTriggers& pressed);  // true: the screen is to be closed
  void SelectTab(tabs tab);
  void Inp_ButKeyBinding();
  void Inp_CloseKeyBinding();
  void Inp_ResetKeyBinding();
  void SetKeyBindingSelectedObject();
  void Inp_StickPosSettings();

  // Warning
  void Inp_ResetBindingButton();  // asks first
  void ResetAllSettings();        // asks first
  void WarningShow();
  void WarningConfirm();
  void WarningClose();

  // What an option does when it changes
  void CallAllFunctions();  // after loading
  void Main_OnChangeLang();
  void Main_OnChangeAutotarget();
  void Main_OnChangeFPSCounter();
  void Main_OnChangeHidePassEffs();
  void Main_OnChangeBlood();
  void Main_OnChangeAutoloot();
  void Main_OnChangeAutoSave();
  void Main_OnChangeAutoEquip();
  void Main_OnChangeDestroyWithoutWarning();
  void Main_OnChangeCursorSelection();
  void Main_OnChangeShowMapAndPets();
  void Main_OnChangeHalfInventory();

  void Inp_SetInputType(int index);
  void ChangeInputType(int index);
  void GamepadUI_hide();
  void Inp_GamepadUI_min(int index);  // 0 gamepad, 1 PC
  void Inp_ControlTips(int index);    // the same
  void Inp_Vibration();
  void Inp_VibrationUI();
  void Inp_GamepadVibrIntens();
  void Inp_RotateToMouse();
  void Inp_StickFloat();
  void Inp_StickRun();
  void Inp_AltStickMod();
  void Inp_StickSensivity();
  void Inp_ArrowsSize();
  void Inp_GamepadIconsType();
  void Inp_GamepadAutoSprint();
  void Inp_ToggleAutoSwitchGamepad();
  void Inp_GamepadViewWithStick();
  void Inp_ForcedLockOnGamepad();
  void Inp_CursorSize();
  void Inp_OnUpdateCursorMod();
  void Inp_OnUpdateCursorSystem();
  void Inp_OnChangeCursorMod();

  void Vid_OnScreenRatioChanged();
  void Vid_SetResolution();
  void SetScreenResolution();
  void Vid_Brigtness();
  void Vid_SetFPS();
  void Vid_SetFullscreen();
  void Vid_VSync();
  void Vid_SetLight();
  void Vid_SetOtherLight();
  void Vid_SetCreaturesShadows();
  void Vid_Blur();
  void Vid_EfPois();
  void Vid_EfDmg();
  void Vid_OtherEffects();
  void Vid_Popups();
  void Vid_HDR();
  void Vid_ShowLegs();
  void Vid_DestrContainer();
  void Vid_DeadBodies();
  void Vid_PixelPerfect();

  void Cam_OnChangeSpeed();
  void Cam_FollowDirection();
  void Cam_FollowDirectionSprint();
  void Cam_Shake();
  void Sound_EnableMusic();
  void Sound_EnableSFX();
  void Sound_ChangeVolumeMusic();
  void Sound_ChangeVolumeSound();

  void Destr_EnableFilters();
  void Destr_EquipToggle();
  void Destr_UnusedToggle();
  void Destr_DropdownEquipQuality();
  void Destr_SliderEquipPrice();
  void Destr_InputEquipPrice();
  void Destr_EquipChangePrice();
  void Destr_EquipIfBad();
  void Destr_EquipIfNotDuplicate();
  void Destr_FiltRings();
  void Destr_UnusedArtifacts();
  void Destr_UnusedGems();
  void Destr_UnusedIngots();

  // Account
  engine::Ref<::BackendLogin> BackendAccount();
  void ShowAccount(bool signedIn, const std::string& name);
  void ShowAccountMessage(const std::string& text);  // in place of the account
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
  void ShowWarningGoInvoke();
  engine::Routine countDown();
  void loadResolutions();  // after their migrations
  void InitScreenRatios();
  void InitResolutions();
  void keepResolution();
  void revertResolution();
  void Destr_Init();
  engine::Routine UpdDestQuality();
  void loadAccount();
  void hideSaveWindow();
};
