#include "engine/core/event.h"

#include <cxxabi.h>

#include <map>

#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

std::string className(const Object& object) {
  int status = 0;
  char* text = abi::__cxa_demangle(typeid(object).name(), nullptr, nullptr, &status);
  std::string name = text ? text : typeid(object).name();
  std::free(text);
  return name;
}

std::string currentMessage() {
  try {
    throw;
  } catch (const std::exception& e) {
    return e.what();
  } catch (...) {
    return "an exception of unknown kind";
  }
}

bool isPowerOfTen(int n) {
  while (n % 10 == 0) n /= 10;
  return n == 1;
}

}  // namespace

// A mistake in a callback comes back every frame.
void reportException(const char* where, const Object* object) {
  static std::map<std::string, int> counts;
  std::string text = (object ? className(*object) + ", " : "") + where + ": " + currentMessage();
  int times = ++counts[text];
  if (times == 1)
    log::error(text, object);
  else if (isPowerOfTen(times))
    log::error(text + " (" + std::to_string(times) + " times)", object);
}

void WiredCall::run() const {
  Object* owner = target.get();
  if (!owner) return;
  if (auto* object = dynamic_cast<SceneObject*>(owner)) {
    object->send(operation, argument);
    return;
  }
  guarded(operation.c_str(), owner, [&] {
    if (const Operation* found = owner->type().operation(operation))
      found->call(dynamic_cast<void*>(owner), argument);
  });
}

}  // namespace engine
