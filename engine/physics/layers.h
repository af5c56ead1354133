#pragma once

#include <string>
#include <string_view>

#include "engine/core/types/values.h"

// The 32 physics layers. content/physics.json has their names and the pairs that meet.
namespace engine::layers {

// Without that file, layers have no names, and each meets all others.
void open(const std::string& contentFolder);

int number(std::string_view name);  // -1: no such layer
std::string_view name(int layer);
bool collide(int a, int b);
LayerMask collisionMask(int layer);  // all that this layer meets

}  // namespace engine::layers
