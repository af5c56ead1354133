#pragma once

#include <algorithm>
#include <vector>

#include "engine/scene/scene_object.h"
#include "game/scenario/model/forward.h"

// What the lists of the editor's windows do alike.
namespace shown_rows {

// As many rows as asked for. Those that stand there stay: a press on one goes on, though the number
// that was typed before it has just renewed the list.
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
    if (!row) break;  // the template is none, or its scene ends
    rows.push_back(row);
  }
  return rows;
}

// Where a record is now: lists are reordered and undone while a window stands open. One that the
// list does not know is that at the place where the window was opened. -1: neither is there.
template <class Record>
int placeOf(const QD_List<Record>& list, const std::shared_ptr<Record>& record, int openedAt) {
  const auto found = std::ranges::find(list, record);
  if (record && found != list.end()) return int(found - list.begin());
  return openedAt >= 0 && openedAt < int(list.size()) ? openedAt : -1;
}

}  // namespace shown_rows
