#pragma once

#include <stdexcept>
#include <string>
#include <vector>

#include "engine/storage/json.h"

// Converts lists of records to and from text: {"Items":[…]}.
class JsonHelper {
 public:
  template <class T>
  struct Wrapper {
    std::vector<T> Items;
  };

  template <class T>
  static std::string ToJson(const std::vector<T>& array) {
    return engine::json::save(Wrapper<T>{array});
  }

  // Throws if the text is blank or contains no list.
  template <class T>
  static std::vector<T> FromJson(const std::string& text) {
    Wrapper<T> wrapper;
    if (!engine::json::load(wrapper, text)) throw std::invalid_argument("the text holds no list");
    return std::move(wrapper.Items);
  }
};

template <class T>
struct engine::RecordOf<JsonHelper::Wrapper<T>> {
  static const Type* type() {
    static const Type type = describe<JsonHelper::Wrapper<T>, &JsonHelper::Wrapper<T>::Items>(
        "JsonHelper::Wrapper", Type::Kind::Record, "Items");
    return &type;
  }
};
