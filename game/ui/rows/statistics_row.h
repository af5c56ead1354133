#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/heroes/statistics.h"

// A line of the hero's statistics: since the beginning, and now. A press unfolds its parts.
class CharacterStatisticLine : public engine::Component {
 public:
  using StatisticTypesChilds = CharacterStatisticDatabase::StatisticTypesChilds;

  engine::Ref<engine::Label> text_title, text_value_all, text_value_current;
  engine::Ref<engine::SceneObject> childsRoot;  // none: it is a part itself
  engine::Ref<engine::SceneObject> childTemplate;
  engine::Ref<engine::Image> expandMarker;  // grey: there is nothing to unfold

  CharacterStatisticLine* Initialize(const std::string& title, int valueAll, bool allCharacters);
  CharacterStatisticLine* SetCurrent(int valueCurrent);  // -1: there is none
  CharacterStatisticLine* SetCurrent(const std::string& valueCurrent);
  CharacterStatisticLine* AddPostfix(const std::string& value);
  CharacterStatisticLine* SetChildData(const std::vector<StatisticTypesChilds>& childsData);
  bool IsExpanded() const;
  void ToggleExpanded();

  // Arrows lead from line to line, also through the parts of unfolded ones, and out at the ends.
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
