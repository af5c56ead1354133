// Character: the effects and the look of worn equipment.
#include "engine/animation/animator.h"
#include "engine/core/date.h"
#include "engine/core/random.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/store.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_ends.h"
#include "game/combat/effects/effect_kinds.h"
#include "game/foundation/clock.h"
#include "game/foundation/keys/settings.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/net/character_net_controller.h"

namespace {

using engine::as, engine::is;
using Perks = PerkEffectTypes;
using Picture = engine::Ref<engine::Picture>;
using Part = engine::Ref<engine::Sprite>;
using Layers = Character::AnimationLayers;

// --- Looks. Some classes lack some parts. ---

constexpr int shieldOrder = -19;  // in front of the hand
constexpr int inHandOrder = -50;  // behind the hand
constexpr int usualOrder = -999;

void set(const Part& part, const Picture& picture) {
  if (part) part->picture = picture;
}

void show(const Part& part, bool shown) {
  if (part) part->setEnabled(shown);
}

void holdInOffHand(const Character& hero, const SO_ItemEquip& item, int order) {
  const Part& hand = hero.LeftHandSprite;
  if (!hand) return;
  hand->picture = item.EquipSprite;
  hand->flipX = false;
  hand->order = item.customEquipLayer == usualOrder ? order : item.customEquipLayer;
}

void drawWeapon(const Character& hero, const SO_ItemEquip& item) {
  const bool second = hero.ShieldWeapon.get() == &item;
  const Part& hand = second ? hero.LeftHandSprite : hero.RightHandSprite;
  set(hand, item.EquipSprite);
  if (hand) hand->flipX = second;
}

void drawBody(const Character& hero, const SO_ItemBody& armour) {
  set(hero.BodySprite_Armor, armour.EquipSprite);
  set(hero.UpperArm_Equip_L,
      armour._equipmentUpperL ? armour._equipmentUpperL : hero.UpperArmL_Default);
  set(hero.UpperArm_Equip_R,
      armour._equipmentUpperR ? armour._equipmentUpperR : hero.UpperArmR_Default);
}

void draw(const Character& hero, const engine::Ref<SO_ItemEquip>& item) {
  switch (item->EquipSlot) {
    case EquipmentSlots::Head:
      return set(hero.HeadSprite_Helmet, item->EquipSprite);
    case EquipmentSlots::Body:
      return drawBody(hero, *as<SO_ItemBody>(item));
    case EquipmentSlots::Shield:
      return holdInOffHand(hero, *item, shieldOrder);
    case EquipmentSlots::Book:
      return holdInOffHand(hero, *item, inHandOrder);
    case EquipmentSlots::Arrows:
      set(hero._bodyParts_ArcherQuiver, item->EquipSprite);
      if (const auto quiver = as<SO_ItemShield>(item))
        set(hero._bodyParts_ArcherArrowInHand, quiver->_altProjectileSprite);
      return;
    case EquipmentSlots::Weapon:
    case EquipmentSlots::Bow:
    case EquipmentSlots::Staff:
      return drawWeapon(hero, *item);
    default:
      return;
  }
}

void drawHead(const Character& hero) {
  const bool helmet = hero.Head && hero.Head->EquipSprite;
  set(hero.HeadSprite_Helmet, helmet ? hero.Head->EquipSprite : Picture());
  const bool isCovered = helmet && hero.Head->hideNudeHead;
  show(hero.HeadSprite, !isCovered);
  show(hero.HeadSprite_Hair, isCovered);  // the face, without the hero's own hat or hood
  const bool big = engine::store::getInt(keys::test_april) == 1 ||
                   (isFirstOfApril() && engine::cosmeticRandom().shareChance(0.08f));
  if (big && hero.HeadSprite && hero.HeadSprite->picture)
    hero.HeadSprite->size = hero.HeadSprite->picture->size * 1.5f;
}

void drawArm(const Character& hero, const Picture& ofArmour, const Part& arm, const Part& worn,
             const Picture& usual) {
  const SO_ItemBody* armour = hero.Body.get();
  const bool hidesWorn = armour && armour->hideDefArmEquipment;
  if (!ofArmour) set(worn, usual);
  show(worn, !hidesWorn);
  show(arm, !ofArmour || !armour->hideUpperArms);
}

void drawTorso(const Character& hero) {
  const SO_ItemBody* armour = hero.Body.get();
  const bool worn = armour && armour->EquipSprite;
  set(hero.BodySprite_Armor, worn ? armour->EquipSprite : hero.BodyDefault);
  show(hero.BodySprite, !worn || !armour->hideNudeBody);
  drawArm(hero, armour ? armour->_equipmentUpperL : Picture(), hero.UpperArm_L,
          hero.UpperArm_Equip_L, hero.UpperArmL_Default);
  drawArm(hero, armour ? armour->_equipmentUpperR : Picture(), hero.UpperArm_R,
          hero.UpperArm_Equip_R, hero.UpperArmR_Default);
}

bool holdsOneHanded(const Character& hero) {
  if (!hero.Weapon) return true;
  return hero.Weapon->gripType == WeaponGrip::OneHanded ||
         (hero.Weapon->gripType == WeaponGrip::Bastard && hero.Shield);
}

// For an empty hand, uses the default picture named after the other hand.
void drawOffHand(const Character& hero) {
  const Part& hand = hero.LeftHandSprite;
  const bool hasItem = hero.Shield && hero.Shield->EquipSprite;
  const bool isOnBack =
      hasItem && hero._bodyParts_ArcherQuiver && hero.Shield->EquipSlot == EquipmentSlots::Arrows;
  if (!isOnBack) {
    set(hero._bodyParts_ArcherQuiver, {});
    set(hero._bodyParts_ArcherArrowInHand, hero._archerArrowSpriteDefault);
  }
  const bool isHeld = hasItem && !isOnBack;
  set(hand, isHeld ? hero.Shield->EquipSprite : hero.RightHandDefault);
  if (hand && !isHeld) hand->order = inHandOrder;
  show(hand, hero.hasTorchWeapon || holdsOneHanded(hero));
  const bool isThrown = hero.ctrl && !hero.ctrl->HasShieldToThrow();
  if (hand && (hero.hasTorchWeapon || isThrown))
    hand->colour = {0, 0, 0, 0};
  else if (hand && hand->colour.a == 0)
    hand->colour = {};
}

// --- Poses ---

Layers twoHandedLayers(WeaponTypesAdditional type, WeaponGrip grip) {
  switch (type) {
    case WeaponTypesAdditional::sword:
      return Layers::Bast_Sword;
    case WeaponTypesAdditional::axe:
      return Layers::Bast_Staff;
    case WeaponTypesAdditional::staff:
      return grip == WeaponGrip::Bastard ? Layers::Bast_Staff : Layers::TH_Hammer;
    case WeaponTypesAdditional::hammer:
      return grip == WeaponGrip::Bastard ? Layers::Default : Layers::TH_Hammer;
    case WeaponTypesAdditional::spear:
      return grip == WeaponGrip::Bastard ? Layers::Default : Layers::TH_Spear;
    default:
      return Layers::Default;
  }
}

// --- Effects ---

// Some buffs also apply to companions, or only to them.
bool affectsWearer(const ItemEffect& effect) {
  return !effect.useEffectToPets || !effect.ignorePlayer;
}

void grant(Character& hero, const ItemEffect& effect, float value) {
  if (!effect.effectBuff) return;
  if (affectsWearer(effect)) hero.AddEffect(effect.effectBuff, {.customValue = value});
  if (effect.useEffectToPets) hero.ctrl->AddEffect_Pets(effect.effectBuff, value);
}

void takeBack(Character& hero, const ItemEffect& effect, float value, bool wholeKind) {
  if (!effect.effectBuff) return;
  if (affectsWearer(effect)) {
    hero.RemoveEffect(effect.effectBuff, value);
    if (!hero.BuffsContains(effect.effectBuff, true)) effect_ends::tell(hero, effect.effectBuff);
    // Potions of this kind end, too. Effects of other items remain.
    if (wholeKind) effects::endTimedBuffs(hero, effect.effectBuff->buffType);
  }
  if (effect.useEffectToPets) hero.ctrl->RemoveEffect_Pets(effect.effectBuff, value);
}

// Calls a function with each effect of a weapon, or of a shield used as one, and its value.
void forWeaponEffects(const engine::Ref<SO_ItemEquip>& item, auto toDo) {
  if (const auto weapon = as<SO_ItemWeapon>(item))
    for (const auto& effect : weapon->effects)
      if (effect) toDo(*effect, weapon->GetEffectCustomValue(effect));
  if (const auto shield = as<SO_ItemShield>(item))
    for (const auto& effect : shield->effectsWeapon) {
      const int* level = shield->effectsWeaponLvl.find(effect);
      if (effect) toDo(*effect, level ? effect->GetCustomValue(*level) : 0);
    }
}

const std::vector<engine::Ref<ItemEffectArmor>>& armourEffects(
    const engine::Ref<SO_ItemEquip>& item) {
  static const std::vector<engine::Ref<ItemEffectArmor>> none;
  if (const auto body = as<SO_ItemBody>(item)) return body->effects;
  if (const auto head = as<SO_ItemHead>(item)) return head->effects;
  if (const auto shield = as<SO_ItemShield>(item)) return shield->effects;
  return none;
}

int levelOf(const SO_ItemEquip& item, const engine::Ref<ItemEffectArmor>& effect) {
  int level = 0;
  item.TryGetEffectLevel(effect, level);
  return level;
}

void putOnEffects(Character& hero, const engine::Ref<SO_ItemEquip>& item) {
  forWeaponEffects(item, [&](const ItemEffectWeapon& effect, float value) {
    if (effect.effect == WeaponEffects::_addEffect) grant(hero, effect, value);
  });
  for (const auto& effect : armourEffects(item)) {
    if (!effect) continue;
    if (effect->effect == ArmorEffect::_addEffect)
      grant(hero, *effect, item->GetEffectCustomValue(effect));
    else
      hero.OnEquipItem_AddEffect(effect, levelOf(*item, effect));
  }
}

void takeOffEffects(Character& hero, const engine::Ref<SO_ItemEquip>& item) {
  forWeaponEffects(item, [&](const ItemEffectWeapon& effect, float value) {
    if (effect.effect == WeaponEffects::_addEffect) takeBack(hero, effect, value, false);
    const auto player = as<PlayerController>(hero.ctrl);
    if (effect.effect == WeaponEffects::ressurectSkeleton && player)
      player->KillAll_RessurectedSkeletons();
  });
  for (const auto& effect : armourEffects(item)) {
    if (!effect) continue;
    if (effect->effect == ArmorEffect::_addEffect)
      takeBack(hero, *effect, item->GetEffectCustomValue(effect), effect->zeroingOnRemove);
    else
      hero.OnEquipItem_RemoveEffect(effect, levelOf(*item, effect));
  }
}

// Handles armour effects that are not buffs. sign: 1 when putting on, -1 when taking off.
void count(Character& hero, const engine::Ref<ItemEffectArmor>& effect, int level, int sign) {
  CharacterPassiveSkills& perks = hero.PassiveSkills();
  switch (effect->effect) {
    case ArmorEffect::addGoldPercent:
      return perks.AddParams(Perks::params_coinsModPercent, sign * 10);
    case ArmorEffect::addXpPercent:
      return perks.AddParams(Perks::params_xpMod, sign * 10);
    case ArmorEffect::bleedOnAttack:
      return perks.AddParams(Perks::items_onAttackBleeding, sign * 2);
    case ArmorEffect::_addPerkStats: {
      const int ofLevel = engine::toIntTowardZero(
          effect->GetCustomValue(SO_ItemEquip::ClampEffectLevel(effect, level)));
      for (const PassiveSkillEffect& line : effect->perkStats)
        perks.AddParams(line.type, sign * (line.value != 0 ? line.value : ofLevel));
      return;
    }
    case ArmorEffect::companionsDealAndGetDamage:
      hero.RegisterArmorEffectVisuals(effect, sign > 0);
      return hero.RefreshAllCompanionEquipmentBonuses();
    case ArmorEffect::cursePulseDamageOnDebuff:
      return hero.RecalculateCursePulseOnDebuffFromEquipment();
    default:
      return;
  }
}

void curse(Character& hero, const std::vector<engine::Ref<ItemEffectCurse>>& curses, int sign) {
  using Curse = ItemEffectCurse::CurseTypes;
  // Some curses reduce a bonus, others increase a penalty.
  constexpr struct {
    Curse kind;
    int Character::*sum;
    int direction;
  } rows[] = {
      {Curse::ReduceStr, &Character::Att_Strength_Mod, -1},
      {Curse::ReduceAgl, &Character::Att_Agility_Mod, -1},
      {Curse::ReduceEnd, &Character::Att_Endurance_Mod, -1},
      {Curse::ReduceInt, &Character::Att_Intelegence_Mod, -1},
      {Curse::RedSphereEffs, &Character::art_spheresMod_hp, -1},
      {Curse::SkillsPrice, &Character::skillDiscountMod, -1},
      {Curse::MissChance, &Character::debuff_missAttackChance, 1},
      {Curse::CoinsPrice, &Character::coinsPrice, -1},
      {Curse::StunChance, &Character::debuff_stunChanceOnDmg, 1},
      {Curse::CritChance, &Character::debuff_getCritChance, 1},
      {Curse::ShadowChance, &Character::debuff_shadowChance, 1},
      {Curse::BleedChance, &Character::debuff_bleedOnDamage, 1},
  };
  for (const auto& effect : curses)
    for (const auto& [kind, sum, direction] : rows)
      if (effect && effect->Type == kind) hero.*sum += sign * direction * effect->value;
}

}  // namespace

// --- Putting on and taking off ---

void Character::EquipItem(engine::Ref<SO_ItemEquip> item) {
  if (!item) return;
  if (item->EquipSprite) draw(*this, item);
  if (!OwnsHealth()) return;  // copies of other players' heroes only show the item
  putOnEffects(*this, item);
  if (is<SO_ItemWeapon>(item)) ResetWeaponEffectVisual();
  if (!is<SO_ItemRing>(item)) AddCurses(item->curseEffects);
}

void Character::UnequipItem(engine::Ref<SO_ItemEquip> item) {
  if (OwnsHealth()) {
    takeOffEffects(*this, item);
    if (is<SO_ItemWeapon>(item)) ResetWeaponEffectVisual();
    if (is<SO_ItemShield>(item) && ShieldTemp && ShieldTemp->Name == item->Name) ShieldTemp = {};
    // Before loading the skills again, because their levels depend on the attributes.
    if (!is<SO_ItemRing>(item)) RemoveCurses(item->curseEffects);
  }
  const auto last = std::find(equiped.rbegin(), equiped.rend(), item);
  if (last != equiped.rend()) equiped.erase(std::next(last).base());
  if (const auto player = as<PlayerController>(ctrl)) player->LoadDefault(false);
}

void Character::OnEquipItem_AddEffect(engine::Ref<ItemEffectArmor> itemEff, int customLvl) {
  count(*this, itemEff, customLvl, 1);
}

void Character::OnEquipItem_RemoveEffect(engine::Ref<ItemEffectArmor> itemEff, int customLvl) {
  count(*this, itemEff, customLvl, -1);
}

void Character::AddCurses(const std::vector<engine::Ref<ItemEffectCurse>>& curses) {
  curse(*this, curses, 1);
}

void Character::RemoveCurses(const std::vector<engine::Ref<ItemEffectCurse>>& curses) {
  curse(*this, curses, -1);
}

// --- Looks ---

void Character::EquipCheckDefaults() {
  drawHead(*this);
  drawTorso(*this);
  set(RightHandSprite, Weapon && Weapon->EquipSprite ? Weapon->EquipSprite : LeftHandDefault);
  BowstringChangeState(Weapon ? Weapon->weaponType == WeaponTypes::bows
                              : charClass == CharacterClasses::ARCHER);
  drawOffHand(*this);
  RecalculateCursePulseOnDebuffFromEquipment();
  UpdateAnimationState();
  if (const auto entity = NetEntityCharacter()) entity->ChangeEquip();  // shows it to other players
}

// Sets the pose for the weapon; the figure moves the hands to it.
void Character::UpdateAnimationState() {
  const auto animator = get<engine::Animator>();
  if (!animator) return;
  const Layers layer = holdsOneHanded(*this)
                           ? Layers::Default
                           : twoHandedLayers(Weapon->weaponTypeAdditional, Weapon->gripType);
  for (int i = 1; i < static_cast<int>(Layers::_endValue); ++i)
    animator->layerWeight(i, i == static_cast<int>(layer) ? 1 : 0);
}

void Character::BowstringChangeState(bool state) {
  if (_bodyParts_bowstring) _bodyParts_bowstring->setActive(state);
}
