#pragma once

#include <vector>

#include "engine/core/component.h"

// Announces gold or gems that the player has got or lost, and books them. There is only one.
class GetCurrencyUI : public engine::Component {
 public:
  static inline engine::Ref<GetCurrencyUI> Instance;

  engine::Ref<engine::SceneObject> uiRoot;
  engine::Ref<engine::Label> txt_Get, txt_Value;
  engine::Ref<engine::Image> img_currencyIcon;
  engine::Ref<engine::Picture> icon_gold, icon_gems;

  static bool IsActive();
  // 0 closes it. One that is closed books without showing itself. What comes while another amount
  // is shown is booked at once, too, and shown after it.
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

  std::vector<Notice> notices_;  // the first one is shown
};
