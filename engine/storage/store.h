#pragma once

#include <string>
#include <string_view>

// The preferences: small values by key, kept in memory, written to disk in one piece.
namespace engine::store {

int getInt(std::string_view key, int otherwise = 0);
float getFloat(std::string_view key, float otherwise = 0);
std::string getText(std::string_view key, std::string_view otherwise = {});
void set(std::string_view key, int value);
void set(std::string_view key, float value);
void set(std::string_view key, std::string_view value);
bool has(std::string_view key);
void remove(std::string_view key);
void removeAll();
void flush();  // soon, on a thread of its own; a crash leaves the old values or the new ones
void flushNow();

}  // namespace engine::store
