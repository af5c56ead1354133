#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "game/camp/forward.h"
#include "game/foundation/replace_text.h"

// Refers to a stored value, and defines how it is read, compared and written.
class SerializedVariable : public engine::Asset {
 public:
  NESTED_ENUM(VariablesTypes, Int = 0, Float = 1, String = 2)
  NESTED_ENUM(LogicalTypes, Equals = 0, NotEquals = 1, Greater = 2, GreaterOrEquals = 3, Less = 4,
              LessOrEquals = 5)
  NESTED_ENUM(LogicalStringTypes, IsEmpty = 0, IsNotEmpty = 1, Equals = 2, NotEquals = 3)

  std::string variableID;  // key, in which replaceVariables fill {0}, {1} …
  VariablesTypes variableType = VariablesTypes::Int;
  LogicalTypes logicType = LogicalTypes::Equals;
  LogicalStringTypes logicStringType = LogicalStringTypes::Equals;

  // Compared with the stored value, and written by Activate
  int valueINT = 0;
  float valueFLOAT = 0;
  std::string valueSTRING;
  bool incrementOnActivate = true;  // Activate writes the value plus 1

  bool usePlayerPrefs = false;  // not read: there is one store
  std::vector<ReplaceText> replaceTexts;
  std::vector<engine::Ref<SerializedVariable>> replaceVariables;

  std::string GetVariableID() const;
  std::string GetValue() const;
  int GetValueInt() const;  // -1 for other types
  void SetValue();
  void SetValue(const std::string& text);  // ignored if the text does not fit the type
  bool IsPerformed() const;
  bool IsPerformedCustom(const std::string& customValue) const;  // "" or "-": use its own value
  void Activate();
  static bool holds(LogicalTypes logic, int stored, int value);
  bool HasKey() const;
  void RemovePrefs();
};
