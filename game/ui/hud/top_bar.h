#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"
#include "game/ui/forward.h"

class MinimapController;
class ResizeUI;

// The bar at the top right: minimap, quests, companions. It makes the minimap's camera.
class UI_RightTopBar : public engine::Component, public engine::PointerFilter {
 public:
  NESTED_ENUM(States, disabled = 0, minimap = 1, quests = 2, pets = 3)

  States cur_state = States::disabled;
  engine::Ref<engine::SceneObject> MinimapTemplate;
  std::vector<engine::Ref<engine::Button>> buttons;    // by state; child 1 is a gamepad's hint
  std::vector<engine::Ref<engine::SceneObject>> bars;  // by state
  engine::Ref<engine::SceneObject> MapFullscreen;
  int canShowMapIndex = 0;  // how much the minimap shows; 0: there is none
  engine::Ref<MinimapController> minimap;
  std::vector<engine::Ref<engine::SceneObject>> gamepad_RTs;         // until the trigger is held
  std::vector<engine::Ref<engine::SceneObject>> gamepad_RT_objects;  // while it is
  engine::Ref<ResizeUI> resizeMinimapComponent;
  bool resetOnHide = false;  // closing the full map brings back `oldScale`, once
  float oldScale = 10;
  bool rtPrevState = true;
  bool gaveWay = false;  // to a window's purse: the run remembers the tab

  engine::Ref<engine::Sound> tabSound, zoomSound;
  // They make room for the minimap.
  engine::Ref<engine::RectTransform> beside, below, companions;

  void created() override;
  void started() override;
  void frame() override;
  bool accepts(engine::Vec2 screen) const override;  // who fights strikes through the minimap

  static bool somebodyWearsTheMap();
  void UpdMinimapLvl();
  void UpdateTabs();
  void ChangeTab(int index);
  void ShowObjectives();  // those of a map; also to players who do not know quests yet
  void HasPets(bool has);
  bool IsHidden(States tab) const;  // its button
  void MovePetsBar();
  void ShowMapScreen(bool show);
  void ShowFullMap();
  void ClearMapFog();
  void MinimapZoom(bool zoomIn);
  void UpdateRT(bool pressed);  // its key on a gamepad is held

 private:
  bool IsCombined() const;  // minimap and companions share a tab
  void ShowButton(States tab, bool on);
  int NextTab(int index) const;
  void ShowTriggerHints();
  void moveToCorner();  // of two players
  void placeMenusOfTwo();
  void MakeRoom();
  void CloseMap();
  engine::Routine ResetZoom();

  bool hintsForGamepad_ = false;
  bool tabNamesButton_ = false;  // the first player's, whoever acts
  engine::Vec2 besideHome_, belowHome_, companionsHome_;
};
