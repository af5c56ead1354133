/*
 * Keeps progress and settings as values by key in the engine's store. The setters leave saving to
 * ManualySave, which the quit listener calls when the focus changes or the game quits. A whole
 * save can also be held as JSON text in the same store; BackupLoad parses it and leaves the result
 * in _latestData. The scrambling functions only convert text and do not store it.
 */
#include "game/foundation/prefs.h"

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/storage/json.h"
#include "engine/storage/store.h"
#include "engine/storage/texts.h"

COMPONENT(FileBasedPrefs_Tool, IntPrefs, IntValue)
COMPONENT(FileBasedPrefsQuitListener)
RECORD(FileBasedPrefsSaveFileModel::StringItem, Key, Value)
RECORD(FileBasedPrefsSaveFileModel::IntItem, Key, Value)
RECORD(FileBasedPrefsSaveFileModel::FloatItem, Key, Value)
RECORD(FileBasedPrefsSaveFileModel::BoolItem, Key, Value)
RECORD(FileBasedPrefsSaveFileModel, StringData, IntData, FloatData, BoolData)
ASSET(ScramblerKeys, EncryptionCodeword, word)

std::optional<FileBasedPrefsSaveFileModel> FileBasedPrefs::_latestData;
bool FileBasedPrefs::useBackup = false;
engine::Ref<FileBasedPrefsQuitListener> FileBasedPrefsQuitListener::Instance;

namespace {

constexpr const char* recordKey = "SaveDataBackup";
constexpr const char* plainRecordKey = "SaveDataBackupClear";

// XORs the 16-bit units of text and key, but only the low 7 bits, so surrogate pairs remain valid.
std::string scrambled(const std::string& text, const std::string& key) {
  // An empty key must not reach next(), where the remainder by its size would divide by zero.
  if (key.empty()) return text;
  std::size_t unit = 0;
  const auto next = [&] { return char32_t(key[unit++ % key.size()]) & 0x7F; };
  std::u32string characters = engine::texts::characters(text);
  for (char32_t& c : characters) {
    if (c <= 0xFFFF) {
      // The same key restores the text: 'A' (0x41) with the key unit 'k' (0x6B) gives '*' (0x2A),
      // and '*' with 'k' gives 'A'. The character stays in its block of 128, so it takes the same
      // branch, and as many key units, the second time.
      c ^= next();
      continue;
    }
    const char32_t high = (c - 0x10000) >> 10, low = (c - 0x10000) & 0x3FF;
    // A character above 0xFFFF uses two key units, the high half first. This needs its own
    // statement, since two calls of next() within one expression could run in either order.
    const char32_t newHigh = high ^ next();
    c = 0x10000 + (newHigh << 10) + (low ^ next());
  }
  return engine::texts::fromCharacters(characters);
}

std::string scrambled(const std::string& text, std::string ScramblerKeys::*key) {
  const auto keys = engine::resources::find<ScramblerKeys>("DB/ScramblerKeys");
  // Without the asset, the text is returned as it is, with no error.
  return keys ? scrambled(text, (*keys).*key) : text;
}

std::string saveFile() {
  // The flag is read on each call, so switching it redirects later file operations. The suffix
  // follows the extension: saveData.qds_backup.
  return std::string(FileBasedPrefs::SaveFileName) + (FileBasedPrefs::useBackup ? "_backup" : "");
}

}  // namespace

void FileBasedPrefs::SetString(const std::string& key, const std::string& value) {
  engine::store::set(key, value);
}
std::string FileBasedPrefs::GetString(const std::string& key, const std::string& defaultValue) {
  return engine::store::getText(key, defaultValue);
}
void FileBasedPrefs::SetInt(const std::string& key, int value) { engine::store::set(key, value); }
int FileBasedPrefs::GetInt(const std::string& key, int defaultValue) {
  return engine::store::getInt(key, defaultValue);
}
void FileBasedPrefs::SetFloat(const std::string& key, float value) {
  engine::store::set(key, value);
}
float FileBasedPrefs::GetFloat(const std::string& key, float defaultValue) {
  return engine::store::getFloat(key, defaultValue);
}
bool FileBasedPrefs::HasKey(const std::string& key) { return engine::store::has(key); }
void FileBasedPrefs::DeleteKey(const std::string& key) { engine::store::remove(key); }
void FileBasedPrefs::DeleteAll() { engine::store::removeAll(); }
void FileBasedPrefs::ManualySave() { engine::store::flush(); }
void FileBasedPrefs::SaveOnExit() {}

// --- Texts and records ---

std::string FileBasedPrefs::DataScrambler(const std::string& text) {
  return scrambled(text, &ScramblerKeys::EncryptionCodeword);
}
std::string FileBasedPrefs::DataScramblerCustom(const std::string& text) {
  return scrambled(text, &ScramblerKeys::word);
}

void FileBasedPrefs::WriteToSaveFile(const std::string& text) { SetString(plainRecordKey, text); }
void FileBasedPrefs::OverwriteLocalSaveFile(const std::string& text) {
  WriteToSaveFile(text);
  // The cached record no longer matches the text; BackupLoad has to run to fill it again.
  _latestData.reset();
}
void FileBasedPrefs::CreateNewSaveFile() {
  WriteToSaveFile(engine::json::save(FileBasedPrefsSaveFileModel{}));
}
void FileBasedPrefs::SaveSaveFile(bool manualSave) {
  if (manualSave) WriteToSaveFile(String_Empty);
}

// An empty text means that there is no record, which is not an error.
std::optional<FileBasedPrefsSaveFileModel> FileBasedPrefs::BackupLoad() {
  // Cleared first, so that a failed load does not leave an earlier record behind.
  _latestData.reset();
  std::string error;
  for (const char* key : {recordKey, plainRecordKey}) {
    error.clear();
    // A new record for each key, so that values from a text that failed halfway do not mix with
    // the next.
    FileBasedPrefsSaveFileModel record;
    if (engine::json::load(record, GetString(key, String_Empty), &error)) _latestData = record;
    if (error.empty()) return _latestData;
  }
  engine::log::error("The stored save record cannot be read: " + error);
  return {};
}

std::string FileBasedPrefs::GetSaveFilePath() {
  return engine::files::dataFolder() + "/" + saveFile();
}
bool FileBasedPrefs::DoesSaveFileExist() { return engine::files::exists(saveFile()); }
void FileBasedPrefs::DeleteData() { engine::files::write(saveFile(), String_Empty); }

std::optional<FileBasedPrefsSaveFileModel> FileBasedPrefs::GetSaveFile() { return {}; }
engine::Argument FileBasedPrefs::GetDataFromSaveFile(const std::string&, const engine::Argument&) {
  return {};
}
void FileBasedPrefs::AddDataToSaveFile(const std::string&, const engine::Argument&) {}
void FileBasedPrefs::DeleteSaveFile() {}

// --- Components ---

void FileBasedPrefsQuitListener::created() {
  // A second listener removes its whole object, not just itself, and returns before it can replace
  // Instance.
  if (Instance) return engine::destroy(engine::Ref<engine::SceneObject>(&object()));
  Instance = this;
  if (!object().parent()) engine::scenes::keep(&object());
}
void FileBasedPrefsQuitListener::focusChanged(bool) { FileBasedPrefs::ManualySave(); }
void FileBasedPrefsQuitListener::quitting() { FileBasedPrefs::ManualySave(); }

void FileBasedPrefs_Tool::enabled() {
  // A missing counter counts as 0. With IntValue 3, a counter of 2 hides the object and 3 shows
  // it.
  object().setActive(FileBasedPrefs::GetInt(IntPrefs, 0) >= IntValue);
}
