// Character: which perks are offered, and what choosing a card does.
#include <algorithm>

#include "engine/core/random.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/aura_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/purse.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/percent.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/skill_slots.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_db.h"
#include "game/heroes/perks/perk_looks.h"
#include "game/monsters/mob.h"
#include "game/ui/hud/character_stats_ui.h"

namespace {

using engine::Ref;
using Assets = AssetsContainerManager;
using Offer = std::vector<Ref<Perk>>;
using Perks = PerkEffectTypes;

// --- Offering perks ---

template <class Card>
void fillFrom(std::vector<Ref<Card>> pool, Offer& offer, int count) {
  // Draws without repetition, from a copy of the pool. count is the size the offer should reach,
  // including what it already holds; if the pool runs out, the offer stays shorter.
  while (std::ssize(offer) < count && !pool.empty()) {
    // The upper bound must be exclusive, as an offset of pool.size() would point past the last
    // card.
    const auto drawn = pool.begin() + engine::random().range(0, int(pool.size()));
    offer.push_back(*drawn);
    // Erasing invalidates drawn, so the card has to be copied to the offer first.
    pool.erase(drawn);
  }
}

// Synergies are never drawn at random here. With no slot left, new passive skills are dropped too,
// while other perks stay in the pool.
std::vector<Ref<PassiveSkill>> newPerksFor(const Character& hero) {
  auto pool = PassiveSkillsDatabase::GetAvailablePerksList(hero);
  const bool full = hero.GetAvailablePassiveSlotsCount() <= 0;
  std::erase_if(pool, [&](const auto& skill) {
    return skill->perkType == PassiveSkill::PerkTypes::Synergy ||
           (full && skill->lvl() == 0 && skill->IsPassiveSkill());
  });
  return pool;
}

bool canRise(const Ref<PassiveSkill>& skill) {
  // Levels count from 0. Without the building a perk can rise to level 2, and two building levels
  // raise that to 4. A third one adds nothing here, but lets GetRandomPerks offer bonuses.
  const int highest = 2 + std::clamp(FileBasedPrefs::GetInt(keys::bld_perkLvls), 0, 2);
  return skill->lvl() < std::min(skill->maxLvl(), highest);
}

// Makes room for upgrades, which would otherwise rarely be offered.
void makeRoomForUpgrades(const Character& hero, Offer& offer) {
  const auto rising = std::ranges::count_if(hero.PassiveSkills().skills(), canRise);
  // Gives up one new perk in 65% of cases and, if several perks can rise, a second in 60% of
  // those, which is 39% overall.
  if (rising == 0 || !engine::random().shareChance(0.65f)) return;
  // The offer was drawn in random order, so dropping the first card favours none. The caller makes
  // sure that there is one.
  offer.erase(offer.begin());
  if (rising > 1 && !offer.empty() && engine::random().shareChance(0.6f))
    offer.erase(offer.begin());
}

Ref<PassiveSkill> randomUpgradable(const Character& hero, const Offer& offer) {
  // A copy, so that filtering doesn't take perks from the hero.
  auto pool = hero.PassiveSkills().skills();
  std::erase_if(pool, [&](const Ref<PassiveSkill>& skill) {
    return !canRise(skill) || skill->AlreadyInList(offer);
  });
  return pool.empty() ? Ref<PassiveSkill>() : engine::random().pick(pool);
}

// Fills the free places with upgrades of held perks. Only a full offer needs room made for it,
// since a shorter one has free places anyway.
void addUpgrades(Character& hero, Offer& offer, int count) {
  if (hero.PassiveSkills().skills().empty() || count < 1) return;
  if (std::ssize(offer) == count) makeRoomForUpgrades(hero, offer);
  while (std::ssize(offer) < count) {
    const auto held = randomUpgradable(hero, offer);
    // No more perks can rise, so the offer stays short and bonuses may fill it.
    if (!held) return;
    // The level is raised on a clone. The hero's own perk must not change unless this card is
    // chosen.
    const auto upgrade = engine::clone(held);
    upgrade->IncrementLvl(hero);
    offer.push_back(upgrade);
  }
}

// Online, players choose while leaving the floor. Others may also have used the stairs already.
bool remainsOnFloor() { return !GameManager::isOnline() && !Fading::isLeaving(); }

std::vector<Ref<OneTimeBonus>> bonusesFor(const Character& hero) {
  auto pool = hero.availableOneTimeBonuses;
  if (!remainsOnFloor())
    std::erase_if(pool, [](const auto& bonus) {
      // A chest would appear on a floor that the hero is leaving, so this bonus is offered only to
      // those who stay.
      return bonus->type == OneTimeBonus::Types::SpawnRandomChest;
    });
  return pool;
}

// --- Choosing a card ---

void conjureChest(Character& hero) {
  // Worked out once, so that the effect and the chest share the same place.
  const engine::Vec2 at =
      GameManager::Instance->GetPositionAround(hero.object().position(), 0.5f, 1.2f, 0);
  show::pooled(&Assets::pool_eff_dmg_ice, hero, at, 1);
  // Without a template only the effect is shown.
  if (const auto chest = Assets::shared(&Assets::template_container_chest_PERK_BONUS))
    engine::spawn(chest, {at, 0});
}

// Gold, gems, experience and the chest are given at once. The bonuses to health, mana and damage
// go to the hero's perk collection instead.
void takeBonus(Character& hero, const Ref<OneTimeBonus>& bonus) {
  using Types = OneTimeBonus::Types;
  const int value = bonus->GetValue();
  switch (bonus->type) {
    case Types::AddGold:
      return purse::receive(value);
    // Gems and experience are marked as coming from a peer, so that they are not shared: the card
    // is for its taker alone.
    case Types::AddGems:
      return GameManager::Instance->AddCrystall(value, true, false);
    case Types::AddXP:
      // The fifth of xp_max is rounded down: with a value of 50 and an xp_max of 333, the hero
      // gets 50 + 66 = 116.
      return hero.AddXP(value + engine::toIntTowardZero(hero.xp_max * 0.2f), true, &hero.object(),
                        true);
    case Types::SpawnRandomChest:
      return conjureChest(hero);
    case Types::AddHP:
    case Types::AddMP:
    case Types::AddDmg:
      return hero.PassiveSkills().AddPerk(bonus);
  }
}

void openSpecialBar(Character& hero, Perks size) {
  // The size comes from the perk's own parameter, so the perk must already be added. The limit is
  // set even if the hero has no panel to show it.
  hero.specialClassPoinsMax = hero.GetPassiveParam(size);
  if (const auto panel = slots::panelOf(hero.playerID())) {
    panel->SetColorSpecialBar();
    panel->UpdateSpecialBar();
  }
}

// Handles the perks that need a setup step when taken; the others work without one.
void switchOn(Character& hero, PassiveSkillTypes type) {
  switch (type) {
    case PassiveSkillTypes::Sprint:
      if (const auto player = engine::as<PlayerController>(hero.ctrl))
        player->sprintTrailsActive = true;
      return;
    case PassiveSkillTypes::Wizard_ArcaneOverload:
      return openSpecialBar(hero, Perks::perk_wiz_arcaneOverload);
    case PassiveSkillTypes::Hunter_MarkPrey:
      // Kept in the preferences rather than in the hero.
      return FileBasedPrefs::SetInt(keys::hunterPreyMax,
                                    hero.GetPassiveParam(Perks::perk_hunter_setAsPrey));
    case PassiveSkillTypes::Berserk_Adrenaline:
      return openSpecialBar(hero, Perks::perk_bers_adrenalineSpecial);
    case PassiveSkillTypes::Necr_DarkEnergy:
      return openSpecialBar(hero, Perks::perk_necr_darkEnergyMax);
    default:
      return;
  }
}

void takePerk(Character& hero, const Ref<PassiveSkill>& skill) {
  // Must come first: switchOn and the companions' bonuses read parameters that the perk brings
  // with it.
  hero.PassiveSkills().AddSkill(skill);
  skill->ApplyVisualEffects(hero);
  if (AuraManager::Instance) AuraManager::Instance->RegisterAuraSource(&hero);
  switchOn(hero, skill->type);
  hero.RefreshCameraScreenEffects();
}

// Runs after every card, bonuses included. Pets are always considered, but summoned mobs only if a
// perk covers their kind.
void shareWithCompanions(Character& hero) {
  const auto mobOf = [](const Ref<engine::SceneObject>& object) {
    // Tolerates empty entries and objects that aren't mobs.
    return object ? object->get<Mob>() : Ref<Mob>();
  };
  for (const auto& pet : hero.ctrl->Pets)
    if (const auto mob = mobOf(pet)) hero.AddCompanionPassiveSkillBonuses(mob);
  const bool undead = hero.GetPassiveParam(Perks::comp_mersAndPets_necrSummonActive) > 0;
  const bool others = hero.GetPassiveParam(Perks::comp_mersAndPets_druidSummonActive) > 0;
  // The necromancer's perk decides for the undead, the druid's for all other summons.
  for (const auto& summon : hero.ctrl->SpawnedMobs)
    if (const auto mob = mobOf(summon);
        mob && (mob->mobClass == MobClassess::undead ? undead : others))
      hero.AddCompanionPassiveSkillBonuses(mob);
}

}  // namespace

void Character::ResetPerkProgress(bool incrementCounter) {
  // The counter rises only on request, but the progress toward the next perk restarts in either
  // case.
  if (incrementCounter) ++_perksCounter;
  _clearCounterProgress = 0;
}

void Character::RemovePerksProgress() {
  // Has to happen before the collection is replaced, as the new, empty one no longer knows the
  // objects.
  _passiveSkills.destroyEffectObjects();
  _passiveSkills = {};
  _perksCounter = _clearCounterProgress = 0;
}

int Character::GetPerksRerollPrice() const {
  // 100 for the first reroll, then 100 more for each one, up to 500 from the fifth on.
  return 100 * (std::clamp(perksRerollCounter, 0, 4) + 1);
}

int Character::GetKilledMobsSum() const {
  return killedMobs_normal + killedMobs_upper + killedMobs_elite + killedMobs_champions +
         killedMobs_bosses;
}

int Character::GetAvailablePassiveSlotsCount() const {
  // The building raises the 4 basic slots to 8 at most. At building level 2 with 3 slots taken, 3
  // are left.
  return 4 + std::clamp(FileBasedPrefs::GetInt(keys::bld_perkSlots), 0, 4) -
         _passiveSkills.perkSlots();
}

// The order sets the priority: new perks first, then upgrades, which may push some of them out,
// and bonuses only for places still empty. The result may hold fewer than count cards, or none.
Offer Character::GetRandomPerks(int count) {
  Offer offer;
  fillFrom(newPerksFor(*this), offer, count);
  addUpgrades(*this, offer, count);
  if (FileBasedPrefs::GetInt(keys::bld_perkLvls) >= 3) fillFrom(bonusesFor(*this), offer, count);
  return offer;
}

void Character::AddPassiveSkill(Ref<Perk> card) {
  // A card is one kind or the other, and the cast that doesn't fit gives an empty reference.
  if (const auto bonus = engine::as<OneTimeBonus>(card)) takeBonus(*this, bonus);
  if (const auto skill = engine::as<PassiveSkill>(card)) takePerk(*this, skill);
  // Follows the taking of the card, so that companions already profit from the new perk.
  shareWithCompanions(*this);
  ResetPerkProgress(true);
}

void Character::AddCompanionPassiveSkillBonuses(Ref<Mob> mob) {
  if (ShouldApplyCompanionPerkBonuses(mob)) {
    // HasPassiveParam both tests for the perk and fills in percent. With 15 percent, a mob with
    // 200 health gets 30 more.
    if (int percent = 0; HasPassiveParam(Perks::comp_mersAndPets_addHpPercent, percent)) {
      mob->hpMod_companion = mob->hpMax * shareOf(percent);
      mob->AddHP(mob->hpMod_companion, true);
    }
    if (int defence = 0; HasPassiveParam(Perks::comp_mersAndPets_addDef_Phys, defence))
      mob->defenceMod_companion = defence;
    // All of the hero's perks are passed on, not just the newest, since a companion may have
    // joined after earlier ones were taken.
    for (const auto& skill : _passiveSkills.skills()) {
      mob->AddPerkVisualEffect(skill->type, skill->lvl(), skill->visualEffects);
      if (!skill->GetVisualEffects_MercAndPets().empty())
        perk_looks::tell(*mob, skill->type, skill->lvl());
    }
  }
  // Outside the condition, so equipment counts even for mobs that get nothing from perks.
  ApplyCompanionEquipmentBonuses(mob);
}
