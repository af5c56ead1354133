#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/ui/forge/crafting_forge_ui.h"

// A value as it is, and as it will be after the forge's work.
class CraftingForgeUI_ItemStat : public engine::Component {
 public:
  static constexpr float noNextValue = -100;

  engine::Ref<engine::Image> statIcon;
  engine::Ref<engine::Label> statTitle;
  engine::Ref<engine::SceneObject> nextArrow;
  engine::Ref<engine::Label> statValue_prev, statValue_next;

  // forcedColor: of a new item, which has nothing to be compared with.
  void SetValue(CraftingForgeUI::ItemStats stat, float curValue, float nextValue, bool forcedColor);
  void SetValue(const std::string& description);

  static std::string ForceFirstLower(const std::string& word);
  static std::string ForceFirstUpper(const std::string& word, int offset);  // drops so many first
};

constexpr engine::Colour betterValueColour{1, 0.92156863f, 0.015686275f, 1};
std::string shortNumber(float value);  // one decimal, unless it is whole
