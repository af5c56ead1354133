#include "game/foundation/prefs.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "engine/storage/store.h"

COMPONENT(FileBasedPrefs_Tool, IntPrefs, IntValue)
COMPONENT(FileBasedPrefsQuitListener)

engine::Ref<FileBasedPrefsQuitListener> FileBasedPrefsQuitListener::Instance;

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
std::string FileBasedPrefs::DataScrambler(const std::string&) { return UNBUILT(std::string{}); }
std::string FileBasedPrefs::DataScramblerCustom(const std::string&) {
  return UNBUILT(std::string{});
}
void FileBasedPrefs::WriteToSaveFile(const std::string&) { UNBUILT(); }
void FileBasedPrefs::OverwriteLocalSaveFile(const std::string&) { UNBUILT(); }
void FileBasedPrefs::CreateNewSaveFile() { UNBUILT(); }
void FileBasedPrefs::SaveSaveFile(bool) { UNBUILT(); }
std::optional<FileBasedPrefsSaveFileModel> FileBasedPrefs::BackupLoad() {
  return UNBUILT(std::optional<FileBasedPrefsSaveFileModel>{});
}
std::string FileBasedPrefs::GetSaveFilePath() { return UNBUILT(std::string{}); }
bool FileBasedPrefs::DoesSaveFileExist() { return UNBUILT(false); }
void FileBasedPrefs::DeleteData() { UNBUILT(); }
void FileBasedPrefsQuitListener::created() { UNBUILT(); }
void FileBasedPrefsQuitListener::focusChanged(bool) { UNBUILT(); }
void FileBasedPrefsQuitListener::quitting() { UNBUILT(); }
void FileBasedPrefs_Tool::enabled() { UNBUILT(); }
