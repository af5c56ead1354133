#pragma once

#include "engine/core/types/enums.h"

// The member of this number; map files can hold any.
template <class E>
E known(int number, E otherwise) {
  return engine::enumTable<E>().name(number) ? E(number) : otherwise;
}
