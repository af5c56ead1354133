#pragma once

#include "engine/core/component.h"

// Functions with a due time, for Component::later and objects that destroy themselves.
namespace engine::delayed {

void add(const Ref<Object>& owner, std::string key, double seconds, std::function<void()> function,
         Clock clock);
void cancel(const Object& owner, std::string_view key);
bool isWaiting(const Object& owner, std::string_view key);
void runDue();
void forgetAll();

}  // namespace engine::delayed
