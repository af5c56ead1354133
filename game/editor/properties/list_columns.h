#pragma once

#include "engine/core/component.h"
#include "game/dungeon/objects/guaranteed_loot.h"

// Aligns the columns of a table's rows and header. They are at the right, starting with count, then
// weight and quality. Empty references are skipped.
struct QD_ContainerLootTableLayout {
  using Columns = QD_ContainerLootTableColumnVisibility;
  using Part = engine::Ref<engine::RectTransform>;

  static constexpr float RightPadding = 5, ColumnGap = 9;
  static constexpr float CountColumnWidth = 50, WeightColumnWidth = 50, QualityColumnWidth = 135;
  static constexpr float LeftControlsWidth = 119, IconColumnLeft = 55;
  static constexpr float OpenButtonVerticalInset = 7;

  // The row leaves a gap for columns that the table has but the row does not.
  static void ApplyRow(const Part& rowRect, const Part& openButtonRect,
                       const Part& qualityColumnRect, const Part& weightColumnRect,
                       const Part& countColumnRect, const Columns& columns, bool rowShowsWeight,
                       bool rowShowsCount, bool rowShowsQuality);
  // Uses `referenceRowWidth` if it is larger than the header's width.
  static void ApplyHeader(const Part& headersRoot, const Part& previewColumnRect,
                          const Part& titleColumnRect, const Part& qualityColumnRect,
                          const Part& weightColumnRect, const Part& countColumnRect,
                          const Columns& columns, float referenceRowWidth);
  // Wider if there is no weight column.
  static constexpr float GetQualityColumnWidth(bool showWeightColumn) {
    return QualityColumnWidth + (showWeightColumn ? 0 : WeightColumnWidth + ColumnGap);
  }
};
