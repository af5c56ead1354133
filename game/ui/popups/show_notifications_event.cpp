/*
 * Says one line per call through NotificationsManager, with the speaker's name in front.
 * ShowNotification() checks the conditions first; takeTerm() then uses up either the list of lines
 * itself or a list of their indices, which ResetIndices() fills again once it is empty.
 */
#include "game/ui/popups/show_notifications_event.h"

#include <numeric>

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/ui/popups/notifications_manager.h"

COMPONENT(ShowNotificationsEvent, speakerNameKey, notificationLocKeys, duration,
          minTimeBetweenShows, showingMode, removeAfterShow, shuffleSequential, onlyIfActive,
          ShowNotification)

// Removes the first entry, or a random one, and returns it.
template <class T>
static T take(std::vector<T>& list, bool any) {
  // Needs a list with at least one entry.
  const auto entry = list.begin() + (any ? engine::cosmeticRandom().range(0, int(list.size())) : 0);
  T taken = std::move(*entry);
  list.erase(entry);
  return taken;
}

void ShowNotificationsEvent::ResetIndices() {
  remainingIndices.resize(notificationLocKeys.size());
  std::iota(remainingIndices.begin(), remainingIndices.end(), 0);
  if (isShuffled()) engine::cosmeticRandom().shuffle(remainingIndices);
}

std::string ShowNotificationsEvent::takeTerm() {
  if (removeAfterShow) return take(notificationLocKeys, isShuffled());
  // Three lines in order give 0, 1, 2, then a new round; with shuffling, each round gets a new
  // order.
  if (remainingIndices.empty()) ResetIndices();
  const int index = take(remainingIndices, showingMode == ShowingModes::Random);
  return notificationLocKeys.at(std::size_t(index));
}

void ShowNotificationsEvent::ShowNotification() {
  const auto isActive = [](const auto& needed) { return needed && needed->isActiveInHierarchy(); };
  const float now = engine::time::nowSeconds();
  // An empty onlyIfActive passes, and a null entry counts as inactive.
  if (notificationLocKeys.empty() || !std::ranges::all_of(onlyIfActive, isActive) ||
      now - lastShowTime < minTimeBetweenShows)
    return;
  // Set after the checks, so refused calls don't prolong the wait.
  lastShowTime = now;

  std::string speaker = engine::texts::translate(speakerNameKey);
  if (removeAfterShow) speaker = engine::texts::upper(speaker);
  const std::string line = speaker + ": " + engine::texts::translate(takeTerm());
  if (const auto toasts = NotificationsManager::Instance)
    toasts->ShowMessage(NotificationsManager::PenMessages::other, line, duration);
}
