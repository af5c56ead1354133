#pragma once

#include <map>
#include <vector>

#include "engine/core/component.h"
#include "game/flow/forward.h"
#include "game/foundation/constants.h"

class TowerMap_LocationItem;
class TowerMap_ModItem;

// The window where players configure a tower run: places, first floor, bosses and modifiers. The
// data of the current run is only in the store.
class TowerMapManagerUI : public engine::Component {
 public:
  // The number of floors in each place, and the first floor. These numbers are stored.
  NESTED_ENUM(LocationSizes, Random_1x3 = 0, Random_1x5 = 1, Random_1x7 = 2, Random_3x5 = 3,
              Random_3x7 = 4, x1 = 5, x2 = 6, x3 = 7, x4 = 8, x5 = 9, x7 = 10, x8 = 11, x10 = 12)
  NESTED_ENUM(LocationStartFloor, x1 = 0, x5 = 1, x10 = 2, x25 = 3, x50 = 4, x100 = 5)

  // The places of a run by position, from 1. Excluded places have negative positions.
  struct InTurn {
    bool operator()(int a, int b) const {
      return std::pair(std::abs(a), a) < std::pair(std::abs(b), b);
    }
  };
  using Queue = std::map<int, Locations, InTurn>;
  static Queue GetSortedLocations(bool temp);  // temp: as currently edited
  static void SelectLocationSize();            // adds the next place's floors to the run
  static float modifier();  // factor for the current run's rewards; 1 outside the tower

  engine::Ref<engine::SceneObject> towerScreen;
  engine::Ref<engine::SceneObject> locationsPreviewRoot, locationsPreviewPrefab;
  engine::Ref<engine::SceneObject> locationsPreviewRandomQueueIcon, locationPreviewWarningText;
  engine::Ref<engine::Toggle> toggle_bosses;
  engine::Ref<engine::Label> txt_bosses;
  engine::Ref<engine::Dropdown> dd_locationStartFloor, dd_locationSize;
  engine::Ref<engine::Button> btn_startGame;

  engine::Ref<engine::SceneObject> locationsListScreen, locScreenItemRoot, locScreenItemPrefab;
  engine::Ref<engine::Toggle> toggle_randomQueue;

  engine::Ref<engine::Label> text_modsCount;
  engine::Ref<engine::SceneObject> modifiersListScreen, modScreenItemRoot, modScreenItemPrefab;
  // Icons of active modifiers, in the main window and above the list
  engine::Ref<engine::SceneObject> modScreenPreviewPrefab, modScreenPreviewMain,
      modScreenPreviewAlt;
  engine::Ref<engine::Image> modScreenProgress1, modScreenProgress2;
  engine::Ref<engine::Label> modScreenProgressResult1, modScreenProgressResult2;
  bool _debugLoadAllMods = false;  // also lists modifiers that were not found yet

  engine::Ref<engine::Sound> sfx_onClick, sfx_onEnableItem, sfx_onDisableItem, sfx_onWarningBuyItem;

  // Main window
  bool isOpen() const;
  void But_Show();
  void But_Hide();
  void But_StartGame();
  void Toggle_Bosses();
  void Dropdown_SelectLocationSize();
  void Dropdown_SelectLocationStartFloor();

  // Order of the places
  void But_LocScreenShow();
  void But_LocScreenAccept();
  void But_LocScreenCancel();
  void Toggle_RandomQueue();
  void LocScreen_ChangeActive(int itemIndex, bool value);
  void LocScreen_ChangeIndex(int itemIndex, bool up);

  // Modifiers
  void But_ModScreenShow();
  void But_ModScreenAccept();
  void But_ModScreenCancel();
  void ModScreen_SimpleUpdate();
  void ModScreen_UpdateModifiersProgress();
  void ModChangeState_SFX(bool state);
  void ModWarning_Show(const engine::Ref<TowerMod>& mod);

  void frame() override;

 private:
  void Initialize(int customStartFloor);
  void InitializeDropdowns(int customStartFloor);
  void UpdateLocationsPreviews();
  void SelectLocationStartFloor();
  int startFloorAt(int entry) const;  // of the entry in the current list

  void LocScreen_UpdateLocationsList();
  void LocScreenClose();
  void UpdateSelection_Locations(int newIndex);

  void ModScreen_UpdateModifiersList();
  void ModScreenClose();
  void comeBackFrom(const engine::Ref<engine::SceneObject>& innerWindow);
  void SaveActiveModifiers();
  void ModWarning_Accept();
  void UpdateModifiersPreviews();

  std::vector<engine::Ref<TowerMap_LocationItem>> places_;
  std::vector<engine::Ref<TowerMap_ModItem>> mods_;
  engine::Ref<TowerMod> _tempMod;  // being bought
  int customStartFloor = -1;  // floor where the hero's own raid resumes, the first entry; -1: none
  bool alivedCharacter = false;  // the hero's own raid can be resumed
};
