#pragma once

#include <functional>

#include "game/editor/forms/editor_window.h"

// The editor's own colour window. It reports every change until it closes.
class ColorPicker : public InEditor_UI_Window {
 public:
  engine::Ref<engine::Slider> redSlider, greenSlider, blueSlider, alphaSlider;  // percent
  engine::Ref<engine::TextInput> inputField_red, inputField_green, inputField_blue,
      inputField_alpha;
  engine::Ref<engine::Image> colorSample;
  engine::Colour currentColor;
  std::function<void()> OnColorChangedEvent;

  using InEditor_UI_Window::Show;
  void Show(engine::Colour color);
  engine::Colour GetCurrentColor() const { return currentColor; }
  void CloseAndForget();  // also removes the callback

  void started() override;

 private:
  void UpdateInputValues();
  void UpdateColor();
  void OnColorChanged(float value);
  void OnInputFieldUpdate(std::string text);
};
