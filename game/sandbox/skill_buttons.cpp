/*
 * Lets player 0 use three skills of a hero. In each frame that isn't paused, button changes become
 * presses and releases, and a held charged skill grows. A press starts a clip and leaves the skill
 * in waiting_, and the clip's event then calls strike to carry it out. A charge bypasses that
 * path: its counter and next step time live in the holder, and letting go unleashes it. Both ways
 * finish in end, which switches the skill's states off again.
 */
#include "game/sandbox/skill_buttons.h"

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/core/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "game/heroes/character.h"
#include "game/input/player_controller.h"
#include "game/skills/skills_data_base.h"

COMPONENT(SandboxSkills, AttackEvent, ArchEvent, ExplosionEvent, ChangeAlpha, ThrowShield)

using engine::Ref;
using Kinds = CharacterSkill::SkillTypes;

namespace {

float now() { return float(engine::time::now()); }

int levelOf(const CharacterSkillHolder& holder, const PlayerController& ctrl) {
  return holder.GetLvlFull(as<Character>(ctrl._creature), holder.skill->mainSkillSlot);
}

}  // namespace

void SandboxSkills::started() {
  ctrl_ = get<PlayerController>();
  const auto all = engine::resources::find<SkillsDataBase>("SkillsDB");
  // Any class other than the archer gets the warrior's skills.
  const bool isArcher = get<Character>()->charClass == CharacterClasses::ARCHER;
  const auto& skills = isArcher ? all->skills_archer : all->skills_warrior;
  ctrl_->characterSkillHolder_Spd.skill = skills.skills_Speed[0].skill;
  ctrl_->characterSkillHolder_Str.skill = skills.skills_Power[0].skill;
  ctrl_->characterSkillHolder_Spec.skill = skills.skills_Special[0].skill;
  for (CharacterSkillHolder* holder :
       {&ctrl_->characterSkillHolder_Spd, &ctrl_->characterSkillHolder_Str,
        &ctrl_->characterSkillHolder_Spec})
    holder->LoadSkill();
}

void SandboxSkills::frame() {
  // While game time stands still, no button is read and no charge grows.
  if (engine::time::scale() == 0) return;
  const engine::input::Player& player = engine::input::player(0);
  const struct {
    const char* button;
    CharacterSkillHolder& holder;
  } slots[] = {{"AttackMain", ctrl_->characterSkillHolder_Spd},
               {"AttackPower", ctrl_->characterSkillHolder_Str},
               {"AttackSpecial", ctrl_->characterSkillHolder_Spec}};
  // A press is handled before a release, so a tap that falls within one frame still runs in the
  // right order.
  for (auto [button, holder] : slots) {
    if (player.pressed(button)) press(holder);
    // end sets the time to -1, which keeps a finished skill out of charge.
    if (holder.skill->skillType == Kinds::Charged && holder.nextActivateTimeLoop > 0)
      charge(holder);
    if (player.released(button)) release(holder);
  }
}

void SandboxSkills::press(CharacterSkillHolder& holder) {
  // A press is dropped, not queued, during the delay or while another skill waits for its clip.
  if (now() < ctrl_->nextAttack || waiting_) return;
  if (!holder.PlayAnimation(ctrl_, true)) return;
  holder.skill->ActivateSkillStates(ctrl_, levelOf(holder, *ctrl_), true);
  // A negative time means that no charge loop runs, so the clip's event must carry out the skill.
  if (holder.nextActivateTimeLoop < 0) waiting_ = &holder;
  ctrl_->nextAttack = now() + holder.skill->animationDelay;
}

void SandboxSkills::release(CharacterSkillHolder& holder) {
  // Any counter but 0 means that charging has begun, including the -1 of a full charge.
  if (holder.skill->skillType == Kinds::Charged && holder.chargeCounter != 0)
    return unleash(holder);
  if (!holder.PlayAnimation(ctrl_, false)) return;
  if (holder.skill->skillType == Kinds::Charged)
    waiting_ = &holder;  // a tap
  else
    end(holder);
}

void SandboxSkills::charge(CharacterSkillHolder& holder) {
  // A negative counter marks a full charge, which stays as it is until the button is released.
  if (!holder.wasPressed || holder.chargeCounter < 0 || now() < holder.nextActivateTimeLoop) return;
  const CharacterSkill& skill = *holder.skill;
  const int level = levelOf(holder, *ctrl_);
  const ChargeParticles* looks =
      skill.chargeParticles.empty() ? nullptr : &skill.chargeParticles.front();
  // The first step has to pass TryUseSt. If it fails, the skill ends before particles or the
  // charging clip start.
  if (holder.chargeCounter == 0) {
    if (!skill.TryUseSt(ctrl_, level).first) return end(holder);
    if (looks) looks->SpawnParticles(ctrl_);
    ctrl_->anim->set(engine::enumName(skill.animationID_charge), true);
  }
  // With a maximum of 3 and a delay of 0.5, the counter becomes 1, 2 and 3 at 0, 0.5 and 1
  // seconds, and -1 at 1.5.
  if (holder.chargeCounter >= skill.MaxChargeLvl(ctrl_, level)) {
    holder.chargeCounter = -1;
    if (looks) looks->PlaySfxOnComplete(ctrl_);
    return;
  }
  if (looks && holder.chargeCounter > 0) looks->PlaySfxOnCharge(ctrl_);
  ++holder.chargeCounter;
  holder.nextActivateTimeLoop = now() + skill.altActionDelay;
}

void SandboxSkills::unleash(CharacterSkillHolder& holder) {
  const CharacterSkill& skill = *holder.skill;
  ctrl_->anim->set(engine::enumName(skill.animationID_charge), false);
  if (!skill.chargeParticles.empty()) skill.chargeParticles.front().DisableParticles(ctrl_);
  skill.ActivateCharge(get<Character>()->DamageFull(), ctrl_, levelOf(holder, *ctrl_),
                       holder.chargeCounter, false);
  // Reset only after ActivateCharge has received the counter. A zero lets the next hold start from
  // its first step.
  holder.chargeCounter = 0;
  holder.wasPressed = false;
  end(holder);
}

void SandboxSkills::strike() {
  if (!waiting_) return;
  // Empties waiting_ before the skill runs, so a second event of the same clip does nothing.
  CharacterSkillHolder& holder = *std::exchange(waiting_, nullptr);
  holder.Activate(get<Character>()->DamageFull(), ctrl_, holder.wasPressed);
  // Replaces the delay that press had set from the animation.
  ctrl_->nextAttack = now() + get<Character>()->AttackSpeedLongPressDelay(*holder.skill);
  // A skill of another kind stays active while wasPressed is set, because release ends the held
  // ones.
  if (holder.skill->skillType == Kinds::Normal || !holder.wasPressed) end(holder);
}

// Undoes what press switched on, and stops the charge loop.
void SandboxSkills::end(CharacterSkillHolder& holder) {
  holder.nextActivateTimeLoop = -1;
  holder.skill->ActivateSkillStates(ctrl_, levelOf(holder, *ctrl_), false);
}
