/*
 * Asks for a number between two limits, optionally with a price. ShowWarning() sets up the range,
 * the texts and the callbacks; SetComparator() may follow and adds the price. The slider holds the
 * number, and UpdateUI() derives the input field, the price, the button and the fill from it.
 * Confirming passes the number to the first callback and then closes, which calls the second.
 */
#include "game/ui/popups/warning_consumable.h"

#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/whole_number.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/window.h"
#include "game/ui/kit/window_layer.h"

COMPONENT(WarningConsumable, _txt_title, _txt_get, _txt_price, _inputField, _img_icon,
          _img_currency, _img_sliderFill, _slider, _btn_get, _go_price, _sfx_warningShow,
          _sfx_warningHide, stepSound, _priceColor_canBuy, _priceColor_cantBuy, OnUpdateSlider,
          OnUpdateInputField, BtnLess, BtnMore, BtnConfirm, BtnClose)

using engine::Ref;

void WarningConsumable::ShowWarning(const std::string& title, Ref<engine::Picture> icon,
                                    const std::string& getText, int minValue, int maxValue,
                                    std::function<void(int)> onGetButton,
                                    std::function<void()> onClose, bool defMaxValue) {
  get<QDUI_Controller>()->Show();
  _isActive = true;
  _txt_title->text(title);
  _img_icon->picture = icon;
  _txt_get->text(getText);
  _minValue = minValue;
  // Keeps the range from turning upside down: limits of 5 and 3 become 5 and 5.
  _maxValue = std::max(minValue, maxValue);
  _slider->least = float(_minValue);
  _slider->most = float(_maxValue);
  _slider->setSilent(defMaxValue ? _slider->most : _slider->least);
  // Hides the price of an earlier question, so SetComparator() has to be called after
  // ShowWarning().
  _go_price->setActive(false);
  UpdateUI();
  _onGetButton = std::move(onGetButton);
  _onClose = std::move(onClose);
  show::menuSound(_sfx_warningShow);
}

void WarningConsumable::SetComparator(int mainValue, int perUnitValue) {
  _mainValue = mainValue;
  _perUnitValue = perUnitValue;
  _go_price->setActive(true);
  UpdateUI();
}

void WarningConsumable::SetComparator(int mainValue, int perUnitValue,
                                      Ref<engine::Picture> currencyIcon) {
  _img_currency->picture = currencyIcon;
  SetComparator(mainValue, perUnitValue);
}

bool WarningConsumable::IsActive() const { return _isActive && get<QDUI_Controller>()->show; }

bool WarningConsumable::Compare() const {
  // Without a visible price, any number will do. The product is a double, because a large price
  // may not fit into an int.
  return !_go_price->isActive() || double(_slider->value()) * _perUnitValue < _mainValue;
}

void WarningConsumable::UpdateUI() {
  const int count = int(_slider->value());
  _inputField->setSilent(std::to_string(count));
  _btn_get->interactable(Compare());
  _txt_price->text(std::to_string(std::int64_t(count) * _perUnitValue));
  _txt_price->colour = Compare() ? _priceColor_canBuy : _priceColor_cantBuy;
  // In a range from 1 to 5, a 2 fills a quarter. A range of one number would divide by zero, so it
  // counts as full.
  _img_sliderFill->fillAmount(
      _maxValue > _minValue ? float(count - _minValue) / float(_maxValue - _minValue) : 1);
}

void WarningConsumable::OnUpdateSlider() {
  show::menuSound(stepSound);
  UpdateUI();
}

void WarningConsumable::OnUpdateInputField() {
  // In a range from 1 to 5, a typed 9 becomes 5. Text that is no whole number leaves the slider
  // alone, and UpdateUI() writes the old number back into the field.
  if (const auto count = engine::texts::wholeNumber(_inputField->text()))
    _slider->setSilent(float(std::clamp(*count, _minValue, _maxValue)));
  UpdateUI();
}

void WarningConsumable::BtnLess() { _slider->value(_slider->value() - 1); }

void WarningConsumable::BtnMore() { _slider->value(_slider->value() + 1); }

void WarningConsumable::frame() {
  const InputDataTriggers pressed = get<WindowLayer>()->pressed();
  if (pressed.Btn_Left.triggered())
    BtnLess();
  else if (pressed.Btn_Right.triggered())
    BtnMore();
  if (pressed.Btn_A.triggered()) BtnConfirm();
}

void WarningConsumable::BtnConfirm() {
  if (!IsActive() || !_btn_get->interactable() || !WindowLayer::wasRead()) return;
  if (const auto take = _onGetButton) take(int(_slider->value()));
  BtnClose();
}

void WarningConsumable::BtnClose() {
  const auto window = get<QDUI_Controller>();
  // Already closed: a second call must not run the callback again.
  if (!_isActive && !window->show) return;
  // Cleared before the callback, so that a true _isActive below means a new ShowWarning().
  _isActive = window->show = false;
  KeyBinding::Vibrate(0.3f, 0.05f, true, KeyBinding::actingPlayer);
  get<WindowLayer>()->close();  // before the callback, which may select something
  show::menuSound(_sfx_warningHide);
  // A copy, as the callback may open another question, which replaces _onClose while it still
  // runs.
  if (const auto closed = _onClose) closed();
  if (!_isActive) window->Hide();  // otherwise, the callback has asked another question
}
