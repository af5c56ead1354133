#pragma once

#include "engine/core/component.h"
#include "game/combat/forward.h"

// Who fights along, in the companions' bar: a short press gives orders, a long one shows where he
// is.
class PetUI_stats : public engine::Component {
 public:
  engine::Ref<engine::Image> background;  // in the colour of another player
  engine::Ref<engine::Image> icon, hp_bar, mp_bar;
  engine::Ref<engine::Image> behIcon;  // the order; none is shown for the usual one
  engine::Ref<engine::Label> txt_lvl, txt_immortalsCounter;
  engine::Ref<engine::Picture> icon_stop, icon_ignore, icon_def, icon_agr;
  bool allCreatures = false;  // stands for all at once

  engine::Ref<Creature> creature;
  double pressTimer = 0;  // real time at which it was pressed; 0: it is not

  void SetCreature(engine::Ref<Creature> c, engine::Ref<engine::Picture> sprite);
  void SetBackgroundColor(engine::Colour colour);
  void UpdateImmortalsCount();  // how often he gets up again on this floor
  void UpdateImmortalsCount(int newValue);
  void UpdateBehIcon();
  void UpdateLvl();
  void OnBeginPressed();
  void OnEndPressed();

  void physicsStep() override;
  void destroyed() override;

 private:
  engine::Routine followWithCamera();
  void release();
};
