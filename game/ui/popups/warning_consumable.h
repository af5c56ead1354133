#pragma once

#include <functional>
#include <string>

#include "engine/core/component.h"
#include "game/foundation/colours.h"

// Asks for a number of items, and can show their price.
class WarningConsumable : public engine::Component {
 public:
  engine::Ref<engine::Label> _txt_title, _txt_get, _txt_price;
  engine::Ref<engine::TextInput> _inputField;
  engine::Ref<engine::Image> _img_icon, _img_currency, _img_sliderFill;
  engine::Ref<engine::Slider> _slider;
  engine::Ref<engine::Button> _btn_get;
  engine::Ref<engine::SceneObject> _go_price;
  engine::Ref<engine::Sound> _sfx_warningShow, _sfx_warningHide, stepSound;
  engine::Colour _priceColor_canBuy{1, 0.7f, 0.1f, 1}, _priceColor_cantBuy = tooDear;

  // Texts are already translated. Both callbacks may be empty. onClose is always called at the end.
  void ShowWarning(const std::string& title, engine::Ref<engine::Picture> icon,
                   const std::string& getText, int minValue, int maxValue,
                   std::function<void(int)> onGetButton, std::function<void()> onClose,
                   bool defMaxValue);
  // Shows the price, after ShowWarning. mainValue: the player's money; perUnitValue: for one item.
  void SetComparator(int mainValue, int perUnitValue);
  void SetComparator(int mainValue, int perUnitValue, engine::Ref<engine::Picture> currencyIcon);

  bool IsActive() const;
  void IsActive(bool active) { _isActive = active; }
  const std::function<void(int)>& OnGetButton() const { return _onGetButton; }
  void OnGetButton(std::function<void(int)> callback) { _onGetButton = std::move(callback); }
  const std::function<void()>& OnCloseWarning() const { return _onClose; }
  void OnCloseWarning(std::function<void()> callback) { _onClose = std::move(callback); }

  // Called by its controls
  void OnUpdateSlider();
  void OnUpdateInputField();
  void BtnLess();
  void BtnMore();
  void BtnConfirm();
  void BtnClose();

  void frame() override;

 private:
  void UpdateUI();
  bool Compare() const;

  int _minValue = 0, _maxValue = 0;
  int _perUnitValue = 0, _mainValue = 0;
  std::function<void(int)> _onGetButton;
  std::function<void()> _onClose;
  bool _isActive = false;
};
