#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/dungeon/objects/guaranteed_loot.h"

// The names above the columns of a spawn list.
class InEditor_UI_SpawnCreaturesColumnHeaders : public engine::Component {
 public:
  using Columns = QD_ContainerLootTableColumnVisibility;
  using Cell = engine::Ref<engine::RectTransform>;

  // None: the child of that name
  Cell _previewColumnRect;  // Txt_Preview
  Cell _titleColumnRect;    // Txt_Title
  Cell _weightColumnRect;   // Txt_Weight
  Cell _countColumnRect;    // Txt_Count

  void created() override { TryAutoBind(); }
  virtual void TryAutoBind();
  virtual void ApplyColumnLabels();
  virtual void Apply(const Columns& columns, float referenceRowWidth);
  void SetVisible(bool visible);

 protected:
  void bind(Cell& cell, const char* name) const;
  static void write(const Cell& cell, const char* text);
};

// Where a window lists what is spawned.
class InEditor_UI_SpawnCreaturesPanel : public engine::Component {
 public:
  using Columns = QD_ContainerLootTableColumnVisibility;

  engine::Ref<engine::SceneObject> _listRoot;       // of the rows
  engine::Ref<engine::ScrollView> _listScrollRect;  // none: that around the rows
  engine::Ref<engine::SceneObject> _rowPrefab;
  engine::Ref<engine::Button> _btnAdd, _btnCopy, _btnPaste;
  engine::Ref<engine::Label> _txtHint;
  engine::Ref<InEditor_UI_SpawnCreaturesColumnHeaders> _columnHeaders;

  const auto& ListRoot() const { return _listRoot; }
  const auto& ColumnHeaders() const { return _columnHeaders; }
  const auto& RowPrefab() const { return _rowPrefab; }
  const auto& AddButton() const { return _btnAdd; }
  const auto& CopyButton() const { return _btnCopy; }
  const auto& PasteButton() const { return _btnPaste; }
  const auto& HintLabel() const { return _txtHint; }

  void enabled() override { ApplyListScrollPassThroughImmediately(); }
  void RefreshColumnHeaders(const Columns& columns, float referenceRowWidth, bool visible);
  // Once the rows are laid out, the list takes the wheel and drags if it has to scroll.
  void RefreshListScrollRaycastTarget(bool forcePassThrough);
  void ApplyListScrollPassThroughImmediately();

 private:
  engine::Ref<engine::ScrollView> scrollView();
  engine::Routine refreshAfterLayout();

  engine::RoutineHandle _listScrollRaycastRefreshRoutine;
};

// Where a window lists what spawned creatures are told to do.
class InEditor_UI_SpawnBehaviorsPanel : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> _listRoot;
  engine::Ref<engine::SceneObject> _rowPrefab;
  engine::Ref<engine::Button> _btnAdd, _btnCopy, _btnPaste;
  engine::Ref<engine::Label> _txtHint;

  const auto& ListRoot() const { return _listRoot; }
  const auto& RowPrefab() const { return _rowPrefab; }
  const auto& AddButton() const { return _btnAdd; }
  const auto& CopyButton() const { return _btnCopy; }
  const auto& PasteButton() const { return _btnPaste; }
  const auto& HintLabel() const { return _txtHint; }
};
