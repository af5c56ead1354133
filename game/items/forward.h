/*
 * Declares item types by name, so headers can refer to them without including full definitions.
 */
#pragma once
class ItemDrop;
class ItemEffect;
class ItemEffectArmor;
class ItemEffectArtifact;
class ItemEffectCurse;
class ItemEffectWeapon;
class SO_Item;
class SO_ItemBody;
class SO_ItemEquip;
class SO_ItemHead;
class SO_ItemShield;
class SO_ItemTrash;
class SO_ItemUsable;
class SO_ItemWeapon;
enum class WeaponEffects : int;
