#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// A row that sells something for gold or gems, in the shops and in the exchange window.
class BuyButton : public engine::Component {
 public:
  engine::Ref<engine::Label> Title, Description, Price, EquipState;
  engine::Ref<engine::Image> Icon, GemsIcon;
  std::vector<engine::Ref<engine::SceneObject>> effects;
  bool buyTypeGems = false;  // the price is in gems
  int buyCount = -1;         // amount of the other currency; -1: an item, which the shop describes

  std::string GenerateDescription() const;
  static std::string FirstToUpper(const std::string& str);

  void enabled() override;
};

// The window where gems and gold can be exchanged. Code that opens it creates it only once. The
// player must confirm each offer.
class PurchaseManagerData : public engine::Component {
 public:
  // In the order of the buttons.
  NESTED_ENUM(WarnType, BuyGold1 = 0, BuyGold2 = 1, BuyGems1 = 2, BuyGems2 = 3)

  static inline engine::Ref<PurchaseManagerData> Instance;

  engine::Ref<engine::Control> defaultSelection;
  engine::Ref<engine::SceneObject> BuyGoldWarning;            // its first text is the question
  engine::Ref<engine::SceneObject> BuyGemsLine, BuyGoldLine;  // the rows of the offers
  engine::Ref<engine::ScrollBar> scrollBar;
  engine::Ref<engine::Sound> SfxGoldShop, sfx_warningShow, sfx_warningCancel, sfx_onHide;
  WarnType currentWarnType = WarnType::BuyGold1;
  std::vector<engine::Ref<engine::Button>> buyGoldAndGemsButtons;
  int buyGold1_price = 100, buyGold2_price = 400;  // in gems
  int buyGold1_result = 20000, buyGold2_result = 80000;
  int buyGems1_price = 20000, buyGems2_price = 80000;  // in gold
  int buyGems1_result = 100, buyGems2_result = 400;

  // State
  engine::Ref<engine::Button> prevSelected;
  int scrollIndex = 0;
  engine::RoutineHandle tempCoroutine;

  static int goldForGem();  // price of a gem, in gold

  void BuyGold_Button(int index);
  void BuyGold_Accept();
  void BuyGold_Cancel();
  void Hide();

  void created() override;
  void enabled() override;
  void frame() override;

 private:
  struct Offer {
    int gems, gold;  // change for the player; the price is negative
  };
  Offer offer(WarnType type) const;
  void refreshOffers();
  void followFocus();
  engine::Routine scrollTo(int position, float itemSize);
};
