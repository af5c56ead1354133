/*
 * Queues notices about items and shows them one after another. Enqueue stores a notice, and
 * TryShowNext passes the front one to the registered view, whose Show fills the window, pauses the
 * game if needed and starts the opening animation. Close plays the closing animation, and
 * finishClosing reports back through OnPopupClosed, which starts the next notice. The queue, the
 * registered view and isShowing are shared by the whole program, so waiting notices outlast a view
 * that goes away.
 */
#include "game/ui/popups/item_notices.h"

#include <deque>

#include "engine/animation/tween.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/storage/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/persistence/backend_login.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/rows/item_short_data_ui.h"

COMPONENT(ItemsMessagePopupView, popupVisualsRoot, popupPanel, panelCanvasGroup,
          backdropCanvasGroup, titleText, descriptionText, negativeTitleColor, negativeConfirmColor,
          positiveTitleColor, positiveConfirmColor, particlesBg_items, itemsScroll, itemsRoot,
          itemRowTemplate, confirmButton, basePanelSize, showDuration, hideDuration, showScaleFrom,
          autoRegisterWithService, sfxOnOpen, sfxOnClose, OnConfirmButton)

using engine::Ref;
namespace tween = engine::tween;

// --- The queue ---

namespace {

std::deque<ItemsMessagePopupData> pending;
Ref<ItemsMessagePopupView> registeredView;
bool isShowing = false;

}  // namespace

void ItemsMessagePopupService::Enqueue(const ItemsMessagePopupData& data) {
  // A notice without entries is dropped altogether, so its onClosed is never called either.
  if (data.entries.empty()) return;
  pending.push_back(data);
  TryShowNext();
}

void ItemsMessagePopupService::RegisterView(Ref<ItemsMessagePopupView> view) {
  registeredView = view;
  // A new view that shows nothing can't finish an earlier notice. If the flag stayed set, it would
  // claim a notice that no view will close.
  if (!view || !view->IsActive()) isShowing = false;
  TryShowNext();
}

void ItemsMessagePopupService::UnregisterView(Ref<ItemsMessagePopupView> view) {
  // Another view may have registered in the meantime and must then stay.
  if (registeredView == view) registeredView = nullptr;
}

int ItemsMessagePopupService::PendingCount() { return int(pending.size()); }
bool ItemsMessagePopupService::IsShowing() { return isShowing; }

void ItemsMessagePopupService::TryShowNext() {
  // Waits only if the flag is set and an active view backs it. If the view has gone, the flag is
  // out of date and is reset below.
  if (pending.empty() || (isShowing && registeredView && registeredView->IsActive())) return;
  isShowing = false;
  if (!registeredView && BackendLogin::Instance) BackendLogin::Instance->EnsureItemsMessagePopup();
  if (!registeredView || isShowing) return;  // registering the view may have shown the next notice
  registeredView->object().setActive(true);
  // Taken out of the queue before it is shown, so that the next call finds the following notice at
  // the front.
  const ItemsMessagePopupData next = std::move(pending.front());
  pending.pop_front();
  isShowing = true;
  registeredView->Show(next, OnPopupClosed);
}

void ItemsMessagePopupService::OnPopupClosed() {
  isShowing = false;
  TryShowNext();
}

// --- The view ---

namespace {

std::string translatedOr(const std::string& term, const char* otherwise) {
  // There are three outcomes: an empty term gives the fallback, a known term its translation, and
  // an unknown one is shown as it is.
  return term.empty() ? otherwise : engine::texts::tryTranslate(term).value_or(term);
}

engine::Label& captionOf(const ItemsMessagePopupView& view) {
  return *view.confirmButton->object().getInChildren<engine::Label>(
      engine::SceneObject::Inactive::Include);
}

void setUsable(const Ref<engine::CanvasGroup>& group, bool usable) {
  group->blocksPointer = group->interactable = usable;
}

}  // namespace

void ItemsMessagePopupView::created() {
  HideInstant();
  confirmButton->onClick.add(this, &ItemsMessagePopupView::OnConfirmButton);
  // The colours that the labels start with become the negative style, replacing whatever these two
  // fields held. This has to happen before applyStyle first recolours the labels.
  negativeTitleColor = titleText->colour;
  negativeConfirmColor = captionOf(*this).colour;
}

void ItemsMessagePopupView::enabled() {
  if (autoRegisterWithService) ItemsMessagePopupService::RegisterView(this);
}

void ItemsMessagePopupView::disabled() {
  if (autoRegisterWithService) ItemsMessagePopupService::UnregisterView(this);
}

void ItemsMessagePopupView::Show(const ItemsMessagePopupData& data,
                                 std::function<void()> onFullyClosed) {
  // An animation that is still running would otherwise work against the opening one on the same
  // groups and panel.
  stopMotion();
  isVisible_ = true;
  isClosing_ = false;
  currentData_ = data;
  serviceOnClosed_ = std::move(onFullyClosed);
  popupVisualsRoot->setActive(true);
  titleText->text(translatedOr(data.titleLocKey, "NOTICE"));
  // A text given directly wins over the term, unless it is blank.
  descriptionText->text(engine::texts::isBlank(data.descriptionOverride)
                            ? translatedOr(data.descriptionLocKey, "")
                            : engine::plainText(data.descriptionOverride));
  fillList();
  applyStyle();
  captionOf(*this).text(translatedOr(data.confirmLocKey, "OK"));
  engine::selection::clear();
  // Online, the game never pauses.
  pauseTimeScale_ = engine::time::scale() > 0.001f && !GameManager::isOnline();
  // If the time already stood still, the flag stays false, and closing won't end a pause that this
  // window didn't begin.
  if (pauseTimeScale_) engine::time::scale(0);

  const Ref<engine::SceneObject> panel(&popupPanel->object());
  panel->localScale(showScaleFrom);
  tween::scale(panel, {1, 1}, showDuration).ease(engine::Ease::OutBack);
  for (const auto& group : {backdropCanvasGroup, panelCanvasGroup}) {
    setUsable(group, true);
    group->alpha = 0;
    tween::fade(group, 1, showDuration);
  }
  show::menuSound(sfxOnOpen);
}

void ItemsMessagePopupView::fillList() {
  // Extra height of the panel and height of the list for 0, 1, 2 and 3 or more entries. Two
  // entries add 150 to the panel and give a list of 180; seven use the last pair, 200 and 240, and
  // have to be scrolled.
  constexpr struct { float panel, list; } heights[] = {{0, 0}, {100, 120}, {150, 180}, {200, 240}};
  const std::size_t count = currentData_.entries.size();
  const auto& height = heights[std::min<std::size_t>(count, 3)];
  engine::destroyChildren(itemsRoot->object());
  itemsScroll->object().setActive(count > 0);
  // Two or three entries can be scrolled but show no bar; that appears from the fourth on.
  itemsScroll->vertical = count > 1;
  itemsScroll->bar->object().setActive(count > 3);
  popupPanel->size = {basePanelSize.x, basePanelSize.y + height.panel};
  itemsScroll->get<engine::RectTransform>()->size.y = height.list;
  itemsRoot->pivot = {0, count > 3 ? 1 : 0.5f};
  itemsRoot->anchored = {};
  // The entry's own count goes first, then the item's, and at least 1 is shown: an entry count of
  // 0 with an item count of 5 gives 5, and two zeros give 1.
  for (const auto& [item, entryCount] : currentData_.entries)
    engine::spawn(itemRowTemplate, Ref<engine::SceneObject>(&itemsRoot->object()))
        ->get<ItemShortDataUI>()
        ->InitializeFromDungItem(item, entryCount >= 1 ? entryCount : std::max(1, item.count));
  // Set last, when the new rows are in place.
  itemsScroll->value({0, 1});
}

void ItemsMessagePopupView::applyStyle() {
  const bool isGood = currentData_.style == ItemsMessagePopupStyle::Positive;
  display::show(particlesBg_items, isGood);
  titleText->colour = isGood ? positiveTitleColor : negativeTitleColor;
  captionOf(*this).colour = isGood ? positiveConfirmColor : negativeConfirmColor;
}

void ItemsMessagePopupView::frame() {
  // The window's buttons are looked at only once the input has been read.
  if (!IsActive() || !WindowLayer::wasRead()) return;
  const InputDataTriggers& pressed = popupVisualsRoot->get<WindowLayer>()->pressed();
  if (pressed.Btn_A.triggered() || pressed.Btn_B.triggered()) Close();
}

void ItemsMessagePopupView::Close() {
  if (!IsActive()) return;
  isClosing_ = true;
  // Ends an opening animation that is still under way, so that a quick press can close the window
  // halfway.
  stopMotion();
  show::menuSound(sfxOnClose);
  tween::fade(backdropCanvasGroup, 0, hideDuration);
  tween::fade(panelCanvasGroup, 0, hideDuration);
  // Only this animation reports its end, so finishClosing runs once. It lasts as long as the two
  // fades, which are therefore due to end with it.
  tween::scale(Ref(&popupPanel->object()), {showScaleFrom, showScaleFrom}, hideDuration)
      .ease(engine::Ease::InBack)
      .onEnd([this] { finishClosing(); });
}

void ItemsMessagePopupView::finishClosing() {
  isVisible_ = isClosing_ = false;
  // Must come before the next notice is started: its Show pauses only if it finds the time
  // running, and only then resumes it later.
  if (std::exchange(pauseTimeScale_, false)) engine::time::scale(1);
  HideInstant();
  // The data and the callback are moved out before anything is called, because next() can lead
  // straight to another Show, which fills both members anew.
  const ItemsMessagePopupData shown = std::exchange(currentData_, {});
  if (shown.onClosed) shown.onClosed();
  if (const auto next = std::exchange(serviceOnClosed_, {})) next();
  // Uses the local copy, since currentData_ may already belong to the next notice. A negative
  // revision or an empty key means that nothing is recorded.
  if (shown.trackedRevision >= 0 && !shown.revisionPrefsKey.empty())
    FileBasedPrefs::SetInt(shown.revisionPrefsKey, shown.trackedRevision);
}

// Puts the window into the state from which Show animates: transparent, scaled to showScaleFrom
// and not usable. Runs at creation and at the end of each closing.
void ItemsMessagePopupView::HideInstant() {
  stopMotion();
  display::show(particlesBg_items, false);
  for (const auto& group : {backdropCanvasGroup, panelCanvasGroup}) {
    setUsable(group, false);
    group->alpha = 0;
  }
  popupPanel->object().localScale(showScaleFrom);
  popupVisualsRoot->setActive(false);
}

void ItemsMessagePopupView::stopMotion() {
  tween::kill(backdropCanvasGroup);
  tween::kill(panelCanvasGroup);
  tween::kill(Ref(&popupPanel->object()));
}
