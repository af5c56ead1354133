#pragma once

#include "engine/core/component.h"

class b2Contact;
class b2World;

// Who touches whom, and who is told about it after the step.
namespace engine::reports {

enum Listens : std::uint8_t { Entered = 1, Stayed = 2, Left = 4, Contact = 8 };
std::uint8_t listens(const SceneObject& object);

void attach(b2World& world);
void listenersChanged();
void forget();

// While shapes are replaced, their contacts end and begin again without a report.
struct Replacing {
  Replacing();
  ~Replacing();
};

}  // namespace engine::reports
