/*
 * Declares a reusable list button whose owner sets the callbacks, calls one of the initializers
 * and then, for priced skills, `UpdateCanBuy` whenever the hero's means change. The cell holds no
 * skill or creature afterwards, only what it displays, so a change to either needs a new call.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/camp/forward.h"
#include "game/combat/forward.h"

// A button that shows a skill or a companion in a list.
class ShopCellObject : public engine::Component {
 public:
  engine::Ref<engine::Image> img_icon;
  engine::Ref<engine::Label> txt_title, txt_description, txt_availableState;
  engine::Ref<engine::Label> txt_price_skillPoints, txt_price_gems;
  engine::Ref<engine::SceneObject> obj_availableState, obj_priceSkillPoints, obj_priceGems;
  engine::Ref<engine::SceneObject> obj_selected;  // visible while selected with a gamepad
  std::vector<engine::Ref<engine::Image>> imgs_bg;
  std::vector<engine::Colour> colors_normal, colors_isAvailable;  // one for each of `imgs_bg`

  // Either may be empty, in which case the event is ignored. `onSelect` runs on selection,
  // `onClick` on a press.
  std::function<void()> onClick, onSelect;

  void Initialize(engine::Ref<engine::Picture> icon, const std::string& title,
                  const std::string& description, bool available, bool isCurrent,
                  int priceSkillPoints, int priceGems);
  // A negative `lvl` hides the badge even if the skill is available or current.
  void Initialize(const PetSkill& skill, int lvl, bool isAvailable, bool isCurrent);
  void InitializePet(const Creature& creature, bool isActive);
  void InitializeSacrifize(const Creature& creature);

  void DisablePrice() { UpdatePrice(0, 0); }
  void UpdatePrice(int priceSkillPoints, int priceGems);  // 0: hidden
  void UpdateCanBuy(bool canBuyPoints, bool canBuyGems);
  void DisableAvailableState();
  void ForceSelect();
  void Btn_OnClick();

  void created() override;

 private:
  void OnSelect();
  void OnDeselect();
  void describe(const Creature& creature, const std::string& title, const std::string& text);
};
