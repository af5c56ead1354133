#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// The preferences: small values by key. They are kept in memory and saved together.
namespace engine::store {

// `otherwise` is returned if the key is missing, or has a text instead of a number or vice versa.
// Numbers are converted.
int getInt(std::string_view key, int otherwise = 0);
float getFloat(std::string_view key, float otherwise = 0);
std::string getText(std::string_view key, std::string_view otherwise = {});
void set(std::string_view key, int value);
void set(std::string_view key, float value);
void set(std::string_view key, std::string_view value);
bool has(std::string_view key);
std::vector<std::string> keys();  // in any order
void remove(std::string_view key);
void removeAll();

// Saves at the end of the frame, in another thread. After a crash, the disk has either all old or
// all new values. The game also does this when it ends, loses the focus or changes the scene.
void flush();
void flush(std::string_view key);  // only this value; the others wait for the next flush
void flushNow();                   // saves everything at once and waits for it
void waitForDisk();                // until everything flushed has been written
// Whether the last flush failed, or the disk has values that could not be read and must not be
// overwritten. The game continues with the values in memory, and every flush tries again.
bool cannotSave();

// During a rehearsal, changes to all values (or those of the keys) are not saved, and its end
// undoes them. Only values saved by flush(key) keep their changes.
void beginRehearsal(const std::vector<std::string>& keys = {});
void endRehearsal();  // does nothing without one
bool isRehearsal();   // of all values: what is stored now will not last

// Another game is using the data folder. The message is shown to the player.
struct FolderInUse : std::runtime_error {
  using runtime_error::runtime_error;
};

// Called by the game when it starts and ends. Without a folder, nothing is saved. Throws
// FolderInUse.
void open(const std::string& dataFolder);
void close();

}  // namespace engine::store
