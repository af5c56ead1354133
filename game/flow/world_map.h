#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/forward.h"
#include "game/foundation/constants.h"
#include "game/foundation/forward.h"
#include "game/persistence/forward.h"

class DialogueSystem;
class LocationsClass;
class TowerMapManagerUI;
class Tutorial_WorldMap;
class VisualNovel_DialogueSystem;
class WorldMap_DeadCharPreview;
class WorldMap_Tabs;

// The world map, and functions about places for all scenes.
class WorldManager : public engine::Component {
 public:
  static engine::Ref<WorldManager> Instance;

  WorldManager();
  ~WorldManager() override;

  // Places
  static std::vector<Locations> AllAvailableLocations();
  static std::vector<std::string> AllAvailableBosses();  // names of their scenes
  static const std::vector<std::string>& AllDungeonLocations();
  static const std::vector<std::string>& AllStaticLocations();
  static Locations GetNextLocation();  // in the tower
  static bool AllLocationsToSaveContains(const std::string& sceneID);
  static std::string GetSceneID();
  static bool ThisLocationCanBeSaved();
  static Locations ConvertToLocation(c::MapTypes mapType);
  static c::MapTypes ConvertFromLocation(Locations location);

  // Map
  engine::Ref<engine::SceneObject> CameraPrefab;
  bool skipIfCatacombsOnly = false;  // starts at once if no other place is open
  std::vector<engine::Ref<LocationsClass>> locationsList;  // saves use positions in this list
  int locationIndex = 0;
  engine::Ref<WorldMap_Tabs> worldMap_Tabs;
  engine::Ref<engine::Image> worldBackground;
  engine::Ref<engine::Picture> worldMap_default;  // not read
  engine::Ref<engine::Picture> worldMap_withTower;
  float worldMap_towerOffset = 65;
  engine::Ref<engine::RectTransform> worldMap_scrollContent;
  engine::Ref<engine::SceneObject> hideLocationsButton;
  engine::Ref<engine::SceneObject> locationsButtonsRoot;
  engine::Ref<engine::SceneObject> deadCharPrefab;
  bool showLocations = true;
  engine::Ref<engine::Button> btn_Back;
  engine::Ref<engine::Button> btn_Next;
  engine::Ref<engine::Button> btn_Continue;
  engine::Ref<engine::SceneObject> TutorialWarning;
  engine::Ref<engine::SceneObject> TutButton;
  engine::Ref<engine::Button> CoopButton;
  engine::Ref<engine::Label> locationsCounter;
  engine::Ref<engine::SceneObject> bestiaryButton1;
  std::vector<engine::Ref<engine::Image>> worldButtons;  // in the order of locationsList
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Label> locationTitle;
  engine::Ref<engine::Label> locationDesc;
  engine::Ref<engine::Label> locationPrice;
  engine::Ref<engine::Image> Icon2;
  engine::Ref<engine::Label> locationTitle2;
  engine::Ref<engine::Label> maxCoins;
  engine::Ref<engine::Label> maxGems;
  engine::Ref<TowerMapManagerUI> TowerManager;
  engine::Ref<Tutorial_WorldMap> Tutorial;
  engine::Ref<VisualNovel_DialogueSystem> DialogueSystem;
  engine::Ref<engine::ScrollBar> VerticalMap;
  engine::Ref<engine::ScrollView> scrollView_locationDescription;
  engine::Ref<engine::Sound> sfx_selectLocation;
  engine::Ref<engine::Sound> sfx_nextCharacters;
  engine::Ref<engine::Sound> sfx_startGame;
  engine::Ref<engine::Sound> sfx_openTower;
  engine::Ref<engine::Sound> sfx_closeTower;
  engine::Ref<engine::SceneObject> but_rating;
  engine::Ref<engine::SceneObject> leadsGO;
  engine::Ref<engine::SceneObject> chosenMark;    // around the selected entry
  engine::Ref<engine::SceneObject> closedNotice;  // if the selected place is closed

  std::map<engine::Ref<LocationsClass>, engine::Ref<WorldMap_DeadCharPreview>> deadCharPreviewGroup;
  engine::Ref<SFXController> SFX;
  int count = 0;
  std::shared_ptr<Dung> dung;  // the raid that the hero can resume

  // Map
  void created() override;
  void started() override;
  void frame() override;
  void ButtonLocation(int index);
  void GamepadShowLocation(int index);
  void UpdateGamepadSettings();
  void GamepadSelectLocation(float yPos);
  void ButStartGame();
  void ButContinue();
  void ButtonStartDeep(int floor);
  void StartLocation(int index, bool endless, int floor);
  void ButBack();
  void ShowBestiary(bool show);
  void ToggleHideLocations();
  void ShowLocationRating();
  void LoadScoreGP();
  void HideLocationRation();
  void StartObisidianTower();
  void HideObsidianTower();
  void ButtonShowTutWarning();
  void ButtonSkipTutorial();
  void ButtonStartTutorial();
  void UpdateMoney();
  void UpdateTranslation();
  void LoadCharacters(int curChar);
  void LoadDeadCharacters();
  void UpdateWorld();
  void DrawDetails();
  engine::Ref<LocationsClass> GetLocationsClass(const DeadCharacterData& data);
  void CreateChildImage(engine::Ref<engine::SceneObject> parent, engine::Ref<engine::Picture> icon);
  engine::Routine VerticalLerp(float yPos);

  LocationsClass& selected() const;
  // Key for the number of floors that a hero has skipped by starting deeper.
  static std::string skippedFloorsKey(int heroClass, int place);
  bool canBeStarted() const;                 // about the selected place
  bool isCovered() const;                    // by a window that handles the keys
  void beginRaid(const std::string& scene);  // for all local heroes, in the selected place

 private:
  void unlockPlaces();
  void resetRaidCounters();
  void restartRun();
  void leave(const std::string& scene);  // starts the scene
  void dropSecondWithoutGamepad();
  void followGamepad();
  int visibleFrom(int index) const;
  void showNewPlace();
  void showOnMap(const LocationsClass& entry);
  void drawCoop();
  void drawRating();

  std::map<const LocationsClass*, std::string> lostGear_;  // names of heroes who died there
  // Number of gamepads when the second player's was disconnected here. Empty: it was not.
  std::optional<std::size_t> gamepadsLeft_;
  bool isLeaving_ = false;  // gamepads can still press buttons while it gets dark
};
