#pragma once

#include <vector>

#include "engine/core/component.h"

class WorldManager;

// Three tabs about the selected place on the world map, and the floors on which a raid can start.
class WorldMap_Tabs : public engine::Component {
 public:
  NESTED_ENUM(tabs, location = 0, quests = 1, endless = 2)

  tabs _tab = tabs::location;
  engine::Ref<engine::SceneObject> LocationScreen, QuestsScreen, EndlessDescription;
  engine::Ref<engine::SceneObject> but_next;  // parent of the start button
  engine::Ref<engine::Sound> SFX_click;
  std::vector<engine::Ref<engine::Button>> buttons;  // one for each tab
  engine::Colour but_normal, but_pressed, text_normal, text_pressed, text_notActive;
  engine::Colour but_en, but_dis;                                 // not read
  engine::Ref<engine::Button> but5, but10, but25, but50, but100;  // each starts at that floor
  engine::Ref<engine::Image> deepProgressResult;  // progress towards the next start floor

  static engine::Ref<WorldManager> WM();
  void UpdateScreen();
  void SelectTab(int i);  // negative: the last tab
  void UpdateFloors();

  void started() override { UpdateScreen(); }
  void frame() override;

 private:
  bool isOffered(int tab) const;
  void showRing(int record);
};
