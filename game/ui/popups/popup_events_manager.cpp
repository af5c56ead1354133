/*
 * Shows a window that stops game time until it is closed, with a header, a message and, for some
 * overloads, a list of rows. The other overloads build on the one that takes two texts: it resets
 * the panel's size, the old rows and the caption, so what they add, such as the extra height of a
 * list, must come afterwards. Items are given while the window opens, not on confirmation.
 * ClosePopup() hides the window and lets time run again, unless the run is paused.
 */
#include "game/ui/popups/popup_events_manager.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/storage/texts.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/time_offline.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/items/item.h"
#include "game/ui/kit/window.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/rows/item_short_data_ui.h"

COMPONENT(PopupEventsManager, _popupAnimator, _uiRect, _headerText, _messageText, _getItemsScroll,
          _getItemRoot, _getItemTemplate, _confirmButton, sfx_onOpen_getItem, sfx_onClose,
          ClosePopup)

using engine::RectTransform;
using engine::Ref;
using engine::texts::tryTranslate;

namespace {

// Exactly 250 still counts as short.
constexpr int longMessage = 250;  // characters
constexpr int mostRowsSeen = 3;

// The pause menu opens by itself when the game loses the focus, and will end the pause later.
bool isPaused() {
  const auto run = GameManager::Instance;
  return run && run->screenState == GameManager::ScreenStates::PAUSE;
}

}  // namespace

void PopupEventsManager::created() { _popupAnimator->object().setActive(false); }

// Also false while a parent of the panel is inactive.
bool PopupEventsManager::IsActive() const { return _uiRect->object().isActiveInHierarchy(); }

void PopupEventsManager::caption(const std::string& term) {
  _confirmButton->object().getInChildren<engine::Label>()->text(engine::texts::translate(term));
}

void PopupEventsManager::ShowPopup(const std::string& headerTextID,
                                   const std::string& localizedTextID) {
  // A found term is shown in capitals; text that is no term stays as written.
  const auto header = tryTranslate(headerTextID);
  _headerText->text(header ? engine::texts::upper(*header) : headerTextID);
  engine::destroyChildren(_getItemRoot->object());

  const std::string message = tryTranslate(localizedTextID).value_or(localizedTextID);
  const bool isLong = engine::texts::length16(message) > longMessage;
  _messageText->text(message);
  // Set outright rather than added to, so the height that showList() adds does not build up from
  // one popup to the next.
  _uiRect->size.y = localizedTextID.empty() ? 150 : isLong ? 380 : 300;
  if (!localizedTextID.empty()) _messageText->get<RectTransform>()->size.y = isLong ? 250 : 160;
  _getItemsScroll->object().setActive(false);

  engine::selection::clear();
  setTimeOffline(0);
  _popupAnimator->Show();
  caption("UI/Fortress/Unlocked");
  show::menuSound(sfx_onOpen_getItem);
}

void PopupEventsManager::ShowPopup(const std::string& headerTextID,
                                   const std::string& localizedTextID,
                                   const std::string& confirmBtnID) {
  ShowPopup(headerTextID, localizedTextID);
  // Replaces the default caption that the call above has just set.
  caption(confirmBtnID);
}

void PopupEventsManager::showList(int rows) {
  // For 5 rows under a short message, 3 are seen: the panel grows from 300 to 500, and the list is
  // 60 + 180 = 240 high.
  const float seen = float(std::min(rows, mostRowsSeen));
  _getItemsScroll->object().setActive(true);
  _getItemsScroll->vertical = rows > 1;
  _getItemsScroll->bar->object().setActive(rows > mostRowsSeen);
  _uiRect->size.y += 50 + 50 * seen;
  _getItemsScroll->get<RectTransform>()->size.y = 60 + 60 * seen;
  // A list longer than the view is pinned by its top edge, so that it starts at the first row; a
  // shorter one is centred.
  _getItemRoot->pivot = {0, rows > mostRowsSeen ? 1 : 0.5f};
  _getItemRoot->anchored = {};
  caption("UI/Words/Get");
}

ItemShortDataUI& PopupEventsManager::addRow() {
  return *engine::spawn(_getItemTemplate, &_getItemRoot->object())->get<ItemShortDataUI>();
}

void PopupEventsManager::ShowPopup(const std::string& headerTextID,
                                   const std::string& localizedTextID, const Items& addItems,
                                   const std::vector<int>& countArray) {
  ShowPopup(headerTextID, localizedTextID);
  if (addItems.empty()) return;
  showList(int(addItems.size()));
  const auto hero = heroWhoPressed();
  for (std::size_t i = 0; i < addItems.size(); ++i) {
    // Skips without shifting i, so each count still belongs to the item at its own index.
    if (!addItems[i]) continue;
    // With counts {3, 0} for three items, they are given 3, 1 and 1 times.
    const int count = i < countArray.size() ? std::max(1, countArray[i]) : 1;
    addRow().Initialize(addItems[i], count);
    // Without a hero, the rows still appear, but nothing is given.
    for (int n = 0; hero && n < count; ++n) hero->AddItem(addItems[i], nullptr, true, false);
  }
}

void PopupEventsManager::ShowPopup(const std::string& headerTextID,
                                   const std::string& localizedTextID, Ref<SO_Item> addItem) {
  ShowPopup(headerTextID, localizedTextID, Items{addItem});
}

void PopupEventsManager::ShowPopup(const std::string& headerTextID,
                                   const std::string& localizedTextID,
                                   Ref<engine::Picture> dummyIcon, const std::string& dummyTextID) {
  ShowPopup(headerTextID, localizedTextID);
  showList(1);
  addRow().Initialize(dummyIcon, tryTranslate(dummyTextID).value_or(dummyTextID), 1);
}

void PopupEventsManager::frame() {
  if (!IsActive() || !WindowLayer::wasRead()) return;
  const InputDataTriggers& pressed = _popupAnimator->get<WindowLayer>()->pressed();
  if (pressed.Btn_A.triggered() || pressed.Btn_B.triggered()) ClosePopup();
}

void PopupEventsManager::ClosePopup() {
  if (!_popupAnimator->show) return;  // already closing; another window may hold the pause
  _popupAnimator->Hide();
  // Without a GameManager, isPaused() is false, so time resumes outside a run too.
  if (!isPaused()) setTimeOffline(1);
  if (GameManager::Instance && GameManager::Instance->startSucc) show::menuSound(sfx_onClose);
}
