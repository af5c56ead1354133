/*
 * Holds the shared state of a floor run and declares the operations on it: hero and monster lists,
 * loot, clearing the floor, screens, gold and gems, death, saving. Other code reaches the
 * controller through the static `Instance`, and some static queries test that reference first, so
 * they can also be asked when there is no run. Nearly all state is public fields, with a few thin
 * accessors over them, so a direct write takes effect at once and runs none of the methods that go
 * with it. Small queries are answered here from cached fields, while the larger operations have
 * just their signatures here. Several methods are overloaded on `bool`, `int` or a reference, so
 * the type of an argument decides which one runs.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/combat/difficulty.h"
#include "game/combat/forward.h"
#include "game/dungeon/forward.h"
#include "game/dungeon/kinds.h"
#include "game/foundation/constants.h"
#include "game/foundation/forward.h"
#include "game/heroes/forward.h"
#include "game/input/forward.h"
#include "game/items/forward.h"
#include "game/monsters/forward.h"
#include "game/ui/forward.h"

// These types are known here by name alone, which is enough to declare references to them. Code
// that calls into one of them, for example through `CSM` or `questManagerUI`, has to include that
// type's own header.
class CharacterStatsManager;
class Door;
class IFixedUpdate;
class InventoryManager;
class InventoryTabs;
class LocationManager;
class PassiveSkillsUI;
class PetUI_container;
class Popup_NewUnlocked;
class QuestManager;
class QuestManagerUI;
class TempUiLayer;
class WarningConsumable;

// The run controller, one per floor. It lists heroes and monsters, ticks the AI, and opens the
// screens of a run.
class GameManager : public engine::Component {
 public:
  using InputTypes = ::InputTypes;
  // `_DEF` is the value before a first state is set, and it is distinct from `GAME`. A controller
  // that exists but has not yet entered a state therefore makes `isInGame()` return false, just as
  // one in `PAUSE` or `INVENTORY` does.
  NESTED_ENUM(ScreenStates, _DEF = 0, GAME = 1, PAUSE = 2, INVENTORY = 3, DEATHSCREEN = 4,
              INPUT_SETTINGS = 5, OTHER = 6)
  NESTED_ENUM(SettingsStates, MAIN = 0, INPUT = 1, SOUND = 2)
  static constexpr int createdOrder = 2;
  // Test this before going through it, as it can be empty. Since there is one controller per
  // floor, a copy of the reference kept from an earlier floor does not stand for the current one.
  static engine::Ref<GameManager> Instance;

  GameManager();
  ~GameManager() override;

  // Floor
  Locations location = Locations::catacombs;
  // Kept apart from `location`, and nothing in the two declarations ties them together.
  // `isOnPlayersMap()` reads `location` while `IsGeneratedLocation()` reads this field, so
  // changing one without the other makes the two queries describe different places.
  LocationTypes locationType = LocationTypes::generatedDungeon;
  bool BossArena = false;
  bool BossArenaViewDistanceMod = true;
  engine::Vec2 bossArenaMinPosition;  // not read
  engine::Vec2 bossArenaGridSize;     // also for places that are not generated
  bool ShowLocationTitle = true;
  bool petsCanTeleport = true;
  std::string customTitleID;
  engine::LocalText customTitleIDLocalized;
  engine::LocalText customOnClearLocalized;
  float customTitleShowedDelay = 2.2f;  // seconds
  engine::Ref<LocationManager> locationManager;
  int curDungLvl = 1;  // depth of the run
  int curBossLvl = 0;
  float _towerModifier = 1;
  int veterans = 0;          // level of the veterans' building
  // A moment, not a duration: time spent on the floor is the current game time minus this. With a
  // start at 30 and a clock at 95, the floor has lasted 65 seconds.
  float timeFloorStart = 0;  // game time
  float timer = 0;           // seconds played since the last statistic
  engine::Ref<WorldGrid> WG;

  // Heroes
  std::vector<engine::Ref<Character>> playerList;  // may contain empty references
  engine::Vec2 mouseWorldPosition;

  // Monsters
  std::vector<engine::Ref<AIController>> mobsAI;            // updated by the run
  // Membership here is separate from `mobsAI`: one list is about being updated, this one about
  // what stands between the heroes and a cleared floor. A monster that need not die belongs in
  // `mobsGoAlt`, or it would hold up the clearing.
  std::vector<engine::Ref<engine::SceneObject>> mobsGo;     // must die to clear the floor
  std::vector<engine::Ref<engine::SceneObject>> mobsGoAlt;  // need not die
  // Not a count of living monsters, because deaths do not lower it. After ten registrations and
  // four deaths it is still 10, so use the lists to find out what is left.
  int mobsCount = 0;  // all registered so far, including dead ones
  bool activeAiSwitcher = true;
  engine::Ref<engine::Label> mobCountText;
  engine::Event<engine::Ref<Mob>> OnMobDiesAction;
  std::vector<engine::Ref<engine::SceneObject>> dropCoins;  // coins on the floor

  // Loot
  std::vector<engine::Ref<ItemDrop>> dropOnThisFloor;  // special drops, at most one each
  float chanceGenerate = 0.005f;
  std::vector<engine::Ref<ItemDrop>> allItems;
  int activeLoot = 0;

  // Clearing the floor
  bool floorWasCleared = false;
  bool autoClearFloor = true;
  bool ratLairEntranceAmbushFired = false;
  engine::Ref<engine::SceneObject> StairsArrow;
  engine::Ref<engine::SceneObject> BluePortal_Template;
  engine::Ref<engine::Sound> sfx_openPortal;
  engine::Ref<engine::Sound> ShowLevelClearedSound;
  engine::Event<> OnFloorCleared;
  engine::Event<> OnEveryChestDestroy;
  engine::Event<> OnEveryTombOpened;
  engine::Event<> OnUseStairs;

  // Screens
  ScreenStates screenState = ScreenStates::_DEF;
  SettingsStates setState = SettingsStates::MAIN;  // not read
  // Measured on a different clock from `pauseMenuDelay`. Game time and real time can drift apart,
  // so a value from one must not be compared with a value from the other.
  float stateChangeDelay = 0;                      // game time; skills ignore earlier presses
  float pauseMenuDelay = 0;                        // real time
  bool _lockGamepadInput = false;
  std::vector<engine::Ref<TempUiLayer>> tempUiLayers;
  engine::Ref<engine::SceneObject> _crystalShop;
  engine::Ref<engine::SceneObject> PauseGO;
  engine::Ref<engine::SceneObject> PauseMenuContainer;
  engine::Ref<engine::SceneObject> DefPause;
  engine::Ref<engine::SceneObject> InventoryGO;
  engine::Ref<engine::SceneObject> SettingsGO;
  engine::Ref<engine::SceneObject> HelloWorldGo;
  engine::Ref<engine::SceneObject> TextBox;
  engine::Ref<engine::Label> TextBoxText;
  engine::Ref<engine::Image> helpTalbe_Image;
  engine::Ref<engine::SceneObject> ChestScreen;
  engine::Ref<engine::SceneObject> HiringScreen;
  // The leading `::` is needed because the field has the same name as its type. Inside the class
  // the plain name means the field, so the global type has to be named explicitly. The next field
  // does the same.
  engine::Ref<::WarningPopup> WarningPopup;
  engine::Ref<::WarningConsumable> WarningConsumable;
  engine::Ref<Popup_NewUnlocked> popup_NewUnlocked;
  engine::Ref<engine::SceneObject> canvas_menu;
  engine::Ref<engine::SceneObject> BlackScreen;  // darkens everything behind a menu
  engine::Ref<engine::Button> ButLeave;
  engine::Ref<engine::Button> ButRes;
  engine::Ref<engine::Button> ButtonExitAndSave;
  engine::Ref<engine::Label> locationName;
  engine::Ref<engine::Label> locationCleared;
  engine::Ref<UI_RightTopBar> rightBar;
  engine::Ref<PetUI_container> PetUI;
  engine::Ref<InventoryManager> Inventory;
  engine::Ref<InventoryTabs> InvTabs;
  engine::Ref<CharacterStatsManager> CSM;
  engine::Ref<PassiveSkillsUI> passiveSkillsUI;
  engine::Ref<QuestManagerUI> questManagerUI;
  engine::Ref<PlayerInputManager> PIM;

  // Gold and gems
  int curMoney = 0;
  // While this is not zero, `curMoney` alone understates the gold. With `curMoney` at 100 and 20
  // still waiting here, the hero really owns 120.
  int moneyMod = 0;  // not yet counted into curMoney
  int moneyDefault = 0;
  int curGems = 0;
  int GemsMod = 0;
  int gemsDefault = 0;
  float nextMoney = 0;
  bool showGems = false;
  engine::Ref<engine::SceneObject> gemGo;
  engine::Ref<engine::Image> gemsIcon;
  engine::Ref<engine::Label> curMoneyText;
  engine::Ref<engine::Label> moneyModText;
  engine::Ref<engine::Animator> moneyModAnim;
  engine::Ref<engine::Label> curGemsText;
  engine::Ref<engine::Label> gemsModText;
  engine::Ref<engine::Animator> gemsModAnim;
  int coinsCounter = 0;
  int gemsCounter = 0;
  int skillPointsCounter = 0;
  int collect_gold_counter = 0;
  int collect_gems_counter = 0;
  int spend_gold_counter = 0;
  int spend_gems_counter = 0;

  // Valor
  engine::Ref<engine::Label> rich_clearProgress;
  engine::Ref<engine::Label> rich_clears_prev;
  engine::Ref<engine::Label> rich_clears_next;
  engine::Ref<engine::Image> clearProgress_bg;
  engine::Ref<engine::Image> clearProgress_fill;

  // Button of the HUD for special offers
  bool showCustomTxtButton = false;

  // Course of the run
  bool deathOnce = false;
  bool isCrossReviving = false;
  bool returnToTheFortressMode = false;
  bool autoSaveEnabled = true;  // false when the heroes leave, but better ask Fading::isLeaving()
  bool autoSaveEDITOR = false;  // not read
  bool deleteKey = true;        // quitting the program ends the run
  bool exitSaveDone = false;
  bool finishGameConfirmed = false;
  bool needShowPerksScreen = false;
  bool _perkShowProcess = false;
  engine::Ref<Creature> hiringPet;
  int oldTab = 0;

  // Sounds and shared parts
  engine::Ref<engine::Sound> UseStairsSFX;
  engine::Ref<engine::Sound> ShowFloorNameSound;
  engine::Ref<engine::Sound> ShowQuestNameSound;
  engine::Ref<engine::Sound> sfx_showUI;
  engine::Ref<engine::Sound> sfx_OnClearProgress;
  engine::Ref<engine::Sound> sfx_OnClearProgressNotFull;
  engine::Ref<engine::SceneObject> CAMERA;
  engine::Ref<Debuff> AttackDebuff;
  engine::Ref<Debuff> debuff_PoisonDeafult;
  engine::Ref<Debuff> debuff_PertDeafult;
  int deadBodyCounter = 0;  // so that later corpses are drawn above earlier ones
  engine::Ref<Buff> BonusChestBuff;
  engine::Ref<Door> doorObj;
  engine::Ref<engine::SceneObject> DarknessTemplate;
  engine::Ref<engine::SceneObject> DarknessObject;

  // Caches
  bool _isConnected = false;  // in a shared game
  // Starts false like `_isConnected`. Until the two are set, a false `IsServer()` does not tell a
  // joined client from a run that is not shared, so ask `IsConnected()` as well.
  bool _isServer = false;
  bool awakeSucc = false;
  // The flag behind `IsInitialized()`. `awakeSucc` is not consulted there, so setting that one
  // alone does not make the controller count as initialized.
  bool startSucc = false;
  DifficultySettings::Levels actualDifficulty = DifficultySettings::Levels::Normal;
  std::vector<engine::Ref<IFixedUpdate>> _fixedUpdateList;

  // State
  void created() override;
  void started() override;
  void frame() override;
  void physicsStep() override;
  bool IsConnected() const { return _isConnected; }
  // `Instance` has to be tested first: `&&` stops at an empty reference, and without that order
  // the call would go through it. The non-static `IsConnected()` has no such guard and needs a
  // controller to be called on.
  static bool isOnline() { return Instance && Instance->IsConnected(); }  // false outside a run
  // Compares with `GAME` alone, so an open pause menu, inventory or death screen gives false
  // although the run goes on. A false result therefore does not mean that there is no run.
  static bool isInGame() { return Instance && Instance->screenState == ScreenStates::GAME; }
  static bool isOnPlayersMap() { return Instance && Instance->location == Locations::CUSTOM_MAP; }
  static bool isEndless();  // continues after the story's last floor
  static bool isTower();
  bool IsServer() const { return _isServer; }
  bool IsInitialized() const { return startSucc; }
  // Relies on the numeric order of `LocationTypes`: values up to and including 2 count as
  // generated, so 2 gives true and 3 gives false. Inserting or reordering enumerators changes the
  // answer without a compile error, so keep the generated kinds at the front.
  bool IsGeneratedLocation() const { return static_cast<int>(locationType) <= 2; }
  float TowerModifier() const { return _towerModifier; }
  DifficultySettings::Levels ActualDifficulty() const { return actualDifficulty; }
  // Overload of the getter above that just stores the level. Nothing is recalculated here, so
  // values already derived from the old difficulty stay as they were. Until a level is stored, the
  // getter returns `Normal`.
  void ActualDifficulty(DifficultySettings::Levels level) { actualDifficulty = level; }
  bool perkShowProcess() const { return _perkShowProcess; }
  // Hands out the list itself, not a copy, so callers add and remove entries directly in the
  // controller. Changing it while a loop runs over it can invalidate that loop's iterators.
  std::vector<engine::Ref<IFixedUpdate>>& FixedUpdateList() { return _fixedUpdateList; }
  InputTypes inputType();
  engine::Ref<QuestManager> QM();
  void LoadPrefs();
  void InitializeMusic();
  void UpdateLighting();
  void UpdateTranslation();
  void InitializeMultiplayer();
  engine::Routine InitMultiplayerCoroutine();
  void DestroyAllItems();
  Locations GetLocation();  // of the last floor; for scores
  std::string GetCurrentFloorName();
  void AddLvl();

  // Heroes
  void Player_Add(engine::Ref<Character> hero);
  void Player_Remove(engine::Ref<Character> hero);
  void Players_Normalize();
  engine::Ref<Character> Player_Mine(bool useCatch = true, int playerIndex = -1);
  // Lets a bare number select a player. `Player_Mine(1)` matches `int` exactly and becomes
  // `Player_Mine(true, 1)`, whereas `Player_Mine(true)` takes the `bool` overload and leaves the
  // index at -1. Without this overload, the 1 would turn into `useCatch` and the index would be
  // lost.
  engine::Ref<Character> Player_Mine(int playerIndex) { return Player_Mine(true, playerIndex); }
  static engine::Ref<Character> localHero(int player = -1);  // empty outside a run
  std::vector<engine::Ref<Character>> Player_Local();
  engine::Ref<Character> Player_Net(engine::Ref<engine::SceneObject> entity);
  engine::Ref<Character> Player_Server();
  // Returns a new vector, as do the other list queries here. The caller can loop over it while
  // `playerList` changes, but adding to or erasing from the result does not alter the run's
  // heroes.
  std::vector<engine::Ref<Character>> Players_Alived();
  std::vector<engine::Ref<Character>> Players_Died();
  std::vector<engine::Ref<Character>> Players_Other();
  engine::Ref<Character> Player_Nearest(engine::Vec3 position);
  bool PlayersSplitScreen();
  int PlayersGetPerkValue(PerkEffectTypes kind);
  void RegisterPlayer(engine::Ref<engine::SceneObject> hero);
  void CoopActivatePlayer(bool playerOne, bool playerTwo);
  void ResetTargets(engine::Ref<engine::SceneObject> target);
  bool InBattle(engine::Ref<Creature> creature);
  void CheckNewPlayers();

  // Monsters
  void AddMob(engine::Ref<AIController> ai, bool useAI);
  void RemoveMob(engine::Ref<AIController> ai);
  void NormalizeMobsList();
  void Recalculate_AI_Range();
  void ActivateSpawners(bool enable);
  void KillThemAll();

  // Screen states
  void ChangeState(ScreenStates state);
  bool lockGamepadInput();
  // Only writes the flag. The query of the same name without an argument is not `const` and is
  // defined elsewhere, so do not assume that it merely returns this value.
  void lockGamepadInput(bool lock) { _lockGamepadInput = lock; }
  engine::Ref<engine::SceneObject> CrystalShop() const { return _crystalShop; }
  // Stores the reference and nothing more: it neither opens nor closes the window. `CrystalShop()`
  // returns whatever was stored last, so it can be empty before the first call.
  void SetCrystalShop(engine::Ref<engine::SceneObject> window) { _crystalShop = window; }

  // Clearing the floor
  void CheckMobsOnFloor(engine::Ref<engine::SceneObject> mob, bool checkInGM, bool escapist);
  void CheckFloorIsCleared(engine::Ref<Mob> m);
  void MarkFloorCleared(bool invokeOnFloorCleared);
  void FloorCleared();
  void CreateDirArrow();
  void CheckClearedFloors();
  void HealAll();
  bool HasLivingFloorBoss(engine::Ref<Mob> dyingMob);
  bool IsRatLairGiantRatRoom();
  bool AreRatLairWallDensReadyForClear();
  void TriggerRatLairEntranceAmbush();
  engine::Routine LightAfterFloorCleared();
  void OpenPortalToStairs(engine::Ref<Character> hero);
  engine::Vec2 GetPositionAround(engine::Vec2 target, float minRadius, float maxRadius,
                                 float veryMinRadius);
  // Returns a free place beside the start. `number` counts the heroes after the first, from 1.
  engine::Vec2 besideStart(engine::Vec2 start, int number, engine::Vec2 otherwise);
  engine::Routine SlowMo(float time);

  // Loot
  void CreateLoot(std::vector<engine::Ref<engine::SceneObject>> loot, engine::Ref<Mob> mob,
                  bool useOffset);
  // The second argument picks the overload: a monster, a point or a scene object. The loot list is
  // passed by value, so the caller's own vector stays untouched whatever is done with it.
  void CreateLoot(std::vector<engine::Ref<engine::SceneObject>> loot, engine::Vec2 position,
                  bool useOffset);
  void CreateLoot(std::vector<engine::Ref<engine::SceneObject>> loot,
                  engine::Ref<engine::SceneObject> origin, bool useOffset);
  void TrySpawnSpecialDrop(engine::Ref<Mob> mob, bool useOffset);
  void TrySpawnSpecialDrop(engine::Ref<Container> container, bool useOffset);
  // Takes the list by value, so the routine works on its own vector and does not depend on the
  // caller's still existing. Keep it that way, since a reference could outlive the list it points
  // to.
  engine::Routine LootCoroutine(std::vector<engine::Ref<engine::SceneObject>> loot,
                                engine::Vec2 position, bool useOffset, float minClearance);
  float GetLootSpawnClearance(engine::Ref<engine::SceneObject> origin);
  engine::Vec2 GetPointNearby(engine::Vec2 origin, float minDistance, float maxDistance);
  engine::Vec2 GetPointNearbySimple(engine::Vec2 origin, float maxDistance);
  bool ObstacleToTarget(engine::Vec2 source, engine::Vec2 target, float offset);
  bool ObstacleAroundPosition_Circle(engine::Vec2 position, float radius);
  void UpdateActiveLootCounter(bool plus);
  // Edits the caller's list in place through the reference, so do not call it from within a loop
  // over that same list. Being static, it needs no running floor.
  static void RemoveItemFromList(std::vector<engine::Ref<SO_Item>>& list, engine::Ref<SO_Item> item,
                                 bool removeAll);
  static bool ListContainsItem(const std::vector<engine::Ref<SO_Item>>& list,
                               engine::Ref<SO_Item> item);
  // A separate overload is needed because a vector of `SO_ItemEquip` references is a different
  // type from a vector of `SO_Item` references. C++ does not convert one into the other, even
  // where the single elements would convert.
  static bool ListContainsItem(const std::vector<engine::Ref<SO_ItemEquip>>& list,
                               engine::Ref<SO_Item> item);
  // Gives two results: the title is returned and the colour is written to `colour`. The caller has
  // to supply a variable for it, and its earlier content should be considered lost.
  static std::string GetItemTitleAndColor(engine::Ref<SO_Item> item, engine::Colour& colour);

  // Death and revival
  void CharacterDeath(engine::Ref<Character> character);
  // Takes a plain reference to the hero, which cannot be empty. As entries of `playerList` can be,
  // check the entry before dereferencing it for this call.
  static bool CarriesLifeCross(const Character& hero);
  bool TryConsumeLifeCrossAndRevive(engine::Ref<Character> deadCharacter);
  engine::Routine RessurectionCoroutine(engine::Ref<Character> character);
  void SaveDeadCharacterItems(engine::Ref<Character> character);
  void Ressurect();
  void ResurrectPlayer();
  void ButtonResurrect();
  static std::string charClass(int index);
  void HealMe(engine::Ref<Character> character = {});
  // `HealMe(5)` comes here, while `HealMe()` and a call with a hero go to the overload above,
  // which receives an empty reference when no hero is named.
  void HealMe(int value);
  void HealIfCan();
  void HealMeMana(int value);

  // Leaving and saving
  void focusChanged(bool focused) override;
  void quitting() override;
  void ButtonLeave();
  void ButtonLeaveWarning();
  void ButtonRestartDungeon();
  void FinishGame();
  void ReturnToTheFortress();
  static void RemoveCurrentRaidData(bool allLocations, bool splitScreenSecondPlayer);
  // Told apart from the overload above by the type of the second argument alone. `(true, 0)` means
  // character 0 and lands here, but `(true, false)` means that the second split-screen player is
  // not meant. Writing 0 for false therefore selects a different operation.
  static void RemoveCurrentRaidData(bool allLocations, int curChar);
  void ButtonSaveAndExitWarning();
  void ButtonSaveAndExit();
  engine::Routine SaveAndExitCoroutine();
  bool AutoSave(bool reserve);
  void SavePrefs();
  void SaveCounters();
  void SaveTimer();
  void ExitPrefs();
  static void SetCurDungLvlIfCan(int lvl);
  void Continue();
  void ClearAllPrefs();

  // Statistics and scores
  void SendAnalytics();
  void SaveScoreLocal(Locations loc, bool useBossArena);
  void PlatformLeaderboards(Locations loc, bool useBossArena);
  bool SaveLeaderboards(int newScore);  // returns whether it is a record

  // A floor begins
  void ShowHelloMessage();
  void HelloWorldClose();
  void StartInv1();
  void StartInv2();

  // Gold, gems and valor
  void AddMoney(int count, bool useMod, bool fromCloud, bool ignoreStatistics);
  // There is no `useMod` here, so the flags sit one place further left than in `AddMoney`. A
  // `true` straight after the count means `fromCloud` here but `useMod` there, and the compiler
  // accepts a mix-up.
  void AddCrystall(int count, bool fromCloud, bool ignoreStatistics);
  void ShowGoldAndGems(bool show);
  void ForceUpdateGoldAndGems();
  void ClearProgressUI();
  void ClearProgressIncrement(int value);
  engine::Routine ClearProgressIncrementCoroutine(int value);
  void ClearProgressFunction(engine::Ref<Character> player, int value);

  // Screens
  void ShowInventory(bool show, int playerID, bool ignoreWarning);
  // The single argument is a player number, not a switch. `ShowInventory(true)` would compile and
  // ask for player 1, because `bool` converts to `int`. To show or hide explicitly, use the
  // overload with three arguments.
  void ShowInventory(int playerID);
  void ShowInventory_SelectItem(bool forge);
  void DisplaySell(engine::Ref<UO_Shop> shopObject, bool onlyTrade);
  void DisplayChestInventory();
  void ShowChestScreen(const std::string& chestCustomID, int playerID);
  void OpenDoor();
  void ShowPauseMenu(bool show);
  // Unlike with `ShowInventory`, both one-argument forms exist here: `ShowPauseMenu(true)` takes
  // the `bool` overload and `ShowPauseMenu(1)` this one. Pass a real `bool` to show or hide the
  // menu, as 0 is read as a player.
  void ShowPauseMenu(int playerID);
  void ShowSettings(bool show);
  void ShowHiringScreen(bool show);
  void SelectHiringPet(engine::Ref<Creature> pet);
  void HiringBuy();
  void HiringBuyForGems();
  void ShowGetSkillsScreen(engine::Ref<Character> player);
  void ShowGetSkillsScreen(const std::vector<engine::Ref<PassiveSkill>>& skills,
                           const std::vector<int>& skillsLvls, engine::Ref<Character> player);
  void ResetPlayerInputSkills(int playerID);
  void CantUpgradePerks(engine::Ref<Character> player);
  engine::Routine AddAllPerksCoroutine();
  engine::Routine AddAllPerksCoroutine(int count);
  void HelpShow(const std::string& text);
  void HelpShowCustom(const std::string& text);
  // A picture reference selects this overload, and a text, including a string literal, selects the
  // one taking `std::string`.
  void HelpShow(engine::Ref<engine::Picture> image);
  void HelpClose();
  void UseCustomButton();
  void CheckPetsUiRightButton();
  void ChangeLang(int index);
};
