#include "game/editor/spawns/spawn_panel.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text/label.h"
#include "game/editor/actions/list_hierarchy.h"
#include "game/editor/properties/list_columns.h"
#include "game/foundation/players_language.h"

using Headers = InEditor_UI_SpawnCreaturesColumnHeaders;
using Panel = InEditor_UI_SpawnCreaturesPanel;
using Hierarchy = QD_ScenarioUiSpawnHierarchy;

COMPONENT(InEditor_UI_SpawnCreaturesColumnHeaders, _previewColumnRect, _titleColumnRect,
          _weightColumnRect, _countColumnRect)
COMPONENT(InEditor_UI_SpawnCreaturesPanel, _listScrollRect, _columnHeaders)
COMPONENT(InEditor_UI_SpawnBehaviorsPanel)

void Headers::bind(Cell& cell, const char* name) const {
  const auto child = cell ? nullptr : object().child(name);
  if (child) cell = child->get<engine::RectTransform>();
}

void Headers::write(const Cell& cell, const char* text) {
  const auto label =
      cell ? cell->object().getInChildren<engine::Label>(engine::SceneObject::Inactive::Include)
           : nullptr;
  if (label) label->text(inPlayersLanguage(text));
}

void Headers::TryAutoBind() {
  bind(_previewColumnRect, "Txt_Preview");
  bind(_titleColumnRect, "Txt_Title");
  bind(_weightColumnRect, "Txt_Weight");
  bind(_countColumnRect, "Txt_Count");
}

void Headers::ApplyColumnLabels(const char* title) {
  write(_previewColumnRect, "Preview");
  write(_titleColumnRect, title);
  write(_weightColumnRect, "Weight");
  write(_countColumnRect, "Count");
}

void Headers::Apply(const Columns& columns, float referenceRowWidth) {
  QD_ContainerLootTableLayout::ApplyHeader(get<engine::RectTransform>(), _previewColumnRect,
                                           _titleColumnRect, {}, _weightColumnRect,
                                           _countColumnRect, columns, referenceRowWidth);
}
void Headers::SetVisible(bool visible) { object().setActive(visible); }

void Panel::RefreshColumnHeaders(const Columns& columns, float referenceRowWidth, bool visible,
                                 const char* title) {
  if (!_columnHeaders) return;
  _columnHeaders->TryAutoBind();  // lists can be filled before the window is shown
  _columnHeaders->ApplyColumnLabels(title);
  _columnHeaders->SetVisible(visible);
  if (visible) _columnHeaders->Apply(columns, referenceRowWidth);
}

void Panel::RefreshListScrollRaycastTarget(bool forcePassThrough) {
  stop(_listScrollRaycastRefreshRoutine);
  if (forcePassThrough || !scrollView() || !isActiveAndEnabled())
    return ApplyListScrollPassThroughImmediately();
  _listScrollRaycastRefreshRoutine = start(refreshAfterLayout());
}

void Panel::ApplyListScrollPassThroughImmediately() {
  Hierarchy::ApplyScrollViewRaycastForOverflow(scrollView(), true);
}

engine::Ref<engine::ScrollView> Panel::scrollView() {
  return _listScrollRect = Hierarchy::ResolveListScrollRect(_listRoot, _listScrollRect);
}

engine::Routine Panel::refreshAfterLayout() {
  co_await engine::frameEnd();
  Hierarchy::ApplyScrollViewRaycastForOverflow(_listScrollRect, false);
}
