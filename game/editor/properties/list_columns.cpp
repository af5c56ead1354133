#include "game/editor/properties/list_columns.h"

#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"

using Layout = QD_ContainerLootTableLayout;
using Part = Layout::Part;

namespace {

// Whether to change height and vertical position too, as for rows but not for headers.
enum class Vertical { Middle, AsItIs };

void placeAcross(const Part& part, float anchor, float pivot, float x, float width,
                 Vertical vertical) {
  part->anchorMin.x = part->anchorMax.x = anchor;
  part->pivot.x = pivot;
  part->anchored.x = x;
  part->size.x = width;
  if (vertical == Vertical::Middle) part->anchorMin.y = part->anchorMax.y = part->pivot.y = 0.5f;
}

void placeAtRight(const Part& part, float offset, float width, Vertical vertical) {
  placeAcross(part, 1, 1, -offset, width, vertical);
}

void placeAtRightCentred(const Part& part, float offset, float width, Vertical vertical) {
  placeAcross(part, 1, 0.5f, -(width / 2 + offset), width, vertical);
}

void placeLeftSpan(const Part& part, float left, float right) {
  placeAcross(part, 0, 0, left, std::max(0.f, right - left), Vertical::AsItIs);
}

// Returns whether there is anything to position.
bool show(const Part& part, bool active) {
  if (part) part->object().setActive(active);
  return part && active;
}

}  // namespace

void Layout::ApplyRow(const Part& rowRect, const Part& openButtonRect,
                      const Part& qualityColumnRect, const Part& weightColumnRect,
                      const Part& countColumnRect, const Columns& columns, bool rowShowsWeight,
                      bool rowShowsCount, bool rowShowsQuality) {
  if (!rowRect) return;
  float offset = RightPadding;
  if (show(countColumnRect, columns.ShowCountColumn && rowShowsCount))
    placeAtRight(countColumnRect, offset, CountColumnWidth, Vertical::Middle);
  if (columns.ShowCountColumn) offset += CountColumnWidth + ColumnGap;

  if (show(weightColumnRect, columns.ShowWeightColumn && rowShowsWeight))
    placeAtRight(weightColumnRect, offset, WeightColumnWidth, Vertical::Middle);
  if (columns.ShowWeightColumn) offset += WeightColumnWidth + ColumnGap;

  const float qualityWidth = GetQualityColumnWidth(columns.ShowWeightColumn);
  if (show(qualityColumnRect, columns.ShowQualityColumn && rowShowsQuality))
    placeAtRightCentred(qualityColumnRect, offset, qualityWidth, Vertical::Middle);
  if (columns.ShowQualityColumn) offset += qualityWidth + ColumnGap;

  if (openButtonRect)
    openButtonRect->stretch(LeftControlsWidth, OpenButtonVerticalInset,
                            offset > RightPadding ? offset + ColumnGap / 2 : RightPadding,
                            OpenButtonVerticalInset);
}

void Layout::ApplyHeader(const Part& headersRoot, const Part& previewColumnRect,
                         const Part& titleColumnRect, const Part& qualityColumnRect,
                         const Part& weightColumnRect, const Part& countColumnRect,
                         const Columns& columns, float referenceRowWidth) {
  if (!headersRoot) return;
  const float width = std::max(referenceRowWidth, headersRoot->realSize().x);
  float offset = RightPadding;
  if (show(countColumnRect, columns.ShowCountColumn)) {
    placeAtRight(countColumnRect, offset, CountColumnWidth, Vertical::AsItIs);
    offset += CountColumnWidth + ColumnGap;
  }
  if (show(weightColumnRect, columns.ShowWeightColumn)) {
    placeAtRight(weightColumnRect, offset, WeightColumnWidth, Vertical::AsItIs);
    offset += WeightColumnWidth + ColumnGap;
  }
  if (show(qualityColumnRect, columns.ShowQualityColumn)) {
    const float qualityWidth = GetQualityColumnWidth(columns.ShowWeightColumn);
    placeAtRightCentred(qualityColumnRect, offset, qualityWidth, Vertical::AsItIs);
    offset += qualityWidth + ColumnGap;
  }
  if (show(titleColumnRect, width - offset > LeftControlsWidth))
    placeLeftSpan(titleColumnRect, LeftControlsWidth, width - offset);
  if (show(previewColumnRect, true))
    placeLeftSpan(previewColumnRect, IconColumnLeft, LeftControlsWidth);
}
