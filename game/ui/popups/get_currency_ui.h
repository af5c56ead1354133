#pragma once

#include <vector>

#include "engine/core/component.h"

// Adds or subtracts the player's gold or gems, and shows the amount. There is only one instance.
class GetCurrencyUI : public engine::Component {
 public:
  static inline engine::Ref<GetCurrencyUI> Instance;

  engine::Ref<engine::SceneObject> uiRoot;
  engine::Ref<engine::Label> txt_Get, txt_Value;
  engine::Ref<engine::Image> img_currencyIcon;
  engine::Ref<engine::Picture> icon_gold, icon_gems;

  static bool IsActive();
  // The amount is always stored at once, but only shown while the object is active. If another
  // amount is still shown, the new one follows. A value of 0 closes the notice.
  void AddPlayerGold(int value);
  void AddPlayerGems(int value);
  void Close();

  void created() override;
  void disabled() override;

 private:
  struct Currency;
  struct Notice {
    const Currency* currency;
    int value;
  };
  void add(const Currency& currency, int value);
  void showFirst();
  void replaceOther();

  std::vector<Notice> notices_;  // the first one is being shown
};
