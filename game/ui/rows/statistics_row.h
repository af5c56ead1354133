#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/heroes/statistics.h"

// A line of the hero's statistics: total and current value. A click shows or hides its sub-lines.
class CharacterStatisticLine : public engine::Component {
 public:
  using StatisticTypesChilds = CharacterStatisticDatabase::StatisticTypesChilds;

  engine::Ref<engine::Label> text_title, text_value_all, text_value_current;
  engine::Ref<engine::SceneObject> childsRoot;  // empty: this is a sub-line
  engine::Ref<engine::SceneObject> childTemplate;
  engine::Ref<engine::Image> expandMarker;  // grey: no sub-lines

  CharacterStatisticLine* Initialize(const std::string& title, int valueAll, bool allCharacters);
  CharacterStatisticLine* SetCurrent(int valueCurrent);  // -1: no current value
  CharacterStatisticLine* SetCurrent(const std::string& valueCurrent);
  CharacterStatisticLine* AddPostfix(const std::string& value);
  CharacterStatisticLine* SetChildData(const std::vector<StatisticTypesChilds>& childsData);
  bool IsExpanded() const;
  void ToggleExpanded();

  // Links all visible lines for the arrow keys, which can leave the list at both ends.
  static void RebuildNavigationForRoot(const engine::Ref<engine::SceneObject>& statsRoot);

  void created() override;

 private:
  static bool HasExpandedLines(const engine::SceneObject& statsRoot);
  void CollectSelectables(std::vector<engine::Ref<engine::Control>>& flat) const;
  void expand();
  void addPart(StatisticTypesChilds part);
  void ClearChildLines();
  void fitHeight(int parts);
  engine::Routine ScheduleNavigationRebuild(engine::Ref<engine::SceneObject> statsRoot);

  std::vector<StatisticTypesChilds> childsData_;
  bool hasChilds_ = false, allCharacters_ = false;
  engine::RoutineHandle rebuildNavigationRoutine_;
};
