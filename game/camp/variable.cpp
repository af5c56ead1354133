/*
 * Lists the fields of SerializedVariable for ASSET and defines its methods. Each body is a single
 * UNBUILT call, which is given an empty string, 0 or false where the method returns something.
 * None of the bodies reads or changes the listed fields itself.
 */
#include "game/camp/variable.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

ASSET(SerializedVariable, variableID, variableType, logicType, logicStringType, valueINT,
      valueFLOAT, valueSTRING, incrementOnActivate, usePlayerPrefs, replaceTexts, replaceVariables)

std::string SerializedVariable::GetVariableID() const { return UNBUILT(std::string{}); }
std::string SerializedVariable::GetValue() const { return UNBUILT(std::string{}); }
int SerializedVariable::GetValueInt() const { return UNBUILT(0); }
void SerializedVariable::SetValue() { UNBUILT(); }
void SerializedVariable::SetValue(const std::string&) { UNBUILT(); }
bool SerializedVariable::IsPerformed() const { return UNBUILT(false); }
bool SerializedVariable::IsPerformedCustom(const std::string&) const { return UNBUILT(false); }
void SerializedVariable::Activate() { UNBUILT(); }
bool SerializedVariable::HasKey() const { return UNBUILT(false); }
void SerializedVariable::RemovePrefs() { UNBUILT(); }
