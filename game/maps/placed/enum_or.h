#pragma once

#include "engine/core/types/enums.h"

// Returns `otherwise` for numbers without a member, which map files may contain.
template <class E>
E enumOr(int number, E otherwise) {
  return engine::enumTable<E>().name(number) ? E(number) : otherwise;
}
