#pragma once
class ItemEffectArmor;
class ItemEffectWeapon;
class SO_ItemEquip;
enum class ArmorEffect : int;
enum class WeaponEffects : int;
