#pragma once

#include <array>
#include <vector>

#include "game/editor/forms/form_values.h"
#include "game/editor/rows/form_row.h"

// A row with one to three centred buttons.
class InEditor_UI_DynamicFormButtonRow : public InEditor_UI_DynamicFormRowBase {
 public:
  using Spec = InEditor_DynamicFormButtonSpec;
  static constexpr int MaxButtons = 3;
  static constexpr float SingleButtonMaxWidth = 250, MultiButtonMaxWidth = 230;
  static constexpr float ButtonHorizontalGap = 8, ButtonVerticalPadding = 10;
  static constexpr engine::Colour s_defaultButtonColor{1, 1, 1, 1}, s_defaultLabelColor{1, 1, 1, 1};

  struct ButtonSlot {
    engine::Ref<engine::SceneObject> root;
    engine::Ref<engine::Button> button;
    engine::Ref<engine::Label> label;
  };

  // The template has one button. Others are copies of it, or children "Button2" and "Button3".
  engine::Ref<engine::Button> _btn;
  engine::Ref<engine::Label> _txtButtonLabel;
  engine::Ref<engine::Picture> paintedFace;  // pale picture for coloured buttons

  void created() override { ResolvePrimarySlotFromLegacyFields(); }
  void Setup(const std::string& buttonText, const Action& onClick);
  void Setup(const std::string& buttonText, const Action& onClick,
             const std::optional<engine::Colour>& buttonBackgroundColor,
             const std::optional<engine::Colour>& labelColor);
  void Setup(const std::vector<Spec>& buttons);
  void ReleaseBindings() override;

  const ButtonSlot& GetSlot(int index) const { return _buttonSlots[std::size_t(index)]; }

 private:
  void ResolvePrimarySlotFromLegacyFields();
  void EnsureExtraButtonSlots();
  void ApplySlot(const ButtonSlot& slot, const Spec& spec);
  static void ClearSlot(const ButtonSlot& slot);
  static void SetSlotVisible(const ButtonSlot& slot, bool visible);
  static void ApplySlotLayout(const ButtonSlot& slot, int visibleIndex, int visibleCount);

  std::array<ButtonSlot, MaxButtons> _buttonSlots;
  bool _extraSlotsEnsured = false;
  engine::Ref<engine::Picture> plainFace_;
};
