#include "game/flow/tutorials/tutorial_manager.h"

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"

RECORD(Tutorial, tutID, tutTexts)
COMPONENT(TutorialManager, tutorialTextObj, tuts, show, ShowTutorial, ChangeText, TutorialTap,
          UpdateRaycast)

using Prefs = FileBasedPrefs;

void TutorialManager::created() { anim = get<engine::Animator>(); }

void TutorialManager::ShowTutorial(const std::string& tutID) {
  const auto found = std::ranges::find(tuts, tutID, &Tutorial::tutID);
  if (!show || found == tuts.end() || Prefs::GetInt(tutID) != 0) return;
  curTutIndex = int(found - tuts.begin());
  engine::time::scale(0);
  anim->trigger("Show");
  curStringIndex = 0;
  showText();
}

// Only English is translated through terms. `tutTexts` is for all other languages.
void TutorialManager::showText() {
  const Tutorial& now = tuts.at(std::size_t(curTutIndex));
  const bool isEnglish = Prefs::GetInt(keys::lang) == 0;
  tutorialTextObj->text(
      isEnglish ? engine::texts::translate("tuts_" + now.tutID + std::to_string(curStringIndex))
                : now.tutTexts.at(std::size_t(curStringIndex)));
}

void TutorialManager::ChangeText() {
  ++curStringIndex;
  showText();
}

void TutorialManager::TutorialTap() {
  const Tutorial& now = tuts.at(std::size_t(curTutIndex));
  if (curStringIndex < int(now.tutTexts.size()) - 1) return anim->trigger("Update");
  engine::time::scale(1);
  anim->trigger("Hide");
  Prefs::SetInt(now.tutID, 1);
}

void TutorialManager::UpdateRaycast(int canRaycast) {
  tutorialTextObj->catchesPointer = canRaycast == 1;
}
