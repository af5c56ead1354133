#pragma once

#include "engine/core/component.h"
#include "game/items/forward.h"

class InventoryManager;

// A cell of a bag or shop. It doesn't store the item: Initialize gets it each time.
class InventorySlot : public engine::Component {
 public:
  static constexpr int INVENTORY_ROWS = 5;  // cells per row in the bag

  // All but the first two may be empty
  engine::Ref<engine::Image> img_bg;  // empty: the image on its own object
  engine::Ref<engine::Image> img_icon;
  engine::Ref<engine::Image> img_eqpEffect;
  engine::Ref<engine::Image> img_lockIcon;
  engine::Ref<engine::Label> txt_consumCount;
  engine::Ref<engine::Label> txt_tradePrice;
  engine::Ref<engine::Picture> overlaySprite_cursedItem;
  engine::Ref<engine::SceneObject> instanced_overlay_cursedItem;  // created when first needed
  int _index = 0;  // 0 or more: in the list; negative: a worn item

  // Icons of unidentified items
  engine::Ref<engine::Picture> unknowItem_sword, unknowItem_dagger, unknowItem_axe,
      unknowItem_hammer, unknowItem_spear, unknowItem_bow, unknowItem_staff, unknowItem_wand;
  engine::Ref<engine::Picture> unknowItem_bodyLight, unknowItem_bodyMedium, unknowItem_bodyHeavy;
  engine::Ref<engine::Picture> unknowItem_secShield, unknowItem_secBook, unknowItem_secGrimoire,
      unknowItem_secArrows, unknowItem_secBolts;
  engine::Ref<engine::Picture> unknowItem_helmet, unknowItem_bodyRing, unknowItem_bodyArtefact,
      unknowItem_bodyPotion;

  bool animationActive = false;

  void Initialize(int index, engine::Ref<SO_Item> item);  // item: empty for an empty cell
  bool HasItem() const;
  int GetIndex() const { return _index; }
  engine::Ref<engine::Image> GetIcon() const { return img_icon; }
  engine::Ref<engine::Label> GetTextPrice() const { return txt_tradePrice; }

  void ChangeBgColor(engine::Colour newColor, engine::Colour oldColor, float duration);
  void ChangeIconColor(engine::Colour newColor, float duration);  // fades in from transparent
  void ChangeIconColor(engine::Colour newColor);
  void AnimateIconSize(float power, float duration);

  // These are passed on to the bag
  void OnLeftClick();
  void OnMiddleClick();
  void OnRightClick();
  void OnSelect();
};

// Returns the background for an item's quality or type. Empty for an empty cell.
engine::Ref<engine::Picture> slotBackground(const InventoryManager& bag,
                                            const engine::Ref<SO_Item>& item);
