// SettingsManager: asks before a save replaces the current progress, or the other way round.
#include "engine/animation/tween.h"
#include "engine/core/date.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/camp/fortress/base_changelog.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/persistence/snapshot.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/settings/settings_manager.h"

using engine::coloured;
using engine::Date;
using engine::Ref;
using engine::texts::translate;
namespace tween = engine::tween;

namespace {

// Needs loading mode and a readable save: while saving, or when savingData is null, nothing is
// refused.
bool isRefused(const SettingsManager& window) {
  return window.loadingMode && window.savingData &&
         BaseChangelog::IsSaveNewerThanClient(window.savingData->DATA()->gameVersion);
}

std::string underlined(Date date) {
  return engine::texts::format("<u>{0}-{1:00}-{2:00} {3:00}:{4:00}</u>",
                               {date.year(), date.month(), date.day(), date.hour(), date.minute()});
}

// Limits each field on its own, so a save with zeros throughout gives year 1, month 1, day 1,
// 00:00 instead of a month or day of 0.
Date dateOf(const SavingDataClass& save) {
  return Date::of(std::clamp(save.date_year, 1, 9999), std::clamp(save.date_month, 1, 12),
                  std::clamp(save.date_day, 1, 31), std::clamp(save.date_hour, 0, 23),
                  std::clamp(save.date_minute, 0, 59));
}

std::string versionLine(const std::string& version, bool loading) {
  if (version.empty()) return {};
  const int order = BaseChangelog::CompareVersions(version, BaseChangelog::GetCurrentVersion());
  const std::string text = engine::plainText(version);
  if (order == 0) return "\n" + coloured("yellow", text);
  // Without this case GetColoredText would get condition and invert both true and paint a newer
  // save green.
  if (loading && order > 0) return "\n" + coloured("red", text);  // newer saves cannot be loaded
  // While loading, a version that gets here is older than the game and comes out red. While
  // saving, an older one is green and a newer one, about to be overwritten, is red.
  return "\n" + SettingsManager::GetColoredText(text, order > 0, loading);
}

// The larger value is green.
std::string valueLine(const char* term, int value, int other) {
  const std::string text = std::to_string(value);
  // Equal values stay uncoloured. With 12 against 9 the 12 is green, and the other panel, which
  // passes the two swapped, shows its 9 in red.
  return "\n" + translate(term) + ": " +
         (value == other ? text : SettingsManager::GetColoredText(text, value > other, true));
}

// Reads savingData and loadingMode, so ShowLoadingScreen has to set both first. The current values
// come from the prefs.
void writePanels(const SettingsManager& window) {
  const int guild = FileBasedPrefs::GetInt(keys::guildLvl),
            raids = FileBasedPrefs::GetInt(keys::maxRaids);
  const auto values = [](int guild, int otherGuild, int raids, int otherRaids) {
    return "\n" + valueLine("Network/UI/LvlBaseShort", guild, otherGuild) +
           valueLine("Characters/Statistics/allRaids", raids, otherRaids);
  };
  // Start equal to the current values, so that with an unreadable save the left panel shows its
  // numbers without a colour.
  int otherGuild = guild, otherRaids = raids;
  std::string other = coloured("red", translate("Settings/Account/SaveUnreadable"));
  if (window.savingData) {
    const SavingDataClass& save = *window.savingData->DATA();
    otherGuild = save.guildLvl();
    otherRaids = save.maxRaids;
    other = underlined(dateOf(save)) + versionLine(save.gameVersion, window.loadingMode) +
            values(otherGuild, guild, otherRaids, raids);
  }
  window.txt_panelText_Left->text(underlined(Date::local()) + "\n" +
                                  coloured("yellow", BaseChangelog::GetCurrentVersion()) +
                                  values(guild, otherGuild, raids, otherRaids));
  window.txt_panelText_Right->text(other);
  window.txt_panelTitle_Left->text(translate("Settings/Account/ProgressCurrent"));
  window.txt_panelTitle_Right->text(translate(window.loadingMode
                                                  ? "Settings/Account/ProgressCloud_Load"
                                                  : "Settings/Account/ProgressCloud_Save"));
}

std::string description(const SettingsManager& window) {
  if (isRefused(window))
    return coloured("red", BaseChangelog::refusalOf(window.savingData->DATA()->gameVersion));
  return translate(window.loadingMode ? "Settings/Account/LoadWarning"
                                      : "Settings/Account/OverwrireSaveWarning");
}

const char* confirmTerm(bool loading, bool cloud) {
  if (cloud) return loading ? "Settings/Saving/LoadCloud" : "Settings/Saving/SaveCloud";
  return loading ? "UI/MainMenu/LoadDungeon" : "Settings/Saving/SaveLocal";
}

// The flag drops before the animation, so a second confirm or cancel during its 0.15 seconds
// returns at once. `then` runs when the animation ends, and is empty after a cancel.
void close(SettingsManager& window, std::function<void()> then) {
  window.loadingWindowIsActive = false;
  tween::kill(&window.loadingWindow->object(), true);
  tween::punchScale(&window.loadingWindow->object(), {0.12f, 0.12f}, 0.15f)
      .onEnd([window = Ref(&window), then = std::move(then)] {
        // Hidden before the answer runs, as an answer that opens another question would otherwise
        // lose its background.
        display::show(window->img_loadingScreenBG, false);
        if (then) engine::guarded("the answer to a save", window.get(), then);
      });
}

}  // namespace

// Green when both flags agree. Pass invert as true where a true condition is the good case, and as
// false where it is the bad one.
std::string SettingsManager::GetColoredText(const std::string& text, bool condition, bool invert) {
  return engine::coloured(condition == invert ? "green" : "red", text);
}

// Whatever position the window has now becomes the end of the slide in ShowLoadingScreen, so call
// it while the window is at rest.
void SettingsManager::hideSaveWindow() {
  if (loadingWindow) loadingWindow_defPos = loadingWindow->anchored;
  display::show(img_loadingScreenBG, false);
}

// `other` may be null, which shows the save as unreadable. A call while a question is open
// replaces it, and the earlier onConfirm is dropped without being run.
void SettingsManager::ShowLoadingScreen(Ref<SavingData> other, bool loading, bool cloud,
                                        std::function<void()> onConfirm) {
  const Ref<engine::SceneObject> panel = &loadingWindow->object();
  // A tween still running would go on changing the position and scale set below.
  tween::kill(panel);
  display::show(img_loadingScreenBG, true);
  img_loadingScreenBG->get<WindowLayer>()->open();  // again, in case it has just shown another save
  loadingWindow->anchored = loadingWindow_defPos + engine::Vec2{0, 50};
  tween::anchored(loadingWindow, loadingWindow_defPos, 0.2f);
  // A punch that was cut short can leave the panel at another scale.
  panel->localScale(1);
  tween::punchScale(panel, {0.08f, 0.08f}, 0.2f);

  // Set before the texts and the button, because writePanels, description and isRefused read these
  // members.
  savingData = other;
  loadingMode = loading;
  cloudMode = cloud;
  OnLoadingConfirm = std::move(onConfirm);
  loadingWindowIsActive = true;

  txt_btn_loadConfirm->text(translate(confirmTerm(loading, cloud)));
  img_loadingArrow->object().localScale({loading ? 1.f : -1.f, 1});
  img_loadingArrow->colour = loading ? color_loadingArrow_load : color_loadingArrow_save;
  writePanels(*this);
  txt_description->text(description(*this));
  const auto button = txt_btn_loadConfirm->object().getInParents<engine::Button>();
  const bool refused = isRefused(*this);
  button->get<engine::Image>()->colour =
      refused ? engine::Colour{1, 0, 0, 1} : engine::Colour{0, 1, 0, 1};
  button->interactable(!refused);
  button->object().child("pad")->setActive(!refused);
  if (refused)
    engine::selection::set(&img_loadingScreenBG->get<WindowLayer>()->backButton->object());
  show::menuSound(sfx_onShowLoadingWindow);
}

void SettingsManager::ConfirmLoading() {
  // The refusal is tested here as well as on the button, so a call from elsewhere cannot confirm a
  // refused save.
  if (!loadingWindowIsActive || isRefused(*this) || !WindowLayer::wasRead()) return;
  // The exchange empties OnLoadingConfirm, so that an answer is handed over once.
  close(*this, std::exchange(OnLoadingConfirm, {}));
  show::menuSound(sfx_onConfirmLoading);
}

// OnLoadingConfirm keeps its callback, but ConfirmLoading does not reach it while
// loadingWindowIsActive is false, and the next question replaces it.
void SettingsManager::HideLoadingScreen() {
  if (!loadingWindowIsActive) return;
  close(*this, {});
  savingData = {};
  show::menuSound(sfx_onCancelLoading);
}
