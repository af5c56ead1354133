#pragma once

#include <algorithm>
#include <vector>

#include "engine/scene/scene_object.h"
#include "game/scenario/model/forward.h"

// Shared by the lists of editor windows.
namespace shown_rows {

// Returns this number of rows. Existing rows are kept, because typing a number can refresh the list
// while the author is already clicking on another row.
template <class Row>
std::vector<engine::Ref<Row>> make(const engine::Ref<engine::SceneObject>& parent,
                                   const engine::Ref<engine::SceneObject>& model,
                                   std::size_t count) {
  std::vector<engine::Ref<Row>> rows;
  for (const auto& child : std::vector(parent->children().begin(), parent->children().end()))
    if (const auto row = child->get<Row>()) rows.push_back(row);
  for (; rows.size() > count; rows.pop_back()) engine::destroy(&rows.back()->object());
  while (rows.size() < count) {
    const auto made = engine::spawn(model, parent);
    const auto row = made ? made->template get<Row>() : engine::Ref<Row>();
    if (!row) break;  // no template, or the scene is being unloaded
    rows.push_back(row);
  }
  return rows;
}

// Returns the current index of a record, because lists can be changed while a window is open. If
// the record is not in the list, returns the index at which the window was opened, or -1 if that
// does not exist either.
template <class Record>
int placeOf(const QD_List<Record>& list, const std::shared_ptr<Record>& record, int openedAt) {
  const auto found = std::ranges::find(list, record);
  if (record && found != list.end()) return int(found - list.begin());
  return openedAt >= 0 && openedAt < int(list.size()) ? openedAt : -1;
}

}  // namespace shown_rows
