#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/flow/trusted_time.h"

class BaseScreenUnlock;
class Building;
class TutorialMask_138;
class VisualNovel_DialogueSystem;
class WarningPopup;

// Manages the fortress between two runs: buildings, gold mine, quest board and windows.
class BaseManager : public engine::Component {
 public:
  // Which window is in front
  NESTED_ENUM(ScreenStates, _default = 0, quests = 2, invGP = 3, changelog = 4, settings = 5,
              comun = 6, help = 7, exit = 8, bestiary = 9, backend = 10, cloudWarning = 11,
              bldUpgradeUnlock = 12, NULL_ = 13)
  NESTED_ENUM(ResetAllStates, warning_1 = 0, warning_2 = 1)

  // The windows that determine the state. Each may be empty.
  struct BaseManager_StateObjects {
    engine::Ref<engine::SceneObject> go_HelpScreen, go_ChangelogScreen, go_SettingsScreen,
        go_StoreInvite, go_QuestsScreen, go_BestiaryScreen, go_CommunityScreen;
    std::vector<engine::Ref<engine::SceneObject>> go_BackendCloudWarning;
    engine::Ref<engine::SceneObject> go_BackendScreen, go_ExitWarning, go_UnlocksScreen;

    ScreenStates GetCurrentState() const;
    static bool CheckObject(const engine::Ref<engine::SceneObject>& window);
    void CloseAll() const;
  };

  static constexpr int createdOrder = 5;  // after the buildings, which then know their levels
  static inline engine::Ref<BaseManager> Instance;

  BaseManager();
  ~BaseManager() override;

  // Buildings. Other code uses the positions in this list. The gold mine comes first.
  std::vector<engine::Ref<Building>> buildingsDB;
  std::vector<engine::Ref<engine::Button>> buildButtonsDB;
  engine::Ref<engine::Picture> butImageClosed, butImageOpened, butImageOpened_CanBuild;
  engine::Ref<engine::Material> GrayscaleUI;
  engine::Ref<engine::ScrollView> buildingsScroll;
  engine::Ref<BaseScreenUnlock> UnlocksScreen;
  engine::Ref<engine::Sound> sfx_selectBuilding;
  std::vector<engine::Ref<engine::Sound>> sfx_upgradeChange;
  engine::Ref<engine::Label> guildText;

  // The panel of the selected building
  engine::Ref<engine::Label> nameText, levelText, descText, updText;
  engine::Ref<engine::ScrollBar> BuildDescr;
  engine::Ref<engine::Image> iconImage;
  engine::Ref<engine::Button> updBtn_prev, updBtn_next, butUpgradeBuilding;
  engine::Ref<engine::Label> butBuyText, butPriceText;
  engine::Ref<engine::SceneObject> btn_dialogueActivate;

  // Gold mine and purse
  engine::Ref<engine::Label> txt_coins, txt_gems;
  engine::Ref<engine::Button> btnGold;
  engine::Ref<engine::Image> imgGold, imgGold_badWiFi;
  engine::Ref<engine::Label> txtGold;
  engine::Ref<engine::SceneObject> goldGo, canvasGO, coinsGamepadIcon;
  engine::Ref<engine::Sound> sfx_getGold_Success, sfx_getGold_Fail;
  float spawnInterval = 0.07f;  // between two coins, in real seconds
  int maxGoldTime = 8;          // hours after which the mine is full
  int soldBag = 0;  // gold just received for the bag of a raid that the player did not end

  // Quest board
  engine::Ref<engine::SceneObject> QuestGO_Template, QuestsContainer, QuestsListObject, NewQuestGo,
      CompleteGo;
  engine::Ref<engine::SceneObject> def_dailyQuestClose;  // not read
  engine::Ref<engine::Label> EverydayQuestDayText;
  engine::Ref<engine::Image> QuestDailyProgress;

  // Other windows and controls
  BaseManager_StateObjects StateObjects;
  engine::Ref<engine::Button> btn_next;
  engine::Ref<engine::Button> deleteProgress;  // in the settings, where only the fortress shows it
  engine::Ref<engine::SceneObject> loadSave;   // only shown if there is a save file
  engine::Ref<engine::SceneObject> LoadGameWarning, LoadGameNotFoundWarning,
      SaveGameCompleteWarning;
  engine::Ref<engine::SceneObject> bestiaryButton;
  engine::Ref<engine::Label> bestiaryButtonText;
  engine::Ref<engine::ScrollBar> Changelog;
  engine::Ref<engine::Label> tmp_message;
  engine::Ref<::WarningPopup> warningPopup;
  engine::Ref<VisualNovel_DialogueSystem> VN_dialogues;
  engine::Ref<TutorialMask_138> TutorialMask;
  engine::Ref<engine::Sound> UI_effect, sfx_nextCharacters;
  std::vector<std::string> communityPages;  // addresses, see ComunityConfirm; may be empty

  bool initialized = false;  // no clicks can be heard before that
  bool needSaving = false;   // progress has changed since the last save
  bool freeBuild = false;    // the next level costs nothing
  int selectedIndex = 0;
  engine::Ref<Building> temp;  // the selected building
  int tempLvl = 0;             // level whose text the panel shows
  int perHGold = 0;
  int curGold = 0;                 // can be collected from the mine
  double lastGoldUpdateTime = -1;  // real time; -1: never
  bool CheckQuestsOnGemsSpawn = true;
  int today = 0;
  bool isShowMessage = false;
  bool exitStarted = false;
  ResetAllStates resetState = ResetAllStates::warning_1;
  engine::Event<> OnBuild, OnSelectBuilding;

  void created() override;
  void started() override;
  void frame() override;
  void enabled() override;
  void disabled() override;
  void focusChanged(bool hasFocus) override;
  void quitting() override;

  // Buildings
  int GetSelectedIndex() const { return selectedIndex; }
  void ButtBuilding(int index);
  void ButtBuildingAnimation(int index);
  void ButBuy();
  void pressBuy();  // called for the button and for X
  void UpdateBuildStates();
  void InvokeUpdateBuildings();
  void CalculateGuildLvl();
  void UpdateUpgText();
  void UpdateTranslation();
  void UpgText_Change(bool next);
  void UpgText_Next() { UpgText_Change(true); }
  void UpgText_Prev() { UpgText_Change(false); }
  void GamepadSelectBuilding(int index);
  void Btn_DialogueActivate();
  void DebugBuildingsUpgradeCost() const;

  // Gold mine and purse
  void UpdateMoneyText();
  void updatePurse();  // the counters, and what the player can afford
  void UpdateGold();
  void GetCurGold();
  void SetUI(int goldAmount);  // -1: the time cannot be trusted
  DateTime LoadLastCollectTime() const;
  void SaveLastCollectTime(DateTime time);
  void CancelGoldCollectionAnimations();
  // Creates gems that fly to the counter. `position` is on the canvas.
  void GemsSpawn(engine::Ref<engine::SceneObject> go, engine::Vec2 position, int times);

  // Windows
  void ShowSettings(bool show);
  void OpenSettings() { ShowSettings(true); }
  void ButResetWarning(bool show);
  void ButResetAll();
  void ButtonShowExitWarning();
  void ExitButton();
  void ButNext();
  void ComunityConfirm(int index);
  void ShowAchievements();
  void ShowLeadership();
  void ShowMessage(const std::string& text, engine::Colour colour);
  void UpdateDefGamepad();  // selects the building if no window has the focus
  void ShowBestiary(bool show);
  void RecalculateBestiaryButton();

  // Daily visits and the quest board
  void greetWithQuests();  // called when the fortress opens
  void CheckEveryday();
  static int maxInMonth(int month);
  static int XP_Bonus(int streak);
  void CheckTodayQuestsToList(int forced);  // forced: number of consecutive days; -1: calculate it
  void ShowDailyQuests(bool show);
  void ShowDailyQuestsWithoutChangeState(bool show);
  void claimFinishedQuests();
  void CompleteQuests(bool all);
  void GenerateNewQuests(int day);
  void Debug_RemoveAllQuests();
  void Debug_GenerateQuestsForNextDay();

  // Copies of all progress: in a file, in the account, and in the platform's cloud
  static void Autosave_Local();  // once an hour; never replaces a save with a higher guild level
  void Autosave_Cloud();
  void SavePlatformCloud();
  void ActionOnLoadFromCloud(const std::string& text);
  static bool canLoadFile();
  void LocalSave();
  static void LocalLoad();  // asks the player first
  void Btn_LocalLoad() { LocalLoad(); }
  static void LoadComplete();
  void CloudSave();
  void CloudLoad();
  engine::Routine SavingDelay();
  engine::Routine CheckSavingInvite();
  void ShowSavingInvite();
  void CloseLoadWarning();
  void receiveGrants();  // gifts that are waiting in the account

 private:
  engine::Routine open();
  engine::Routine leave();
  engine::Routine waitForGrants();
  engine::Routine quitSlowly();
  void readButtons();
  void describeChosen();
  void showPrice();  // for the selected building's next level
  void scrollTo(int index);
  engine::Routine ScrollLerp(engine::Vec2 to);
  engine::Routine UpdateGoldCoroutine();
  engine::Routine updateGoldOnceTrusted();
  engine::Routine SpawnCoins(int count);
  engine::Routine GemsSpawnCoroutine(engine::Ref<engine::SceneObject> go, engine::Vec2 position,
                                     int times);

  engine::RoutineHandle tempCoroutine_;  // for scrolling the board
  engine::RoutineHandle goldUpdate_, _spawnCoinsCoroutine;
  double nextLevelAt_ = 0;  // real time before which presses are ignored
};
