#pragma once

#include "engine/core/component.h"
#include "game/combat/forward.h"

// One companion in the bar. A short press opens the orders, a long one moves the camera there.
class PetUI_stats : public engine::Component {
 public:
  engine::Ref<engine::Image> background;  // in the colour of the other player
  engine::Ref<engine::Image> icon, hp_bar, mp_bar;
  engine::Ref<engine::Image> behIcon;  // the current order; hidden for the default one
  engine::Ref<engine::Label> txt_lvl, txt_immortalsCounter;
  engine::Ref<engine::Picture> icon_stop, icon_ignore, icon_def, icon_agr;
  bool allCreatures = false;  // the panel stands for all companions

  engine::Ref<Creature> creature;
  double pressTimer = 0;  // real time at which the press began; 0: not pressed

  void SetCreature(engine::Ref<Creature> c, engine::Ref<engine::Picture> sprite);
  void SetBackgroundColor(engine::Colour colour);
  void UpdateImmortalsCount();  // how often the companion can still be revived on this floor
  void UpdateImmortalsCount(int newValue);
  void UpdateBehIcon();
  void UpdateLvl();
  void OnBeginPressed();
  void OnEndPressed();

  void lateFrame() override;
  void destroyed() override;

 private:
  engine::Routine followWithCamera();
  void release();
};
