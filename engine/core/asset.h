#pragma once

#include "engine/core/object.h"

namespace engine {

// A shared record with identity: an item, a buff, a skill. Files under content/ hold them.
class Asset : public Object {
 public:
  std::string name;  // the last part of its path; a copy keeps it

  // Empty for an asset that was made while playing.
  const std::string& path() const { return path_; }

  // Its file has been read; assets that it names may still be empty.
  virtual void loaded() {}

 private:
  friend struct Assets;
  std::string path_;
};

// An independent copy with all saved fields; references to other assets are shared.
Ref<Asset> cloneAsset(const Asset& model);
template <class T>
Ref<T> clone(const Ref<T>& model) {
  return as<T>(cloneAsset(*model));
}

// A new asset with the class's defaults.
Ref<Asset> adoptAsset(Asset* made);
template <class T>
Ref<T> makeAsset() {
  return as<T>(adoptAsset(new T));
}

}  // namespace engine
