// SettingsManager: the size of the window, and the aspect ratio that determines the choices.
#include "engine/core/log.h"
#include "engine/platform/window.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/dungeon/run/touch_layout.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/settings/controls.h"
#include "game/ui/settings/settings_manager.h"

using engine::Int2;
using engine::texts::format;
namespace window = engine::window;

namespace {

// The order counts: the lists show the sizes in this order, and the first one wins when several
// suit equally well.
constexpr Int2 resolutions[] = {
    {1280, 720},  {1280, 800},  {1280, 960},  {1280, 1024}, {1366, 768},
    {1366, 1024}, {1440, 720},  {1440, 900},  {1440, 1080}, {1560, 720},
    {1560, 1094}, {1600, 720},  {1600, 900},  {1600, 1200}, {1680, 1050},
    {1920, 1080}, {1920, 1536}, {1920, 1200}, {2160, 1080}, {2340, 1080},
    {2360, 1640}, {2400, 1080}, {2560, 1440}, {2560, 1600}, {2560, 2048}};
// The position in this list is what gets stored as the ratio, so reordering would change the
// meaning of saved settings. Position 0, 4:3, replaces an invalid one.
constexpr Int2 screenRatios[] = {{4, 3},  {5, 4},   {13, 6}, {13, 9},
                                 {16, 9}, {16, 10}, {18, 9}, {20, 9}};
constexpr Int2 largestUnasked{1920, 1200};  // the player can choose larger ones, which cost more

constexpr char tag[] = "[ResolutionFix]";
constexpr char ratioKey[] = "set_screenRatio";
constexpr char firstMigration[] = "1.21.5_resetRes", secondMigration[] = "1.37.4_resetRes";

// Divides by the height, which must not be 0. reasonToFix tests the stored size for this before it
// asks for its ratio.
float shape(Int2 size) { return float(size.x) / float(size.y); }
bool fits(Int2 size, Int2 room) { return size.x <= room.x && size.y <= room.y; }
std::string nameOf(Int2 size) { return format("{0}x{1}", {size.x, size.y}); }
bool isRatio(int index) { return index >= 0 && index < std::ssize(screenRatios); }
int ratioOf(Int2 size) { return SettingsManager::GetRatioIndexForResolution(shape(size)); }
bool holds(const std::vector<Int2>& list, Int2 size) { return std::ranges::count(list, size) > 0; }

// Each side falls back separately if it is not stored. Without an argument, the size of the window
// at the time of the call is used.
Int2 storedSize(Int2 fallback = window::size()) {
  return {FileBasedPrefs::GetInt(keys::set_resX, fallback.x),
          FileBasedPrefs::GetInt(keys::set_resY, fallback.y)};
}

void storeSize(Int2 size) {
  storeOption(keys::set_resX, size.x);
  storeOption(keys::set_resY, size.y);
}

// Returns the first of the allowed sizes with the lowest `miss`.
std::optional<Int2> bestSize(std::span<const Int2> sizes, auto isAllowed, auto miss) {
  std::optional<Int2> found;
  for (Int2 size : sizes)
    if (isAllowed(size) && (!found || miss(size) < miss(*found))) found = size;
  return found;
}

// Compares only the number of pixels, not the shape. On a display of 1920x1080, the size 1600x900
// is 633600 pixels away.
int pixelsFromDisplay(Int2 size) {
  const Int2 display = window::displaySize();
  return std::abs(size.x * size.y - display.x * display.y);
}

// Returns a text for the log, or null if the settings can stay. The order matters: the size must
// be valid before its shape is computed, and the index before it selects a bucket, because
// GetResolutionsForRatio silently uses 4:3 for an invalid one.
const char* reasonToFix(int ratio, Int2 size) {
  if (size.x < 1 || size.y < 1) return "invalid_resolution";
  if (!isRatio(ratio)) return "invalid_ratio_index";
  if (ratioOf(size) != ratio) return "saved_ratio_index_mismatch_with_saved_resolution";
  if (ratioOf(window::displaySize()) != ratio)
    return "saved_ratio_index_mismatch_with_native_screen";
  if (!holds(SettingsManager::GetResolutionsForRatio(ratio), size))
    return "saved_resolution_not_in_ratio_bucket";
  return nullptr;
}

// Returns the sizes for the aspect ratio, and the stored one if it has another ratio.
std::vector<Int2> offered() {
  auto sizes = SettingsManager::GetResolutionsForRatio(FileBasedPrefs::GetInt(ratioKey, 0));
  // The stored size is added at the end, so the player still sees the size in use after choosing
  // another ratio. It must be in the table, so a size from elsewhere is not offered.
  if (!holds(sizes, storedSize()) && std::ranges::count(resolutions, storedSize()) > 0)
    sizes.push_back(storedSize());
  return sizes;
}

// Builds the list again and takes the entry at the same position. This is right only if the
// options were filled by InitResolutions since the stored size or ratio last changed. The extra
// entry from showFullScreen lies beyond the end and gives no size.
std::optional<Int2> chosen(const engine::Ref<engine::Dropdown>& list) {
  const auto sizes = offered();
  if (!list || list->value() >= std::ssize(sizes)) return {};
  return sizes[std::size_t(list->value())];
}

void forgetPlacesOfTips() {
  for (const auto& tip : engine::findAll<TipOnSelect>()) tip->ResetTempVector();
}

}  // namespace

// --- Choosing for the display ---

std::vector<Int2> SettingsManager::GetResolutionsForRatio(int ratioIndex) {
  // The tolerance admits sizes that are rounded to whole pixels: 1366x768 is 1.7786 and 16:9 is
  // 1.7778. Each ratio must keep at least one size in the table, because callers take the first or
  // the best of the bucket without checking for an empty one.
  const float wanted = shape(screenRatios[isRatio(ratioIndex) ? ratioIndex : 0]);
  std::vector<Int2> bucket;
  for (Int2 size : resolutions)
    if (std::abs(shape(size) - wanted) < 0.01f) bucket.push_back(size);
  return bucket;
}

// Takes the nearest ratio, so an unlisted shape also gets a valid index: 3440x1440 is 2.39 and
// becomes 20:9, the last one.
int SettingsManager::GetRatioIndexForResolution(float ratio) {
  const auto miss = [&](Int2 sides) { return std::abs(shape(sides) - ratio); };
  return int(std::ranges::min_element(screenRatios, {}, miss) - screenRatios);
}

int SettingsManager::DefaultResolution() {
  // The larger of the shape and its inverse treats an upright display like a wide one: 1080x1920
  // counts as 1.78 and gets 1280x800.
  const float wide = std::max(shape(window::displaySize()), 1 / shape(window::displaySize()));
  const Int2 wanted = wide > 1.8f   ? Int2{1440, 720}
                      : wide > 1.4f ? Int2{1280, 800}
                                    : Int2{1280, 1024};
  // The result is a position in the table, so the three sizes above must remain in it.
  return int(std::ranges::find(resolutions, wanted) - resolutions);
}

// Looks for a size in steps, each less strict than the one before, and stores the result without
// touching the window. On a display of 2560x1440, the first step finds 1920x1080, the largest size
// of that ratio within the limit.
void SettingsManager::AutoSelectOptimalResolution() {
  const Int2 display = window::displaySize();
  int ratio = ratioOf(display);
  const std::vector<Int2> bucket = GetResolutionsForRatio(ratio);
  const auto isModest = [](Int2 size) { return fits(size, largestUnasked); };
  const auto isShown = [&](Int2 size) { return isModest(size) && fits(size, display); };
  auto size = bestSize(bucket, isShown, pixelsFromDisplay);
  // Gives up the ratio rather than the limit. A display of 2360x1640 has only its own size in the
  // bucket, which is too large, so 1920x1200 is taken and the ratio becomes 16:10.
  if (!size && (size = bestSize(resolutions, isShown, pixelsFromDisplay))) ratio = ratioOf(*size);
  // Reached when the display is smaller than all sizes. At 1024x600, this gives 1280x720.
  if (!size)
    size = bestSize(bucket, isModest, [&](Int2 s) { return std::abs(shape(s) - shape(display)); });
  storeOption(ratioKey, ratio);
  // The first of the bucket is the last resort, for a ratio whose sizes all exceed the limit.
  storeSize(size.value_or(bucket.front()));
  // These migrations are for the sizes of old versions, and would replace the new size.
  for (const char* migration : {firstMigration, secondMigration})
    FileBasedPrefs::SetInt(migration, 1);
}

void SettingsManager::ApplySavedResolutionFromPrefs() {
  int ratio = FileBasedPrefs::GetInt(ratioKey, 0);
  // An invalid index is replaced for this call only and is not stored.
  if (!isRatio(ratio)) ratio = 0;
  Int2 size = storedSize();
  engine::log::info(format("{0} apply start: ratioIndex={1}, savedRes={2}x{3}, fullscreen={4}",
                           {tag, ratio, size.x, size.y, int(vid_fullscreen())}));
  // A stored size of another ratio is replaced by the one in the bucket with the nearest number of
  // pixels. Unlike the automatic choice, this has no upper limit.
  if (const auto bucket = GetResolutionsForRatio(ratio); !holds(bucket, size)) {
    size = std::ranges::min(bucket, {}, pixelsFromDisplay);
    storeSize(size);
    engine::log::info(format("{0} apply normalized resolution to {1}x{2} for ratioIndex={3}",
                             {tag, size.x, size.y, ratio}));
  }
  // With keepsWindow set, the window stays as it is, but the settings are still corrected and
  // saved.
  if (!keepsWindow) window::mode({size, vid_fullscreen()});
  FileBasedPrefs::ManualySave();
  engine::log::info(
      format("{0} apply done: screen={1}x{2}, ratioIndex={3}", {tag, size.x, size.y, ratio}));
}

// Returns whether the settings had to be replaced. A missing ratio is read as -1 and so counts as
// invalid, while a missing size is read as that of the window.
bool SettingsManager::ValidateAndFixAspectRatioSettings() {
  const int ratio = FileBasedPrefs::GetInt(ratioKey, -1);
  const Int2 size = storedSize(), display = window::displaySize(), now = window::size();
  engine::log::info(format(
      "{0} validate start: savedRatioIndex={1}, savedRes={2}x{3}, native={4}x{5}, current={6}x{7}",
      {tag, ratio, size.x, size.y, display.x, display.y, now.x, now.y}));
  const char* reason = reasonToFix(ratio, size);
  if (!reason) {
    engine::log::info("[ResolutionFix] validate result: no fix required");
    return false;
  }
  engine::log::info(std::string("[ResolutionFix] validate result: fix required, reason=") + reason);
  // The first call only stores its choice. The second reads it back and applies it to the window.
  AutoSelectOptimalResolution();
  ApplySavedResolutionFromPrefs();
  // Here, a missing side appears in the log as -1 instead of the size of the window.
  const Int2 fixed = storedSize({-1, -1});
  engine::log::info(format("{0} fix done: savedRatioIndex={1}, savedRes={2}x{3}",
                           {tag, FileBasedPrefs::GetInt(ratioKey, -1), fixed.x, fixed.y}));
  return true;
}

// --- The two lists ---

void SettingsManager::loadResolutions() {
  // Both migrations must run before the lists are filled, because a missing ratio is derived from
  // the stored size.
  if (!FileBasedPrefs::HasKey(firstMigration)) {
    storeSize(resolutions[DefaultResolution()]);
    FileBasedPrefs::SetInt(firstMigration, 1);
  }
  if (FileBasedPrefs::GetInt(secondMigration) == 0) {
    // The empty fallback keeps a missing size from being taken for 1280x720 just because the
    // window has that size.
    if (storedSize({}) == Int2{1280, 720}) storeSize(resolutions[DefaultResolution()]);
    FileBasedPrefs::SetInt(secondMigration, 1);
  }
  InitScreenRatios();
  InitResolutions();
}

void SettingsManager::InitScreenRatios() {
  if (!FileBasedPrefs::HasKey(ratioKey)) {
    Int2 size = storedSize();
    if (!fits(size, largestUnasked))
      size = {std::min(window::size().x, largestUnasked.x),
              std::min(window::size().y, largestUnasked.y)};
    // Stores only the ratio. The size itself stays, even if it is above the limit.
    FileBasedPrefs::SetInt(ratioKey, ratioOf(size));
  }
  if (!vid_screenRatios) return;
  vid_screenRatios->options.clear();
  for (Int2 sides : screenRatios)
    vid_screenRatios->options.push_back(format("{0}:{1}", {sides.x, sides.y}));
  const int ratio = FileBasedPrefs::GetInt(ratioKey, 0);
  vid_screenRatios->setSilent(isRatio(ratio) ? ratio : 0);
}

void SettingsManager::InitResolutions() {
  if (!vid_resolutions) return;
  vid_resolutions->options.clear();
  // Position 0 is used if the stored size is not offered. With 16:9 and a stored 1600x900, the
  // loop finds position 2.
  oldResolutionIndex = 0;
  for (Int2 size : offered()) {
    if (size == storedSize()) oldResolutionIndex = int(vid_resolutions->options.size());
    vid_resolutions->options.push_back(nameOf(size));
  }
  vid_resolutions->setSilent(oldResolutionIndex);
}

// Applies the selected size without storing it. That is left to keepResolution, so
// revertResolution can still return to the stored one.
void SettingsManager::SetScreenResolution() {
  if (!vid_resolutions) return;
  const auto size = chosen(vid_resolutions);
  if (!size)
    return engine::log::warning(
        "SetScreenResolution: не удалось получить отфильтрованные разрешения или индекс выходит за "
        "границы");
  // The first change by the player ends the protection of the window. During set-up, it remains in
  // force.
  if (!isInitializing) keepsWindow = false;
  if (!keepsWindow) window::mode({*size, vid_fullscreen()});
  if (TouchLayout::Instance) TouchLayout::Instance->LoadStickSettings();
}

// The player may have changed the window through the desktop.
void SettingsManager::showFullScreen() {
  controls::setSilently(_vid_fullscreen, window::fullScreen());
  allowResolutions();
  InitResolutions();
  const Int2 size = window::size();
  if (!vid_resolutions || window::fullScreen() || size == storedSize()) return;
  const auto sizes = offered();
  const auto place = std::ranges::find(sizes, size);
  // For a size that is not offered, the search ends one past the last position, which is exactly
  // where the new entry goes. With four sizes offered, it becomes entry 4.
  if (place == sizes.end()) vid_resolutions->options.push_back(nameOf(size));
  vid_resolutions->setSilent(int(place - sizes.begin()));
}

// Full screen always uses the size of the display.
void SettingsManager::allowResolutions() {
  for (const auto& list : {vid_screenRatios, vid_resolutions})
    controls::allow(list, _vid_fullscreen && !_vid_fullscreen->value());
}

void SettingsManager::Vid_SetFullscreen() {
  click();
  // This also has to happen during set-up, unlike the rest, which stores the option and changes
  // the window.
  allowResolutions();
  if (isInitializing) return;
  controls::store(keys::set_fullscreen, _vid_fullscreen);
  // Selects the stored size again, so the call below applies that one and not an entry for a
  // window resized through the desktop.
  InitResolutions();
  window::fullScreen(vid_fullscreen());
  SetScreenResolution();
}

void SettingsManager::Vid_OnScreenRatioChanged() {
  click();
  controls::store(ratioKey, vid_screenRatios);
  InitResolutions();
  if (isInitializing) return;
  // InitResolutions may have selected the stored size of the old ratio, which it lists last. The
  // new ratio should start with its own first size.
  controls::setSilently(vid_resolutions, 0);
  Vid_SetResolution();
}

void SettingsManager::Vid_SetResolution() {
  controls::store(keys::set_fullscreen, _vid_fullscreen);
  // Otherwise, choosing the last size again would not change a window that the player has resized.
  if (!isInitializing && !window::fullScreen()) window::mode({window::size(), false});
  // The window changes before the player is asked, and the new size is not stored yet.
  SetScreenResolution();
  if (closed) curWarnType = warningType::resolution;
  WarningShow();
  forgetPlacesOfTips();
}

void SettingsManager::keepResolution() {
  // The choice must be read before the list is rebuilt, which may drop an entry and shift the
  // selection.
  if (const auto size = chosen(vid_resolutions)) storeSize(*size);
  InitResolutions();
}

void SettingsManager::revertResolution() {
  // The stored size is still the old one, so rebuilding the list selects it and the next call
  // applies it. This also works after a change of ratio, as offered() adds the stored size.
  InitResolutions();
  SetScreenResolution();
  forgetPlacesOfTips();
}
