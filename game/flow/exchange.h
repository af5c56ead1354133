#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

// A row that offers something for gold or gems: goods of the shops, and the exchange.
class BuyButton : public engine::Component {
 public:
  engine::Ref<engine::Label> Title, Description, Price, EquipState;
  engine::Ref<engine::Image> Icon, GemsIcon;
  std::vector<engine::Ref<engine::SceneObject>> effects;
  bool buyTypeGems = false;  // the price
  int buyCount = -1;         // of the other currency; -1: goods, whose owner describes them

  std::string GenerateDescription() const;
  static std::string FirstToUpper(const std::string& str);

  void enabled() override;
};

// The window where gems become gold, and gold gems. Whoever opens it creates it once and shows it
// again; every offer asks before it changes anything.
class PurchaseManagerData : public engine::Component {
 public:
  // The offers, in the order of their buttons.
  NESTED_ENUM(WarnType, BuyGold1 = 0, BuyGold2 = 1, BuyGems1 = 2, BuyGems2 = 3)

  static inline engine::Ref<PurchaseManagerData> Instance;

  engine::Ref<engine::Control> defaultSelection;
  engine::Ref<engine::SceneObject> BuyGoldWarning;            // its first text is the question
  engine::Ref<engine::SceneObject> BuyGemsLine, BuyGoldLine;  // the offers' rows
  engine::Ref<engine::ScrollBar> scrollBar;
  engine::Ref<engine::Sound> SfxGoldShop, sfx_warningShow, sfx_warningCancel, sfx_onHide;
  WarnType currentWarnType = WarnType::BuyGold1;
  std::vector<engine::Ref<engine::Button>> buyGoldAndGemsButtons;
  int buyGold1_price = 100, buyGold2_price = 400;  // gems
  int buyGold1_result = 20000, buyGold2_result = 80000;
  int buyGems1_price = 20000, buyGems2_price = 80000;  // gold
  int buyGems1_result = 100, buyGems2_result = 400;

  // State
  engine::Ref<engine::Button> prevSelected;
  int scrollIndex = 0;
  engine::RoutineHandle tempCoroutine;

  static int goldForGem();  // what a gem costs

  void BuyGold_Button(int index);
  void BuyGold_Accept();
  void BuyGold_Cancel();
  void Hide();

  void created() override;
  void enabled() override;
  void frame() override;

 private:
  struct Offer {
    int gems, gold;  // what the player gets; the price is negative
  };
  Offer offer(WarnType type) const;
  void refreshOffers();
  void followFocus();
  engine::Routine scrollTo(int position, float itemSize);
};
