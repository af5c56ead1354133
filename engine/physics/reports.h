#pragma once

#include "engine/core/component.h"

class b2Contact;
class b2World;

// Notes which colliders touch, and calls the trigger and contact callbacks after the physics step.
namespace engine::reports {

enum Listens : std::uint8_t { Entered = 1, Stayed = 2, Left = 4, Contact = 8 };
std::uint8_t listens(const SceneObject& object);

void attach(b2World& world);
void listenersChanged();
void forget();

// While this exists, shapes can be replaced without reporting that their contacts ended and began.
struct Replacing {
  Replacing();
  ~Replacing();
};

}  // namespace engine::reports
