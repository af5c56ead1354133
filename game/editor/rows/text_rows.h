#pragma once

#include <optional>

#include "game/editor/forms/form_values.h"
#include "game/editor/rows/form_row.h"

// Rows without values, which structure a form.

class InEditor_UI_DynamicFormSectionHeaderRow : public InEditor_UI_DynamicFormRowBase {
 public:
  engine::Ref<engine::Label> _txtTitle;

  void Setup(const std::string& title) { write(_txtTitle, title); }
};

// A message box as high as its text.
class InEditor_UI_DynamicFormInfoBoxRow : public InEditor_UI_DynamicFormRowBase {
 public:
  static constexpr engine::Colour InfoBg{0.2f, 0.45f, 0.75f, 0.35f};
  static constexpr engine::Colour WarningBg{0.85f, 0.65f, 0.1f, 0.35f};
  static constexpr engine::Colour ErrorBg{0.75f, 0.2f, 0.2f, 0.4f};
  static constexpr engine::Colour SuccessBg{0.2f, 0.65f, 0.35f, 0.35f};

  engine::Ref<engine::Image> _background;
  engine::Ref<engine::Label> _txtMessage;

  void Setup(const std::string& message, InEditor_DynamicFormInfoBoxType type);
};

class InEditor_UI_DynamicFormSeparatorRow : public InEditor_UI_DynamicFormRowBase {
 public:
  engine::Ref<engine::Image> _line;
  engine::Ref<engine::LayoutElement> _layout;

  void Setup(float height = 12, const std::optional<engine::Colour>& lineColor = {});
};

class InEditor_UI_DynamicFormSpacerRow : public InEditor_UI_DynamicFormRowBase {
 public:
  engine::Ref<engine::LayoutElement> _layout;

  void Setup(float height);
};

// A summary of another window's content, with a button to open that window.
class InEditor_UI_DynamicFormSummaryButtonRow : public InEditor_UI_DynamicFormRowBase {
 public:
  engine::Ref<engine::Label> _txtTitle, _txtSummary;
  engine::Ref<engine::Button> _btnAction;  // empty: the first one below the row
  engine::Ref<engine::Label> _txtButtonLabel;

  void Setup(const std::string& title, const std::string& summary, const std::string& buttonText,
             const Action& onClick, bool buttonInteractable = true);
  void ReleaseBindings() override { listen(_btnAction, {}); }
};
