/*
 * Defines the members of Controller for bows, arrows and the thrown shield. Each body is a single
 * UNBUILT call, so none uses its arguments or changes the controller itself.
 */
#include "game/combat/controller.h"

#include "engine/core/unbuilt.h"

engine::Ref<ArrowController> Controller::SpawnArrow(engine::Vec2 arrowPos, engine::Vec2 direction,
                                                    const DamageStruct& damage, const Shot& shot) {
  return UNBUILT();
}

void Controller::ArchEvent(float mod) { UNBUILT(); }

void Controller::ArchToAnyDirectionEvent() { UNBUILT(); }

void Controller::ArchSpecial(bool press) { UNBUILT(); }

void Controller::PlayBowSFX() { UNBUILT(); }

bool Controller::HasShieldToThrow() const { return UNBUILT(); }

void Controller::ShieldThrowReturns() { UNBUILT(); }

void Controller::ShieldThrowGet() { UNBUILT(); }
