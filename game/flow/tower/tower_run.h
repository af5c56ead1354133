#pragma once

#include <map>
#include <vector>

#include "engine/core/component.h"
#include "game/flow/forward.h"
#include "game/foundation/constants.h"

class TowerMap_LocationItem;
class TowerMap_ModItem;

// The window in which a tower run is made up: its places, first floor, bosses and modifiers. A run
// under way lives in the store alone.
class TowerMapManagerUI : public engine::Component {
 public:
  // How many floors a run stays in one place, and where it begins. The store holds these numbers.
  NESTED_ENUM(LocationSizes, Random_1x3 = 0, Random_1x5 = 1, Random_1x7 = 2, Random_3x5 = 3,
              Random_3x7 = 4, x1 = 5, x2 = 6, x3 = 7, x4 = 8, x5 = 9, x7 = 10, x8 = 11, x10 = 12)
  NESTED_ENUM(LocationStartFloor, x1 = 0, x5 = 1, x10 = 2, x25 = 3, x50 = 4, x100 = 5)

  // The places of a run by their positions, from 1 on. Those that are left out keep theirs, with a
  // minus.
  struct InTurn {
    bool operator()(int a, int b) const {
      return std::pair(std::abs(a), a) < std::pair(std::abs(b), b);
    }
  };
  using Queue = std::map<int, Locations, InTurn>;
  static Queue GetSortedLocations(bool temp);  // temp: as the list is being edited
  static void SelectLocationSize();            // adds the floors of the next place to the run
  static float modifier();  // how much more the run under way pays; 1 outside of the tower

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
  // The icons of those that are on, in the main window and above their list
  engine::Ref<engine::SceneObject> modScreenPreviewPrefab, modScreenPreviewMain,
      modScreenPreviewAlt;
  engine::Ref<engine::Image> modScreenProgress1, modScreenProgress2;
  engine::Ref<engine::Label> modScreenProgressResult1, modScreenProgressResult2;
  bool _debugLoadAllMods = false;  // lists those that nobody has found, too

  engine::Ref<engine::Sound> sfx_onClick, sfx_onEnableItem, sfx_onDisableItem, sfx_onWarningBuyItem;

  // The main window
  bool isOpen() const;
  void But_Show();
  void But_Hide();
  void But_StartGame();
  void Toggle_Bosses();
  void Dropdown_SelectLocationSize();
  void Dropdown_SelectLocationStartFloor();

  // The order of the places
  void But_LocScreenShow();
  void But_LocScreenAccept();
  void But_LocScreenCancel();
  void Toggle_RandomQueue();
  void LocScreen_ChangeActive(int itemIndex, bool value);
  void LocScreen_ChangeIndex(int itemIndex, bool up);

  // The modifiers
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
  int startFloorAt(int entry) const;  // of the list as it is shown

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
  engine::Ref<TowerMod> _tempMod;  // to be bought
  int customStartFloor = -1;       // where the hero's own run waits, the first entry; -1: none
  bool alivedCharacter = false;    // he has one
};
