#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

class HiringController;

// The camp's arsenal and shop. UNBUILT: so far only what its cells are drawn with.
class ItemsShopManager : public engine::Component {
 public:
  static inline engine::Ref<ItemsShopManager> Instance;  // none in a run

  std::vector<engine::Ref<engine::Picture>> QualitySlotBg;
  engine::Ref<engine::Picture> SlotBg_Empty, SlotBg_Arts, SlotBg_Consumables, SlotBg_Material,
      SlotBg_Passives;
  engine::Ref<engine::SceneObject> ui_overlayImage;  // template of what lies over a cursed item
  engine::Ref<HiringController> HiringScreen;

  void HidePassiveSkillPreview() { UNBUILT(); }
};
