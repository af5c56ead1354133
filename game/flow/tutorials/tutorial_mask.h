#pragma once

#include <functional>
#include <string>

#include "engine/animation/tween.h"
#include "engine/core/component.h"
#include "engine/ui/pointer.h"

// Darkens the screen except for one control, which it can point to and explain. The dark area
// blocks the pointer.
class TutorialMask_138 : public engine::Component, public engine::PointerFilter {
 public:
  NESTED_ENUM(Directions, Up = 0, Down = 1, Left = 2, Right = 3)

  engine::Ref<engine::Image> img_BG;
  engine::Ref<engine::Image> img_mask;  // marks the hole; invisible
  engine::Ref<engine::Image> img_handFinger;
  engine::Ref<engine::Material> mat_BG;
  engine::Ref<engine::Image> tip_line;
  engine::Ref<engine::Label> tip_text;  // moves with the line
  engine::Ref<engine::Picture> sprite_knob, sprite_lineHorizontal, sprite_lineVertical;
  engine::Vec2 _handLoopOffset{0, -10};
  engine::Colour _bgColor{0, 0, 0, 0.8f};

  engine::Colour _tipLineColor, _tipTextColor;  // original colours
  bool IsActive = false;
  Directions _direction = Directions::Up;  // of the last tip

  const engine::Ref<engine::Image>& GetMask() const { return img_mask; }

  // `screenPoint` is in pixels of the screen, `squareSize` in units of the canvas.
  void ShowMask(engine::Vec2 screenPoint, engine::Vec2 squareSize, bool knob = false);
  // These also adapt the hole when the window's size changes.
  void ShowMask(std::function<engine::Rect()> onScreen, bool knob = false);
  void ShowMask(engine::Ref<engine::RectTransform> control);
  void ActivateFinger(bool showHand = true);
  // An empty text hides the tip. If there is no room on this side, another one is used.
  void ShowTip(const std::string& text, Directions direction = Directions::Right, float offsetX = 0,
               float offsetY = 0, float delay = 0.6f);
  void HideTip() { ShowTip(""); }
  void Hide();

  void created() override;
  void lateFrame() override;
  bool accepts(engine::Vec2 screen) const override;
  void resized() override { start(follow()); }

 private:
  void veil(engine::Colour colour);
  void hideTip();
  bool hasRoom(Directions side, engine::Vec2 offset) const;
  engine::Vec2 lineAt(Directions side, engine::Vec2 offset) const;
  void layOutTip(Directions side, engine::Vec2 offset, float delay);
  engine::Routine follow();

  struct Tip {
    std::string text;
    Directions direction = Directions::Right;
    engine::Vec2 offset;
  };

  engine::Tween fade_;
  std::function<engine::Rect()> lit_;  // empty: the hole has a fixed position
  Tip tip_;                            // with the requested side
};
