#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// The bestiary: a panel over the fortress and the world map, and a page of the bag.
class BestiaryUI : public engine::Component {
 public:
  static inline engine::Ref<BestiaryUI> Instance;

  void ShowBestiary() { UNBUILT(); }
  void ShowBestiary(const std::string& creatureID) { UNBUILT(); }
  void HideBestiary() { UNBUILT(); }
};
