#pragma once

#include <optional>
#include <vector>

#include "engine/animation/tween.h"
#include "engine/core/component.h"
#include "game/items/forward.h"

class InventorySlot;
class ItemEffectContainer;

// Shows, step by step, what the hero has bought unseen.
class InventoryItemIdentify : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> go_ui;
  engine::Ref<engine::Image> img_bg, img_window, img_header;
  engine::Ref<engine::Label> label_header, label_itemTitle;
  engine::Ref<engine::Button> btn_confirm;  // fades in with its group, and so does its pad button
  engine::Ref<InventorySlot> itemPreview;
  std::vector<engine::Ref<ItemEffectContainer>> effectsArray;
  std::vector<engine::Colour> colorsHeader, colorsBody, colorsTitle;  // by quality
  std::vector<engine::Ref<engine::Image>> particles_qualityGlow;
  std::vector<engine::Ref<engine::SceneObject>> particles_firework;  // one more for each quality
  std::vector<engine::Ref<engine::SceneObject>> particles_shineBg;   // from rare, and from epic
  engine::Ref<engine::Sound> sfx_onShow, sfx_onFinish, sfx_onSuccess;
  std::vector<engine::Ref<engine::Sound>> sfx_onShowQuality, sfx_showEffect;

  bool IsFinished() const { return _isFinished; }
  void ShowPopup(engine::Ref<SO_Item> item);
  void SkipState();  // half a second on
  void Button_Confirm();
  void Advance();  // any press: the one of the two that is due
  void closeAtOnce();

  void created() override;

 private:
  int fill(const engine::Ref<SO_Item>& item, std::size_t quality);  // how many effects it shows
  void openWindow(std::size_t quality);
  void dropEffect(ItemEffectContainer& row, float at);
  void raiseButton(float at);

  std::optional<engine::tween::Sequence> mainSequence;
  bool _isFinished = false, _canBeSkipped = false;
  float defY_mainWindow = 0, defY_button = 0;
};
