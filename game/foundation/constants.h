// Values and enums shared by all parts of the game. Their numbers are stored in saves and sent to
// other games; their names are used in keys, scene names and translated terms.
#pragma once

#include "engine/core/types/values.h"

namespace c {

float worldSpeed();
void worldSpeed(float speed);  // ignored unless above 0 and below 10

// The content of a cell. Hidden places count as floor for walking.
ENUM(TileTypes, empty = 0, wall = 1, floor = 2, destr = 3, hidden = 4)

// The value is the side length in tiles.
ENUM(MapSizes, verySmall = 22, small = 30, middle = 38, large = 46, giant = 55, DEBUG_big = 70,
     DEBUG_veryBig = 100, DEBUG_giant = 101, DEBUG_VeryGiant = 150, DEBUG_AbsurdGiant = 200)

ENUM(MapTypes, CATACOMBS = 0, PRISON = 1, BOSS = 2, CRYPT = 3, TOMB = 4, _SHOP = 5, _AMBUSH = 6,
     WATERDUNG = 7, TOWN = 8, TUTORIAL = 9, RUINs = 10, ALTAR = 11, _TREASURY = 12, _MINIBOSS = 13,
     PALACE = 14, _LAIR = 15, CUSTOM_MAP = 16, DIRT_DUNG = 17, _MAZE = 18, OBSIDIAN_TOWER = 1000,
     CATACOMBS_BOSS = 1021, PRISON_BOSS = 1022, WATERDUNG_BOSS = 1023)

// HumanNoFriendly: humans who are not allied with the heroes. Madness: monsters driven mad.
ENUM(Factions, Human = 0, Monster = 1, Environment = 2, Demons = 3, HumanNoFriendly = 4,
     Madness = 5, _NoFaction = 99)

// The channels of DamageStruct, in its order. _none is damage without a type, not no damage.
ENUM(DamageTypes, Phys_slash = 0, Phys_pierc = 1, Phys_bludge = 2, Magic = 3, Light = 4, Dark = 5,
     Fire = 6, Ice = 7, Electricity = 8, _none = 9)

// Light, Medium and Heavy are the physical kinds.
ENUM(ArmorTypes, None = 0, Light = 1, Medium = 2, Heavy = 3, Magic = 4, Elemental = 5)

}  // namespace c

// The names are also scene names ("floor_" + name) and keys of unlocked places.
ENUM(Locations, catacombs = 0, crypt = 1, catacombsBoss = 2, prison = 3, prisonBoss = 4, tomb = 5,
     _shop = 6, _ambush = 7, waterDung = 8, waterDungBoss = 9, town = 10, tutorial = 11, ruins = 12,
     altarOfLight = 13, altarBoss = 14, _treasury = 15, miniBossArena = 16, CUSTOM_MAP = 17,
     dirtDung = 18, obsidianTower = 19, subloc_undeadTomb = 101, subloc_beastLair = 102,
     subLocMini_ratLair = 151, subLocMini_altarLair = 152, subLocMini_goblinKitchen = 153)

// The digits in the names are not the values. Equipment rolls COMMON1 to LEGENDARY5.
ENUM(Qualities, COMMON1 = 0, UNCOMMON2 = 1, RARE3 = 2, EPIC4 = 3, LEGENDARY5 = 4, SET7 = 5,
     ARTIFACT = 6, USABLE = 7, PASSIVE = 8, Mythical6 = 9, TREASURES = 10)

// The names are prefixes of the keys for a hero's attributes.
ENUM(CharacterClasses, WARRIOR = 0, ARCHER = 1, WIZARD = 2, HUNTER = 3, BERSERKER = 4, NECROM = 5)

// A hero's attributes.
ENUM(CharacterStats, _null = 0, STR = 1, AGL = 2, END = 3, INT = 4)

ENUM(WeaponTypesAdditional, sword = 0, dagger = 1, axe = 2, hammer = 3, spear = 4, bow = 5,
     crossbow = 6, staff = 7, wand = 8)

// The abilities of monsters and companions.
ENUM(BEHAVIORS, COMBAT_MELEE = 0, COMBAT_DISTANCE = 1, WALKABLE = 2, ESCAPE_APPROACHING = 3,
     ESCAPE_HEALTH = 4, ESCAPE_STAMINA = 5, CALLS_PACK = 6, SPAWN_SELF_ON_DIE = 7,
     POISON_ATTACK = 8, STRENGTH_ATTACK = 9, STRENGTH_DISTANCE = 10, NO_BODY = 11, VAMPIRE = 12,
     SPAWN_AT_FIGHT = 13, USE_SHIELD = 14, MULTIARCH = 15, VAMPIRE_MP = 16, MULTIARCH_HUNTER = 17,
     FIRE_ON_DISTANCE = 18, EXPLORATION_ON_DIE = 19, MELEE_ATTACK_DEBUFF = 20, USE_MAGIC_BUFF = 21,
     USE_MAGIC_DEBUFF = 22, CONTINUS_FIRE_COROUTINE = 23, COMBAT_PIKEMAN = 24, RUN_ATTACK = 25,
     NOT_PLAYER_KILLER = 26, RETURN_HOME = 27, TELEPORTER = 28, EXPLOSION_ON_HALF_HP = 29,
     EXPLORATION_ON_DIE_DAMAGE_FRIENDS = 30, SPAWN_ON_DIE = 31, ATTACK_ANY_DIRECTION = 32,
     COMBAT_DISTANCE_LIMIT = 33, COMBAT_4LEG_JUMP = 34, CUSTOM_RUN = 35,
     ADD_DAMAGE_IF_ENEMY_WEAPON = 36, DODGE_CHANCE = 37, HAS_AURA_FRIENDS = 38,
     HAS_AURA_ENEMIES = 39, HAS_AURA_STENCH = 40, SELF_FIRE_ON_DIE = 41, ARMOR_PENETRATION = 42,
     PUSH_ATTACK = 43, HAS_AURA_TERROR = 44, EXPLORATION_ON_DISTANCE = 45, CAREFUL = 46,
     BLEED_ATTACK = 47, EXTRA_REGENERATION = 48, RAGE_AND_HEAL_ON_DIES = 49)

ENUM(ADDITIONAL_BEHAVIORS, IMMORTAL = 0, GOLD_COLLECT = 1, POIS_RESIST = 2, STUN_CHANCE = 3,
     FIRE_BREATH = 4, CAN_DESTROY_WALLS = 5, DISTANCE_FOLLOW = 6, ATTACK_SLOWDOWN = 7,
     ESCAPE_SAFE_DISTANCE = 8, AGR_CONTAINERS = 9, SAVE_MASTER = 10, DEAD_EATER = 11,
     DISTANCE_LIMIT_TARGET = 12)

// Stronger variants of ordinary monsters. HERO_CAPTAIN marks the leader of a pack.
ENUM(MobUppers, normal = 0, ghostly = 1, big = 2, poison_1 = 3, poison_2 = 4, mad = 5, vampire = 6,
     strong = 7, demonic = 8, ancient = 9, cursed = 10, undead = 11, explosion = 12, small = 13,
     _endValue = 14, HERO_CAPTAIN = 64)
