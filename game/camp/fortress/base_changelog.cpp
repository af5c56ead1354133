/*
 * Turns version texts into numbers that can be compared, and runs the window with the news of a
 * version. Normalizing and comparing both read a text through numbersOf, so they agree on what
 * counts as a number. When the window starts, it compares its own version with the one stored at
 * the last visit, shows itself if they differ and the player has raided enough, and then stores
 * its own. GetCurrentVersion falls back on that stored text when there is no instance.
 */
#include "game/camp/fortress/base_changelog.h"

#include <sstream>

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/storage/whole_number.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/camp/fortress/base_manager.h"
#include "game/foundation/keys/lobby.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/show.h"
#include "game/ui/kit/window.h"

COMPONENT(BaseChangelog, version, title, versionText, contentText1, ChangelogOBJ, ShowChangelog,
          Okay)

using engine::texts::translate;

namespace {

// Splits at the dots and keeps the digits that begin each part, so "1.34.1b" gives 1, 34 and 1.
// The first part without such digits ends the list: "1.x.3" gives just 1, and "beta" gives an
// empty list.
std::vector<std::string> numbersOf(const std::string& version) {
  std::vector<std::string> numbers;
  std::istringstream parts(version);
  for (std::string part; std::getline(parts, part, '.');) {
    const std::string_view bare = engine::texts::trimmed(part);
    const std::string_view digits = bare.substr(0, bare.find_first_not_of("0123456789"));
    if (digits.empty()) break;
    numbers.emplace_back(digits);
  }
  return numbers;
}

// A missing number counts as 0, which makes "1.2" equal to "1.2.0".
int valueAt(const std::vector<std::string>& numbers, std::size_t i) {
  return i < numbers.size() ? engine::texts::wholeNumber(numbers[i]).value_or(0) : 0;
}

}  // namespace

std::string BaseChangelog::NormalizeVersion(const std::string& text) {
  std::string joined;
  for (const std::string& number : numbersOf(text)) joined += (joined.empty() ? "" : ".") + number;
  return joined;
}

int BaseChangelog::CompareVersions(const std::string& a, const std::string& b) {
  const auto first = numbersOf(a), second = numbersOf(b);
  // A text without numbers is older than one with numbers, and two such texts are equal.
  if (first.empty() || second.empty()) return int(second.empty()) - int(first.empty());
  for (std::size_t i = 0; i < std::max(first.size(), second.size()); ++i)
    if (valueAt(first, i) != valueAt(second, i))
      return valueAt(first, i) < valueAt(second, i) ? -1 : 1;
  return 0;
}

std::string BaseChangelog::GetCurrentVersion() {
  if (Instance && !Instance->version.empty()) return NormalizeVersion(Instance->version);
  // Before the first visit nothing is stored, so the version is read from the fortress resource,
  // whose window may be inactive.
  if (!FileBasedPrefs::HasKey(keys::version))
    if (const auto camp = engine::resources::find<engine::SceneObject>("ui/camp/fortress"))
      return NormalizeVersion(
          camp->getInChildren<BaseChangelog>(engine::SceneObject::Inactive::Include)->version);
  return NormalizeVersion(FileBasedPrefs::GetString(keys::version, "1.0"));
}

std::string BaseChangelog::refusalOf(const std::string& saveVersion) {
  // The save's version is made plain text before it goes into the message, so that markup in it
  // has no effect.
  const std::string text = replaceAll(translate("Settings/Account/LoadVersionTooNew"),
                                      "{[SAVE_VERSION]}", engine::plainText(saveVersion));
  return replaceAll(text, "{[GAME_VERSION]}", GetCurrentVersion());
}

// --- The window ---

void BaseChangelog::created() {
  Instance = this;
  // New players are not shown what is new, as everything is.
  if (FileBasedPrefs::GetInt(keys::maxRaids, 0) <= 4) FileBasedPrefs::SetInt(version, 1);
  versionText->text(version + (FileBasedPrefs::GetInt(keys::BETAVERSION, 0) == 1 ? " BETA" : ""));
}

void BaseChangelog::started() {
  // Must be read before the last line of this method stores the new version; otherwise the two
  // would be equal and the window would stay closed.
  const bool isNews = FileBasedPrefs::GetString(keys::version, "") != version &&
                      FileBasedPrefs::GetInt(keys::maxRaids, 0) > 8;
  DisplayText();
  isNews ? ChangelogOBJ->Show() : ChangelogOBJ->object().setActive(false);
  FileBasedPrefs::SetString(keys::version, version);
}

void BaseChangelog::DisplayText() {
  title->text(engine::texts::upper(translate("UI/Words/Update")) + " " + version);
  std::string text = translate("UI/Other/Changelog");
  // The invitation needs an address to lead to, so it is left out without a fortress or community
  // pages.
  const auto fortress = BaseManager::Instance;
  if (fortress && !fortress->communityPages.empty())
    text += "\n\n<link=discordInvite><color=orange><u>" + translate("UI/Invite/§") +
            "</u></color></link>\n\n";
  contentText1->text(text);
}

void BaseChangelog::ShowChangelog() {
  if (ChangelogOBJ->object().isActiveInHierarchy()) return;
  ChangelogOBJ->Show();
  DisplayText();
  show::menuSound(BaseManager::Instance->UI_effect);
}

void BaseChangelog::Okay() {
  if (!ChangelogOBJ->object().isActiveInHierarchy()) return;
  FileBasedPrefs::SetInt(version, 1);
  show::menuSound(BaseManager::Instance->UI_effect);
  ChangelogOBJ->Hide();
}
