/*
 * Runs a foldable list of statistics, in which a line spawns its sub-lines from a template and
 * changes its own height to fit them. Sub-lines are the same component, filled through the same
 * chained setters. Whether a line is open isn't stored but read from the children under
 * childsRoot. After a click the arrow-key links are rebuilt for the whole list, at once when
 * opening and a frame later when closing. Title, values and sub-line data must be set before a
 * line is unfolded, as the sub-lines are derived from them.
 */
#include "game/ui/rows/statistics_row.h"

#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/foundation/sfx.h"
#include "game/ui/hud/counters.h"

COMPONENT(CharacterStatisticLine, text_title, text_value_all, text_value_current, childsRoot,
          childTemplate, expandMarker, ToggleExpanded)

using engine::Control;
using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using Line = CharacterStatisticLine;
using Statistics = CharacterStatisticDatabase;
using Parts = Statistics::StatisticTypesChilds;

namespace {

constexpr float lineHeight = 61, partHeight = 47;

}  // namespace

void Line::created() {
  // Sub-lines have no childsRoot, so they don't react to clicks even if they carry a button.
  if (const auto button = get<engine::Button>(); button && childsRoot)
    button->onClick.add(this, &Line::ToggleExpanded);
}

// --- Filling ---

Line* Line::Initialize(const std::string& title, int valueAll, bool allCharacters) {
  text_title->text(title + ":");
  text_value_all->text(moneyText(valueAll));
  allCharacters_ = allCharacters;
  return this;
}

Line* Line::SetCurrent(int valueCurrent) {
  const bool isBlank = valueCurrent == -1;
  text_value_current->text(isBlank ? "" : moneyText(valueCurrent));
  // Without a current value the title takes over the free room and grows from 185 to 285.
  text_title->get<engine::RectTransform>()->realWidth(isBlank ? 285 : 185);
  return this;
}

Line* Line::SetCurrent(const std::string& valueCurrent) {
  text_value_current->text(valueCurrent);
  return this;
}

Line* Line::AddPostfix(const std::string& value) {
  // Appends to the text on display, so it has to follow Initialize, which overwrites that text.
  // Calling it twice adds the postfix twice.
  text_value_all->text(text_value_all->text() + value);
  return this;
}

Line* Line::SetChildData(const std::vector<StatisticTypesChilds>& childsData) {
  childsData_ = childsData;
  // One part above 0 is enough to make the line unfoldable. An empty list gives false, which greys
  // the marker and makes ToggleExpanded return early.
  hasChilds_ = std::ranges::any_of(childsData,
                                   [](Parts part) { return Statistics::GetValue_Main(part) > 0; });
  expandMarker->colour =
      hasChilds_ ? engine::Colour{1, 1, 1, 1} : engine::Colour{0.5f, 0.5f, 0.5f, 1};
  return this;
}

// --- Unfolding ---

bool Line::IsExpanded() const { return childsRoot && childsRoot->childCount() > 0; }

void Line::ToggleExpanded() {
  if (!childsRoot || !hasChilds_) return;
  if (ItemsShopManager::Instance && SFXController::Instance)
    SFXController::Instance->PlaySFX(ItemsShopManager::Instance->sfx_changeTabMain, 1);
  const Ref<SceneObject> list = object().parent();
  const auto fit = list->get<engine::FitContent>();
  // The list's fitting is paused while sub-lines come and go and the height changes. Don't return
  // between this and the matching call below, or the list would stay unfitted.
  if (fit) fit->setEnabled(false);
  // Read before the change, because IsExpanded counts children and expand() adds them.
  const bool wasExpanded = IsExpanded();
  wasExpanded ? ClearChildLines() : expand();
  if (fit) fit->setEnabled(true);
  // New sub-lines exist as soon as they are spawned, so opening can link them right away. Closing
  // has to wait, and a rebuild still pending from an earlier click on this line is stopped first,
  // so that two don't run.
  if (!wasExpanded) return RebuildNavigationForRoot(list);
  stop(rebuildNavigationRoutine_);
  rebuildNavigationRoutine_ = start(ScheduleNavigationRebuild(list));
}

void Line::expand() {
  for (const Parts part : childsData_) addPart(part);
  // Counts the sub-lines really spawned and not childsData_, since addPart skips parts without a
  // value.
  fitHeight(childsRoot->childCount());
}

// The two columns depend on the mode. For all characters they hold the total of all heroes and the
// main value, such as 500 and 120; otherwise the main value and that of the current raid. A part
// whose first column is 0 or less gets no line.
void Line::addPart(StatisticTypesChilds part) {
  const int his = Statistics::GetValue_Main(part);
  const int value = allCharacters_ ? Statistics::GetValue_AllHeroes(part) : his;
  if (value <= 0) return;
  // If this line shows no current value, -1 is handed down so that its sub-lines stay blank there
  // too.
  const int current = allCharacters_ ? his
                      : engine::texts::isBlank(text_value_current->text())
                          ? -1
                          : Statistics::GetValue_CurrentRaid(part);
  engine::spawn(childTemplate, childsRoot)
      ->get<Line>()
      ->Initialize(
          "- " + engine::texts::translate("Characters/Statistics/" + engine::enumName(part)), value,
          allCharacters_)
      ->SetCurrent(current);
}

void Line::ClearChildLines() {
  engine::destroyChildren(*childsRoot);
  fitHeight(0);
}

void Line::fitHeight(int parts) {
  // Three sub-lines give 61 + 3 * 47 = 202, and none gives back the plain 61.
  get<engine::RectTransform>()->realHeight(lineHeight + partHeight * float(parts));
}

// --- Navigation ---

// Waits until hidden sub-lines have been destroyed.
engine::Routine Line::ScheduleNavigationRebuild(Ref<SceneObject> statsRoot) {
  co_await engine::nextFrame();
  RebuildNavigationForRoot(statsRoot);
  // Comes after the rebuild, which may itself move the selection to the first line. The player
  // thus ends up on the line just closed.
  engine::selection::set(&object());
}

bool Line::HasExpandedLines(const SceneObject& statsRoot) {
  return std::ranges::any_of(statsRoot.children(), [](const SceneObject* child) {
    const auto line = child->get<Line>();
    return line && line->IsExpanded();
  });
}

void Line::CollectSelectables(std::vector<Ref<Control>>& flat) const {
  // The order of the vector is the order of the arrow keys: a line first, then its open sub-lines
  // from top to bottom.
  if (const auto own = get<Control>()) flat.push_back(own);
  if (!IsExpanded()) return;
  for (const SceneObject* part : childsRoot->children())
    if (const auto control = part->get<Control>()) flat.push_back(control);
}

namespace {

void SetAutomaticNavigation(Control& control) {
  control.navigation = Control::Navigation::Automatic;
  // Links of an earlier rebuild are dropped too, since they may point to sub-lines that are gone.
  control.up = control.down = control.left = control.right = nullptr;
}

// Returns empty if there is nothing beside the list.
Ref<Control> FindAutomaticNeighborOutsideList(const Ref<Control>& from, Int2 direction,
                                              const std::vector<Ref<Control>>& listMembers) {
  // A hit inside the list is rejected, because used as a way out it would make the arrow keys jump
  // between lines.
  const Ref<Control> found = from->neighbour(direction);
  return std::ranges::count(listMembers, found) > 0 ? nullptr : found;
}

}  // namespace

void Line::RebuildNavigationForRoot(const Ref<SceneObject>& statsRoot) {
  if (!statsRoot) return;
  // With no line open, automatic navigation is enough, and the explicit links of an earlier
  // rebuild are undone.
  if (!HasExpandedLines(*statsRoot)) {
    for (const auto& control : statsRoot->getAllInChildren<Control>())
      SetAutomaticNavigation(*control);
    return;
  }
  std::vector<Ref<Control>> flat;
  for (const SceneObject* child : statsRoot->children())
    if (const auto line = child->get<Line>()) line->CollectSelectables(flat);
  if (flat.empty()) return;
  // Must come before the search for outside neighbours, so that it starts from automatic
  // navigation and not from old links.
  for (const auto& control : flat) SetAutomaticNavigation(*control);
  const auto outside = [&](const Ref<Control>& from, Int2 direction) {
    return FindAutomaticNeighborOutsideList(from, direction, flat);
  };
  // Up is searched from the first line and down from the last. Left and right are searched from
  // the first line and then shared by the whole list.
  const Ref<Control> above = outside(flat.front(), {0, 1}), below = outside(flat.back(), {0, -1}),
                     left = outside(flat.front(), {-1, 0}), right = outside(flat.front(), {1, 0});
  for (std::size_t i = 0; i < flat.size(); ++i) {
    Control& control = *flat[i];
    control.navigation = Control::Navigation::Explicit;
    // For a line A with sub-lines a1 and a2, followed by B, the order is A, a1, a2, B: a1 leads up
    // to A and down to a2, while A leads up and B down out of the list, or nowhere if nothing is
    // there.
    control.up = i == 0 ? above : flat[i - 1];
    control.down = i + 1 == flat.size() ? below : flat[i + 1];
    control.left = left;
    control.right = right;
  }
  const auto selected = engine::selection::get();
  // A selection within the list is kept. Anything else, including a control outside the list,
  // gives way to the first line.
  if (!selected || !std::ranges::count(flat, selected->get<Control>()))
    engine::selection::set(&flat.front()->object());
}
