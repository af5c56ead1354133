#pragma once

#include "game/editor/forms/form_values.h"
#include "game/editor/rows/form_row.h"

// A number field that limits its value.
class InEditor_UI_DynamicFormNumberRow : public InEditor_UI_DynamicFormRowBase {
 public:
  using Spec = InEditor_DynamicFormNumberSpec;

  engine::Ref<engine::Label> _txtLabel;
  engine::Ref<engine::TextInput> _input;
  engine::Ref<engine::Label> _txtSuffix;

  engine::Ref<engine::TextInput> Input() const { return _input; }
  void Setup(const std::string& label, double value, const Spec& spec);
  // Called after every valid edit, even if the number is unchanged.
  void BindValueChanged(const std::function<void(double)>& onValueChanged,
                        const Predicate& isSuppressed);
  void ReleaseBindings() override;

 private:
  void take(const std::string& text);

  Spec _spec;
  double _lastValidValue = 0;
  std::function<void(double)> _onValueChanged;
};

// A text field with several lines.
class InEditor_UI_DynamicFormTextAreaRow : public InEditor_UI_DynamicFormRowBase {
 public:
  engine::Ref<engine::Label> _txtLabel;
  engine::Ref<engine::TextInput> _input;

  engine::Ref<engine::TextInput> Input() const { return _input; }
  void Setup(const std::string& label, const std::string& value, const std::string& placeholder,
             int minLines = 3);
  void BindEndEdit(const TextAction& onEndEdit, const Predicate& isSuppressed);
  void ReleaseBindings() override { listen(_input, {}); }
};

// A colour. `onClick` should let the author change it.
class InEditor_UI_DynamicFormColorRow : public InEditor_UI_DynamicFormRowBase {
 public:
  engine::Ref<engine::Label> _txtLabel;
  engine::Ref<engine::Button> _btnColor;
  engine::Ref<engine::Image> _imgColor;
  engine::Ref<engine::Image> _alphaFill;  // its filled part shows the opacity

  void Setup(const std::string& label, engine::Colour color, const Action& onClick);
  void ReleaseBindings() override { listen(_btnColor, {}); }
};
