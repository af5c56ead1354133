#pragma once
class Buff;
class Debuff;
class EffectModifiers;
class IEffect;
enum class BuffTypes : int;
enum class DebuffTypes : int;
enum class ModifierType : int;
struct ArmorStruct;
struct DamageStruct;
struct ResistStruct;
