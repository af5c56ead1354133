#pragma once

#include "game/dungeon/objects/guaranteed_loot.h"
#include "game/editor/forms/list_panel.h"

// The column headers of a spawn list.
class InEditor_UI_SpawnCreaturesColumnHeaders : public engine::Component {
 public:
  using Columns = QD_ContainerLootTableColumnVisibility;
  using Cell = engine::Ref<engine::RectTransform>;

  // If empty, the child with this name is used
  Cell _previewColumnRect;  // Txt_Preview
  Cell _titleColumnRect;    // Txt_Title
  Cell _weightColumnRect;   // Txt_Weight
  Cell _countColumnRect;    // Txt_Count

  void created() override { TryAutoBind(); }
  virtual void TryAutoBind();
  virtual void ApplyColumnLabels(const char* title);
  virtual void Apply(const Columns& columns, float referenceRowWidth);
  void SetVisible(bool visible);

 protected:
  void bind(Cell& cell, const char* name) const;
  static void write(const Cell& cell, const char* text);
};

// The list of spawned things in a window.
class InEditor_UI_SpawnCreaturesPanel : public EditorListPanel {
 public:
  using Columns = QD_ContainerLootTableColumnVisibility;

  engine::Ref<engine::ScrollView> _listScrollRect;  // empty: the one around the rows
  engine::Ref<InEditor_UI_SpawnCreaturesColumnHeaders> _columnHeaders;

  const auto& ColumnHeaders() const { return _columnHeaders; }

  void enabled() override { ApplyListScrollPassThroughImmediately(); }
  void RefreshColumnHeaders(const Columns& columns, float referenceRowWidth, bool visible,
                            const char* title = "Creature");
  // Waits until the rows have their sizes. The list only handles the mouse if it needs to scroll.
  void RefreshListScrollRaycastTarget(bool forcePassThrough);
  void ApplyListScrollPassThroughImmediately();

 private:
  engine::Ref<engine::ScrollView> scrollView();
  engine::Routine refreshAfterLayout();

  engine::RoutineHandle _listScrollRaycastRefreshRoutine;
};

// The list of spawned creatures' behaviours in a window.
class InEditor_UI_SpawnBehaviorsPanel : public EditorListPanel {};
