/*
 * Reports exceptions from an object's code under its class name, and runs the calls that files
 * wire to events.
 */
#include "engine/core/event.h"

#include <cxxabi.h>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

std::string className(const Object& object) {
  // Classes without a registered Type are named by their C++ type, demangled if possible.
  if (const Type* type = Type::find(typeid(object))) return std::string(type->name);
  int status = 0;
  char* text = abi::__cxa_demangle(typeid(object).name(), nullptr, nullptr, &status);
  std::string name = text ? text : typeid(object).name();
  std::free(text);
  return name;
}

}  // namespace

void reportException(const char* where, const Object* object, const char* message) {
  log::repeatedError((object ? className(*object) + ", " : "") + where + ": " + message, object);
}

void WiredCall::run() const {
  // A call whose target is gone does nothing, and neither does one whose operation the component's
  // type lacks.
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
