#pragma once

#include "engine/core/component.h"

// Calls with a delay, for Component::later and for objects destroyed after some time.
namespace engine::delayed {

void add(const Ref<Object>& owner, std::string key, double seconds, std::function<void()> function,
         Clock clock);
void cancel(const Object& owner, std::string_view key);
bool isWaiting(const Object& owner, std::string_view key);
void runDue();
void forgetAll();

}  // namespace engine::delayed
