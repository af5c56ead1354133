#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"
#include "game/foundation/replace_text.h"

// Explains its object while the pointer rests on it, or keys or a gamepad have selected it.
class TipOnSelect : public engine::Component, public engine::PointerListener {
 public:
  bool Active = true;

  engine::Ref<engine::Label> cutText;  // shown whole while it is cut off, in place of all below

  // The first of these that gives a text
  std::string customText;
  engine::LocalText textLocalized;
  std::vector<ReplaceText> replaceTexts;  // in textLocalized
  std::string locID;                      // below "Tips/OnSelect/"

  // The box
  engine::Ref<engine::SceneObject> customPosition;  // none: at this object
  engine::Vec2 customOffset;
  bool left = false, top = false;  // where it opens to
  bool useBG = false;
  bool canBeShowedByClick = false;  // fingers have no other way to it
  engine::Vec2 customSize;          // room for the text; 0: as usual

  engine::Vec2 tempVector;  // the box's corner, in pixels of the screen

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

// The one box that all tooltips of a scene share.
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
