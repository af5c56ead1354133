// ItemsShopManager: gamepad buttons. WindowLayer handles focus, A and B.
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "game/camp/preparation/hero_select.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/flow/tutorials/tutorial_char_select.h"
#include "game/flow/tutorials/tutorial_mask.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/perks/perk_card.h"
#include "game/input/key_binding.h"
#include "game/ui/companions/hiring_panel.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/rows/item_preview_full.h"

using engine::Control, engine::Ref;
using Panel = ItemsShopManager;

void Panel::frame() {
  const auto layer = WindowLayer::innermost();
  if (!layer || (TutorialMask && TutorialMask->IsActive)) return;
  const Ref window(&layer->object());
  const bool isList = window == Shop;
  // Players can exchange gems while the list is open.
  if (isList && drawnGems_ != FileBasedPrefs::GetInt(keys::gems)) redrawList();
  if (!KeyBinding::menusUseGamepad() || WindowLayer::isPressSpent()) return;
  const InputData& input = KeyBinding::Instance->InputData();
  const InputDataTriggers pressed = layer->isDialog ? layer->pressed() : input.WasPressed;
  const bool agrees = pressed.Btn_A.triggered() && WindowLayer::wasRead();
  const float tilt = input.rotateDirection.y;

  if (window == Ref(&img_passiveSkillPreview_bg->object())) {
    if (agrees) return passiveSkillCard->ActivateThisSkill();
    if (pressed.Btn_L2.triggered()) return passiveSkillCard->ChangeDescription(false);
    if (pressed.Btn_R2.triggered()) return passiveSkillCard->ChangeDescription(true);
    if (tilt != 0) passiveSkillCard->Scroll(tilt);
  } else if (window == BuyWarning) {
    if (agrees) WarningComplete();
  } else if (isList) {
    if (tab == ShopTabs::Items && pressed.Btn_L2.triggered()) return TabButtonShop_changeValue(-1);
    if (tab == ShopTabs::Items && pressed.Btn_R2.triggered()) return TabButtonShop_changeValue(1);
    if (pressed.Btn_Y.triggered()) return ShowHelp();
    if (tilt != 0)
      ScrollShop->value(ScrollShop->value() + tilt * 0.5f * float(engine::time::unscaledDelta()));
  } else if (window == Ref(&object())) {
    if (itemPreviewScreen->isActiveAndEnabled()) {
      if (pressed.Btn_Y.triggered()) return Btn_SellEquipment();
      if (tilt != 0) itemPreviewScreen->Scroll(tilt);
    }
    if (pressed.Btn_RS.triggered() && Tutorial_Characters &&
        Tutorial_Characters->btn_dialogueStart()->isActiveInHierarchy())
      Tutorial_Characters->ButtonStartDialogue();
  }
}

engine::Routine Panel::Wait_GamepadShopSelection() {
  co_await engine::realSeconds(0.05);
  while (!ScrollContentTransform->object().isActiveInHierarchy() ||
         ScrollContentTransform->object().childCount() == 0)
    co_await engine::nextFrame();
  co_await engine::realSeconds(0.05);
  GamepadShopSelection();
}

// Links the rows of the two-column list for the arrow keys.
void Panel::GamepadShopSelection() {
  const engine::SceneObject& list = ScrollContentTransform->object();
  if (!list.isActiveInHierarchy() || list.childCount() == 0) return;
  const auto at = [&](int i) {
    return i >= 0 && i < list.childCount() ? list.child(i)->get<Control>() : nullptr;
  };
  for (int i = 0; i < list.childCount(); ++i) {
    Control& row = *at(i);
    row.navigation = Control::Navigation::Explicit;
    row.left = at(i - 1);
    row.up = at(i - 2);
    row.right = at(i + 1);
    row.down = at(i + 2);
  }
  if (!engine::selection::reaches(list)) return;
  const auto last = list.child(BuyButtonGO->name + "~" + std::to_string(index));
  engine::selection::set(last && !isNewList_ ? last : list.child(0));
}
