/*
 * Reads, compares and writes values in FileBasedPrefs, under a key that GetVariableID builds anew
 * for each access. variableType then decides which getter or setter is used and which of the value
 * fields counts. Texts become numbers in parsed and numbers become texts in textOf; SetValue
 * without an argument takes this way too, so both forms share one writer. IsPerformed and
 * IsPerformedCustom differ only in where the compared value comes from, and meet in matches.
 */
#include "game/foundation/variable.h"

#include <charconv>

#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "game/foundation/prefs.h"

ASSET(SerializedVariable, variableID, variableType, logicType, logicStringType, valueINT,
      valueFLOAT, valueSTRING, incrementOnActivate, usePlayerPrefs, replaceTexts, replaceVariables)

namespace {

using Types = SerializedVariable::VariablesTypes;
using Logic = SerializedVariable::LogicalTypes;
using TextLogic = SerializedVariable::LogicalStringTypes;

// Returns an empty result unless the whole text is a number.
template <class Number>
std::optional<Number> parsed(const std::string& text) {
  const char* begin = text.data();
  const char* end = begin + text.size();
  while (begin != end && *begin == ' ') ++begin;
  while (begin != end && end[-1] == ' ') --end;
  // from_chars does not accept a plus, so "+5" is read as "5". "+-5" keeps its plus and is
  // therefore rejected.
  if (end - begin > 1 && *begin == '+' && begin[1] != '-') ++begin;
  Number number{};
  const auto [last, error] = std::from_chars(begin, end, number);
  // "12a" stops before the end, and a number that is too large sets the error; both give an empty
  // result, as does an empty text.
  if (error != std::errc() || last != end) return {};
  return number;
}

// The shortest text that reads back the same: "2", "0.1".
std::string textOf(float number) {
  char text[32];
  // to_chars writes no terminating zero, so the returned end marks the length.
  return {text, std::to_chars(text, std::end(text), number).ptr};
}

bool areEqual(int a, int b) { return a == b; }
bool areEqual(float a, float b) { return engine::almostEqual(a, b); }

template <class Number>
bool holds(Number stored, Logic logic, Number value) {
  switch (logic) {
    case Logic::Equals:
      return areEqual(stored, value);
    case Logic::NotEquals:
      return !areEqual(stored, value);
    case Logic::Greater:
      return stored > value;
    case Logic::GreaterOrEquals:
      return stored >= value;
    case Logic::Less:
      return stored < value;
    case Logic::LessOrEquals:
      return stored <= value;
  }
  return false;
}

bool holds(const std::string& stored, TextLogic logic, const std::string& value) {
  switch (logic) {
    case TextLogic::IsEmpty:
      return engine::texts::isBlank(stored);
    case TextLogic::IsNotEmpty:
      return !engine::texts::isBlank(stored);
    case TextLogic::Equals:
      return stored == value;
    case TextLogic::NotEquals:
      return stored != value;
  }
  return false;
}

// Compares the stored value with the one of the same type.
bool matches(const SerializedVariable& variable, int whole, float decimal,
             const std::string& text) {
  const std::string key = variable.GetVariableID();
  // Only the argument that fits variableType is used, so callers may pass anything for the other
  // two.
  switch (variable.variableType) {
    case Types::Int:
      return holds(FileBasedPrefs::GetInt(key, 0), variable.logicType, whole);
    case Types::Float:
      return holds(FileBasedPrefs::GetFloat(key, 0), variable.logicType, decimal);
    case Types::String:
      return holds(FileBasedPrefs::GetString(key, ""), variable.logicStringType, text);
  }
  return false;
}

}  // namespace

bool SerializedVariable::holds(LogicalTypes logic, int stored, int value) {
  // The :: is needed: without it, the name would mean this member, which would call itself without
  // end.
  return ::holds(stored, logic, value);
}

std::string SerializedVariable::GetVariableID() const {
  std::string key = variableID;
  // The texts are replaced first, so they can still add or remove slots that the loop below fills.
  for (const ReplaceText& replacement : replaceTexts) key = replacement.Replace(key);
  for (std::size_t i = 0; i < replaceVariables.size(); ++i) {
    const std::string slot = "{" + std::to_string(i) + "}";
    // With "door_{0}" and an Int variable that holds 3, the key becomes "door_3". GetValue builds
    // that variable's own key in the same way, so variables must not refer to each other in a
    // circle.
    if (key.find(slot) != key.npos) key = replaceAll(key, slot, replaceVariables[i]->GetValue());
  }
  return key;
}

std::string SerializedVariable::GetValue() const {
  const std::string key = GetVariableID();
  switch (variableType) {
    case Types::Int:
      return std::to_string(FileBasedPrefs::GetInt(key, 0));
    case Types::Float:
      return textOf(FileBasedPrefs::GetFloat(key, 0));
    case Types::String:
      return FileBasedPrefs::GetString(key, "");
  }
  return "";
}

int SerializedVariable::GetValueInt() const {
  return variableType == Types::Int ? FileBasedPrefs::GetInt(GetVariableID(), 0) : -1;
}

void SerializedVariable::SetValue() {
  switch (variableType) {
    case Types::Int:
      return SetValue(std::to_string(valueINT));
    case Types::Float:
      return SetValue(textOf(valueFLOAT));
    case Types::String:
      return SetValue(valueSTRING);
  }
}

// An Int that is given "2.5" keeps its old value, while a String takes any text unchanged.
void SerializedVariable::SetValue(const std::string& text) {
  const std::string key = GetVariableID();
  if (variableType == Types::String) FileBasedPrefs::SetString(key, text);
  if (variableType == Types::Int)
    if (const auto number = parsed<int>(text)) FileBasedPrefs::SetInt(key, *number);
  if (variableType == Types::Float)
    if (const auto number = parsed<float>(text)) FileBasedPrefs::SetFloat(key, *number);
}

bool SerializedVariable::IsPerformed() const {
  return matches(*this, valueINT, valueFLOAT, valueSTRING);
}

bool SerializedVariable::IsPerformedCustom(const std::string& customValue) const {
  if (engine::texts::isBlank(customValue) || customValue == "-") return IsPerformed();
  const auto whole = parsed<int>(customValue);
  const auto decimal = parsed<float>(customValue);
  // A text that does not fit the type is never a match, not even for NotEquals.
  if ((variableType == Types::Int && !whole) || (variableType == Types::Float && !decimal))
    return false;
  return matches(*this, whole.value_or(0), decimal.value_or(0), customValue);
}

void SerializedVariable::Activate() {
  const std::string key = GetVariableID();
  switch (variableType) {
    case Types::Int:
      // incrementOnActivate counts as 0 or 1. A valueINT of 4 stores 5, whatever was stored
      // before, so a second call stores 5 again.
      return FileBasedPrefs::SetInt(key, valueINT + incrementOnActivate);
    case Types::Float:
      return FileBasedPrefs::SetFloat(key, valueFLOAT + float(incrementOnActivate));
    case Types::String:
      return FileBasedPrefs::SetString(key, valueSTRING);
  }
}

bool SerializedVariable::HasKey() const { return FileBasedPrefs::HasKey(GetVariableID()); }

void SerializedVariable::RemovePrefs() {
  FileBasedPrefs::DeleteKey(GetVariableID());
  // The removal is saved at once; SetValue and Activate do not ask for this.
  FileBasedPrefs::ManualySave();
}
