/*
 * Lists the built-in maps and the player's own .qdm files, shows details of the chosen one, and
 * plays it or opens the editor. RefreshList rebuilds everything in a fixed order: entries,
 * distinct names, buttons, then the selection. Entries and buttons share one index, which
 * selected_ also holds, with -1 for none. Local entries keep only the manifest; the map's text is
 * read again when a map is chosen and when it is played. The next scene receives that text through
 * FileBasedPrefs.
 */
#include "game/maps/browser.h"

#include <algorithm>
#include <map>
#include <optional>

#include "engine/assets/resources.h"
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/platform/device.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/files.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/players_language.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/maps/file/map_io.h"
#include "game/maps/model/map_model.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window.h"
#include "game/ui/kit/window_layer.h"

COMPONENT(QD_CustomMapButtonPreview, _selectionImage, _selectedSprite, _defaultSprite, _text)
COMPONENT(QD_InGameBrowser, _builtinMaps, _listContent, _mapButtonPrefab, _titleText,
          _descriptionText, _rightBarContent, _detailLinePrefab, _btnStart, _btnClose, _btnEditor,
          PlaySelectedMap, OpenEditor, CloseWindow)

using engine::plainText;
using engine::Ref;
using engine::SceneObject;
using Browser = QD_InGameBrowser;
using Entry = QD_MapBrowserEntry;
using Kind = QD_MapBrowserSourceKind;

namespace {

constexpr const char* editorScene = "EDITOR_Scene_New";

// A missing text and one of mere spaces both come out empty, so callers need a single check.
std::string trimmedOrEmpty(const QDMapText& text) {
  return engine::texts::trimmedCopy(text.value_or(""));
}

std::string FormatOrDash(const QDMapText& value) {
  const std::string text = plainText(trimmedOrEmpty(value));
  return text.empty() ? "—" : text;
}

// Returns other texts unchanged, because other programs may write dates in their own format.
std::string FormatDate(const QDMapText& value) {
  const auto date = engine::Date::fromIso(trimmedOrEmpty(value));
  if (!date) return FormatOrDash(value);
  return engine::texts::format(engine::texts::translate("UI/Maps/Date"),
                               {date->day(), date->month(), date->year()});
}

// Takes the part between the last slash and the last dot: "maps/old.mine.qdm" gives "old.mine".
// Without a slash, npos + 1 wraps to 0 and the whole text is used.
std::string fileNameOf(const std::string& path) {
  const std::string file = path.substr(path.rfind('/') + 1);
  return file.substr(0, file.rfind('.'));
}

void warn(const std::string& text) { engine::log::warning("[MapBrowser] " + text); }

// Returns nothing if the file is missing or not a map.
std::optional<std::string> TryLoadMapJson(const Entry& entry) {
  // A local file is read from disk on each call, so a file deleted or changed since the list was
  // built is noticed.
  auto text = entry.SourceKind == Kind::LocalFile ? engine::files::read(entry.LocalPath)
                                                  : std::optional(entry.BuiltinAsset->text);
  QDMapManifest manifest;
  // The manifest is parsed as a test and then dropped; the caller gets the full text.
  if (!text || !QDMapFileSerialization::TryReadManifest(*text, manifest)) return {};
  return text;
}

}  // namespace

// --- Rows ---

void QD_CustomMapButtonPreview::SetText(const std::string& mapTitle,
                                        const std::string& authorName) {
  _text->text(mapTitle + " <color=grey>[" + authorName + "]</color>");
}

void QD_CustomMapButtonPreview::SetSelected(bool isSelected) {
  if (!_selectionImage) return;
  _selectionImage->picture = isSelected ? _selectedSprite : _defaultSprite;
  // A state without a sprite hides the image instead of showing an empty one.
  _selectionImage->setEnabled(bool(_selectionImage->picture));
}

// --- Available maps ---

bool Browser::IsEditorAutosaveBackup(const std::string& filePath) {
  const std::string name = engine::texts::lower(filePath.substr(filePath.rfind('/') + 1));
  // Matches _backup1.qdm to _backup5.qdm in upper or lower case. The length of 12 is 7 for
  // "_backup", 1 for the digit and 4 for the ending, and checking it first makes name[7] valid.
  return name.size() == 12 && name.starts_with("_backup") && name.ends_with(".qdm") &&
         name[7] >= '1' && name[7] <= '5';
}

// Falls back from the title to the given name and from there to a translated "untitled", so a row
// does not end up without a name.
std::string Browser::ResolveDisplayName(const QDMapText& manifestTitle,
                                        const std::string& fallback) {
  const std::string title = trimmedOrEmpty(manifestTitle);
  if (!title.empty()) return title;
  return engine::texts::isBlank(fallback) ? inPlayersLanguage("Без названия") : plainText(fallback);
}

void Browser::collectBuiltin() {
  for (const auto& asset : _builtinMaps) {
    // Empty slots in the list of assets are passed over without a warning.
    if (!asset) continue;
    const std::string path = engine::resources::pathOf(*asset);
    Entry entry{.SourceKind = Kind::Builtin,
                .BuiltinAsset = asset,
                .SourceId = path.substr(path.rfind('/') + 1)};
    if (QDMapFileSerialization::TryReadManifest(asset->text, entry.Manifest)) {
      // Title and description are replaced in the entry's own copy of the manifest; the asset
      // keeps its text.
      for (QDMapText* text : {&entry.Manifest.title, &entry.Manifest.description})
        *text = translatedMapText(text->value_or(""), entry.Manifest.mapId.value_or(""));
      // The texts above are now in the player's language, and the details show this field as the
      // map's language.
      entry.Manifest.baseLanguage = engine::texts::language();
      entry.DisplayName = "<color=yellow>" + inPlayersLanguage("[BuiltIn]") + "</color> " +
                          ResolveDisplayName(entry.Manifest.title, entry.SourceId);
      _entries.push_back(std::move(entry));
    } else {
      warn("Пропуск встроенной карты '" + entry.SourceId + "': manifest не прочитан.");
    }
  }
}

void Browser::collectLocal() {
  auto paths = engine::files::list(UserMapsFolder, "*.qdm");
  // Sorted without regard to case, so "Beta" comes after "alpha".
  std::ranges::stable_sort(paths, {},
                           [](const std::string& path) { return engine::texts::lower(path); });
  for (const std::string& path : paths) {
    // The editor's own backups stay out of the list.
    if (IsEditorAutosaveBackup(path)) continue;
    const auto text = engine::files::read(path);
    Entry entry{.SourceKind = Kind::LocalFile, .LocalPath = path, .SourceId = path};
    // A file that cannot be read or parsed costs one warning, and the loop goes on with the
    // others.
    if (!text) {
      warn("Пропуск локальной карты '" + path + "': cannot be read");
    } else if (!QDMapFileSerialization::TryReadManifest(*text, entry.Manifest)) {
      warn("Пропуск локальной карты '" + path + "': manifest не прочитан.");
    } else {
      entry.DisplayName = ResolveDisplayName(entry.Manifest.title, fileNameOf(path));
      _entries.push_back(std::move(entry));
    }
  }
}

// Adds the file name to equal titles, as when an author saves a map under a new name.
void Browser::markDuplicateTitles() {
  // Counting is finished before any name changes, so both of two maps called "Mine" get a suffix:
  // "Mine (a)" and "Mine (b)" for a.qdm and b.qdm. It also means that each lookup with at finds
  // its name.
  std::map<std::string, int> uses;
  for (const Entry& entry : _entries) ++uses[entry.DisplayName];
  for (Entry& entry : _entries)
    if (entry.SourceKind == Kind::LocalFile && uses.at(entry.DisplayName) > 1)
      entry.DisplayName += " (" + plainText(fileNameOf(entry.LocalPath)) + ")";
}

// --- The list ---

void Browser::enabled() {
  // The editor needs a mouse and a keyboard.
  display::show(_btnEditor, engine::platform::device() != engine::platform::Device::TV);
  // Collects the maps again each time the browser is enabled, so files saved in the meantime
  // appear.
  RefreshList();
}

void Browser::RefreshList() {
  _entries.clear();
  collectBuiltin();
  collectLocal();
  // Needs the entries from both sources, and has to run before the buttons copy the names.
  markDuplicateTitles();
  rebuildButtons();
  // With no maps, -1 makes the details show a hint and disables the start button.
  select(_entries.empty() ? -1 : 0);
  get<WindowLayer>()->firstSelected = _mapButtons.empty() ? nullptr : &_mapButtons[0]->object();
  engine::selection::set(get<WindowLayer>()->firstSelected);
}

void Browser::rebuildButtons() {
  // The references are dropped before the rows they point to are destroyed.
  _mapButtons.clear();
  engine::destroyChildren(*_listContent);
  for (int i = 0; i < std::ssize(_entries); ++i) addButton(i);
  for (std::size_t i = 0; i < _mapButtons.size(); ++i) {
    engine::Button& button = *_mapButtons[i];
    // Arrow keys move along the list through the neighbours set here; the first row gets no
    // neighbour above and the last none below.
    button.navigation = engine::Control::Navigation::Explicit;
    if (i > 0) button.up = _mapButtons[i - 1];
    if (i + 1 < _mapButtons.size()) button.down = _mapButtons[i + 1];
  }
}

void Browser::addButton(int entry) {
  const Entry& map = _entries[std::size_t(entry)];
  const Ref<SceneObject> row = engine::spawn(_mapButtonPrefab, _listContent);
  row->name = "Btn_MapPreview_" + map.DisplayName;
  const auto preview = row->get<QD_CustomMapButtonPreview>();
  preview->SetText(map.DisplayName, FormatOrDash(map.Manifest.author));
  preview->SetSelected(false);
  const auto button = row->get<engine::Button>();
  // Captures the index and not the entry, since _entries is rebuilt on refresh. The index stays
  // right because the buttons are rebuilt along with it.
  const std::function<void()> choose = [this, entry] { select(entry); };
  button->onClick.add(this, choose);
  // Moving through the list with the keys thus updates the details just as a click does.
  button->onSelected.add(this, choose);  // when selected with arrow keys
  _mapButtons.push_back(button);
}

// --- The chosen map ---

void Browser::select(int entry) {
  // Expects an index into _entries or -1. Set before showDetails, which reads it.
  selected_ = entry;
  for (int i = 0; i < std::ssize(_mapButtons); ++i)
    _mapButtons[std::size_t(i)]->get<QD_CustomMapButtonPreview>()->SetSelected(i == entry);
  showDetails();
  // Loads the map as a test, so one that has become unreadable can be looked at but not started.
  // Checking entry first keeps -1 from being used as an index.
  _btnStart->interactable(entry >= 0 && TryLoadMapJson(_entries[std::size_t(entry)]));
}

void Browser::showDetails() {
  // The old lines go first, also when no map is left to describe.
  engine::destroyChildren(*_rightBarContent);
  if (selected_ < 0) {
    _titleText->text(inPlayersLanguage("Нет доступных карт"));
    return _descriptionText->text(inPlayersLanguage(
        "Добавьте встроенные карты в инспекторе или сохраните .qdm в папку CustomMaps."));
  }
  const Entry& map = _entries[std::size_t(selected_)];
  const QDMapManifest& manifest = map.Manifest;
  const std::string description = trimmedOrEmpty(manifest.description);
  _titleText->text(map.DisplayName);
  _descriptionText->text(description.empty() ? inPlayersLanguage("Описание отсутствует.")
                                             : description);
  addLine("Автор: " + FormatOrDash(manifest.author));
  addLine(engine::texts::format("Размер: {0}:{1}", {QuarrydeepMap::cellsInside(manifest.width),
                                                    QuarrydeepMap::cellsInside(manifest.height)}));
  addLine(map.SourceKind == Kind::LocalFile ? "Источник: Локальная" : "Источник: Встроенная");
  // Language and date are left out when the manifest has none, while the author's line stays and
  // shows a dash.
  if (!trimmedOrEmpty(manifest.baseLanguage).empty())
    addLine("Язык: " + FormatOrDash(manifest.baseLanguage));
  if (!trimmedOrEmpty(manifest.updatedAtUtc).empty())
    addLine("Обновлена: " + FormatDate(manifest.updatedAtUtc));
}

void Browser::addLine(const std::string& text) {
  engine::spawn(_detailLinePrefab, _rightBarContent)
      ->getInChildren<engine::Label>()
      ->text(inPlayersLanguage(text));
}

// --- Leaving the list ---

void Browser::frame() {
  const auto keys = KeyBinding::Instance;
  // Ignores the buttons while there is no KeyBinding, when the press was already used up, or when
  // this window is not the innermost one.
  if (!keys || WindowLayer::isPressSpent() || !get<WindowLayer>()->isInnermost()) return;
  const InputDataTriggers& pressed = keys->InputData().WasPressed;
  if (pressed.Btn_X.triggered()) PlaySelectedMap();
  // The shortcut follows the button, so it does nothing while the button is not usable.
  if (pressed.Btn_Y.triggered() && _btnEditor->isUsable()) OpenEditor();
}

void Browser::PlaySelectedMap() {
  if (selected_ < 0) return warn("Карта не выбрана.");
  const Entry& map = _entries[std::size_t(selected_)];
  // Loads the map again, because Btn_X gets here without regard to whether the start button is
  // enabled, and the file may have changed since it was chosen. On failure the browser stays open.
  if (const auto text = TryLoadMapJson(map)) return PlayMap(*text);
  engine::log::error("[MapBrowser] Не удалось загрузить JSON карты '" + map.SourceId +
                     "'. Сцена не будет загружена.");
}

void Browser::PlayMap(const std::string& qdmJson) {
  // The text has to be in the prefs before the scene is loaded, as LoadScene is given nothing but
  // the scene's name and switches.
  FileBasedPrefs::SetString(keys::customMapDATA, qdmJson);
  // Leaving the map then returns to the fortress.
  FileBasedPrefs::SetInt(keys::Editor_FromGameBrowser, 1);
  Fading::LoadScene("CUSTOM_MAP", true, true, false);
}

void Browser::OpenEditor() {
  FileBasedPrefs::SetInt(keys::Editor_FromGameBrowser, 1);
  Fading::LoadScene(editorScene, true, false, false);
  // The editor gets normal speed, whatever time scale was in force here.
  engine::time::scale(1);
}

void Browser::CloseWindow() { get<QDUI_Controller>()->Hide(); }
