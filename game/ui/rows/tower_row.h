#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/flow/forward.h"

class TowerMapManagerUI;

// A place in the sequence of a tower run.
class TowerMap_LocationItem : public engine::Component {
 public:
  engine::Ref<engine::Image> image_locIcon;
  engine::Ref<engine::Label> text_locTitle;
  engine::Ref<engine::Toggle> toggle_locActive;
  engine::Ref<engine::Button> btn_moveUp, btn_moveDown;
  engine::Colour color_enabled, color_disabled;

  void Initialize(const engine::Ref<TowerMapManagerUI>& manager, int position,
                  const engine::Ref<engine::Picture>& icon, const std::string& locTitle, bool first,
                  bool last);
  void But_Activate();
  void But_MoveUp();
  void But_MoveDown();

 private:
  engine::Ref<TowerMapManagerUI> TowerManager;
  int index = 0;  // position; negative: not included
};

// A modifier that the player has found. Once bought, it can be switched on and off.
class TowerMap_ModItem : public engine::Component {
 public:
  engine::Ref<engine::Image> image_modIcon, image_background;
  engine::Ref<engine::Label> text_modTitle, text_modDescription, text_modScore, text_modPrice;
  engine::Ref<engine::Toggle> toggle_modActive;
  engine::Ref<engine::SceneObject> modSwitch;  // only shown after buying
  engine::Ref<engine::Button> btn_buyMod;
  engine::Colour color_enabled, color_disabled, colorBack_enabled, colorBack_disabled;

  void Initialize(const engine::Ref<TowerMapManagerUI>& TowerMap, const engine::Ref<TowerMod>& mod);
  engine::Ref<TowerMod> GetMod() const { return _tempMod; }
  void ChangeActiveState();
  void BuyMod();

 private:
  void showState();
  engine::Ref<TowerMapManagerUI> _tempTowerMap;
  engine::Ref<TowerMod> _tempMod;
};
