#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// The preferences: small values by key, kept in memory, written to disk in one piece.
namespace engine::store {

// The other value when the key is missing, or holds a text or no finite number where one is wanted.
int getInt(std::string_view key, int otherwise = 0);
float getFloat(std::string_view key, float otherwise = 0);
std::string getText(std::string_view key, std::string_view otherwise = {});
void set(std::string_view key, int value);
void set(std::string_view key, float value);
void set(std::string_view key, std::string_view value);
bool has(std::string_view key);
std::vector<std::string> keys();  // in no order
void remove(std::string_view key);
void removeAll();

// At the end of the frame, on a thread of its own; a crash leaves the old values or the new ones.
// The game also asks for it when it ends, loses the focus or changes the scene.
void flush();
void flush(std::string_view key);  // this value alone, while the others wait for the next flush
void flushNow();                   // all of them, and waits until it is done
void waitForDisk();                // until it holds what was flushed before
// The disk refused the last flush, or holds values that could not be read and so must stay. The
// values in memory go on; every flush tries again.
bool cannotSave();

// A rehearsal: at its end all values, or only those of the keys, are again what they were, and on
// the disk they have never been anything else. Only what was flushed by itself outlasts it.
void beginRehearsal(const std::vector<std::string>& keys = {});
void endRehearsal();  // if there is one
bool isRehearsal();   // of all values: nobody may rely on what is stored now

// Another game runs on the data folder. Its text is for the player.
struct FolderInUse : std::runtime_error {
  using runtime_error::runtime_error;
};

// Called by the game as it begins and ends. Without a folder the values last as long as the game.
// Throws FolderInUse.
void open(const std::string& dataFolder);
void close();

}  // namespace engine::store
