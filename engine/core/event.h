#pragma once

#include <cstring>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/ref.h"

namespace engine {

// Writes into the log what went wrong in an object's code. Repetitions are only counted.
void reportException(const char* where, const Object* object, const char* message);

// The border between the engine and a game's code: an exception that leaves the function is
// logged, and the caller goes on.
template <class F>
void guarded(const char* where, const Object* object, F&& function) {
  try {
    function();
  } catch (const std::exception& e) {
    reportException(where, object, e.what());
  } catch (...) {
    reportException(where, object, "an exception of unknown kind");
  }
}

// An argument that clips, buttons and files pass to an operation called by name.
struct Argument {
  enum class Kind : int { None, Whole, Decimal, Text };
  Kind kind = Kind::None;
  double number = 0;
  std::string text;

  Argument() = default;
  Argument(int value) : kind(Kind::Whole), number(value) {}
  Argument(float value) : kind(Kind::Decimal), number(value) {}
  Argument(double value) : kind(Kind::Decimal), number(value) {}
  Argument(std::string value) : kind(Kind::Text), text(std::move(value)) {}
  Argument(const char* value) : kind(Kind::Text), text(value) {}
};

// A handler that a scene file names.
struct WiredCall {
  Ref<Object> target;  // a component, or a scene object: then all its components are asked
  std::string operation;
  Argument argument;

  void run() const;
};

// Handlers that hear of something. They may come and go while it is raised; handlers of dead
// objects are skipped; one that throws does not keep the others from hearing.
template <class... Arguments>
class Event {
 public:
  std::vector<WiredCall> wired;

  template <class Owner, class Base>
  void add(Owner* owner, void (Base::*handler)(Arguments...)) {
    toChange().push_back(entry(owner, handler));
  }
  template <class Owner, class Base>
  void remove(Owner* owner, void (Base::*handler)(Arguments...)) {
    if (!entries_) return;
    Entry gone = entry(owner, handler);
    std::vector<Entry>& all = toChange();
    for (auto e = all.begin(); e != all.end(); ++e)
      if (e->owner == gone.owner && e->invoke == gone.invoke &&
          !std::memcmp(e->member, gone.member, sizeof e->member)) {
        all.erase(e);
        return;
      }
  }
  // A handler without a name; it goes with its owner, or by removeAll.
  template <class Owner>
  void add(Owner* owner, std::function<void(Arguments...)> handler) {
    Entry e;
    e.owner = Ref<Object>(life::toObject(owner));
    e.function = std::move(handler);
    toChange().push_back(std::move(e));
  }
  template <class Owner>
  void removeAll(Owner* owner) {
    Ref<Object> gone(life::toObject(owner));
    if (entries_) std::erase_if(toChange(), [&](const Entry& e) { return e.owner == gone; });
  }
  void clear() {
    entries_.reset();
    wired.clear();
  }
  bool empty() const { return (!entries_ || entries_->empty()) && wired.empty(); }

  void raise(Arguments... arguments) const {
    std::shared_ptr<const std::vector<Entry>> now = entries_;
    std::vector<WiredCall> calls = wired;
    for (std::size_t i = 0; now && i < now->size(); ++i) {
      const Entry& e = (*now)[i];
      Object* owner = e.owner.get();
      if (!owner) continue;
      guarded("event handler", owner, [&] {
        e.function ? e.function(arguments...) : e.invoke(owner, e.member, arguments...);
      });
    }
    for (const WiredCall& call : calls) call.run();
  }
  void operator()(Arguments... arguments) const { raise(arguments...); }

 private:
  struct Entry {
    Ref<Object> owner;
    void (*invoke)(Object*, const void* member, Arguments...) = nullptr;
    alignas(void*) char member[2 * sizeof(void*)] = {};
    std::function<void(Arguments...)> function;
  };

  template <class Owner, class Base>
  static Entry entry(Owner* owner, void (Base::*handler)(Arguments...)) {
    static_assert(sizeof handler <= sizeof Entry::member);
    Entry e;
    e.owner = Ref<Object>(life::toObject(owner));
    std::memcpy(e.member, &handler, sizeof handler);
    e.invoke = [](Object* object, const void* member, Arguments... arguments) {
      void (Base::*h)(Arguments...);
      std::memcpy(&h, member, sizeof h);
      if constexpr (std::is_base_of_v<Object, Owner>)
        (static_cast<Owner*>(object)->*h)(arguments...);
      else
        (dynamic_cast<Owner*>(object)->*h)(arguments...);
    };
    return e;
  }

  // Never while somebody walks the list: then it is copied first.
  std::vector<Entry>& toChange() {
    if (!entries_) entries_ = std::make_shared<std::vector<Entry>>();
    if (entries_.use_count() > 1) entries_ = std::make_shared<std::vector<Entry>>(*entries_);
    // Events of a class outlive many scenes with all their handlers.
    if (entries_->size() == entries_->capacity())
      std::erase_if(*entries_, [](const Entry& e) { return life::isOver(e.owner.handle()); });
    return *entries_;
  }

  std::shared_ptr<std::vector<Entry>> entries_;
};

}  // namespace engine
