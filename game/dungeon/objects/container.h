#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/camp/forward.h"
#include "game/combat/forward.h"
#include "game/dungeon/forward.h"
#include "game/dungeon/objects/guaranteed_loot.h"
#include "game/flow/forward.h"
#include "game/foundation/constants.h"
#include "game/items/forward.h"

class ContainerNetworkController;
class OnTriggerArrowDamageType;

// The picture from a certain health downwards.
struct DamageSprites {
  int hp = 0;
  engine::Ref<engine::Picture> sprite;
};

// A crate, chest, tomb or other thing that can be broken and drops loot.
class Container : public engine::Component {
 public:
  using GuaranteedLootPickMode = ::GuaranteedLootPickMode;
  NESTED_ENUM(ContainerType, Other = 0, Destroyable = 1, Box = 2, Chest = 3, TombOpened = 4)
  NESTED_ENUM(EventOnDamage, None = 0, AddHP = 1, AddMP = 2, AddGold = 3, SetDamage = 4)

  Container();
  ~Container() override;

  // Breaking
  float hp = 0;
  float price = 0;  // value of its loot
  bool DestroyParent = false;
  std::vector<engine::Ref<engine::Sprite>> hideUnderWaterSprites;
  std::vector<DamageSprites> damageSprites;  // from whole to broken
  engine::Ref<engine::SceneObject> activeIfMapHasWater;

  // Loot
  std::vector<engine::Ref<engine::SceneObject>> coinsDrop;
  std::vector<engine::Ref<SO_Item>> itemsList;
  std::vector<engine::Ref<ItemEffectCurse>> itemEffectCurses;
  float curseChance = 0;
  bool useGuaranteedLootOverride = false;
  std::vector<QD_ContainerGuaranteedLootEntryData> guaranteedLootEntries;
  GuaranteedLootPickMode guaranteedLootPickMode = GuaranteedLootPickMode::DropAll;
  int guaranteedLootFixedCount = 1;
  EventOnDamage eventOnDamage = EventOnDamage::None;
  bool useQualityModifiers = false;
  float quality_legChance = 0.05f;
  float quality_epicChance = 0.17f;
  float quality_rareChance = 0.4f;
  float quality_uncommonChance = 1;
  int minCoins = 0;
  int minGems = 0;
  int maxCoins = 5;
  int maxTrashDrop = 2;
  int maxOtherDrop = 1;
  int maxSumDrop = -1;  // -1 and 0: no limit
  std::vector<engine::Ref<TowerMod>> dropTowerMods;
  std::vector<engine::Ref<PetSkill>> dropPetSkills;
  std::vector<engine::Ref<Note>> dropNotes;
  float dropNotesChance = 0.35f;
  int minDropItems = 0;
  float itemDropMod = 0;
  bool itemDrop100persent = false;
  bool dropItemsOnDestroy = true;

  // What happens when it breaks
  float explRange = 0;  // 0: no explosion
  float explDamage = 0;
  ContainerType containerType = ContainerType::Other;
  engine::Ref<engine::SceneObject> altReactionTransform;  // the part that shakes; empty: all of it
  engine::Ref<engine::SceneObject> DamageParticles;
  engine::Ref<engine::SceneObject> DestroyedParticles;
  engine::Ref<engine::SceneObject> DestroyedParticles2;
  engine::Ref<engine::SceneObject> DetachOnSpawn;
  engine::Ref<engine::SceneObject> DetachOnDestroy;
  std::vector<engine::Ref<engine::Picture>> DestroyObject_Sprites;
  std::vector<engine::Ref<engine::Picture>> OnDamageObject_Sprites;
  engine::Ref<engine::SceneObject> alt_destrSpriteTransformRoot;
  int destrObjectSprites_customLayerOrder = 5;
  engine::Ref<engine::SceneObject> DestroyedSpawnObjects;
  float destrSpawnObj_chance = 1;
  int destrSpawnObj_count = 0;
  float destrSpawnObj_range = 0;
  bool destrSpawnObj_autodestroy = true;
  bool particlesOnColliderPosition = false;
  bool destrSpritesOnColliderPosition = false;
  int maxDebris = 3;
  bool hide = false;  // counts as a hidden object

  // Who can hit it
  engine::Ref<Debuff> AttackDebuff;
  bool canBarricadeArch = false;                                  // shots from nearby fly over it
  bool canAntiBarricadeArch = false;                              // shots from afar fly through it
  engine::Ref<OnTriggerArrowDamageType> activateOnBarricadeArch;  // for shots that fly over it
  c::Factions ignoreFaction = c::Factions::_NoFaction;
  bool getDamageOnlyIfClose = false;
  bool coffin = false;
  bool canBeDestroyedByTrap = true;
  bool playDamageAnimation = true;

  // Group and owner
  int childIndex = -1;  // index in a group that shares one network component
  bool onDestroyEnabled = true;
  engine::Ref<NPC> Master;
  std::vector<engine::Ref<engine::Sprite>> ShowItemsSRs;  // show the icons of its loot to players

  // Sounds
  std::vector<engine::Ref<engine::Sound>> sfx_OnHit;
  engine::Ref<engine::Sound> DestroySound;
  std::vector<engine::Ref<engine::Sound>> DestroySoundsArray;
  bool EDITOR_OBJECT = false;  // in the map editor: no damage, no loot

  // Events
  engine::Event<> EventOnHit;
  int hitCounter = 1;  // hits until EventOnHit
  int hitCounterMax = 0;
  engine::Event<> EventOnDestroy;

  // Secret room behind it
  bool checkNearestHiddenZone = false;
  int secretRoomIndex = -1;
  std::vector<engine::Ref<engine::Sprite>> secretRoomAltOverlay;

  // Caches
  std::vector<engine::Ref<engine::SceneObject>> droped;  // its loot, inactive until it breaks
  bool shaked = false;
  engine::Ref<GameManager> GM;
  engine::Ref<ContainerNetworkController> CNC;
  engine::Event<> ActionOnDestroy;
  bool destrParticlesInstanced = false;
  bool wasStruck = false;  // another player has hit it, perhaps before it existed here
  bool _secretTilesWasShowed = false;

  // Damage
  void started() override;
  void destroyed() override;
  void SetDamage(float damage, bool notPlayerDamage, bool containerDestrEffect,
                 engine::Ref<engine::SceneObject> source);
  void SetDamagePrivat(float damage, bool notPlayerDamage, bool containerDestrEffect);
  void DamageReaction(float damage, bool notPlayerDamage, engine::Vec2 sourcePoint);
  void showHit(engine::Vec2 sourcePoint);  // also for another player's hit
  void ShowSecretTiles(bool shakeCamera);
  void DestroyWithDelay(float delay);
  void CreateDebrisOnDamage(engine::Vec2 collOffset);
  void CreateDestrObjectFromSprites(engine::Vec2 collOffset);
  void DestroyedSpawnObjectsFunction();
  engine::Routine Shake(float time, float strength);

  // Loot
  void GenerateLoot();
  void RegenerateRuntimeLoot();
  void ActivateDrop(engine::Vec2 offset);
  void ClearDroplist(bool destroyObjects);
  bool CanGenerateLootItem(engine::Ref<SO_Item> item);
  void DefInitDropWithQuality(engine::Ref<ItemDrop> drop);
  void TryApplyContainerQualityModifier(
      engine::Ref<ItemDrop> itemDrop,
      const QD_ContainerGuaranteedLootEntryData* guaranteedEntry = nullptr);
  Qualities RollContainerQualityModifier();
  void ApplyShowItemsSpritesFromDroped();
  void NormalizeLootRPC();

  // Guaranteed loot
  void GenerateGuaranteedLootOnly();
  int ResolveGuaranteedLootDropCount(int poolSize);
  void TryAddGuaranteedLootDrop(const QD_ContainerGuaranteedLootEntryData& entry);

 private:
  bool belongsToAnotherPeer() const;
  void fallApart();
  void showBreaking(engine::Vec2 collOffset);
  engine::Routine findHiddenZone();
};

// Makes its container tremble, and break when a creature of another faction touches it.
class ContainerTrap : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> _transform;  // the part that shakes
  c::Factions parentFaction = c::Factions::Human;
  engine::Curve curve;  // strength over one second
  float shakePower = 0.05f;
  engine::Ref<::Container> container;

  void started() override;
  void triggerEntered(engine::Collider& other) override;

 private:
  engine::Routine tremble();
};
