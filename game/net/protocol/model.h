#pragma once

#include <span>
#include <string_view>

// All that programs of a session tell each other. They must know the same: nobody compares.
struct NetDefinition {
  int typeId = 0;         // travels
  std::string_view name;  // of its class
  std::string_view
      typeKey;  // 16 bytes, hexadecimal: names it for good, whatever its class is called
};

// In the order of their ids, which begin with 1.
std::span<const NetDefinition> netDefinitions();
