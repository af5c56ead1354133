/*
 * Stores pairs in two parallel vectors, where equal indices belong together, and finds keys by
 * linear search. Reading considers only the indices that both lists have, while adding and
 * removing first cut the lists to that common length. The RecordOf specialization describes the
 * two lists to the engine's type system.
 */
#pragma once

#include <algorithm>
#include <cstddef>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/core/types/type.h"

// A small map that keeps its order and is saved as two lists. If a key occurs twice, the last entry
// counts. If the lists differ in length, the surplus is ignored.
template <class TKey, class TValue>
class SerializedDictionary {
 public:
  std::vector<TKey> keyData;
  std::vector<TValue> valueData;

  std::size_t Count() const { return std::min(keyData.size(), valueData.size()); }
  bool empty() const { return Count() == 0; }
  bool Contains(const TKey& key) const { return find(key); }

  const TValue* find(const TKey& key) const {
    // Goes backwards so that the last of several equal keys wins: for the keys a, b, a, looking
    // for a gives index 2.
    for (std::size_t i = Count(); i-- > 0;)
      if (keyData[i] == key) return &valueData[i];
    return nullptr;
  }
  TValue* find(const TKey& key) { return const_cast<TValue*>(std::as_const(*this).find(key)); }

  const TValue& at(const TKey& key) const {
    if (const TValue* value = find(key)) return *value;
    throw std::out_of_range("the dictionary has no such key");
  }
  TValue& at(const TKey& key) { return const_cast<TValue&>(std::as_const(*this).at(key)); }

  // Adds the key if it is missing.
  TValue& operator[](const TKey& key) {
    if (TValue* value = find(key)) return *value;
    // Without the cut, a surplus would separate the new pair: with 3 keys and 2 values, the key
    // would get index 3 and the value index 2.
    cutToCount();
    keyData.push_back(key);
    // The new value is value-initialized, so numbers start at 0. Adding another key may move the
    // vector's contents, which makes this reference invalid.
    return valueData.emplace_back();
  }

  bool remove(const TKey& key) {
    bool found = false;
    cutToCount();
    // Removes every entry with this key, as an older duplicate would otherwise come to light.
    // Going backwards, an erasure shifts only entries that were already checked.
    for (std::size_t i = Count(); i-- > 0;) {
      if (!(keyData[i] == key)) continue;
      keyData.erase(keyData.begin() + static_cast<std::ptrdiff_t>(i));
      valueData.erase(valueData.begin() + static_cast<std::ptrdiff_t>(i));
      found = true;
    }
    return found;
  }

  void clear() {
    keyData.clear();
    valueData.clear();
  }

  // Allows `for (auto [key, value] : dictionary)`.
  template <class Values, class Value>
  struct Iterator {
    // Points into the dictionary, and end() holds the count of the moment it was called, so do not
    // add or remove entries during a loop.
    const std::vector<TKey>* keys;
    Values* values;
    std::size_t i;

    std::pair<const TKey&, Value&> operator*() const { return {(*keys)[i], (*values)[i]}; }
    Iterator& operator++() { return ++i, *this; }
    bool operator==(const Iterator& other) const { return i == other.i; }
  };
  auto begin() { return Iterator<std::vector<TValue>, TValue>{&keyData, &valueData, 0}; }
  auto end() { return Iterator<std::vector<TValue>, TValue>{&keyData, &valueData, Count()}; }
  auto begin() const {
    return Iterator<const std::vector<TValue>, const TValue>{&keyData, &valueData, 0};
  }
  auto end() const {
    return Iterator<const std::vector<TValue>, const TValue>{&keyData, &valueData, Count()};
  }

 private:
  void cutToCount() {
    const std::size_t count = Count();
    keyData.resize(count);
    valueData.resize(count);
  }
};

template <class TKey, class TValue>
struct engine::RecordOf<SerializedDictionary<TKey, TValue>> {
  static const Type* type() {
    using Dictionary = SerializedDictionary<TKey, TValue>;
    static const Type type = describe<Dictionary, &Dictionary::keyData, &Dictionary::valueData>(
        "SerializedDictionary", Type::Kind::Record, "keyData, valueData");
    return &type;
  }
};
