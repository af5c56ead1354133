#pragma once

#include <string>
#include <string_view>

#include "engine/core/types/values.h"

// 32 physics layers, named in content/physics.json, with the pairs that report or block each other.
namespace engine::layers {

// Without that file layers have no names, and all of them meet.
void open(const std::string& contentFolder);

int number(std::string_view name);  // -1: no such layer
std::string_view name(int layer);
bool meet(int a, int b);
LayerMask metBy(int layer);  // all layers that this one meets

}  // namespace engine::layers
