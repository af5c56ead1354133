#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

// A quick slot for a potion or another usable item.
class PlayerQuickSlot : public engine::Component {
 public:
  engine::Ref<engine::Image> img_bg;
  engine::Ref<engine::Image> img_icon;
  engine::Ref<engine::Label> txt_number;  // the slot's key
  engine::Ref<engine::Label> txt_count;

  // With a gamepad, one slot is selected, and the arrows show on which side there are others.
  engine::Ref<engine::Image> img_gmpd_useIcon;
  engine::Ref<engine::Image> img_gmpd_arrowLeft;
  engine::Ref<engine::Image> img_gmpd_arrowRight;

  int _playerID = 0;
  int _index = 0;

  // Look
  engine::Colour color_empty{1, 1, 1, 0.1f};
  engine::Colour color_notEmpty{1, 1, 1, 0.5f};
  engine::Colour colorIcon_selected{1, 1, 1, 1};
  engine::Colour colorIcon_notSelected{0.65f, 0.65f, 0.65f, 1};
  engine::Vec2 vectorSize_def{75, 75};
  engine::Vec2 vectorSize_selectedSlot{85, 85};
  engine::Vec2 vectorSize_notSelectedSlot{50, 50};

  void UpdateSlot(engine::Ref<SO_ItemUsable> item, int slotIndex, int playerID);
  void UpdateGamepadUI_IconColor(bool gamepadMod, bool selectedSlot);
  void UpdateGamepadUI(bool arrowLeft, bool arrowRight, bool useIcon);
  void ForceShowGamepadUI(bool show);
  void Btn_UseSlot();
  void frame() override;
};

// The row of a hero's quick slots.
class PlayerQuickSlotsUI : public engine::Component, public engine::PointerFilter {
 public:
  std::vector<engine::Ref<PlayerQuickSlot>> quickSlots;

  void UpdateSlots(engine::Ref<Character> character, int curUsableIndex);
  bool accepts(engine::Vec2 screen) const override;
};

// An old kind of slot that only looks for the hero.
class UsableSlot : public engine::Component {
 public:
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Image> cd;         // not read
  engine::Ref<engine::Label> countText;  // not read
  engine::Ref<engine::Button> SlotBtn;   // not read
  float curCD = 0;                       // not read
  engine::Ref<SO_ItemUsable> curItem;
  engine::Ref<Character> character;

  void frame() override;
};
