#pragma once

#include <string>

#include "engine/core/component.h"

// Explains something in a box above any other window. Offline, the game pauses meanwhile.
class Help : public engine::Component {
 public:
  static inline engine::Ref<Help> Instance;

  engine::Ref<engine::SceneObject> TextBox;  // a window that returns the focus when it closes
  engine::Ref<engine::Label> text;
  engine::Ref<engine::Sound> ClickSound;

  // An empty text shows information about the local hero
  void HelpShow(const std::string& s);           // s: a term
  void HelpShowLocalized(const std::string& s);  // s: already translated
  void HelpClose();
  bool isShown() const;

  void started() override;

 private:
  void open(const std::string& shown);

  float scaleBefore_ = 1;
};
