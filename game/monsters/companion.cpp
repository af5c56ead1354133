/*
 * Equips a companion with skills, carries out its orders, and lets it lie down and recover where
 * it would otherwise die. Saved skills are loaded into slots, and their effects are collected as
 * sums and behaviours that the rest reads, for example how often it may recover and how fast it
 * runs to gold. Orders multiply default values of speed and sight, which have to be taken before
 * the first order changes them. Lying down is a routine that locks the companion, heals it and
 * ends in the same recovery that an early stop uses.
 */
#include "game/monsters/companion.h"

#include <sstream>

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/whole_number.h"
#include "game/combat/controller/summons.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_kinds.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/ui/companions/companion_bar.h"
#include "game/ui/popups/notifications_manager.h"

COMPONENT(MobPet, petType, petMaster, petSkillDefault, allSkillsLvls, ressurectionCounter,
          companionType, petBehaviour, defaultSpeedMove, defaultRangeZone, _immortalReleasedControl,
          _goldCollectSpeedActive)

using engine::Ref;

// --- The skills in their slots ---

void PetPassiveSkills::SetSkill(Ref<MobPet> pet, Ref<PetSkill> skill, int level, int slot) {
  // Both lookups throw on a wrong slot, before anything has changed.
  Ref<PetSkill>& held = activeSkills.at(std::size_t(slot));
  int& heldLevel = skillLvls.at(std::size_t(slot));
  // The old skill must go at the level at which it was activated, so the slot is overwritten only
  // afterwards. An empty new skill just clears the slot.
  if (held) RemoveSkillParams(pet, held, heldLevel);
  held = skill;
  heldLevel = level;
  if (skill) skill->ActivateEffects(pet, level);
}

void PetPassiveSkills::RemoveSkillParams(Ref<MobPet> pet, Ref<PetSkill> skill, int level) {
  skill->RemoveEffects(pet, level);
}

// Returns -1 if the skill is in no slot, because 0 is a valid level.
int PetPassiveSkills::GetSkillLvl(Ref<PetSkill> skill) const {
  for (std::size_t slot = 0; slot < activeSkills.size(); ++slot)
    if (skill && activeSkills[slot] && *activeSkills[slot] == *skill) return skillLvls[slot];
  return -1;
}

bool PetPassiveSkills::Contains(Ref<PetSkill> skill) const {
  return std::ranges::any_of(activeSkills,
                             [&](const auto& held) { return skill && held && *held == *skill; });
}

// --- What they add up to ---

namespace {

// Changes the existing entry of a type instead of adding a second one, since valueOf() reads only
// the first match.
template <class Type>
void add(std::vector<PetSkillEffect>& sums, Type type, int value) {
  const auto sum =
      std::ranges::find_if(sums, [&](const auto& one) { return one.CompareType(type); });
  if (sum != sums.end())
    sum->ChangeValue(value);
  else
    sums.emplace_back(type, value);
}

template <class Type>
int valueOf(const std::vector<PetSkillEffect>& sums, Type type) {
  const auto sum =
      std::ranges::find_if(sums, [&](const auto& one) { return one.CompareType(type); });
  return sum != sums.end() ? sum->GetValue() : 0;
}

}  // namespace

void PetPassiveSkills::AddParams(PerkEffectTypes type, int value) {
  add(skillsEffects, type, value);
}

void PetPassiveSkills::AddParams(PetBonusTypes type, int value) { add(skillsEffects, type, value); }

int PetPassiveSkills::GetValue(PerkEffectTypes type) const { return valueOf(skillsEffects, type); }

int PetPassiveSkills::GetValue(PetBonusTypes type) const { return valueOf(skillsEffects, type); }

// Tells whether there is an entry, whatever its value. GetValue() returns 0 both for a missing
// entry and for one that holds 0.
bool PetPassiveSkills::Contains(PetBonusTypes type) const {
  return std::ranges::any_of(skillsEffects, [&](const auto& one) { return one.CompareType(type); });
}

Ref<Debuff> PetPassiveSkills::GetDebuff(int index) const {
  return skillsEffects.at(std::size_t(index)).GetDebuff();
}

// --- The behaviours that they give ---

void PetPassiveSkills::give(MobPet& pet, BEHAVIORS behaviour) {
  const auto ai = pet.get<AIController>();
  int& skills = given_[behaviour];
  // Counts how many skills give the behaviour. If adding it fails while the count is 0, the
  // creature has it from elsewhere and the count stays 0, so takeBack() will not remove it. With
  // two skills the count goes to 1, then 2, and only the second takeBack() removes the behaviour.
  if (ai->AddBehavior(behaviour) || skills > 0) ++skills;
}

void PetPassiveSkills::give(MobPet& pet, ADDITIONAL_BEHAVIORS behaviour) {
  const auto ai = pet.get<AIController>();
  int& skills = givenToo_[behaviour];
  if (ai->AddAdditionalBehavior(behaviour) || skills > 0) ++skills;
  if (behaviour == ADDITIONAL_BEHAVIORS::GOLD_COLLECT) pet.object().tag = "ItemsColllect";
}

void PetPassiveSkills::takeBack(MobPet& pet, BEHAVIORS behaviour) {
  int& skills = given_[behaviour];
  if (skills > 0 && --skills == 0) pet.get<AIController>()->RemoveBehavior(behaviour);
}

void PetPassiveSkills::takeBack(MobPet& pet, ADDITIONAL_BEHAVIORS behaviour) {
  int& skills = givenToo_[behaviour];
  // At 0 the behaviour did not come from a skill, and above 0 after the decrement another skill
  // still needs it.
  if (skills == 0 || --skills > 0) return;
  pet.get<AIController>()->RemoveAdditionalBehavior(behaviour);
  if (behaviour == ADDITIONAL_BEHAVIORS::GOLD_COLLECT) pet.object().tag = "Untagged";
}

// --- Learning, and keeping what was learnt ---

namespace {

// Stand in allSkillsLvls in place of a level. Real levels start at 0, so both are negative.
constexpr int locked = -9, notLearnt = -1;

// Reads numbers separated by "~". Entries without a number are empty.
std::vector<std::optional<int>> numbersOf(const std::string& text) {
  std::vector<std::optional<int>> numbers;
  if (engine::texts::isBlank(text)) return numbers;
  std::istringstream parts(text);
  // Positions matter, because they are the indices of skills or slots. "3~~5" therefore gives
  // three entries, with an empty one in the middle.
  for (std::string part; std::getline(parts, part, '~');)
    numbers.push_back(engine::texts::wholeNumber(part));
  return numbers;
}

// The reverse of numbersOf(): 2, -1 and -9 become "2~-1~-9".
std::string textOf(const std::vector<int>& numbers) {
  std::string text;
  for (const int number : numbers) text += (text.empty() ? "" : "~") + std::to_string(number);
  return text;
}

}  // namespace

std::vector<Ref<PetSkill>> MobPet::GetPetSkills() const {
  return petSkillsSystem ? petSkillsSystem->GetSkills() : std::vector<Ref<PetSkill>>();
}

std::vector<int> MobPet::GetPetSkillsLvls() const {
  return petSkillsSystem ? petSkillsSystem->GetLvls() : std::vector<int>();
}

// The key for the levels of all skills, or for the skills in the slots. It depends on the class of
// the master, so the master should be known before loading. Without one, the currently chosen
// character is used.
std::string MobPet::GetPetSkillsID(bool all) const {
  const int heroClass =
      petMaster ? int(petMaster->charClass) : FileBasedPrefs::GetInt(keys::curChar, 0);
  return (all ? "all_" : "cur_") + std::to_string(heroClass) + "_" + engine::enumName(petType);
}

// Deletes only what is saved. Skills that are already loaded stay active, and the next
// SavePetSkills() writes them again.
void MobPet::ClearPetSkillsData() {
  FileBasedPrefs::DeleteKey(GetPetSkillsID(true));
  FileBasedPrefs::DeleteKey(GetPetSkillsID(false));
}

void MobPet::LoadPetSkills() {
  // Otherwise, effects of the previous skills on the creature would remain.
  if (petSkillsSystem)
    for (int slot = 0; slot < PetPassiveSkills::PET_SKILLS_MAX; ++slot)
      petSkillsSystem->SetSkill(this, {}, -1, slot);
  // The new object starts with no sums and no counts of given behaviours, so the old slots had to
  // be emptied while the old counts still existed.
  petSkillsSystem = std::make_shared<PetPassiveSkills>();

  const auto catalogue = PetSkillsDB::Instance();
  const auto known = catalogue->GetAllSkills(false);
  const auto levels = numbersOf(FileBasedPrefs::GetString(GetPetSkillsID(true), ""));
  // Rebuilt in the order of the catalogue. The saved text may be shorter than the catalogue: with
  // "2~-1" and three skills, the third becomes not learnt if it is available by default, and
  // locked otherwise.
  allSkillsLvls.clear();
  for (std::size_t i = 0; i < known.size(); ++i)
    allSkillsLvls.push_back(i < levels.size() && levels[i]               ? *levels[i]
                            : known[i] && known[i]->IsDefaultAvailable() ? notLearnt
                                                                         : locked);

  const auto slots = numbersOf(FileBasedPrefs::GetString(GetPetSkillsID(false), ""));
  for (int slot = 0; slot < std::min(int(slots.size()), PetPassiveSkills::PET_SKILLS_MAX); ++slot) {
    const auto skill = catalogue->GetByIndex(slots[std::size_t(slot)].value_or(-1));
    if (!skill) continue;
    // The ID of a skill is also its index in this list, and at() throws if the two do not match.
    const int level = allSkillsLvls.at(std::size_t(skill->GetID()));
    // A slot needs a real level, so -1 or -9 becomes 0, and 7 becomes 5 if that is the maximum.
    // The list itself keeps the saved number.
    petSkillsSystem->SetSkill(this, skill, std::clamp(level, 0, skill->MaxLvl()), slot);
  }
  // A negative level marks an empty slot. The default skill then takes the first slot, at its
  // learnt level or at 0, and this choice is saved at once.
  if (petSkillDefault && petSkillsSystem->skillLvls[0] < 0)
    SetPetSkill(0, petSkillDefault,
                std::max(allSkillsLvls.at(std::size_t(petSkillDefault->GetID())), 0));
}

// Needs loaded skills. Clearing a slot leaves the learnt level of its old skill untouched, so the
// skill can be put back later.
void MobPet::SetPetSkill(int slot, Ref<PetSkill> skill, int level) {
  petSkillsSystem->SetSkill(this, skill, level, slot);
  if (skill) allSkillsLvls.at(std::size_t(skill->GetID())) = level;
  SavePetSkills();
}

void MobPet::DisableAllSkills() {
  if (!petSkillsSystem) LoadPetSkills();
  // The first slot is left alone, as it holds the default skill if nothing else was chosen.
  for (int slot = 1; slot < PetPassiveSkills::PET_SKILLS_MAX; ++slot) SetPetSkill(slot, {}, -1);
}

void MobPet::SavePetSkills() {
  std::vector<int> slots;
  for (const auto& skill : petSkillsSystem->activeSkills)
    slots.push_back(skill ? skill->GetID() : -1);
  FileBasedPrefs::SetString(GetPetSkillsID(false), textOf(slots));
  FileBasedPrefs::SetString(GetPetSkillsID(true), textOf(allSkillsLvls));
}

// --- Orders ---

namespace {

// Factors on speed and on how far the companion sees.
struct Order {
  // With a default speed of 4 and a sight of 10, the order "def" gives 3.2 and 4.
  float speed, sight;
  const char* term;
};

// Indexed by PetBehaviours
constexpr Order orders[] = {{1, 1, "normal"},
                            {0, 1, "stop"},
                            {1.3f, 0, "ignore"},
                            {0.8f, 0.4f, "def"},
                            {1.2f, 1.25f, "agr"}};

}  // namespace

void MobPet::started() {
  Mob::started();
  takeDefaults();
}

// Takes each default only while it is still unset, which means below 0.1. Reading the speed again
// after an order would take the reduced value as the default: 4 would become 3.2, and then 2.56.
void MobPet::takeDefaults() {
  if (!ctrl) ctrl = get<Controller>();
  if (defaultSpeedMove < 0.1f) defaultSpeedMove = ctrl->speed_move;
  const auto ai = as<AIController>(ctrl);
  if (defaultRangeZone < 0.1f && ai && ai->trigger) defaultRangeZone = ai->trigger->radius();
}

// Calculates from the defaults and not from the current values, so orders replace one another
// instead of multiplying.
void MobPet::applyBehaviour() {
  const Order& order = orders[std::size_t(petBehaviour)];
  ctrl->speed_move = defaultSpeedMove * order.speed;
  const auto ai = as<AIController>(ctrl);
  if (!ai) return;
  if (ai->trigger) ai->trigger->EnsureCollider()->radius(defaultRangeZone * order.sight);
  if (petBehaviour == PetBehaviours::IgnoreEnemies) ai->ResetTarget(0);
}

// The new speed becomes the default, and the current order still applies. A speed of 5 during
// "stop" is remembered, but the companion stands still until the next order.
void MobPet::setMoveSpeed(float speed) {
  takeDefaults();
  defaultSpeedMove = speed;
  ctrl->speed_move = speed * orders[std::size_t(petBehaviour)].speed;
}

void MobPet::ChangeBegaviour(PetBehaviours mode, bool silent) {
  if (mode == petBehaviour) return;
  // Must come before applyBehaviour(), which relies on the controller and the defaults.
  takeDefaults();
  petBehaviour = mode;
  applyBehaviour();
  // A silent change is neither announced nor saved.
  if (silent) return;
  if (NotificationsManager::Instance)
    NotificationsManager::Instance->ShowMessage(
        NotificationsManager::PenMessages::other,
        replaceAll(GetPetBehNotification(mode), "{NAME}", creatureLocalizedName.text()));
  // A constant companion remembers its order by character and type, while all summons share one.
  if (companionType == companionTypes::constantPet)
    FileBasedPrefs::SetInt(keys::constantPetBehTemp +
                               std::to_string(FileBasedPrefs::GetInt(keys::curChar, 0)) + "_" +
                               engine::enumName(petType),
                           int(mode));
  else if (companionType == companionTypes::summon)
    FileBasedPrefs::SetInt(keys::summonBehTemp, int(mode));
}

std::string MobPet::GetPetBehNotification(PetBehaviours mode) {
  // An unknown order is announced as "normal", because reading past the table would be undefined.
  const auto order = std::size_t(mode) < std::size(orders) ? std::size_t(mode) : 0;
  return engine::texts::translate(std::string("Quests/Messages/PetBehMod_") + orders[order].term);
}

// --- Down instead of dead ---

namespace {

constexpr float usualTimeout = 16;  // seconds

// Makes all enemies that were after the companion look for another target.
void dropHunters(const MobPet& fallen) {
  const auto run = GameManager::Instance;
  if (!run) return;
  const auto forget = [&](AIController& hunter) {
    if (hunter._target != &fallen.object()) return;
    hunter._target = nullptr;
    hunter.OverlapTargets(false);
  };
  // Goes through a copy, so the loop stays valid even if the list changes while hunters look for
  // new targets.
  for (const Ref<AIController>& hunter : std::vector(run->mobsAI))
    if (hunter) forget(*hunter);
  if (run->BossArena && BossAI::InstanceOnFloor) forget(*BossAI::InstanceOnFloor);
}

}  // namespace

// Returns true if the companion lies down instead of dying. A negative counter means no limit.
// Otherwise it counts the recoveries used: with 2 allowed, a counter of 1 becomes 2, and the next
// attempt fails. Without loaded skills the limit is 0.
bool MobPet::TryRessurect() {
  const auto ai = get<AIController>();
  if (!ai || !ai->HasAdditionalBehavior(ADDITIONAL_BEHAVIORS::IMMORTAL)) return false;
  if (ressurectionCounter >= 0) {
    const int most = petSkillsSystem ? petSkillsSystem->GetValue(PetBonusTypes::Immortal_Count) : 0;
    if (ressurectionCounter >= most) return false;
    ++ressurectionCounter;
  }
  // An earlier routine would otherwise wake the companion too soon.
  stop(tempImPet);
  tempImPet = start(lieDown());
  UpdatePetPreview();
  return true;
}

void MobPet::fallDown() {
  // It is not dead, so at least 1 health must remain, from which the healing starts.
  HP = std::max(HP, 1.f);
  StopGetDamageChangeColor();  // ends the red flash of the hit, which would otherwise stay
  alive = lockAsTarget = false;
  effects::endDebuffs(*this);  // also hides the stars of a stun, which are needed here
  if (stuningParticles) stuningParticles->setActive(true);
  ctrl->Staing(0);
  ctrl->SetPhysicsLocked(true);
}

engine::Routine MobPet::lieDown() {
  fallDown();
  // Takes control away while it lies there, and notes this so that recover() gives it back. The
  // note may still be set from an interrupted routine, in which case this game goes on healing.
  if (std::exchange(ctrl->controlled, false)) _immortalReleasedControl = true;
  if (!_immortalReleasedControl) {  // another game heals it
    co_await engine::seconds(usualTimeout);
    co_return recover();
  }
  dropHunters(*this);
  const auto agent = get<engine::PathAgent>();
  if (agent && agent->isEnabled()) agent->clearPath();

  // A sum of 0 means that no skill changes the value, so the usual one applies.
  const auto bonus = [this](PetBonusTypes type, float usual) {
    const int value = petSkillsSystem ? petSkillsSystem->GetValue(type) : 0;
    return value != 0 ? float(value) : usual;
  };
  const float timeout = bonus(PetBonusTypes::Immortal_Timeout, usualTimeout);
  const float share = bonus(PetBonusTypes::Immortal_HpMaxRegPercent, 50) / 100;
  const float end = engine::time::nowSeconds() + timeout;
  while (engine::time::nowSeconds() < end) {
    // Spreads the share evenly over the whole time. With a maximum of 200, a share of 0.5 and 16
    // seconds, it gains 6.25 per second, 100 in all.
    HP_cur(HP + HP_max() * share * engine::time::step() / timeout);
    // Repeated at every step, so that whatever else touches the animation or movement cannot get
    // the companion up early.
    if (ctrl->EnsureAnim()) ctrl->anim->set("stun", true);
    ctrl->Staing(0);
    ctrl->ResetVelocity();
    co_await engine::nextPhysicsStep();
  }
  recover();
}

// Undoes fallDown(), both at the end of the routine and when StopPetsImmortal() cuts it short.
void MobPet::recover() {
  if (stuningParticles) stuningParticles->setActive(false);
  alive = lockAsTarget = true;
  if (ctrl) {
    if (ctrl->EnsureAnim()) ctrl->anim->set("stun", false);
    ctrl->SetPhysicsLocked(false);
    ctrl->UpdateSpeedModifier(1);
    ctrl->Staing(1);
    // Control returns only if lieDown() took it, so a companion that another game controls stays
    // with that game.
    if (std::exchange(_immortalReleasedControl, false)) ctrl->controlled = true;
  }
  tempImPet = {};
}

void MobPet::StopPetsImmortal() {
  // Standing companions are left alone. The second condition also covers one whose routine is gone
  // but whose control was never returned.
  if (!tempImPet && !_immortalReleasedControl) return;
  stop(tempImPet);
  recover();
}

// A negative count removes the limit in TryRessurect(), and 0 starts counting anew.
void MobPet::ChangeRessurectionCounter(int count) {
  ressurectionCounter = count;
  UpdatePetPreview();
}

void MobPet::UpdatePetPreview() {
  if (const auto bar = summons::companionBar()) bar->UpdateCreatureRessurections(this);
}

// --- Off to the gold ---

void MobPet::ActivateGoldCollectSpeed(bool active) {
  // Repeating the current state does nothing.
  if (std::exchange(_goldCollectSpeedActive, active) == active) return;
  // A bonus of 40 gives a speed factor of 1.4 and adds 0.2 to the animation speed. When switched
  // off, the bonus is 0, which restores the usual values through the same lines.
  const float bonus = active && petSkillsSystem
                          ? float(petSkillsSystem->GetValue(PetBonusTypes::GoldCollect_speedBonus))
                          : 0;
  // Set, not added, because a fight in the meantime resets both values.
  ctrl->speed_mod = 1 + bonus / 100;
  ctrl->animSpeed = get<AIController>()->defaultAnimSpeed + bonus * 0.005f;
  if (ctrl->EnsureAnim()) ctrl->anim->set("speed", ctrl->animSpeed);
}
