#pragma once

#include <optional>
#include <vector>

#include "engine/animation/tween.h"
#include "engine/core/component.h"
#include "game/items/forward.h"

class InventorySlot;
class ItemEffectContainer;

// Reveals an item that the hero has bought unidentified, step by step.
class InventoryItemIdentify : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> go_ui;
  engine::Ref<engine::Image> img_bg, img_window, img_header;
  engine::Ref<engine::Label> label_header, label_itemTitle;
  engine::Ref<engine::Button> btn_confirm;  // fades in with its CanvasGroup and gamepad icon
  engine::Ref<InventorySlot> itemPreview;
  std::vector<engine::Ref<ItemEffectContainer>> effectsArray;
  std::vector<engine::Colour> colorsHeader, colorsBody, colorsTitle;  // by quality
  std::vector<engine::Ref<engine::Image>> particles_qualityGlow;
  std::vector<engine::Ref<engine::SceneObject>> particles_firework;  // one more for each quality
  std::vector<engine::Ref<engine::SceneObject>> particles_shineBg;   // from rare, and from epic on
  engine::Ref<engine::Sound> sfx_onShow, sfx_onFinish, sfx_onSuccess;
  std::vector<engine::Ref<engine::Sound>> sfx_onShowQuality, sfx_showEffect;

  bool IsFinished() const { return _isFinished; }
  void ShowPopup(engine::Ref<SO_Item> item);
  void SkipState();  // skips half a second of the animation
  void Button_Confirm();
  void Advance();  // for any key: confirms, or skips if it is too early
  void closeAtOnce();

  void created() override;

 private:
  int fill(const engine::Ref<SO_Item>& item, std::size_t quality);  // returns the number of effects
  void openWindow(std::size_t quality);
  void dropEffect(ItemEffectContainer& row, float at);
  void raiseButton(float at);

  std::optional<engine::tween::Sequence> mainSequence;
  bool _isFinished = false, _canBeSkipped = false;
  float defY_mainWindow = 0, defY_button = 0;
};
