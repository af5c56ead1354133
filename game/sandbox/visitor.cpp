#include "game/sandbox/visitor.h"

#include "engine/core/type.h"
#include "engine/scene/scene.h"
#include "game/sandbox/skill_buttons.h"
#include "game/sandbox/stand_ins.h"

COMPONENT(SandboxVisitor)

void SandboxVisitor::lateFrame() {
  const auto heroes = engine::findByTag("Player");
  if (heroes.empty()) return;
  engine::SceneObject& hero = *heroes[0];
  if (!hero.get<SandboxHero>()) {
    hero.add<SandboxHero>();
    hero.add<SandboxSkills>();
  }
  object().position(hero.position());
}
