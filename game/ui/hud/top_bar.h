#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"
#include "game/ui/forward.h"

class MinimapController;
class ResizeUI;

// The bar at the upper right: minimap, quests, companions. It also creates the minimap's camera.
class UI_RightTopBar : public engine::Component, public engine::PointerFilter {
 public:
  NESTED_ENUM(States, disabled = 0, minimap = 1, quests = 2, pets = 3)

  States cur_state = States::disabled;
  engine::Ref<engine::SceneObject> MinimapTemplate;
  std::vector<engine::Ref<engine::Button>> buttons;  // by state; child 1 is the hint for a gamepad
  std::vector<engine::Ref<engine::SceneObject>> bars;  // by state
  engine::Ref<engine::SceneObject> MapFullscreen;
  int canShowMapIndex = 0;  // the minimap's level; 0: no minimap
  engine::Ref<MinimapController> minimap;
  std::vector<engine::Ref<engine::SceneObject>> gamepad_RTs;         // hidden while RT is held
  std::vector<engine::Ref<engine::SceneObject>> gamepad_RT_objects;  // shown while RT is held
  engine::Ref<ResizeUI> resizeMinimapComponent;
  bool resetOnHide = false;  // closing the full map restores `oldScale`, once
  float oldScale = 10;
  bool rtPrevState = true;
  bool isHiddenByPurse = false;  // closed while a window shows the purse; then the tab opens again

  engine::Ref<engine::Sound> tabSound, zoomSound;
  // Moved to make room for the minimap
  engine::Ref<engine::RectTransform> beside, below, companions;

  void created() override;
  void started() override;
  void frame() override;
  bool accepts(engine::Vec2 screen) const override;  // false: attacks pass through the minimap

  static bool somebodyWearsTheMap();
  void UpdMinimapLvl();
  void UpdateTabs();
  void ChangeTab(int index);
  void ShowObjectives();  // for a map's own objectives, even before quests are available
  void HasPets(bool has);
  bool IsHidden(States tab) const;  // whether its button is hidden
  void MovePetsBar();
  void ShowMapScreen(bool show);
  void ShowFullMap();
  void ClearMapFog();
  void MinimapZoom(bool zoomIn);
  void UpdateRT(bool pressed);  // pressed: whether the gamepad's trigger is held

 private:
  bool IsCombined() const;  // minimap and companions share one tab
  void ShowButton(States tab, bool on);
  int NextTab(int index) const;
  void ShowTriggerHints();
  void moveToCorner();  // with two players
  void placeMenusOfTwo();
  void MakeRoom();
  void CloseMap();
  engine::Routine ResetZoom();

  bool hintsForGamepad_ = false;
  bool tabNamesButton_ = false;  // open tabs show the first player's gamepad button
  engine::Vec2 besideHome_, belowHome_, companionsHome_;
};
