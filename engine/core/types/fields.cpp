/*
 * Copies the described fields of one object or record to another and can redirect references from
 * the objects of a copied tree to their copies. The first copy of a type turns its fields into a
 * CopyPlan, a flat list of steps with offsets, which later copies of that type reuse. Values that
 * contain references or own records go through copyValue, which descends by kind. Constructing a
 * CopiedObjects starts a new round in the shared table, so an earlier instance loses its entries
 * and must no longer be needed.
 */
#include "engine/core/types/fields.h"

#include <cstring>

namespace engine {

namespace {

using Kind = ValueType::Kind;

// Indexed by slot. Entries with an older round are ignored, so nothing has to be cleared. Without
// constructors, unused entries take neither time nor memory.
struct Copied {
  std::uint32_t round, stamp;
  // The handle of the copy; `stamp` above belongs to the model.
  std::uint32_t slot, stampOfCopy;
};
Copied copies[life::mostObjects];
static_assert(std::is_trivial_v<Copied>);
std::uint32_t copyRound = 0;

// Every Ref<T> contains just a handle, so it can be copied without knowing T.
static_assert(sizeof(Ref<Object>) == sizeof(Handle));

void copyReference(void* to, const void* from, const CopiedObjects* copied) {
  Handle& target = *static_cast<Handle*>(to);
  Handle source = *static_cast<const Handle*>(from);
  if (copied) source = (*copied)(source);
  // Both handles matter: the new one may have the counted bit, and so may the one that is
  // overwritten. If either has it, the assignment must go through Ref; otherwise the handle is
  // plain data.
  if ((source.slot | target.slot) & Handle::counted)
    *static_cast<Ref<Object>*>(to) = Ref<Object>(source);
  else
    target = source;
}

// Whether values must be copied one by one, because they contain references or own records.
bool needsWalk(const ValueType& type, int depth = 0) {
  switch (type.kind) {
    case Kind::Reference:
    case Kind::Event:
    case Kind::Optional:
      return true;
    case Kind::List:
      return needsWalk(*type.element, depth);
    case Kind::Record: {
      if (depth == 8) return true;  // it probably contains itself
      const Type* record = type.record();
      // Without a description there are no fields to walk, so the record is assigned as a whole.
      if (!record) return false;
      for (const Field* f : record->allFields())
        if (needsWalk(*f->type, depth + 1)) return true;
      return false;
    }
    default:
      return false;
  }
}

void copyValue(const ValueType& type, void* to, const void* from, const CopiedObjects* copied) {
  void* source = const_cast<void*>(from);  // ValueType's functions take no const pointers
  switch (type.kind) {
    case Kind::Reference:
      return copyReference(to, from, copied);
    case Kind::Record:
      if (const Type* record = type.record()) copyFields(*record, to, from, copied);
      return;
    case Kind::List: {
      std::size_t size = type.size(from);
      // Must come first, because at() needs existing elements. For an array it does nothing.
      type.resize(to, size);
      for (std::size_t i = 0; i < size; ++i)
        copyValue(*type.element, type.at(to, i), type.at(source, i), copied);
      return;
    }
    case Kind::Optional:
      // fill() makes a new value, so a shared_ptr in the copy gets a record of its own instead of
      // sharing the source's.
      if (const void* held = type.held(source))
        copyValue(*type.element, type.fill(to), held, copied);
      else
        type.clear(to);
      return;
    case Kind::Event: {
      auto& calls = *static_cast<std::vector<WiredCall>*>(to);
      calls = *static_cast<const std::vector<WiredCall>*>(from);
      // After the assignment the calls still have the targets of the source, so each is mapped in
      // place.
      for (WiredCall& call : calls) copyReference(&call.target, &call.target, copied);
      return;
    }
    default:
      type.assign(to, from);
  }
}

}  // namespace

// How to copy the fields of a class. Neighbouring plain fields are copied in one step.
struct CopyPlan {
  struct Step {
    enum class Do : int { Bytes, Reference, Assign, Walk } what;
    // Offsets count from the start of the outermost object, also for fields of nested records.
    // `bytes` is only used by Bytes steps, which have no type.
    std::uint32_t offset, bytes;
    const ValueType* type;
  };
  std::vector<Step> steps;

  // The example only provides addresses from which offsets are measured; its values are not read.
  // So one plan fits all objects of the type.
  CopyPlan(const Type& type, const void* example) { add(type, const_cast<void*>(example), 0, 0); }

  // Fields of nested records join the same list: a field at 4 in a record at 16 gets offset 20.
  // The depth limit ends the recursion for records that contain themselves; those are left to
  // copyValue.
  void add(const Type& type, void* owner, std::size_t start, int depth) {
    for (const Field* f : type.allFields()) {
      void* field = f->at(owner);
      std::size_t offset =
          start + std::size_t(static_cast<char*>(field) - static_cast<char*>(owner));
      const ValueType& v = *f->type;
      if (v.plain)
        addBytes(offset, v.bytes);
      else if (v.kind == Kind::Reference)
        steps.push_back({Step::Do::Reference, std::uint32_t(offset), 0, &v});
      else if (v.kind == Kind::Record && v.record() && depth < 8)
        add(*v.record(), field, offset, depth + 1);
      else
        steps.push_back(
            {needsWalk(v) ? Step::Do::Walk : Step::Do::Assign, std::uint32_t(offset), 0, &v});
    }
  }

  // Extends the previous step only if the field begins exactly where that one ends. Two floats at
  // 8 and 12 become one step of 8 bytes at 8; a bool at 16 and an int at 20 stay apart because of
  // the padding.
  void addBytes(std::size_t offset, std::size_t bytes) {
    if (!steps.empty() && steps.back().what == Step::Do::Bytes &&
        steps.back().offset + steps.back().bytes == offset)
      steps.back().bytes += std::uint32_t(bytes);
    else
      steps.push_back({Step::Do::Bytes, std::uint32_t(offset), std::uint32_t(bytes), nullptr});
  }
};

void copyFields(const Type& type, void* to, const void* from, const CopiedObjects* copied) {
  if (!type.copyPlan) type.copyPlan = new CopyPlan(type, from);
  for (const CopyPlan::Step& step : type.copyPlan->steps) {
    char* target = static_cast<char*>(to) + step.offset;
    const char* source = static_cast<const char*>(from) + step.offset;
    switch (step.what) {
      case CopyPlan::Step::Do::Bytes:
        std::memcpy(target, source, step.bytes);
        break;
      case CopyPlan::Step::Do::Reference:
        copyReference(target, source, copied);
        break;
      case CopyPlan::Step::Do::Assign:
        step.type->assign(target, source);
        break;
      case CopyPlan::Step::Do::Walk:
        copyValue(*step.type, target, source, copied);
        break;
    }
  }
}

// The first round is 1, so slots that were never filled, with round 0, do not match it.
CopiedObjects::CopiedObjects() { ++copyRound; }

void CopiedObjects::add(const Object& model, const Object& copy) {
  Handle h = life::of(&model);
  const Handle c = life::of(&copy);
  copies[h.slot & ~Handle::counted] = {copyRound, h.stamp, c.slot, c.stamp};
}

Handle CopiedObjects::operator()(Handle h) const {
  const Copied& entry = copies[h.slot & ~Handle::counted];
  // A handle with the slot of a model but another stamp does not mean that model, so it stays as
  // it is.
  if (entry.round != copyRound || entry.stamp != h.stamp) return h;
  return {entry.slot, entry.stampOfCopy};
}

}  // namespace engine
