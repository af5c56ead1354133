#pragma once

#include <functional>

#include "engine/core/component.h"

namespace engine {

// Lets a player choose a colour with sliders, numbers, a hexadecimal code or swatches.
class ColourDialog : public Component {
 public:
  Ref<Slider> redSlider, greenSlider, blueSlider, alphaSlider;      // 0 to 255
  Ref<TextInput> redField, greenField, blueField, alphaField, hex;  // hex: RRGGBB or RRGGBBAA
  Ref<Image> sample, former;
  Ref<SceneObject> alphaRow;  // hidden if the colour must be opaque
  Event<Colour> onChanged;    // every change, even before confirming

  enum class Alpha : int { Opaque, Free };
  // Opens a copy of the template on the canvas, which is destroyed when it closes.
  static Ref<ColourDialog> open(const Ref<SceneObject>& dialog, const Ref<SceneObject>& canvas,
                                Colour initial, std::function<void(Colour)> onChosen,
                                Alpha alpha = Alpha::Free);

  Colour colour() const { return colour_; }
  void colour(Colour colour);
  void accept();
  void cancel();
  void take(std::string code);  // used by swatches

  void created() override;

 private:
  void readSliders(float);
  void readFields(std::string);
  void readCode(std::string typed);
  void show();

  Colour colour_;
  std::function<void(Colour)> onChosen_;
  bool isOpaque_ = false;
};

}  // namespace engine
