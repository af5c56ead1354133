#pragma once

#include <functional>

#include "engine/core/component.h"
#include "game/items/forward.h"

// An item in the list for quick selling, which can be ticked.
class ItemPreview_QuickSell : public engine::Component {
 public:
  engine::Ref<engine::Image> img_icon;
  engine::Ref<engine::Label> text_title, text_price;
  engine::Ref<engine::Button> btn_changeState;  // its picture shows the state
  engine::Ref<engine::Picture> btnSprite_enabled, btnSprite_disabled;
  engine::Ref<engine::SceneObject> effectsRoot, effectsTemplate;
  std::function<void()> OnChangeState;
  bool state = false;  // will be sold
  engine::Ref<SO_Item> item;

  ItemPreview_QuickSell& Initialize(engine::Ref<SO_Item> newItem);
  void UpdateState(bool newState);
  void Btn_ChangeState();
};
