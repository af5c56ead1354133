#include "engine/core/object.h"

#include "engine/core/types/type.h"

namespace engine {

NoneReference::NoneReference(const char* type)
    : std::logic_error(std::string("used a reference that names nothing: ") + type) {}

namespace life {

Slot slots[mostObjects];

namespace {

// Slots are reused as late as possible, so that stamps rarely repeat: an old handle with the same
// stamp would refer to the new object.
struct FreeSlots {
  std::vector<std::uint32_t> freed;
  std::size_t next = 0;
  std::uint32_t untouched = 1;  // 0 means no object
};
FreeSlots& freeSlots() {
  static FreeSlots* f = new FreeSlots;  // never deleted: some objects outlive other statics
  return *f;
}

std::uint32_t take() {
  FreeSlots& f = freeSlots();
  if (f.next < f.freed.size()) {
    std::uint32_t slot = f.freed[f.next++];
    if (f.next > 4096 && f.next * 2 > f.freed.size()) {
      f.freed.erase(f.freed.begin(), f.freed.begin() + std::ptrdiff_t(f.next));
      f.next = 0;
    }
    return slot;
  }
  if (f.untouched == mostObjects) throw std::length_error("too many objects");
  return f.untouched++;
}

}  // namespace

Handle of(const Object* object) { return {object->slot_, object->stamp_}; }

void release(Handle h) {
  Slot& s = slots[h.slot & ~Handle::counted];
  if (s.stamp != h.stamp || --s.handles) return;
  delete s.object;
}

}  // namespace life

Object::Object() {
  static int ids = 0;
  id_ = ++ids;
  slot_ = life::take();
  life::Slot& s = life::slots[slot_];
  stamp_ = s.stamp = (s.stamp + 1) & 0x7fffffff;
  s.object = this;
  s.handles = 0;
}

Object::~Object() {
  std::uint32_t slot = slot_ & ~Handle::counted;
  life::Slot& s = life::slots[slot];
  s.object = nullptr;
  s.stamp = (stamp_ + 1) & 0x7fffffff;
  life::freeSlots().freed.push_back(slot);
}

const Type& Object::type() const {
  const Type* type = type_ ? type_ : Type::find(typeid(*this));
  if (!type)
    throw std::logic_error(std::string("a class without description: ") + typeid(*this).name());
  return *type;
}

void Object::expireRefs() { life::slots[slot_ & ~Handle::counted].stamp = stamp_ | 0x80000000; }
void Object::restoreRefs() { life::slots[slot_ & ~Handle::counted].stamp = stamp_; }
void Object::countHandles() { slot_ |= Handle::counted; }

}  // namespace engine
