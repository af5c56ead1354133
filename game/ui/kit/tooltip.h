#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"
#include "game/foundation/replace_text.h"

// Shows a tooltip while the pointer is over its object, or keys or a gamepad have selected it.
class TipOnSelect : public engine::Component, public engine::PointerListener {
 public:
  bool Active = true;

  // If set, the tooltip only shows this label's text, and only while that is cut off.
  engine::Ref<engine::Label> cutText;

  // The first non-empty text is shown
  std::string customText;
  engine::LocalText textLocalized;
  std::vector<ReplaceText> replaceTexts;  // in textLocalized
  std::string locID;                      // term below "Tips/OnSelect/"

  // The box
  engine::Ref<engine::SceneObject> customPosition;  // empty: this object
  engine::Vec2 customOffset;
  bool left = false, top = false;  // side to which the tooltip opens
  bool useBG = false;
  bool canBeShowedByClick = false;  // clicks show it, as touch screens need
  engine::Vec2 customSize;          // maximum size of the text; 0: default

  engine::Vec2 tempVector;  // corner of the tooltip, in pixels of the screen

  void ResetTempVector();
  std::string GetText() const;

  void created() override;
  void enabled() override;
  void disabled() override;
  void pointerEntered(const engine::PointerEvent&) override { showTip(); }
  void pointerLeft(const engine::PointerEvent&) override { hideTip(); }
  bool pointerClicked(const engine::PointerEvent& event) override;

 private:
  void showTip();
  void hideTip();
};

// The tooltip that all objects of a scene share.
class TipsManager : public engine::Component {
 public:
  static constexpr int createdOrder = 2;
  static engine::Ref<TipsManager> Instance;

  engine::Ref<engine::SceneObject> tipTemplate;  // an image with a label inside
  engine::Ref<engine::SceneObject> canvasTransform;

  engine::Ref<engine::Image> tipBG;
  engine::Ref<engine::Label> tip;
  engine::Ref<TipOnSelect> currentSelected;
  engine::Vec2 defaultSize;

  void OnObjectSelected(engine::Vec2 position, engine::Ref<TipOnSelect> tipObject,
                        const std::string& s, bool left, bool top, bool showBG,
                        engine::Vec2 customSize);
  void Disable();

  void created() override;
  void frame() override;
};
