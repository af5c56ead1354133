#pragma once

#include <span>
#include <string_view>

// Classes of all states and events. They must be the same in all games, which is not checked.
struct NetDefinition {
  int typeId = 0;            // the number that is sent
  std::string_view name;     // name of the class
  std::string_view typeKey;  // 16 hexadecimal bytes that never change, even if the class is renamed
};

// By rising typeId, from 1.
std::span<const NetDefinition> netDefinitions();
