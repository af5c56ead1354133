#pragma once

#include "engine/core/component.h"
#include "game/dungeon/objects/guaranteed_loot.h"

// Places the columns of value fields at the right of a table's rows and of its header, so that they
// stand below each other. From the right: count, weight, quality. A part that is none is passed
// over.
struct QD_ContainerLootTableLayout {
  using Columns = QD_ContainerLootTableColumnVisibility;
  using Part = engine::Ref<engine::RectTransform>;

  static constexpr float RightPadding = 5, ColumnGap = 9;
  static constexpr float CountColumnWidth = 50, WeightColumnWidth = 50, QualityColumnWidth = 135;
  static constexpr float LeftControlsWidth = 119, IconColumnLeft = 55;
  static constexpr float OpenButtonVerticalInset = 7;

  // A row keeps the room of a column that the table has and the row lacks.
  static void ApplyRow(const Part& rowRect, const Part& openButtonRect,
                       const Part& qualityColumnRect, const Part& weightColumnRect,
                       const Part& countColumnRect, const Columns& columns, bool rowShowsWeight,
                       bool rowShowsCount, bool rowShowsQuality);
  // The width of a row counts if it is larger than that of the header.
  static void ApplyHeader(const Part& headersRoot, const Part& previewColumnRect,
                          const Part& titleColumnRect, const Part& qualityColumnRect,
                          const Part& weightColumnRect, const Part& countColumnRect,
                          const Columns& columns, float referenceRowWidth);
  // It takes the room of a weight column that is not there.
  static constexpr float GetQualityColumnWidth(bool showWeightColumn) {
    return QualityColumnWidth + (showWeightColumn ? 0 : WeightColumnWidth + ColumnGap);
  }
};
