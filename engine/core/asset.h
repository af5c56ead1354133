#pragma once

#include "engine/core/object.h"

namespace engine {

// A shared record, such as an item, a buff or a skill. Most are loaded from files under content/.
class Asset : public Object {
 public:
  std::string name;  // the last part of its path; a copy keeps it

  // Empty for assets created at run time.
  const std::string& path() const { return path_; }

  // Called when the fields have been read. Assets that they refer to may not be loaded yet.
  virtual void loaded() {}

 private:
  friend struct Assets;
  std::string path_;
};

// Returns an independent copy of all saved fields. Assets that it refers to are shared, not copied.
Ref<Asset> cloneAsset(const Asset& model);
template <class T>
Ref<T> clone(const Ref<T>& model) {
  return as<T>(cloneAsset(*model));
}

// Creates an asset with the class's defaults. Like a copy, it lives as long as a Ref refers to it.
Ref<Asset> adoptAsset(Asset* made);
template <class T>
Ref<T> makeAsset() {
  return as<T>(adoptAsset(new T));
}

}  // namespace engine
