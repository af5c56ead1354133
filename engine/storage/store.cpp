/*
 * Keeps the preferences in a map in memory and notes which keys changed since the last write.
 * Flushes only mark what to write; the step at the end of the frame gathers the marked values into
 * one set of changes for the writer thread. That set holds copies, so the thread does not touch
 * the maps here, which have no lock and must be used from one thread. A rehearsal sets the
 * original values aside and keeps its keys out of the changes, unless they are flushed by name.
 */
#include "engine/storage/store.h"

#include <unordered_map>
#include <unordered_set>
#include <variant>

#include "engine/scene/frame_steps.h"
#include "engine/scene/game.h"
#include "engine/storage/files.h"
#include "engine/storage/store_file.h"

namespace engine {

namespace store {

namespace {

struct Hash {
  using is_transparent = void;
  std::size_t operator()(std::string_view s) const { return std::hash<std::string_view>()(s); }
};

using Memory = std::unordered_map<std::string, Value, Hash, std::equal_to<>>;
using Keys = std::unordered_set<std::string, Hash, std::equal_to<>>;

Memory values;
std::unique_ptr<File> file;

struct Rehearsal {
  Keys keys;      // empty: all
  Memory before;  // their values on the disk
};
std::optional<Rehearsal> rehearsal;

bool isRehearsed(std::string_view key) {
  return rehearsal && (rehearsal->keys.empty() || rehearsal->keys.contains(key));
}

// Since the last flush
Keys changed;
// Makes the next write delete everything on the disk before it stores the changed values.
bool emptied = false;

// Requests for the end of the frame
bool asked = false;
// A subset of `changed`, so a write of everything covers these keys too and can clear them.
Keys askedAlone;

void noteChange(std::string_view key) {
  if (!isRehearsed(key) && !changed.contains(key)) changed.emplace(key);
}

template <class V>
void put(std::string_view key, V value) {
  // The type counts as well: storing 1.0 over the whole number 1 is a change, storing 1 over it is
  // not.
  if (auto known = values.find(key); known != values.end()) {
    const V* old = std::get_if<V>(&known->second);
    if (old && *old == value) return;
    known->second = std::move(value);
  } else {
    values.emplace(key, std::move(value));
  }
  noteChange(key);
}

const Value* find(std::string_view key, const Memory& memory = values) {
  auto known = memory.find(key);
  return known == memory.end() ? nullptr : &known->second;
}

template <class Number>
Number number(std::string_view key, Number otherwise) {
  const Value* value = find(key);
  if (!value) return otherwise;
  if (const int* whole = std::get_if<int>(value)) return Number(*whole);
  const float* decimal = std::get_if<float>(value);
  if (!decimal || !std::isfinite(*decimal)) return otherwise;
  // The cast is undefined outside the range of int, hence the limit. Fractions are cut off: 2.9
  // becomes 2 and -2.9 becomes -2, while 3e9 gives `otherwise`.
  if constexpr (std::is_same_v<Number, int>)
    return std::abs(*decimal) < 2147483648.f ? int(*decimal) : otherwise;
  else
    return *decimal;
}

void queueWrite(const Keys& keys) {
  // After a failure, even an empty set is sent, so that a flush without new changes makes the
  // writer try again.
  if (file && (emptied || !keys.empty() || file->fails())) {
    Changes changes{emptied, {}};
    for (const std::string& key : keys) {
      // For a rehearsed key, the value set aside is written, not the one being tried out. A key
      // without a value is sent as removed.
      const Value* value = find(key, isRehearsed(key) ? rehearsal->before : values);
      changes.values.emplace_back(key, value ? std::optional(*value) : std::nullopt);
    }
    file->write(std::move(changes));
  }
  emptied = false;
}

void queueWrite() {
  asked = false;
  askedAlone.clear();
  queueWrite(std::exchange(changed, {}));
}

void queueUrgentWrite() {
  for (const std::string& key : askedAlone) changed.erase(key);
  queueWrite(std::exchange(askedAlone, {}));
}

}  // namespace

int getInt(std::string_view key, int otherwise) { return number(key, otherwise); }
float getFloat(std::string_view key, float otherwise) { return number(key, otherwise); }
std::string getText(std::string_view key, std::string_view otherwise) {
  const Value* value = find(key);
  const std::string* text = value ? std::get_if<std::string>(value) : nullptr;
  return text ? *text : std::string(otherwise);
}

void set(std::string_view key, int value) { put(key, value); }
void set(std::string_view key, float value) { put(key, value); }
void set(std::string_view key, std::string_view value) { put(key, std::string(value)); }
bool has(std::string_view key) { return find(key); }

std::vector<std::string> keys() {
  std::vector<std::string> all;
  for (const auto& [key, value] : values) all.push_back(key);
  return all;
}

void remove(std::string_view key) {
  auto known = values.find(key);
  if (known == values.end()) return;
  noteChange(known->first);
  values.erase(known);
}

void removeAll() {
  values.clear();
  // In a rehearsal of all values, only the memory is cleared, and the end brings them back. A
  // partial rehearsal is dropped together with its originals, which must not return after a real
  // removal.
  if (isRehearsal()) return;
  rehearsal.reset();
  changed.clear();
  askedAlone.clear();
  emptied = true;
}

void flush() { asked = true; }

void flush(std::string_view key) {
  if (emptied) return flush();  // otherwise, only this value would be left
  if (const Value* value = find(key); value && isRehearsed(key)) {
    // The current value becomes the original and so outlasts the rehearsal. With 5 coins before
    // and 9 now, flush("coins") makes the end restore 9.
    rehearsal->before.insert_or_assign(std::string(key), *value);
    changed.emplace(key);
  }
  if (changed.contains(key)) askedAlone.emplace(key);
}

void flushNow() {
  queueWrite();
  waitForDisk();
}

void waitForDisk() {
  if (file) file->wait();
}

bool cannotSave() { return file && file->fails(); }

void beginRehearsal(const std::vector<std::string>& keys) {
  endRehearsal();
  queueWrite();
  rehearsal = {{keys.begin(), keys.end()}, {}};
  for (const auto& [key, value] : values)
    if (isRehearsed(key)) rehearsal->before.emplace(key, value);
}

void endRehearsal() {
  if (!rehearsal) return;
  // Also drops keys added during the rehearsal. The old values must be gone before the merge,
  // which does not replace existing ones.
  std::erase_if(values, [](const auto& value) { return isRehearsed(value.first); });
  values.merge(rehearsal->before);
  rehearsal.reset();
}

bool isRehearsal() { return rehearsal && rehearsal->keys.empty(); }

void open(const std::string& dataFolder) {
  close();
  if (dataFolder.empty()) return;
  Values saved;
  file = std::make_unique<File>(dataFolder, saved);
  for (auto& [key, value] : saved) values.emplace(key, std::move(value));
}

void close() {
  if (file) flushNow();
  file.reset();
  rehearsal.reset();
  values.clear();
  changed.clear();
  askedAlone.clear();
  emptied = asked = false;
}

}  // namespace store

void steps::openStore() {
  const std::string& folder = Game::current()->options().data;
  store::open(folder);
  files::open(folder);
}

void steps::flushStore() {
  if (store::asked)
    store::queueWrite();
  else if (!store::askedAlone.empty())
    store::queueUrgentWrite();
  if (store::file) store::file->report();
}

void steps::forgetStore() {
  store::close();
  files::close();
}

}  // namespace engine
