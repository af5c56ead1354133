#pragma once

#include <vector>

#include "engine/core/component.h"

namespace engine {

// A list of any length that has only as many rows as can be seen, and fills them anew while it
// scrolls. It stands beside a scroll view whose content has no layout of its own. All rows are as
// high as the template; a single column is as wide as the list.
class RecyclingList : public Component {
 public:
  Ref<SceneObject> rowTemplate;
  int columns = 1;  // 0: as many as fit
  Vec2 spacing;
  // The row shows the item with this index from now on.
  Event<SceneObject&, int> onFill;
  // The row is going to show another item, or none.
  Event<SceneObject&, int> onRecycle;

  int count() const { return count_; }
  void reload(int count);  // all items may be others
  void inserted(int index, int count = 1);
  void removed(int index, int count = 1);

  Ref<SceneObject> rowAt(int index) const;     // none: it cannot be seen
  int indexOf(const SceneObject& part) const;  // of the row that holds it; -1: none
  std::vector<Ref<SceneObject>> rows() const;  // all that there are, the first item's first

  void show(int index);  // scrolls just far enough
  void scrollBy(float distance);
  // Scrolls in so many real seconds until the row's upper edge lies at this share of the view,
  // counted from above.
  void glideTo(int index, float seconds = 0.3f, float share = 0.5f);

  Ref<ScrollView> view() const;
  // From the upper left corner of the content, y down.
  Rect placeOf(int index) const;

  void created() override;
  void resized() override;

 private:
  struct Row {
    int index;
    Ref<SceneObject> object;
  };
  Vec2 step() const;  // from one row to the next
  int columnsNow() const;
  float scrolled() const;  // how far, in units from the top
  void scrollTo(float distance);
  void showVisible(Vec2);
  void refresh();
  std::vector<int> wanted() const;
  void place(const Row& row) const;
  void fill(Row& row);
  void retire(Row& row);
  Routine glide(float goal, float seconds);

  int count_ = 0;
  std::vector<Row> rows_;  // by index
  std::vector<Ref<SceneObject>> spare_;
  RoutineHandle gliding_;
};

}  // namespace engine
