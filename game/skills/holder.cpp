/*
 * Turns presses and releases of a slot's button into uses of its skill, and passes the later steps
 * of a use on to the skill at the caster's level. PlayAnimation lets takeButton decide whether a
 * call is refused, waits or plays; buttons with a second effect while held go through takeHeld.
 * These methods share wasPressed, chargeCounter and nextActivateTimeLoop, so the order in which
 * they are read and reset matters. The base class adds up the level and loads or saves it.
 */
#include "game/skills/holder.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "game/combat/damage.h"
#include "game/foundation/variable.h"
#include "game/heroes/control/skill_slots.h"
#include "game/skills/caster.h"
#include "game/ui/hud/character_stats_ui.h"

RECORD(SkillHolder, skill, lvl, customLvlStat)

RECORD(CharacterSkillHolder)

using engine::Ref;
using Kinds = CharacterSkill::SkillTypes;

namespace {

// takeHeld compares with this for equality, so it must stay equal to the initial value of
// nextActivateTimeLoop.
constexpr float noTime = -1;
constexpr int fullCharge = -1;

PerkEffectTypes perkOfSlot(SkillType slot) {
  if (slot == SkillType::SpeedAttack) return PerkEffectTypes::skills_addLvlsType_Main;
  if (slot == SkillType::StrengthSkill) return PerkEffectTypes::skills_addLvlsType_Power;
  return PerkEffectTypes::skills_addLvlsType_Special;
}

int levelOf(const CharacterSkillHolder& holder, const Ref<Controller>& source) {
  const Ref<PlayerController> player = playerOf(source);
  // Only players have a level worked out from their slots; other casters use the plain one.
  return player ? slots::fullLevel(*player, holder) : holder.lvl;
}

bool canCharge(const CharacterSkill& skill, int lvl) {
  // The first charge decides: if its interval starts at 5, the button acts as an ordinary one at
  // level 4 and charges from level 5.
  return skill.skillType == Kinds::Charged && !skill.skillCharges.empty() &&
         lvl >= skill.skillCharges.front().lvlsInterval.x;
}

void hideCharge(const CharacterSkill& skill, Controller& source) {
  const auto* player = dynamic_cast<const PlayerController*>(&source);
  // Casters that are not players have no panel, but their charge animation still has to stop.
  if (const auto panel = player ? slots::panelOf(player->playerID()) : nullptr)
    panel->UpdateChargeIndicator(-1, {}, 0);
  if (const Ref<engine::Animator> anim = source.EnsureAnim())
    anim->set(engine::enumName(skill.animationID_charge), false);
}

}  // namespace

// --- Levels ---

int SkillHolder::GetLvlFull(Ref<Character> character, SkillType skillType) const {
  const auto& modifiers = character->skillsModifiers;
  const auto modifier = modifiers.find(skill);
  // A plain sum without limits: level 3, a perk of 1, a modifier of 2 and a character modifier of
  // 0 give 6. The lookup uses find so that asking adds no entry.
  return lvl + character->GetPassiveParam(perkOfSlot(skillType)) +
         (modifier == modifiers.end() ? 0 : modifier->second) +
         character->GetSkillLvlsModifiers(false);
}

void SkillHolder::LoadSkill() {
  // With a customLvlStat the level comes from that stat, so the stored one must not replace it.
  if (!skill || !skill->serializedVariable || customLvlStat != CharacterStats::_null) return;
  lvl = skill->serializedVariable->GetValueInt();
  // A skill with isDef is at least at level 1, even if 0 is stored.
  if (lvl < 1 && skill->isDef) lvl = 1;
}

void SkillHolder::SaveSkill() const {
  if (skill && skill->serializedVariable) skill->serializedVariable->SetValue(std::to_string(lvl));
}

// --- The button ---

bool CharacterSkillHolder::PlayAnimation(Ref<Controller> source, bool state) {
  const bool isHeldStill = source->staing == 0;
  // Only presses are refused. A release has to go on, or wasPressed would stay set.
  if (isHeldStill && state) return false;
  const Ref<PlayerController> player = playerOf(source);
  const int level = player ? slots::nextLevel(*player, *this) : lvl;
  bool plays = state;
  // May change `plays`, so from here on `plays` counts and not `state`: the release of a tap turns
  // it into true.
  const Button button = takeButton(*source, level, plays);
  if (button == Button::Refused) return false;
  // Set before the wait below returns, so a held button already records the level it began with.
  if (plays) usedLevel = level;
  if (button == Button::Waits) return true;
  if (isHeldStill && plays) {  // a tap that was released too late to strike
    // takeHeld starts its timer only from noTime, so a leftover time would spoil the next press.
    nextActivateTimeLoop = noTime;
    return false;
  }
  if (skill->skillType == Kinds::Charged) hideCharge(*skill, *source);
  // Only now, because takeHeld needs the counter to tell a tap from a charge.
  chargeCounter = 0;
  const bool loops = skill->skillType == Kinds::LongPress && plays;
  nextActivateTimeLoop = loops ? engine::time::nowSeconds() + skill->animationDelay : noTime;
  const bool started = skill->PlayAnimation(source, levelOf(*this, source), plays);
  // Activate sets the time again for a LongPress skill. If that happens during a release, this
  // keeps the loop from going on.
  if (!loops) nextActivateTimeLoop = noTime;
  return started;
}

CharacterSkillHolder::Button CharacterSkillHolder::takeButton(Controller& source, int level,
                                                              bool& plays) {
  // Comes before the switch, because a Charged skill that cannot charge yet falls to the default
  // case. Charging begins after half of altActionDelay.
  if (canCharge(*skill, level)) return takeHeld(0.5f, plays);
  switch (skill->skillType) {
    case Kinds::CustomLongPress:
      return takeHeld(1, plays);
    case Kinds::Switch:
      // Only presses count, and each one flips the state: the first returns `plays` as true, the
      // second as false.
      if (!plays) return Button::Refused;
      plays = wasPressed = !wasPressed;
      if (auto* player = dynamic_cast<PlayerController*>(&source)) player->lockLastSkill = true;
      return Button::Plays;
    case Kinds::LongPress:
      // Drops repeated presses, and releases without a press before them.
      if (plays == wasPressed) return Button::Refused;
      [[fallthrough]];
    default:
      wasPressed = plays;
      return Button::Plays;
  }
}

// While held, the button has another effect. A short press plays the skill on release.
CharacterSkillHolder::Button CharacterSkillHolder::takeHeld(float delays, bool& plays) {
  if (plays) {
    // Only the first call of a press starts the timer; repeated ones would push the moment back.
    if (nextActivateTimeLoop == noTime && !wasPressed)
      nextActivateTimeLoop = engine::time::nowSeconds() + skill->altActionDelay * delays;
    wasPressed = true;
    return Button::Waits;
  }
  // With altActionDelay 0.6 and delays 0.5, a press at 10.0 sets 10.3. A release at 10.2 is a tap,
  // one at 10.4 is not. After CustomLongPress the time is -1, so the release is no tap either.
  const bool isTap =
      wasPressed && engine::time::nowSeconds() < nextActivateTimeLoop && chargeCounter < 1;
  wasPressed = false;
  if (!isTap) return Button::Refused;
  plays = true;
  return Button::Plays;
}

void CharacterSkillHolder::Activate(const DamageStruct& damage, Ref<Controller> source,
                                    bool state) {
  // Each activation schedules the next, so a held LongPress skill repeats every animationDelay
  // seconds.
  if (skill->skillType == Kinds::LongPress)
    nextActivateTimeLoop = engine::time::nowSeconds() + skill->animationDelay;
  skill->Activate(skill->skillLvls, damage, source, levelOf(*this, source), state,
                  chargeCounter == fullCharge);
}

void CharacterSkillHolder::CustomLongPress(Ref<Controller> source) {
  // Cleared first, so that one hold triggers the effect once and the release does not count as a
  // tap.
  nextActivateTimeLoop = noTime;
  skill->skillLvls.CustomLongPress(source, levelOf(*this, source));
}

void CharacterSkillHolder::OnDeactivate(const DamageStruct& damage, Ref<Controller> source,
                                        int lvl) {
  // Uses the level handed in, not the current one, which may have changed since the use began.
  skill->onDeactivate.Activate(damage, source, lvl, false);
}

void CharacterSkillHolder::OnExit(Ref<Controller> source) {
  skill->skillLvls.OnExit(source, levelOf(*this, source));
}

bool CharacterSkillHolder::GoesWithoutMana(const Character& hero) {
  const int percent = hero.GetPassiveParam(PerkEffectTypes::special_mana_ignoreMpEmpty);
  // The answer is kept, so asking again within the same use cannot roll a second time.
  if (!withoutMana) withoutMana = engine::random().percentChance(static_cast<float>(percent));
  return *withoutMana;
}
