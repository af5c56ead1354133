// Map files store the numbers, and summaries and logs use the names. So only append.
#pragma once

#include "engine/core/types/enums.h"

// Scenario structure
ENUM(QD_TriggerExecutionModes, Once = 0, EveryTime = 1, Repeat = 2)
ENUM(QD_ActionNodeKind, Leaf = 0, If = 1, Switch = 2, Loop = 3)
ENUM(QD_LoopModes, Count = 0, While = 1)

// Variables and comparisons
ENUM(QD_VariableScopes, Global = 0, Local = 1)
ENUM(QD_CompareTypes, Equal = 0, NotEqual = 1, Greater = 2, GreaterOrEqual = 3, Less = 4,
     LessOrEqual = 5)
ENUM(QD_CompareValueSources, Constant = 0, Variable = 1)
ENUM(QD_VariableOperationTypes, Set = 0, Add = 1, Subtract = 2, Multiply = 3, Divide = 4,
     Modulo = 5)
ENUM(QD_VariableOperationValueSource, Constant = 0, Variable = 1, Query = 2)
ENUM(QD_VariableOperationQueryType, CreatureCount = 0, RandomRange = 1)

// Creatures and objects
ENUM(QD_CreatureSelectionSource, PlayerCharacter = 0, PlayerPet = 1, MapCreature = 2, Variable = 3)
ENUM(QD_CreatureConditionParams, SameCreature = 0, Type = 1, HealthValue = 2, HealthPercent = 3,
     ManaValue = 4, ManaPercent = 5, Faction = 6, SpecialProperty = 7, HasEffect = 8, MobClass = 9,
     MobPriority = 10)
ENUM(QD_CreatureConditionKinds, Any = 0, Player = 1, Ally = 2, Enemy = 3, Pet = 4)
ENUM(QD_CreatureSpecialProperties, IsShadow = 0, IsSummoned = 1)
ENUM(QD_CreatureCountScopes, WholeMap = 0, Zone = 1, Group = 2)
ENUM(QD_CreatureCountFactionFilters, Any = 0, Enemies = 1, Allies = 2, PlayerCharacter = 3)
ENUM(QD_ObjectSelectionSource, MapObject = 0, Variable = 1)
ENUM(QD_ObjectStateCompareKind, Exists = 0, Active = 1, UsableObjectEnabled = 2, HasContainer = 3,
     ContainerAlive = 4)
ENUM(QD_EditCreatureOperations, RestoreHP = 0, RestoreMP = 1, ModifyMaxHP = 2, ModifyMaxMP = 3,
     ModifyDamage = 4, SetPhysicalSize = 5, TeleportToZone = 6, KillInstantly = 7,
     EditProperties = 8)
ENUM(QD_EditCreatureValueModes, Absolute = 0, Percent = 1)
ENUM(QD_EditObjectOperation, SetActive = 0, DestroyObject = 1, SetUsableObjectEnabled = 2,
     RunObjectCommand = 3, EditProperties = 4)
ENUM(QD_EditObjectSetActiveMode, Constant = 0, Switch = 1, Variable = 2)

// Spawning
ENUM(QD_SpawnCreatureTargetTypes, PlayerSpawnPoint = 0, NearestPlayer = 1, RandomPoint = 2,
     InCustomZone = 3)
ENUM(QD_SpawnCreatureRotationModes, Fixed = 0, Random = 1, ToMapCenter = 2, ToOtherPoint = 3)
ENUM(QD_SpawnCreatureEntryModes, All = 0, RandomOne = 1, RandomWeightedOne = 2)
ENUM(QD_SpawnCreatureListSource, InlineEntries = 0, CreaturePool = 1)
ENUM(QD_SpawnBehaviorTypes, MoveToZone = 0, MoveToCharacter = 1, SetAsFollower = 2,
     ModifyParameter = 3)
ENUM(QD_SpawnBehaviorParameters, Level = 0, HP = 1, Damage = 2, MoveSpeed = 3, AttackSpeed = 4,
     Size = 5, Color = 6, Faction = 7)
ENUM(QD_SpawnBehaviorCharacterTargetModes, NearestPlayerCharacter = 0, RandomPlayerCharacter = 1,
     PlayerCharacterByIndex = 2)

// Messages, objectives and menus
ENUM(QD_ScenarioObjectiveOperationType, SetObjective = 0, SetCompleted = 1, ClearObjective = 2,
     ClearAllObjectives = 3, SetVisible = 4)
ENUM(QD_ShowMessageAnimation, ColorFade = 0, PingPong = 1, PunchScale = 2)
ENUM(QD_CustomMenuButtonColorPreset, Default = 0, Positive = 1, Warning = 2, Danger = 3,
     Special = 4, Disabled = 5)

template <>
inline constexpr engine::EnumForm engine::enumForm<QD_SpawnCreatureListSource> =
    engine::EnumForm::Name;
