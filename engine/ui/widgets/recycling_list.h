#pragma once

#include <vector>

#include "engine/core/component.h"

namespace engine {

// A list of any length that only has as many rows as are visible. While scrolling, it fills them
// with other items. It is on the same object as a scroll view whose content has no layout. All rows
// are as high as the template; a single column is as wide as the list.
class RecyclingList : public Component {
 public:
  Ref<SceneObject> rowTemplate;
  int columns = 1;  // 0: as many as fit
  Vec2 spacing;
  // The row now shows the item with this index.
  Event<SceneObject&, int> onFill;
  // The row will no longer show its item.
  Event<SceneObject&, int> onRecycle;

  int count() const { return count_; }
  void reload(int count);  // after any change to the items
  void insertRows(int index, int count = 1);
  void removeRows(int index, int count = 1);

  Ref<SceneObject> rowAt(int index) const;     // empty: not visible
  int indexOf(const SceneObject& part) const;  // of the row that contains it, or -1
  std::vector<Ref<SceneObject>> rows() const;  // all existing rows, sorted by index

  void show(int index);  // scrolls as little as necessary
  void scrollBy(float distance);
  // Scrolls until the top of the row is at this share of the view's height. Takes this long in real
  // time.
  void glideTo(int index, float seconds = 0.3f, float share = 0.5f);

  Ref<ScrollView> view() const;
  // Relative to the upper left corner of the content, y down.
  Rect placeOf(int index) const;

  void created() override;
  void resized() override;

 private:
  struct Row {
    int index;
    Ref<SceneObject> object;
  };
  Vec2 step() const;  // distance between rows
  int columnCount() const;
  float scrolled() const;  // distance from the top, in units
  void scrollTo(float distance);
  void showVisible(Vec2);
  void refresh();
  std::vector<int> wanted() const;
  void place(const Row& row) const;
  void fill(Row& row);
  void recycle(Row& row);
  Routine glide(float goal, float seconds);

  int count_ = 0;
  std::vector<Row> rows_;  // by index
  std::vector<Ref<SceneObject>> spare_;
  RoutineHandle gliding_;
};

}  // namespace engine
