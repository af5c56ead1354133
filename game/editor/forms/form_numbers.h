#pragma once

#include <string>
#include <string_view>

#include "game/editor/forms/form_values.h"

// Numbers typed by authors: "1 234,5" means 1234.5.
struct InEditor_DynamicFormNumberUtil {
  using Spec = InEditor_DynamicFormNumberSpec;

  static std::string NormalizeNumericInput(std::string_view text);
  static bool TryParse(std::string_view text, bool isInteger, double& value);  // 0 on failure
  static double Clamp(double value, const Spec& spec);
  static std::string Format(double value, const Spec& spec);            // with the unit
  static std::string FormatInputValue(double value, const Spec& spec);  // without the unit
  static int toInt(double value);                                       // rounds; halves to even
};
