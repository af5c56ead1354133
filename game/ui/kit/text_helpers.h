#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"
#include "game/foundation/replace_text.h"

std::string signedPercent(float value);  // "+3%"

// Selects the field. Without a gamepad, the player can start typing at once.
void awaitText(engine::TextInput& field);

// Fills in the placeholder of the label on its object.
class LocReplaceText : public engine::Component {
 public:
  ::ReplaceText replaceText;
  std::string prefix;
  std::string postfix;

  void created() override;
  void enabled() override;
  void Replace();
};

struct LocalizedListClass {
  std::vector<engine::LocalText> _strings;
  bool _addSpace = false;

  std::string Get() const;
};

// Shows several texts in one label.
class LocalizedList : public engine::Component {
 public:
  LocalizedListClass _data;

  void created() override;
  void enabled() override;
};

// Replaces {[id]} in the label's text with a translated text.
class LocalizedParams : public engine::Component {
 public:
  std::string _id;
  engine::LocalText _translatedValue;

  void created() override;
  void enabled() override;
};

// Appends dots (or another text) one by one, then starts again.
class AddTextRoutine : public engine::Component {
 public:
  std::string addingText = ".";
  int loopLength = 3;
  float timeDelay = 0.3f;

  std::string _defString;

  void started() override;

 private:
  engine::Routine grow();
};

// Curves the lines of the label on its object, as on the pages of an open book.
class TextCurveWarp : public engine::Component {
 public:
  float height = 8;  // of the middle above the ends

  void enabled() override;
  void disabled() override;
};

// Makes its rectangle as high as its label.
class AdjustSizeToText : public engine::Component {
 public:
  float updateDelay = 0;  // real seconds

  void enabled() override;
  void UpdateSize();

 private:
  engine::Routine updateLater();
};

// Sets whether the image on its object catches presses.
class ImageRaycastCondition : public engine::Component {
 public:
  bool enableIfMobile = false;

  void enabled() override;
};

// Lets presses through where the picture is more transparent than this.
class AlphaRaycastFilter : public engine::Component, public engine::PointerFilter {
 public:
  float alphaThreshold = 0.4f;

  bool accepts(engine::Vec2 screen) const override;
};

class ButtonWithCheckmark : public engine::Component {
 public:
  engine::Ref<engine::Label> textComponent;
  engine::Ref<engine::SceneObject> checkmark;

  void Initialize(const std::string& text, bool active);
  void Initialize(bool active);
  void SetColor(engine::Colour color);
  bool IsActive();
};
