#pragma once

#include <string>

#include "engine/core/unbuilt.h"
#include "game/foundation/singleton_gm.h"
#include "game/items/forward.h"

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
