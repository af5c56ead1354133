/*
 * Extends the dropdown with a text filter and recycled rows. Typing rebuilds matches_, the indices
 * of the fitting options, and the recycling list then asks fillMatch() to fill a row for a place
 * in it. Clicking a row or pressing Enter in the field ends in choose(), which raises onChosen.
 */
#include "engine/ui/widgets/combo_box.h"

#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/recycling_list.h"

COMPONENT(engine::ComboBox, placeholder, onChosen)

namespace engine {

void ComboBox::setOptions(std::vector<std::string> texts, int index) {
  // Open rows hold indices into the old options, so the list closes before these are replaced.
  close();
  options = std::move(texts);
  index == none ? clear() : setSilent(index);
}

void ComboBox::clear() {
  value_ = none;
  if (caption) caption->text(placeholder);
}

const std::string& ComboBox::text() const {
  // Gives the returned reference something to refer to when value_ is none or beyond the options.
  static const std::string nothing;
  return value_ >= 0 && value_ < int(options.size()) ? options[std::size_t(value_)] : nothing;
}

// With a mouse, players can type at once. With a gamepad or finger, they need the rows first.
bool ComboBox::pointerClicked(const PointerEvent& event) {
  // Set only during the base call, so that an open() coming from elsewhere doesn't start text
  // input.
  byMouse_ = !event.fromTouch;
  Dropdown::pointerClicked(event);
  byMouse_ = false;
  return true;
}

void ComboBox::open() {
  const bool wasOpen = isOpen();
  Dropdown::open();
  // A list that was open already keeps its selection, and one that failed to open has no field to
  // look for.
  if (wasOpen || !isOpen()) return;
  if (const Ref<TextInput> filter = list_->getInChildren<TextInput>(); filter && byMouse_) {
    selection::set(&filter->object());
    filter->edit();
  }
}

void ComboBox::addRows(const Ref<SceneObject>& row) {
  rows_ = list_->getInChildren<RecyclingList>();
  rows_->rowTemplate = row;
  // Connected before the first reload, which needs it to fill the rows.
  rows_->onFill.add(this, &ComboBox::fillMatch);
  if (const Ref<TextInput> filter = list_->getInChildren<TextInput>()) {
    filter->onEdited.add(this, &ComboBox::filterOptions);
    filter->onSubmit.add(this, &ComboBox::takeFirst);
    filter->onEndEdit.add(this, [this](const std::string&) {
      if (input::keyPressed("Escape")) close();
      const bool isEnter = input::keyPressed("Return") || input::keyPressed("Keypad Enter");
      // A successful takeFirst() closes the list, so a list still open after Enter means that
      // nothing was chosen, and typing goes on.
      if (isEnter && isOpen()) list_->getInChildren<TextInput>()->edit();  // nothing was found
    });
  }
  filterOptions("");
  // value_ is an index into the options but is used as a place among the matches. The two agree
  // only while no option is filtered out. With none (-1), the first row is used.
  rows_->show(std::max(0, value_));
  if (const Ref<SceneObject> chosen = rows_->rowAt(std::max(0, value_))) selection::set(chosen);
}

void ComboBox::filterOptions(std::string typed) {
  const std::string wanted = texts::lower(typed);
  matches_.clear();
  // Ignores case and finds the text anywhere: "re" keeps both "Red" and "Green". Matches stay in
  // the order of the options, which decides what takeFirst() picks.
  for (int i = 0; i < int(options.size()); ++i)
    if (texts::lower(options[std::size_t(i)]).find(wanted) != std::string::npos)
      matches_.push_back(i);
  rows_->reload(int(matches_.size()));
}

void ComboBox::fillMatch(SceneObject& row, int place) {
  const int index = matches_[std::size_t(place)];
  fillRow(row, index);
  const Ref<Button> button = row.get<Button>();
  // Rows are reused, so the handler of an earlier option must go, or one click would choose both.
  // The new one captures the index, not the place, because places shift with the filter.
  button->onClick.removeAll(this);
  button->onClick.add(this, [this, index] { choose(index); });
}

void ComboBox::takeFirst(std::string typed) {
  // Enter in a blank field must not choose the first option by accident.
  if (!texts::isBlank(typed) && !matches_.empty()) choose(matches_.front());
}

void ComboBox::choose(int index) {
  const std::string chosen = options[std::size_t(index)];  // a copy: events may change the options
  Dropdown::choose(index);
  onChosen(index, chosen);
}

// The down arrow leads from the text field to the rows.
void ComboBox::frame() {
  if (!isOpen() || !input::keyPressed("Down")) return;
  const Ref<TextInput> filter = list_->getInChildren<TextInput>();
  if (filter && filter->isEditing())
    if (const Ref<SceneObject> first = rows_->rowAt(0)) selection::set(first);
}

}  // namespace engine
