#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/ui/forge/crafting_forge_ui.h"

// A value of an item, before and after the forge's work.
class CraftingForgeUI_ItemStat : public engine::Component {
 public:
  static constexpr float noNextValue = -100;

  engine::Ref<engine::Image> statIcon;
  engine::Ref<engine::Label> statTitle;
  engine::Ref<engine::SceneObject> nextArrow;
  engine::Ref<engine::Label> statValue_prev, statValue_next;

  // forcedColor: for a new item, which has no previous value.
  void SetValue(CraftingForgeUI::ItemStats stat, float curValue, float nextValue, bool forcedColor);
  void SetValue(const std::string& description);

  static std::string ForceFirstLower(const std::string& word);
  // Drops the first `offset` letters.
  static std::string ForceFirstUpper(const std::string& word, int offset);
};

constexpr engine::Colour betterValueColour{1, 0.92156863f, 0.015686275f, 1};
std::string shortNumber(float value);  // with one decimal, unless whole
