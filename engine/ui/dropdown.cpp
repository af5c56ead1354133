/*
 * Shows a value from a list of options and lets players change it in a list that is copied from a
 * template. open() builds the list in a fixed order: rows, place, curtain, layout, scrolling. A
 * press on a row leads to choose(), which closes the list and then sets the value. The reference
 * `opened` is shared by all dropdowns, so that opening one can close another.
 */
#include "engine/ui/dropdown.h"

#include "engine/core/types/type.h"
#include "engine/platform/window.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/tree.h"

COMPONENT(engine::Dropdown, options, caption, listTemplate, mostRows, listScale, onChanged,
          onOpened, onClosed, value_)

namespace engine {

namespace {

Ref<Dropdown> opened;  // only one can be open

// Adds an invisible image around the list, which closes it when pressed.
void addCurtain(const Ref<SceneObject>& list, Dropdown& dropdown) {
  Ref<SceneObject> curtain = createObject("curtain", list);
  // As the first child, it lies behind the rows and leaves presses on them alone.
  curtain->siblingIndex(0);
  auto& rect = curtain->add<RectTransform>();
  rect.size = {20000, 20000};
  // Otherwise its huge size would take part in the layout of the list.
  curtain->add<LayoutElement>().ignoreLayout = true;
  // With an alpha of 0, Image::paint() draws nothing, but the image still catches the pointer.
  curtain->add<Image>().colour = {0, 0, 0, 0};
  auto& button = curtain->add<Button>();
  button.navigation = Control::Navigation::None;
  button.onClick.add(&dropdown, &Dropdown::close);
}

}  // namespace

bool Interface::closeList() {
  // close() does not reset `opened`, so it may refer to a dropdown whose list is already gone.
  if (!opened || !opened->isOpen()) return false;
  opened->close();
  return true;
}

void Dropdown::created() {
  Control::created();
  showValue();
}
void Dropdown::disabled() {
  // Closing may select this control again, so it comes before Control::disabled(), which clears
  // that selection.
  close();
  Control::disabled();
}

void Dropdown::showValue() {
  if (!caption) return;
  // The options may have been changed since the value was set; an index outside them shows an
  // empty caption.
  bool fits = value_ >= 0 && value_ < int(options.size());
  caption->text(fits ? options[std::size_t(value_)] : "");
}

void Dropdown::setSilent(int index) {
  // With 5 options, 7 becomes 4. Without options, the inner max keeps the upper limit at 0, since
  // std::clamp needs limits in order.
  value_ = std::clamp(index, 0, std::max(0, int(options.size()) - 1));
  showValue();
}
void Dropdown::value(int index) {
  int before = value_;
  setSilent(index);
  // Compared after clamping: with 3 options and the last one chosen, value(9) raises nothing.
  if (value_ != before) onChanged(value_);
}

void Dropdown::fillRow(SceneObject& row, int index) {
  row.name = "Item " + std::to_string(index) + ": " + options[std::size_t(index)];
  if (Ref<Label> label = row.getInChildren<Label>(SceneObject::Inactive::Include))
    label->text(options[std::size_t(index)]);
  if (Ref<SceneObject> mark = row.child("mark")) mark->setActive(index == value_);
}

void Dropdown::addRows(const Ref<SceneObject>& model) {
  for (int i = 0; i < int(options.size()); ++i) {
    Ref<SceneObject> row = spawn(model, model->parent());
    row->setActive(true);
    fillRow(*row, i);
    Ref<Button> button = row->get<Button>();
    if (!button) continue;
    button->onClick.add(this, [this, i] { choose(i); });
    // open() later scrolls to the row selected here.
    if (i == value_) selection::set(row);
  }
}

// Places the list below the dropdown, or above it if there is more room.
void Dropdown::placeList() {
  RectTransform& rect = *list_->get<RectTransform>();
  Rect own = get<RectTransform>()->onScreen();
  float height = rect.realSize().y * list_->worldScale().y;
  // y grows upwards, so own.y is the room below. In a window 720 high, a dropdown at 100 with a
  // height of 40 has 580 above it, so a list of 300 opens upwards.
  bool above = own.y<height&& float(window::size().y) - own.y - own.height> own.y;
  float width = get<RectTransform>()->realSize().x;
  rect.anchorMin = {0, above ? 1.f : 0.f};
  rect.anchorMax = {1, above ? 1.f : 0.f};
  // Makes up for the list's scale: at a width of 200 and a scale of 0.5, 200 is added, and 400 *
  // 0.5 is 200 again.
  rect.size.x += width / listScale - width;
  rect.pivot = {0.5f, above ? 0.f : 1.f};
  rect.anchored = {0, above ? 4.f : -4.f};
}

void Dropdown::open() {
  if (isOpen() || !listTemplate || !isUsable()) return;
  Interface::closeList();
  list_ = spawn(listTemplate, Ref<SceneObject>(&object()));
  list_->name = "Dropdown List";
  list_->localScale(listScale);
  opened = this;
  if (!list_->get<Canvas>()) list_->add<Canvas>().order = 30000;
  Ref<SceneObject> row;
  list_->setActive(true);
  for (const Ref<RectTransform>& r :
       list_->getAllInChildren<RectTransform>(SceneObject::Inactive::Include))
    if (r->object().name == "row") row = &r->object();
  if (!row) return;
  row->setActive(false);
  RectTransform& rect = *list_->get<RectTransform>();
  int rows = std::min(mostRows, int(options.size()));
  float rowHeight = row->get<RectTransform>()->realSize().y;
  float around = rect.realSize().y;  // the template's height is that of everything around the rows
  // With 20 options, mostRows at 8, rows of 30 and 10 around them, the height is 250. placeList()
  // needs it to choose a side.
  rect.realHeight(around + float(rows) * rowHeight);
  addRows(row);
  placeList();
  addCurtain(list_, *this);
  // The new rows need their final places before the view can scroll to one of them.
  layout::rebuild(&rect);
  Ref<SceneObject> chosen = selection::get();
  if (Ref<ScrollView> view = list_->getInChildren<ScrollView>())
    if (chosen && chosen->isBelow(*list_)) view->show(*chosen->get<RectTransform>());
  onOpened();
}

void Dropdown::close() {
  if (!list_) return;
  Ref<SceneObject> selected = selection::get();
  // Must be found out before the list is destroyed. A selection that has moved elsewhere stays
  // there.
  bool wasInside = !selected || selected->isBelow(*list_);
  // list_ is emptied first, so isOpen() is already false during the destruction and another
  // close() returns at once.
  destroy(std::exchange(list_, {}));
  if (wasInside && isActiveAndEnabled()) selection::set(&object());
  onClosed();
}

void Dropdown::choose(int index) {
  // Closing comes first, so listeners of onChanged find the list gone and may open another.
  close();
  value(index);
}

void Dropdown::submitted() { isOpen() ? close() : open(); }
bool Dropdown::pointerClicked(const PointerEvent& event) {
  if (event.button != 0) return false;
  submitted();
  return true;
}

}  // namespace engine
