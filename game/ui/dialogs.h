#pragma once

#include <functional>
#include <string>

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"
#include "game/foundation/singleton_gm.h"
#include "game/items/forward.h"

// Asks whether the player means it.
class WarningPopup : public engine::Component {
 public:
  bool IsActive() const { return object().isActiveInHierarchy(); }
  void ShowWarning(const std::string& text, const std::string& cancel, const std::string& confirm,
                   std::function<void()> onCancel, std::function<void()> onConfirm,
                   bool hideOnConfirm, bool reverseBtnsColor) {
    UNBUILT();
  }
};

// Asks how many.
class WarningConsumable : public engine::Component {
 public:
  bool IsActive() const { return object().isActiveInHierarchy(); }
  void BtnClose() { UNBUILT(); }
};

// Tells of something special, and can hand over an item. Texts are terms.
class PopupEventsManager : public SingletonGM<PopupEventsManager> {
 public:
  bool IsActive() const { return UNBUILT(); }
  void ClosePopup() { UNBUILT(); }
  void ShowPopup(const std::string& header, const std::string& text,
                 engine::Ref<SO_Item> item = {}) {
    UNBUILT();
  }
};

// Explains something in a box.
class Help : public engine::Component {
 public:
  static inline engine::Ref<Help> Instance;

  void HelpClose() { UNBUILT(); }
};
