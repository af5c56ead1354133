#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

class HiringController;
class ItemPreviewFull;
class SO_Item;
class SO_ItemBody;
class SO_ItemHead;
class SO_ItemShield;
class SO_ItemWeapon;

// The camp's arsenal and shop. UNBUILT: so far only what its cells are drawn with, and what the
// hero's own page asks of it.
class ItemsShopManager : public engine::Component {
 public:
  static inline engine::Ref<ItemsShopManager> Instance;  // none in a run

  std::vector<engine::Ref<engine::Picture>> QualitySlotBg;
  engine::Ref<engine::Picture> SlotBg_Empty, SlotBg_Arts, SlotBg_Consumables, SlotBg_Material,
      SlotBg_Passives;
  engine::Ref<engine::SceneObject> ui_overlayImage;  // template of what lies over a cursed item
  engine::Ref<HiringController> HiringScreen;

  engine::Ref<SO_Item> itemPreview;  // the item whose card is open
  engine::Ref<ItemPreviewFull> itemPreviewScreen;
  std::vector<engine::Ref<engine::Sound>> sfx_changeTabMain, sfx_changeTab;

  // What the hero will wear. Each class has hands of its own.
  engine::Ref<SO_ItemHead> Head;
  engine::Ref<SO_ItemBody> Body;
  engine::Ref<SO_ItemWeapon> Weapon_WARRIOR, Weapon_ARCHER, Weapon_WIZARD, Weapon_HUNTER,
      Weapon_BERSERKER, Weapon_NECROMANCER, SecondWeapon_BERSERKER;
  engine::Ref<SO_ItemShield> SecondWeapon_WARRIOR, SecondWeapon_ARCHER, SecondWeapon_WIZARD,
      SecondWeapon_HUNTER, SecondWeapon_NECROMANCER;

  void ReloadSlotsAll() { UNBUILT(); }
  void UpdateSlotsScreen() { UNBUILT(); }
  void ReloadItems() { UNBUILT(); }
  void HidePassiveSkillPreview() { UNBUILT(); }
};
