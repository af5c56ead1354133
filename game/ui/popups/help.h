#pragma once

#include <string>

#include "engine/core/component.h"

// Explains something in a box, over whatever window is open. An offline game waits meanwhile.
class Help : public engine::Component {
 public:
  static inline engine::Ref<Help> Instance;

  engine::Ref<engine::SceneObject> TextBox;  // a window, which gives the focus back as it closes
  engine::Ref<engine::Label> text;
  engine::Ref<engine::Sound> ClickSound;

  // With an empty text: about the local hero.
  void HelpShow(const std::string& s);           // a term
  void HelpShowLocalized(const std::string& s);  // as it is
  void HelpClose();
  bool isShown() const;

  void started() override;

 private:
  void open(const std::string& shown);

  float scaleBefore_ = 1;
};
