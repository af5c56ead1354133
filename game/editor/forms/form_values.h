/*
 * Plain values that describe the rows of a form: numbers, buttons, toggles, icons and Switch
 * cases. Behaviour comes only from the callbacks they carry, and the static functions build the
 * usual combinations.
 */
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/types/values.h"

// Parameters for rows of forms.

struct InEditor_DynamicFormNumberSpec {
  bool isInteger = false;
  // The limits count only with their flags: Clamp ignores min while hasMin is false, and likewise
  // max.
  bool hasMin = false;
  double min = 0;
  bool hasMax = false;
  double max = 0;
  std::string suffix;  // unit, shown after the field

  static InEditor_DynamicFormNumberSpec Integer(double min, double max, std::string suffix = {}) {
    // Filled by position, so this list must follow the order of the fields. Integer(0, 10) sets
    // both flags and allows 0 to 10.
    return {true, true, min, true, max, std::move(suffix)};
  }
  static InEditor_DynamicFormNumberSpec FloatOptionalRange(std::string suffix = {}) {
    // The other fields keep their defaults: fractions are allowed and there are no limits.
    return {.suffix = std::move(suffix)};
  }
};

struct InEditor_DynamicFormButtonSpec {
  // Hidden relies on this default, and Create sets it to true.
  bool visible = false;
  std::string text;
  std::function<void()> onClick;
  std::optional<engine::Colour> buttonBackgroundColor;  // empty: default colours
  std::optional<engine::Colour> labelColor;

  static InEditor_DynamicFormButtonSpec Create(
      std::string text, std::function<void()> onClick,
      std::optional<engine::Colour> buttonBackgroundColor = {},
      std::optional<engine::Colour> labelColor = {}) {
    return {true, std::move(text), std::move(onClick), buttonBackgroundColor, labelColor};
  }
  static InEditor_DynamicFormButtonSpec Hidden() { return {}; }
};

struct InEditor_DynamicFormToggleGroupItem {
  std::string label;
  bool isOn = false;
  std::function<void(bool)> onChanged;
};

enum class InEditor_DynamicFormInfoBoxType : int { Info, Warning, Error, Success };

struct InEditor_EditableTextFieldIcons {
  engine::Ref<engine::Picture> edit, copy, accept, cancel;
};

struct InEditor_DynamicFormSpecialButtonIcons {
  // The underscore is needed because delete is a keyword.
  engine::Ref<engine::Picture> delete_;
};

// A case of a Switch in a scenario. Buttons without a callback are disabled.
struct InEditor_DynamicSwitchBranchCase {
  std::string title;
  std::string value, valuePlaceholder;  // typed
  bool useDropdown = false;             // otherwise, the value is typed
  std::vector<std::string> dropdownOptions;
  // The choice is held as text, not as an index into dropdownOptions.
  std::string selectedDropdownValue;
  std::string actionCountText;
  bool canMoveUp = false, canMoveDown = false, canDelete = false;
  std::function<void(const std::string&)> onValueCommitted, onDropdownChanged;
  std::function<void()> onOpen, onMoveUp, onMoveDown, onDelete;
};
