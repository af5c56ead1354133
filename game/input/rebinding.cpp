/*
 * Lets the first player change keys and buttons in a list with one row for each action or axis
 * direction. KeyBinding_UI fills the rows, reusing existing ones, and links them for navigation. A
 * click on a row's button starts a capture on that device, and the captured press replaces the
 * row's old bindings for both local players. However the capture ends, OnStopped frees the row and
 * redraws the list. The flag listens_ and input::isCapturing() together allow one capture at a
 * time.
 */
#include "game/input/rebinding.h"

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/whole_number.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"

COMPONENT(KeyContainer, title, bindingButton1, bindingButton2, gamepadBindingButton,
          OnBindingButtonClicked, OnBindingButtonClickedForJoystick)
COMPONENT(KeyBinding_UI, KeyContainer_Template, ContainerTransform, VerticalScroll, belowList,
          axisMovement, desiredActionNames, desiredActionNames_onlyGamepad)

namespace input = engine::input;
using engine::Button;
using engine::Ref;
using engine::SceneObject;
using input::Binding;
using input::Device;

namespace {

constexpr int patience = 5;  // seconds to wait for a press

bool isStick(const Binding& binding) {
  const std::string& name = binding.element;
  return name == "leftx" || name == "lefty" || name == "rightx" || name == "righty";
}

// Whether the element cannot control both directions of an axis.
bool isOneWay(const Binding& binding) {
  return binding.element == "wheel" || binding.element.ends_with("trigger");
}

bool isAction(const std::string& name) { return std::ranges::count(input::actions(), name) > 0; }

void showOn(const Ref<Button>& button, const Ref<engine::Picture>& picture,
            const std::string& text) {
  // Needs a child named "glyph" with an image. A picture takes precedence over the text, so the
  // label is emptied whenever there is one.
  const auto glyph = button->object().child("glyph")->get<engine::Image>();
  glyph->picture = picture;
  glyph->setEnabled(bool(picture));
  button->object()
      .getInChildren<engine::Label>(SceneObject::Inactive::Include)
      ->text(picture ? "" : text);
}

}  // namespace

// --- A row ---

void KeyContainer::Setup(const std::string& actionName, AxisRange range,
                         const std::string& displayName) {
  action = actionName;
  axisRange = range;
  title->text(displayName);
  UpdateBindingButtonText();
}

// A stick controls both directions of an axis.
bool KeyContainer::isOfRow(const Binding& binding) const {
  // For example, a key bound to MoveHorizontal with positive == false belongs only to the negative
  // row, whereas "leftx" belongs to both rows.
  return binding.action == action && (axisRange == AxisRange::Full || isStick(binding) ||
                                      binding.positive == (axisRange == AxisRange::Positive));
}

void KeyContainer::UpdateBindingButtonText() {
  const std::vector<Binding>& bindings = input::player(0).bindings();
  for (const auto& cell : {std::pair{bindingButton1, Device::Keyboard},
                           {bindingButton2, Device::Mouse},
                           {gamepadBindingButton, Device::Gamepad}}) {
    // A cell shows the first match for its device, and becomes empty if there is none.
    const auto bound = std::ranges::find_if(
        bindings, [&](const Binding& b) { return b.device == cell.second && isOfRow(b); });
    if (bound == bindings.end())
      showOn(cell.first, {}, "");
    else
      showOn(cell.first, glyphs::pictureOf(*bound), glyphs::caption(*bound));
  }
}

void KeyContainer::OnBindingButtonClicked(int index) {
  index == 0 ? listen(Device::Keyboard, bindingButton1) : listen(Device::Mouse, bindingButton2);
}

void KeyContainer::OnBindingButtonClickedForJoystick() {
  listen(Device::Gamepad, gamepadBindingButton);
}

void KeyContainer::listen(Device device, const Ref<Button>& button) {
  // Ignores clicks while this row or anything else is capturing, since the running capture still
  // has to report back.
  if (listens_ || input::isCapturing()) return;
  show::click();
  listens_ = true;
  start(InputTimer(button, device));
}

engine::Routine KeyContainer::InputTimer(Ref<Button> button, Device device) {
  showOn(button, {}, std::string(patience, '.'));
  co_await engine::nextFrame();  // so that the current press is not captured
  // The capture has its own time limit, so the dots below are only a display. A null result skips
  // the mapping but still reaches OnStopped, without which the row would keep listens_ set and
  // refuse further clicks.
  input::capture({device}, patience, [row = Ref(this)](const Binding* captured) {
    if (row && captured) row->OnInputMapped(*captured);
    if (row) row->OnStopped();
  });
  // Shows one dot per remaining second: five, then four, down to one.
  for (std::size_t left = patience; left > 0; --left) {
    showOn(button, {}, std::string(left, '.'));
    co_await engine::realSeconds(1);
  }
}

// Replaces the action's binding on the gamepad, or the one on keyboard and mouse.
void KeyContainer::OnInputMapped(Binding captured) {
  captured.action = action;
  const bool steers = axisRange != AxisRange::Full;
  // Refused before anything is changed, so the old binding stays.
  if (steers && isOneWay(captured))
    return engine::log::warning("Не удалось создать новое назначение.");
  // A stick is stored as positive even from the negative row, because its one binding serves both
  // directions. A key takes its sign from the row.
  if (steers) captured.positive = isStick(captured) || axisRange == AxisRange::Positive;
  std::vector<Binding> bindings = input::player(0).bindings();
  // Keyboard and mouse count as one group here: a new mouse button also removes the row's key, but
  // leaves the gamepad alone. A new stick removes the action's bindings for both directions, as it
  // replaces, for instance, separate buttons for left and right.
  std::erase_if(bindings, [&](const Binding& old) {
    return (old.device == Device::Gamepad) == (captured.device == Device::Gamepad) &&
           (isOfRow(old) || (isStick(captured) && old.action == action));
  });
  bindings.push_back(std::move(captured));
  // Changes the bindings of both players, as the second one has no list.
  for (int i = 0; i < input::playerCount; ++i) input::player(i).bind(bindings);
  show::click();
  if (!KeyBinding::Instance) return;
  KeyBinding::Instance->SaveBindings();
  KeyBinding::Instance->ForcedUpdateAllIcons();
}

void KeyContainer::OnStopped() {
  // Ends the countdown before redrawing, or its next dots would cover the new glyph. The whole
  // list is refreshed because a stick also changes the row of the opposite direction.
  listens_ = false;
  stopAllRoutines();
  UpdateBindingButtonText();
  if (const auto list = object().getInParents<KeyBinding_UI>()) list->Initialize();
}

void KeyContainer::disabled() {
  // Only the row that started the capture may stop it; other rows can be disabled without effect
  // on it.
  if (std::exchange(listens_, false)) input::stopCapture();
}

// --- The list ---

void KeyBinding_UI::RemapperInitialize() {
  PopulateActionList();
  // Without rows there is no child 0 to select.
  if (containerSize == 0) return;
  const auto first = ContainerTransform->child(0)->get<KeyContainer>();
  const auto button =
      KeyBinding::menusUseGamepad() ? first->gamepadBindingButton : first->bindingButton1;
  engine::selection::set(&button->object());
  VerticalScroll->value(1);
}

void KeyBinding_UI::PopulateActionList() {
  // Counts only actions that exist, so that the row indices have no gaps when a listed name is
  // unknown.
  int rows = 0;
  for (const std::string& axis : axisMovement)
    if (isAction(axis))
      for (AxisRange range : {AxisRange::Positive, AxisRange::Negative})
        fillRow(rows++, axis, range);
  for (const std::string& action : desiredActionNames)
    if (isAction(action)) fillRow(rows++, action, AxisRange::Full);
  if (KeyBinding::menusUseGamepad())
    for (const std::string& action : desiredActionNames_onlyGamepad)
      if (isAction(action)) fillRow(rows++, action, AxisRange::Full);
  // Removes rows left over from a longer list, such as the gamepad-only ones after a change to the
  // keyboard.
  engine::destroyChildren(*ContainerTransform, rows);
  containerSize = rows;
}

void KeyBinding_UI::fillRow(int index, const std::string& action, AxisRange range) {
  const bool isNew = index >= ContainerTransform->childCount();
  const Ref<SceneObject> row = isNew ? engine::spawn(KeyContainer_Template, ContainerTransform)
                                     : ContainerTransform->child(index);
  // SelectVertical reads the row's position back from this name.
  row->name = std::to_string(index);
  std::string term = "Settings/KeyBinding/Actions/" + action;
  if (range != AxisRange::Full) term += "_" + engine::enumName(range);
  row->get<KeyContainer>()->Setup(action, range, engine::texts::translate(term));
  // A reused row already has its handlers; adding them again would start the scrolling several
  // times per selection.
  if (isNew)
    for (const Ref<Button>& button : row->getAllInChildren<Button>())
      button->onSelected.add(this, [this, row] { SelectVertical(*row); });
  if (index > 0) Nav(index);
}

void KeyBinding_UI::Initialize() {
  const auto rows = ContainerTransform->getAllInChildren<KeyContainer>();
  containerSize = int(rows.size());
  for (const auto& row : rows) row->UpdateBindingButtonText();
}

// Links a row with the one above, because the arrow keys would otherwise leave the list at the last
// visible one.
void KeyBinding_UI::Nav(int i) {
  const auto upper = ContainerTransform->child(i - 1)->getAllInChildren<Button>();
  const auto lower = ContainerTransform->child(i)->getAllInChildren<Button>();
  for (std::size_t column = 0; column < lower.size(); ++column) {
    // Expects the upper row to have at least as many buttons as the lower one. Each row first
    // leads down to belowList, and the call for the next row then overwrites that link, so only
    // the last row keeps it.
    upper[column]->down = lower[column];
    lower[column]->up = upper[column];
    lower[column]->down = belowList;
  }
}

void KeyBinding_UI::SelectVertical(const SceneObject& row) {
  const auto index = engine::texts::wholeNumber(row.name);
  if (!index || !KeyBinding::menusUseGamepad() || containerSize == 0) return;
  // The bar's value is 1 at the top. With 20 rows, row 0 gives 20/20 = 1, row 4 gives 16/20 = 0.8,
  // and row 5 gives 14/20 = 0.7. The extra 1 from row 5 on lets the last row reach exactly 0.
  const int below = containerSize - *index - (*index < 5 ? 0 : 1);
  // Two routines would pull the bar towards different targets.
  stop(tempRoutine);
  tempRoutine = start(scrollTo(float(below) / float(containerSize)));
}

engine::Routine KeyBinding_UI::scrollTo(float target) {
  constexpr float haste = 6.5f, nearEnough = 0.001f;
  while (std::abs(VerticalScroll->value() - target) > nearEnough &&
         VerticalScroll->isActiveAndEnabled()) {
    co_await engine::nextFrame();
    // Covers a share of the remaining distance, about 0.11 in a frame of 1/60 s. The upper limit
    // prevents overshooting after a long frame: 0.2 s would give 1.3. Unscaled time keeps this
    // independent of the game's time scale.
    const float share = std::clamp(haste * engine::time::unscaledDelta(), 0.f, 1.f);
    VerticalScroll->value(engine::lerp(VerticalScroll->value(), target, share));
  }
}
