// PlayerController: skills wait between the press and the moment when their animation strikes.
#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "game/heroes/character.h"
#include "game/heroes/control/skill_slots.h"
#include "game/heroes/control/skill_trace.h"
#include "game/net/creature_net_controller.h"

using engine::Ref;
using Kinds = CharacterSkill::SkillTypes;
using Triggers = CharacterSkill::AnimationTriggers;

// Cancels the clip if it has not started yet, since its event could trigger another skill later.
static void dropClip(const Controller& hero, const CharacterSkillHolder& holder, Triggers trigger) {
  if (hero.anim && !slots::isKind(holder, Kinds::LongPress))
    hero.anim->resetTrigger(engine::enumName(trigger));
}

// The map keeps one holder per animation trigger, so a second skill with the same animation
// replaces the first one. Stale entries go first, because the deadline is shared and pushing it
// back would give them new life too.
void PlayerController::RegisterPendingAnimSkill(CharacterSkillHolder* holder) {
  ExpireStalePendingAnimSkills();
  if (!holder || !holder->skill || holder->skill->animationID == Triggers::_none) return;
  pendingAnimSkills[holder->skill->animationID] = holder;
  // The deadline only ever moves later. A delay of 0.1 gives 1.1, which is raised to 1.25 seconds
  // from now; a delay of 0.8 gives 1.8 seconds.
  pendingAnimExpireTime =
      std::max(pendingAnimExpireTime,
               engine::time::nowSeconds() + std::max(holder->skill->animationDelay + 1, 1.25f));
}

// If an attack never happens, it must not block others for long.
void PlayerController::ExpireStalePendingAnimSkills() {
  if (pendingAnimSkills.empty() || engine::time::nowSeconds() <= pendingAnimExpireTime) return;
  // Traced before the clearing, while the map still holds the expired entries.
  skill_trace::expired(*this);
  pendingAnimSkills.clear();
}

bool PlayerController::IsPendingAnimSkill(const CharacterSkillHolder* holder) {
  ExpireStalePendingAnimSkills();
  if (!holder || !holder->skill) return false;
  const auto entry = pendingAnimSkills.find(holder->skill->animationID);
  // The trigger alone proves nothing: another slot with the same animation may have taken over the
  // entry.
  return entry != pendingAnimSkills.end() && entry->second == holder;
}

bool PlayerController::HasBlockingPendingAnim(const CharacterSkillHolder* holder) {
  ExpireStalePendingAnimSkills();
  // An empty map blocks nobody, and a holder never blocks itself. With a null holder, any waiting
  // skill counts as blocking.
  return std::any_of(pendingAnimSkills.begin(), pendingAnimSkills.end(),
                     [holder](const auto& entry) { return entry.second != holder; });
}

CharacterSkillHolder* PlayerController::FindPendingAnimSkill(
    const std::vector<Triggers>& candidates) {
  ExpireStalePendingAnimSkills();
  // The order of the candidates is their priority: for {A, B} with both waiting, the holder under
  // A is returned.
  for (const Triggers trigger : candidates)
    if (const auto entry = pendingAnimSkills.find(trigger); entry != pendingAnimSkills.end())
      return entry->second;
  return nullptr;
}

void PlayerController::ConsumePendingAnimSkill(const CharacterSkillHolder* holder) {
  if (!holder || !holder->skill) return;
  const auto entry = pendingAnimSkills.find(holder->skill->animationID);
  // A holder whose entry was taken over by another one must not remove its successor's entry or
  // cancel its clip.
  if (entry == pendingAnimSkills.end() || entry->second != holder) return;
  dropClip(*this, *holder, entry->first);
  pendingAnimSkills.erase(entry);
}

// Interrupted clips never strike. Switches take effect anyway: their button has already changed.
void PlayerController::BreakOffClips() {
  // The member is emptied before the loop, since Strike erases from pendingAnimSkills and would
  // otherwise invalidate the iteration.
  for (const auto& [trigger, holder] : std::exchange(pendingAnimSkills, {})) {
    dropClip(*this, *holder, trigger);
    if (slots::isKind(*holder, Kinds::Switch)) Strike(*holder);
  }
}

// --- The blow ---

CharacterSkillHolder* PlayerController::RouteAnimationEvent(const std::vector<Triggers>& candidates,
                                                            const char*& route) {
  CharacterSkillHolder* last = GetLastActiveSkill();
  if (!last) last = lastActiveSkill;
  // The route is set before each attempt, so on return it names the attempt that succeeded.
  route = "pending";
  if (CharacterSkillHolder* found = FindPendingAnimSkill(candidates)) return found;
  route = "pending-via-hint";
  // An event that names no animation borrows the trigger of the last skill. The holder found may
  // still be another one, if it registered under the same trigger later.
  if (candidates.empty() && last && last->skill)
    if (CharacterSkillHolder* found = FindPendingAnimSkill({last->skill->animationID}))
      return found;
  route = "fallback-lastActive";
  return last;
}

void PlayerController::LastSkillAnimationEvent(const std::vector<Triggers>& candidates) {
  // Several clips can raise their events in one frame, but only the first gets through.
  // PlayerController::frame clears the flag.
  if (std::exchange(skillOncePerUpdate, true)) return skill_trace::skipped(*this, candidates);
  const char* route = nullptr;
  CharacterSkillHolder* holder = RouteAnimationEvent(candidates, route);
  skill_trace::routed(*this, candidates, route, holder);
  if (!holder || !holder->skill) {
    // There is nothing to strike with, so presses must not stay locked.
    lockLastSkill = false;
    return;
  }
  const auto charging = std::find_if(
      activeSkills.begin(), activeSkills.end(), [holder](const CharacterSkillHolder* other) {
        return other != holder && slots::isKind(*other, Kinds::Charged);
      });
  // The blow is withheld while another Charged skill is active. The entry is not consumed, so it
  // goes on waiting until a later event or its expiry.
  if (charging != activeSkills.end()) return skill_trace::heldUp(*this, *holder, **charging);
  Strike(*holder);
}

// Needs a holder with a skill. The entry is consumed before the activation, so code that runs from
// there no longer finds this skill waiting.
void PlayerController::Strike(CharacterSkillHolder& holder) {
  ConsumePendingAnimSkill(&holder);
  if (stealth && holder.skill->GetID() != "skill_spcArchHide") StopSkills();
  skill_trace::activated(*this, holder);

  const Ref<Character> hero = Hero();
  holder.Activate(hero->DamageFull(), this, holder.wasPressed);
  // The pause before the next attack counts from the blow, not from the press.
  nextAttack = engine::time::nowSeconds() + hero->AttackSpeedLongPressDelay(*holder.skill);
  const bool isSwitch = slots::isKind(holder, Kinds::Switch);
  // A pressed Switch or LongPress stays active after the blow; any other skill ends with it. A
  // Switch that is no longer pressed is activated with false, disabled and then deactivated.
  const bool continues = holder.wasPressed && (isSwitch || slots::isKind(holder, Kinds::LongPress));
  if (!continues) DisableSkill(&holder);
  if (isSwitch && !holder.wasPressed)
    holder.OnDeactivate(hero->DamageFull(), this, slots::fullLevel(*this, holder));
}

void PlayerController::ThrowShield() {
  const Ref<CreatureNetController> net = _creature->NetEntityCreature();
  const bool isAnothers =
      !controlled && IsConnected() && net && net->isAttached() && !net->isOwner();
  // The event is dropped only for a connected hero that another player owns. If one condition
  // fails, for instance without a connection, an uncontrolled hero still throws.
  if (!isAnothers) LastSkillAnimationEvent({Triggers::t_throwShield});
}

void PlayerController::Evnt_BerserkerAura() { LastSkillAnimationEvent({Triggers::t_berserkSpec}); }
