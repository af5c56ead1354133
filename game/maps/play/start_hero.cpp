/*
 * Decides which class starts a map, finds its template and passes both to a callback. The settings
 * are reduced to one of three outcomes: a class that is already certain, a choice in a menu, or
 * the player's stored hero. In the first two cases the class is saved in the preferences before
 * the result is built; the third saves nothing. The lookups have fallbacks, so the callback gets a
 * result even if the list of templates is empty.
 */
#include "game/maps/play/start_hero.h"

#include <algorithm>
#include <optional>

#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/chosen_class.h"
#include "game/maps/file/sanitise.h"
#include "game/maps/play.h"
#include "game/maps/play/class_labels.h"
#include "game/maps/play/class_menu.h"
#include "game/maps/play/settings_context.h"

using Start = QD_MapRuntimeStartCharacter;
using Classes = CharacterClasses;
using Mode = QD_MapStartCharacterMode;

// --- By the map's settings ---

engine::Routine Start::RunStartSequenceCoroutine(engine::Ref<CustomMapManager> mapManager,
                                                 Templates templates, Done onComplete) {
  // Without a receiver for the result, no menu is opened and no preference is changed.
  if (!onComplete) co_return;
  QD_MapStartSettings& start = GetEffectiveStartSettings();
  std::optional<Classes> chosen;
  switch (GetStartResolutionKind(start)) {
    case StartResolutionKind::ResolvedClass:
      chosen = ResolveClassFromStartSettings(start);
      break;
    case StartResolutionKind::RequiresClassSelectionMenu:
      // The lambda writes to a local variable, which stays valid because the coroutine is
      // suspended, not ended, while the menu is open. If the menu finishes without calling it,
      // `chosen` stays empty and the stored hero is used.
      co_await QD_CustomMapClassSelectionMenu::ShowAndWait(
          mapManager, QD_MapStartSettings::NormalizeAllowedClasses(start.allowedClasses),
          [&](Classes cls) { chosen = cls; }, {});
      if (!chosen) LogWarning("Class selection menu unavailable — using current curChar.");
      break;
    case StartResolutionKind::UseCurCharDefaultFlow:
      break;
  }
  if (!chosen) co_return onComplete(BuildDefaultCurCharResult(templates));
  // Saved before the callback runs, because the last argument below tells the receiver that it has
  // been done.
  SyncCurCharForCustomMap(*chosen);
  onComplete(BuildResultForClass(templates, *chosen, false, true));
}

// With a context, the result is the map's own settings object, so changes made through it reach
// the map.
QD_MapStartSettings& Start::GetEffectiveStartSettings() {
  if (const auto* context = QD_MapRuntimeSettingsContext::Current())
    return context->MapSettings().startSettings;
  LogWarning("startSettings missing — using defaults.");
  // One shared object, reset on each call, since callers pass it on to be sanitised and such
  // changes must not carry over.
  static QD_MapStartSettings usual;
  return usual = {};
}

Start::StartResolutionKind Start::GetStartResolutionKind(QD_MapStartSettings& start) {
  QD_MapStartSettingsSanitizer::Sanitize(start, nullptr, QD_MapAutoFixes::On);
  if (start.startCharacterMode == Mode::FixedClass) return StartResolutionKind::ResolvedClass;
  if (start.startCharacterMode != Mode::ClassSelection)
    return StartResolutionKind::UseCurCharDefaultFlow;
  // A menu with a single entry leaves nothing to choose, so this case is handled like a fixed
  // class. ResolveClassFromStartSettings has the matching branch and returns that entry.
  return QD_MapStartSettings::NormalizeAllowedClasses(start.allowedClasses).size() == 1
             ? StartResolutionKind::ResolvedClass
             : StartResolutionKind::RequiresClassSelectionMenu;
}

// Sanitises for itself, so it does not depend on an earlier call of GetStartResolutionKind.
// Settings that do not lead to exactly one class, such as a selection of two, give Warrior.
Classes Start::ResolveClassFromStartSettings(QD_MapStartSettings& start) {
  QD_MapStartSettingsSanitizer::Sanitize(start, nullptr, QD_MapAutoFixes::On);
  if (start.startCharacterMode == Mode::FixedClass) return start.fixedClass;
  const auto allowed = QD_MapStartSettings::NormalizeAllowedClasses(start.allowedClasses);
  return start.startCharacterMode == Mode::ClassSelection && allowed.size() == 1 ? allowed[0]
                                                                                 : Classes::WARRIOR;
}

// --- Results ---

static Start::ResolveResult logged(const Start::ResolveResult& result) {
  if (engine::log::isDebugBuild)
    engine::log::info(engine::texts::format("{0} Start character: prefab index {1}, class {2}",
                                            {Start::LogTag, result.PrefabIndex,
                                             engine::enumName(result.ResolvedClass)}) +
                      (result.UsedLegacyCurCharFlow ? " (curChar/default flow)." : "."));
  return result;
}

Start::ResolveResult Start::BuildResultForClass(const Templates& templates, Classes cls,
                                                bool usedLegacyCurCharFlow, bool wroteCurChar) {
  // Replaced before the lookup, so that the search and the reported class both use Warrior.
  if (!QD_MapCharacterClassUi::IsKnownClass(cls)) {
    LogWarning("Unknown class " + engine::enumName(cls) + ". Falling back to Warrior.");
    cls = Classes::WARRIOR;
  }
  return logged(
      {FindPrefabIndexForClass(templates, cls), cls, usedLegacyCurCharFlow, wroteCurChar});
}

// The stored number is used as an index, so the list must be in the order of classes.
Start::ResolveResult Start::BuildDefaultCurCharResult(const Templates& templates) {
  // The class is read from the template at the clamped index. With five templates, a stored 9
  // becomes 4, and the class is that of template 4.
  const int index = ClampPrefabIndex(templates, classOfLeader());
  return logged({index, ClassFromPrefabIndex(templates, index), true, false});
}

void Start::SyncCurCharForCustomMap(Classes cls) {
  // This is the number of the class, not the index of its template. The two differ if the
  // templates are in another order.
  const int index = QD_MapCharacterClassUi::IsKnownClass(cls) ? int(cls) : 0;
  FileBasedPrefs::SetInt(keys::curChar, index);  // maps are only for one player
  if (engine::log::isDebugBuild)
    engine::log::info(engine::texts::format("{0} Custom map selected class: {1} index={2}",
                                            {LogTag, engine::enumName(cls), index}));
}

// --- Templates ---

static engine::Ref<Character> heroOf(const Start::Templates& templates, int index) {
  // A bad index or an empty slot gives a null reference, so callers need only test for null.
  if (index < 0 || index >= std::ssize(templates) || !templates[std::size_t(index)]) return {};
  return templates[std::size_t(index)]->get<Character>();
}

int Start::FindPrefabIndexForClass(const Templates& templates, Classes cls) {
  if (templates.empty()) {
    LogWarning("Character prefab list is empty. Using index 0.");
    return 0;
  }
  const auto matches = [&](int index) {
    const auto hero = heroOf(templates, index);
    return hero && hero->charClass == cls;
  };
  // The slot with the class's own number is tried first. The loop covers lists in another order:
  // if class 2 has its template in slot 5, it returns 5.
  if (matches(int(cls))) return int(cls);
  for (int i = 0; i < std::ssize(templates); ++i)
    if (matches(i)) return i;
  LogWarning("No prefab for class " + engine::enumName(cls) + ". Falling back to Warrior index 0.");
  return 0;
}

int Start::ClampPrefabIndex(const Templates& templates, int index) {
  // An empty list would make the upper limit below -1 and thus less than the lower one, which
  // std::clamp does not allow.
  if (templates.empty()) return 0;
  const int possible = std::clamp(index, 0, int(templates.size()) - 1);
  if (possible != index)
    LogWarning("Character prefab index " + std::to_string(index) + " out of range — clamped.");
  return possible;
}

Classes Start::ClassFromPrefabIndex(const Templates& templates, int index) {
  const auto hero = heroOf(templates, index);
  // With no hero to ask, the index itself is taken as the class, limited so that the cast stays
  // within 0 to NECROM.
  return hero ? hero->charClass : Classes(std::clamp(index, 0, int(Classes::NECROM)));
}

void Start::LogWarning(const std::string& text) {
  if (engine::log::isDebugBuild) engine::log::warning(std::string(LogTag) + " " + text);
}
