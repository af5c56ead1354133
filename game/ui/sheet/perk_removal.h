#pragma once

#include "game/heroes/forward.h"
#include "game/ui/kit/window.h"

class PassiveSkillCard;

// Where heroes pay gems to remove a perk. The window is destroyed when it closes.
class PerksRemoveScreen : public TempUiLayer {
 public:
  engine::Ref<engine::SceneObject> template_perkObject, root_perksList;
  engine::Ref<engine::Image> img_uiMain, img_uiBG, perkCard_BG;
  engine::Ref<PassiveSkillCard> perkCard;
  engine::Ref<engine::Label> label_gemsPrice;
  engine::Ref<engine::Sound> sfx_onShow, sfx_onHide, sfx_onShowPerkPreview, sfx_onHidePerkPreview,
      sfx_onRemove;

  void Initialize(engine::Ref<Character> targetCharacter);
  void RedrawPerksList();
  void Btn_ShowPerkPreview(int index);
  void Btn_RemovePerk();
  void Btn_HidePerkPreview();
  void Btn_Close() override;
  void frame() override;

 private:
  void selectFirstRow();
  void showOwnedPerks(bool show);

  engine::Ref<Character> _character;
  int tempIndex = -1;  // perk on the card
  bool closeProcessActive = false, hideProcessActive = false;
  bool showsPurse_ = false;  // this window has shown the purse
};
