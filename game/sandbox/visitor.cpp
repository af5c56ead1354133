/*
 * Moves its object to the first one tagged as player, if there is any.
 */
#include "game/sandbox/visitor.h"

#include "engine/core/type.h"
#include "engine/scene/scene.h"

COMPONENT(SandboxVisitor)

void SandboxVisitor::lateFrame() {
  const auto heroes = engine::findByTag("Player");
  if (heroes.empty()) return;
  object().position(heroes[0]->position());
}
