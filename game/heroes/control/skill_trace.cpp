#include "game/heroes/control/skill_trace.h"

#include <fmt/format.h>

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"

namespace skill_trace {

namespace {

bool isOn() { return PlayerController::debugSkillAnimRouting; }

const char* flag(bool value) { return value ? "True" : "False"; }

std::string name(const CharacterSkillHolder* holder) {
  if (!holder || !holder->skill) return "null";
  const CharacterSkill& skill = *holder->skill;
  return fmt::format("{}[{}/{}]", skill.name, engine::enumName(skill.mainSkillSlot),
                     engine::enumName(skill.animationID));
}

std::string pending(const PlayerController& controller) {
  std::string all;
  for (const auto& [trigger, holder] : controller.pendingAnimSkills)
    all +=
        fmt::format("{}{}=>{}", all.empty() ? "" : ", ", engine::enumName(trigger), name(holder));
  return "pending=[" + all + "]";
}

std::string active(const PlayerController& controller) {
  std::string all;
  for (const CharacterSkillHolder* holder : controller.activeSkills)
    all += (all.empty() ? "" : ", ") + name(holder);
  return "[" + all + "]";
}

std::string text(const Candidates& candidates) {
  if (candidates.empty()) return "(none)";
  std::string all;
  for (const auto trigger : candidates) all += (all.empty() ? "" : "|") + engine::enumName(trigger);
  return all;
}

void write(const PlayerController& controller, const char* colour, const std::string& text) {
  engine::log::info(fmt::format("<color={}>[SkillAnim]</color> {}", colour, text), &controller);
}

}  // namespace

void taken(const PlayerController& controller, const CharacterSkillHolder& holder, bool charges) {
  if (!isOn()) return;
  write(controller, "cyan",
        fmt::format("UseSkill OK {} animID={} delay={} chargeStart={} | {} | active={}",
                    name(&holder), engine::enumName(holder.skill->animationID),
                    holder.skill->animationDelay, flag(charges), pending(controller),
                    active(controller)));
}

void tooEarly(const PlayerController& controller, const CharacterSkillHolder& holder) {
  if (!isOn()) return;
  const CharacterSkillHolder* last = controller.GetLastActiveSkill();
  write(controller, "orange",
        fmt::format("UseSkill BLOCKED {} pressed=True nextAttackIn={:.3f}s loop={}", name(&holder),
                    controller.nextAttack - engine::time::nowSeconds(),
                    last ? fmt::to_string(last->nextActivateTimeLoop) : ""));
}

void blocked(const PlayerController& controller, const CharacterSkillHolder& holder) {
  if (!isOn()) return;
  write(controller, "orange",
        "UseSkill BLOCKED-pending " + name(&holder) + " | " + pending(controller));
}

void expired(const PlayerController& controller) {
  if (isOn()) write(controller, "orange", "pending EXPIRED → clear | " + pending(controller));
}

void struck(float mod) {
  if (isOn())
    engine::log::info(fmt::format("<color=magenta>[SkillAnim]</color> AttackEvent mod={} → {}", mod,
                                  mod > 1 ? "prefer AttackStr" : "prefer Attack"));
}

void skipped(const PlayerController& controller, const Candidates& candidates) {
  if (!isOn()) return;
  write(
      controller, "orange",
      "EVENT skipped (oncePerUpdate) candidates=" + text(candidates) + " | " + pending(controller));
}

void routed(const PlayerController& controller, const Candidates& candidates, const char* route,
            const CharacterSkillHolder* holder) {
  if (!isOn()) return;
  write(controller, "yellow",
        fmt::format("EVENT candidates={} → {} => {} | {} | active={} last={}", text(candidates),
                    route, name(holder), pending(controller), active(controller),
                    name(controller.lastActiveSkill)));
}

void heldUp(const PlayerController& controller, const CharacterSkillHolder& holder,
            const CharacterSkillHolder& charging) {
  if (!isOn()) return;
  write(controller, "orange",
        "EVENT aborted by Charged guard target=" + name(&holder) + " charged=" + name(&charging));
}

void activated(const PlayerController& controller, const CharacterSkillHolder& holder) {
  if (!isOn()) return;
  write(controller, "lime", "ACTIVATE " + name(&holder) + " wasPressed=" + flag(holder.wasPressed));
}

}  // namespace skill_trace
