// The effects of artifacts and rings on their wearer.
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/camera/minimap_camera.h"
#include "game/dungeon/furnishing/hidden_object.h"
#include "game/dungeon/objects/circle_of_spheres.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/counter.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/hud/top_bar.h"

namespace {

using Kind = ArtifactEffects;
using C = Character;
using Effect = ItemEffectArtifact;

// --- Amounts ---

const Effect::ItemEffectLvl* levelOf(const Effect& effect) {
  // A negative level turns into a huge number here, so the one comparison below rejects it as
  // well. Effects without levels give null, and callers then use their own fallback.
  const auto level = static_cast<std::size_t>(effect.customLvl);
  return level < effect.customLvls.size() ? &effect.customLvls[level] : nullptr;
}

// Amounts from a level lose their decimals: with a value1 of 3 and 5.7, level 1 gives 5. If the
// level does not exist, the effect's own value is used.
float levelValue(const Effect& effect) {
  const auto* level = levelOf(effect);
  return level ? std::trunc(level->value1) : static_cast<float>(effect.value);
}

float secondValue(const Effect& effect) {
  const auto* level = levelOf(effect);
  return level ? level->value2 : 0;
}

float wholeSecondValue(const Effect& effect) { return std::trunc(secondValue(effect)); }

float baseValue(const Effect& effect) { return static_cast<float>(effect.value); }

// For counters of worn items instead of amounts. hideShield relies on it to see when the last
// shield is gone.
float alwaysOne(const Effect&) { return 1; }

// --- Effects that only change a number ---

struct Row {
  Kind kind;
  HeroCounter counter;
  // Factor for the amount: 0.5 turns a value of 3 into 1.5, and -1 turns a bonus into a penalty,
  // so a second value of 10 in RingEff_UpDmg_DownDef lowers ring_defMod by 10.
  float share = 1;
  float (*amount)(const Effect&) = levelValue;
};
// An effect that only changes numbers needs no code besides its rows, because count uses the table
// in both directions. Kinds that are also handled in putOn, such as RingSteel_shieldAdditionalHP,
// have their counters here and the rest there.
constexpr Row rows[] = {
    {Kind::AddHP, &C::hpMod},
    {Kind::AddMP, &C::mpMod},
    {Kind::AddDamage, &C::damageMod_Value},
    {Kind::AddSpeed_move, &C::art_moveSpeed},
    {Kind::AddDropChance, &C::art_itemDropChanceMod, 0.5f},
    {Kind::AddSpherePower, &C::art_spheresMod_hp},
    {Kind::AddSpherePower, &C::art_spheresMod_mp},
    {Kind::RareAdd_HpReg, &C::art_hpRegMod, 0.1f},
    {Kind::RareAdd_MpReg, &C::art_mpRegMod, 0.1f},
    {Kind::_IgnoreArmorSpeed, &C::art_armorSpeedAnti},
    {Kind::_DamageMirror, &C::mirrorDamageMod, 0.01f},
    {Kind::_ViewRange, &C::ViewMod},
    {Kind::AddArmor, &C::armorMod_phys},
    {Kind::ReduceViewRange, &C::ViewModReducePercent, 0.01f},
    {Kind::RingSteel_shieldAdditionalHP, &C::ringEff_hpShieldsCount, 1, alwaysOne},
    {Kind::RingSteel_shieldAdditionalHP, &C::ring_additionalHP_max},
    {Kind::RingSteel_shieldAdditionalHP, &C::ring_shieldRestoreTime, 1, secondValue},
    {Kind::RingShine_qualityChance, &C::ringEff_qualityChance},
    {Kind::RingBone_createShadows, &C::ring_chanceToRessurectShadow},
    {Kind::RingBone_createShadows, &C::ring_chanceToRessurectShadowLive, 1, secondValue},
    {Kind::RingEff_xpPercent, &C::ring_xpPercentMod},
    {Kind::RingEff_HpRegPercent, &C::ring_restoreHpPercentMod},
    {Kind::RingEff_MpRegPercent, &C::ring_restoreMpPercentMod},
    {Kind::RingEff_pushAttackPercent, &C::ring_pushAttackPercentMod},
    {Kind::RingEff_maxWeaponDmgChance, &C::ring_maxWeaponDmgChance},
    {Kind::RingEff_HpMaxPercent, &C::ring_maxHpPercentMod},
    {Kind::RingEff_MpMaxPercent, &C::ring_maxMpPercentMod},
    {Kind::RingEff_maxDamagePercent, &C::ring_maxDamagePercentMod},
    {Kind::RingSnake_ignoreDamage, &C::ring_chanceToIgnoreDamage},
    {Kind::RingGold_CoinsMagnetAndBonus, &C::ringEff_coinsMagnetCount, 1, alwaysOne},
    {Kind::RingGold_CoinsMagnetAndBonus, &C::coinsPrice},
    {Kind::RingEff_resistPoisPertPercent, &C::ring_resistPoisAndPert},
    {Kind::RingEff_fireShield, &C::ring_mirrorFireDamage},
    {Kind::RingEff_HpAndMpModPercent, &C::ring_maxHpPercentMod},
    {Kind::RingEff_HpAndMpModPercent, &C::ring_maxMpPercentMod},
    {Kind::RingEff_UpDmg_DownDef, &C::ring_maxDamagePercentMod},
    {Kind::RingEff_UpDmg_DownDef, &C::ring_defMod, -1, wholeSecondValue},
    {Kind::RingEff_UpDef_DownDmg, &C::ring_defMod},
    {Kind::RingEff_UpDef_DownDmg, &C::ring_maxDamagePercentMod, -1, wholeSecondValue},
    {Kind::RingEff_UpDef_DownSpeed, &C::ring_defModForArmor},
    {Kind::RingEff_UpDef_DownSpeed, &C::ring_slowModForArmor, 1, baseValue},
    {Kind::RingEff_MinAndMaxWeaponDamage, &C::ring_minAndMaxWeapDmgMod},
    {Kind::RingEff_AddDamageFromSkillPoints, &C::ring_dmgModForSkillPoint},
    {Kind::RingEff_AuraSlow, &C::ring_Aura_enemiesSlow},
    {Kind::RingEff_AuraAntiUndead, &C::ring_Aura_dmgPercentForUndead},
    {Kind::RingEff_AuraAntiHumanoid, &C::ring_Aura_dmgPercentForHumanoid},
    {Kind::RingEff_AddDefenceFromSkillPoints, &C::ring_defModForSkillPoint},
    {Kind::AddCoinsPrice, &C::coinsPrice},
    {Kind::AddDamageDealAndGetPercent, &C::damageModPersent, 1, baseValue},
    {Kind::AddDamageDealAndGetPercent, &C::getDamageModPersent, 1, baseValue},
    {Kind::ChanceInvertDamage, &C::chanceInvertDamage, 1, baseValue},
    {Kind::ReduceTrapsDamage, &C::reduceTrapsDmg, 1, baseValue},
    {Kind::TorchRegEffs, &C::bonfireRegEffects, 1, baseValue},
    {Kind::ChargeSpeed, &C::chargeSpeedMod},
    {Kind::AddArmor_Magic, &C::armorMod_magic},
    {Kind::AddArmor_Elem, &C::armorMod_elem},
    {Kind::AddSpeed_Fight, &C::art_fightSpeed},
    {Kind::AddAttackRange, &C::art_rangeMod},
};

// For kinds whose counter also depends on the attribute the effect is aimed at. A combination that
// has no row changes nothing.
constexpr struct {
  Kind kind;
  CharacterStats attribute;
  HeroCounter counter;
} attributes[] = {
    {Kind::AddStat, CharacterStats::STR, &C::Att_Strength_Mod},
    {Kind::AddStat, CharacterStats::AGL, &C::Att_Agility_Mod},
    {Kind::AddStat, CharacterStats::END, &C::Att_Endurance_Mod},
    {Kind::AddStat, CharacterStats::INT, &C::Att_Intelegence_Mod},
    {Kind::RingEff_statPower, CharacterStats::STR, &C::ring_statBonus_STR},
    {Kind::RingEff_statPower, CharacterStats::END, &C::ring_statBonus_END},
    {Kind::RingEff_statPower, CharacterStats::INT, &C::ring_statBonus_INT},
};

// `sign` is 1 for putting on and -1 for taking off. The amount is calculated anew each time and
// not remembered, so an effect's level and values must not change while it is worn, or a remainder
// stays on the hero. Both loops run to the end, since several rows can match.
void count(Character& hero, const Effect& effect, float sign) {
  for (const Row& row : rows)
    if (row.kind == effect.effect) row.counter.add(hero, sign * row.share * row.amount(effect));
  for (const auto& [kind, attribute, counter] : attributes)
    if (kind == effect.effect && attribute == effect.targetStat)
      counter.add(hero, sign * levelValue(effect));
}

// Other effects may have lowered these meanwhile, so subtracting could make them negative.
void keepAboveZero(Character& hero) {
  hero.art_itemDropChanceMod = std::max(hero.art_itemDropChanceMod, 0.f);
  hero.art_armorSpeedAnti = std::max(hero.art_armorSpeedAnti, 0);
  hero.ViewModReducePercent = std::max(hero.ViewModReducePercent, 0.f);
  // One unit of _DamageMirror is 0.01, so anything less is a remainder of rounding or negative,
  // and counts as none.
  if (hero.mirrorDamageMod < 0.01f) hero.mirrorDamageMod = 0;
}

// --- Flags that several items can set ---

int artifactsWith(const Character& hero, const Effect& effect) {
  // Artifacts are compared by their first effect and by address, so two count as the same only if
  // they share one effect object.
  int found = 0;
  for (const auto& artifact : {hero.Art1, hero.Art2, hero.Art3})
    if (artifact && !artifact->ArtEffects.empty() && artifact->ArtEffects[0] == &effect) ++found;
  return found;
}

// Unlike artifacts, rings are compared by kind and over all their effects; a ring that has the
// kind twice counts once.
int ringsWith(const Character& hero, Kind kind) {
  int found = 0;
  for (const auto& ring : {hero.Ring1, hero.Ring2})
    if (ring && std::ranges::any_of(ring->RingResultEffects, [&](const auto& effect) {
          return effect && effect->effect == kind;
        }))
      ++found;
  return found;
}

// Whether another item has the same effect. The one being taken off is still counted.
bool isGivenByAnother(const Character& hero, const Effect& effect) {
  // An item that is taken off must stay in its slot until this has run. If the slot were cleared
  // before, one remaining item would give 1, which is not above 1, and the flag would go out
  // although that item still sets it.
  switch (effect.effect) {
    case Kind::_Minimap:
    case Kind::_CompassShowHidden:
    case Kind::AutoCharge:
      return artifactsWith(hero, effect) > 1;
    case Kind::RingEff_ignoreMechanisms:
    case Kind::RingEff_DisableMinAndMaxWeaponDamage:
      return ringsWith(hero, effect.effect) > 1;
    // Amounts add up, so each item has to take back its own even if another has the same effect.
    default:
      return false;
  }
}

void showMinimap(Character& hero, bool on) {
  hero.art_Minimap = on;
  const auto run = GameManager::Instance;
  if (run && run->rightBar) run->rightBar->UpdMinimapLvl();
  if (const auto fog = MinimapFowController::Instance)
    fog->ShowFow(!UI_RightTopBar::somebodyWearsTheMap() ||
                 FileBasedPrefs::GetInt(keys::bld_map) == 0);
}

void showHidden(Character& hero, bool on) {
  hero.art_compass = on;
  const bool areShown = HiddenObjectAltSprite::isRevealed();
  for (const auto& object : engine::findByTag("HiddenObject"))
    if (const auto look = object->get<HiddenObjectAltSprite>()) look->ChangeSpriteType(areShown);
}

// Kinds without a flag end in the default, so putOn and takeOff can pass every effect.
void setFlag(Character& hero, Kind kind, bool on) {
  switch (kind) {
    case Kind::_Minimap:
      return showMinimap(hero, on);
    case Kind::_CompassShowHidden:
      return showHidden(hero, on);
    case Kind::AutoCharge:
      hero.art_autoCharge = on;
      return;
    case Kind::RingEff_ignoreMechanisms:
      hero.ringEff_ignoreMechanisms = on;
      return;
    case Kind::RingEff_DisableMinAndMaxWeaponDamage:
      hero.ringEff_disableMinMaxWeapDamage = on;
      return;
    default:
      return;
  }
}

// --- Visible effects ---

engine::Ref<engine::SceneObject> attachHidden(const engine::Ref<engine::SceneObject>& model,
                                              const engine::Ref<engine::SceneObject>& parent) {
  if (!model) return {};
  const auto copy = engine::spawn(model, parent);
  copy->localPosition({});
  copy->setActive(false);
  return copy;
}

void showShield(Character& hero, const Effect& effect) {
  // A second value of 10 takes it from 0 to -10, which is the lower bound that hideShield keeps.
  hero.ring_additionalHP -= secondValue(effect);  // the shield starts empty
  if (!hero.ringEff_shieldAddHP_Go)
    hero.ringEff_shieldAddHP_Go = attachHidden(effect.valueGO, hero.object().child(0));
}

void hideShield(Character& hero) {
  // count has already subtracted this shield, so 0 means that it was the last one. The limits are
  // then set to 0 to clear any remainder.
  if (hero.ringEff_hpShieldsCount <= 0) {
    hero.ringEff_hpShieldsCount = 0;
    hero.ring_additionalHP_max = hero.ring_shieldRestoreTime = 0;
    engine::destroy(hero.ringEff_shieldAddHP_Go);
  }
  // The limits have shrunk with the item. With 20 as the maximum and 10 as the restore time, the
  // value stays between -10 and 20; after the last shield both limits are 0, and so is the value.
  hero.ring_additionalHP =
      std::clamp(hero.ring_additionalHP, -hero.ring_shieldRestoreTime, hero.ring_additionalHP_max);
}

engine::Ref<engine::SceneObject> makeSpheres(Character& hero, const Effect& effect) {
  const auto* level = levelOf(effect);
  if (!level || !level->customGO) return {};
  const auto circle = engine::spawn(level->customGO, {hero.object().position(), 0});
  if (const auto spheres = circle->get<CircleOfSpheresController>()) {
    spheres->parentCharacter = &hero;
    spheres->sphereDamagePercent = levelValue(effect);
  }
  // The circle is not a child of the hero, so it needs a target to move along.
  if (const auto follower = circle->get<FollowForObject>()) follower->target = &hero.object();
  engine::scenes::keep(circle);
  return circle;
}

void addSpheres(Character& hero, const Effect& effect) {
  if (!hero.ringEff_smokeSpheres1) {
    hero.ringEff_smokeSpheres1 = makeSpheres(hero, effect);
    return;
  }
  engine::destroy(hero.ringEff_smokeSpheres2);
  hero.ringEff_smokeSpheres2 = makeSpheres(hero, effect);
  // The first circle may have turned by now, hence its current angle: if it is at 30, the second
  // starts at 75.
  if (hero.ringEff_smokeSpheres2)
    hero.ringEff_smokeSpheres2->angle(hero.ringEff_smokeSpheres1->angle() + 45);
}

void removeSpheres(Character& hero) {
  // The second goes first, so that a circle that remains is the one addSpheres looks for.
  engine::destroy(hero.ringEff_smokeSpheres2 ? hero.ringEff_smokeSpheres2
                                             : hero.ringEff_smokeSpheres1);
}

// Each of the two auras has its own object, which is made once. takeOff has no case for it, so it
// stays on the hero and is used again for the next such ring.
void prepareAura(Character& hero, const Effect& effect) {
  auto& flash = effect.effect == Kind::RingEff_AuraAntiUndead ? hero.ringAuraOnMe_antiUndead
                                                              : hero.ringAuraOnMe_antiHumanoid;
  if (!flash) flash = attachHidden(effect.valueGO, &hero.object());
}

// --- Others ---

void addBowl(Character& hero, const Effect& effect) {
  hero.emptyBowl_max += effect.value;
  ++hero.emptyBowl_mod;
}

// With bowls of 30 and 20, the maximum is 50 and the number 2. Taking off the 20 leaves 30 and 1;
// taking off the 30 as well resets both to 0.
void removeBowl(Character& hero, const Effect& effect) {
  const bool last = hero.emptyBowl_max == effect.value || hero.emptyBowl_mod == 1;
  hero.emptyBowl_max = last ? 0 : hero.emptyBowl_max - effect.value;
  hero.emptyBowl_mod = last ? 0 : hero.emptyBowl_mod - 1;
  // Both start again from 0 with each bowl taken off, even if another one stays.
  hero.emptyBowl_dmgCounter = hero.emptyBowl_count = 0;
}

void addSkillLevels(Character& hero, const ItemEffectArt_RingSkill& effect, int sign) {
  const auto* level = levelOf(effect);
  // The sign is applied after the decimals are cut off: 2.9 gives 2 and later -2, so both cancel
  // out.
  const int more = level ? sign * engine::toIntTowardZero(level->value1) : 0;
  if (effect.effect == Kind::RingRainbow_AddSkillLvls) {
    // When taking off, a skill without an entry is left alone, because [] would create one with a
    // negative level.
    if (sign > 0 || hero.skillsModifiers.contains(effect.resultSkill))
      hero.skillsModifiers[effect.resultSkill] += more;
    return;
  }
  // skillSlot is the index, so the order must stay: 0 is Main, 1 Power and 2 Special.
  constexpr PerkEffectTypes ofSlot[] = {PerkEffectTypes::skills_addLvlsType_Main,
                                        PerkEffectTypes::skills_addLvlsType_Power,
                                        PerkEffectTypes::skills_addLvlsType_Special};
  const auto slot = static_cast<std::size_t>(effect.skillSlot);  // saves may contain any number
  if (slot < std::size(ofSlot)) hero.PassiveSkills().AddParams(ofSlot[slot], more);
}

void putOn(Character& hero, const Effect& effect) {
  count(hero, effect, 1);
  setFlag(hero, effect.effect, true);
  switch (effect.effect) {
    case Kind::AddPetsEffect:
      return hero.ctrl->AddEffect_Pets(effect.effectBuff, levelValue(effect));
    case Kind::RingSteel_shieldAdditionalHP:
      return showShield(hero, effect);
    case Kind::RingSmoke_spheres:
      return addSpheres(hero, effect);
    case Kind::RingEff_AuraAntiUndead:
    case Kind::RingEff_AuraAntiHumanoid:
      return prepareAura(hero, effect);
    case Kind::_EmptyBowlBlood:
      return addBowl(hero, effect);
    case Kind::RingRainbow_AddSkillLvls:
    case Kind::RingRainbow_SkillTypeLvls:
      // Effects of these two kinds must be of the class ItemEffectArt_RingSkill; the cast to a
      // reference throws std::bad_cast for others.
      return addSkillLevels(hero, dynamic_cast<const ItemEffectArt_RingSkill&>(effect), 1);
    default:
      return;
  }
}

void takeOff(Character& hero, const Effect& effect) {
  // This also skips count, which works only as long as none of the kinds in isGivenByAnother has a
  // row in the tables. With a row, their amounts would stay on the hero.
  if (isGivenByAnother(hero, effect)) return;
  // Has to come before the switch, as hideShield reads the reduced counter.
  count(hero, effect, -1);
  keepAboveZero(hero);
  setFlag(hero, effect.effect, false);
  switch (effect.effect) {
    case Kind::AddPetsEffect:
      return hero.ctrl->RemoveEffect_Pets(effect.effectBuff, levelValue(effect));
    case Kind::RingSteel_shieldAdditionalHP:
      return hideShield(hero);
    case Kind::RingSmoke_spheres:
      return removeSpheres(hero);
    case Kind::_EmptyBowlBlood:
      return removeBowl(hero, effect);
    case Kind::RingRainbow_AddSkillLvls:
    case Kind::RingRainbow_SkillTypeLvls:
      return addSkillLevels(hero, dynamic_cast<const ItemEffectArt_RingSkill&>(effect), -1);
    default:
      return;
  }
}

}  // namespace

// --- Putting on ---

void Character::EquipArtifact(engine::Ref<SO_ItemTrash> item) {
  if (item->Artifact) EquipArtifact(item->ArtEffects);
  AddCurses(item->curseEffects);
}

void Character::EquipArtifact(engine::Ref<SO_ItemRing> item) {
  EquipArtifact(item->RingResultEffects);
  AddCurses(item->curseEffects);
}

void Character::EquipArtifact(engine::Ref<ItemEffectArtifact> effect) {
  EquipArtifact(std::vector{effect});
}

// Nothing checks whether an effect is already active: putting an item on twice adds its amounts
// twice, so each call needs exactly one UnequipArtifact with the same item.
void Character::EquipArtifact(const std::vector<engine::Ref<ItemEffectArtifact>>& effectsList) {
  for (const auto& effect : effectsList)
    if (effect) putOn(*this, *effect);
}

// --- Taking off ---

void Character::UnequipArtifact(engine::Ref<SO_ItemTrash> item) {
  if (item->Artifact) UnequipArtifact(item->ArtEffects);
  RemoveCurses(item->curseEffects);
}

void Character::UnequipArtifact(engine::Ref<SO_ItemRing> item) {
  UnequipArtifact(item->RingResultEffects);
  RemoveCurses(item->curseEffects);
}

void Character::UnequipArtifact(engine::Ref<ItemEffectArtifact> effect) {
  UnequipArtifact(std::vector{effect});
}

void Character::UnequipArtifact(const std::vector<engine::Ref<ItemEffectArtifact>>& effectsList) {
  for (const auto& effect : effectsList)
    if (effect) takeOff(*this, *effect);
}
