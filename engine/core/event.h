#pragma once

#include <cstring>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/ref.h"

namespace engine {

// Logs an error in an object's code. If it keeps recurring, it is logged less and less often.
void reportException(const char* where, const Object* object, const char* message);

// Calls code of the game from the engine. Exceptions are logged, and the caller continues.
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

// An operation that a file names as the handler of an event.
struct WiredCall {
  Ref<Object> target;  // a component, or an object, which passes the call to all its components
  std::string operation;
  Argument argument;

  void run() const;
};

// A list of handlers. Changes while the event is being raised take effect the next time. Handlers
// of destroyed objects are skipped, and one that throws does not stop the others.
template <class... Arguments>
class Event {
 public:
  std::vector<WiredCall> wired;

  template <class Owner, class Base>
  void add(Owner* owner, void (Base::*handler)(Arguments...)) {
    entriesForChange().push_back(entry(owner, handler));
  }
  template <class Owner, class Base>
  void remove(Owner* owner, void (Base::*handler)(Arguments...)) {
    if (!entries_) return;
    Entry gone = entry(owner, handler);
    std::vector<Entry>& all = entriesForChange();
    for (auto e = all.begin(); e != all.end(); ++e)
      if (e->owner == gone.owner && e->invoke == gone.invoke &&
          !std::memcmp(e->member, gone.member, sizeof e->member)) {
        all.erase(e);
        return;
      }
  }
  // Adds a handler that only `removeAll`, `clear` or the end of its owner removes.
  template <class Owner>
  void add(Owner* owner, std::function<void(Arguments...)> handler) {
    Entry e;
    e.owner = Ref<Object>(life::toObject(owner));
    e.function = std::move(handler);
    entriesForChange().push_back(std::move(e));
  }
  template <class Owner>
  void removeAll(Owner* owner) {
    Ref<Object> gone(life::toObject(owner));
    if (entries_)
      std::erase_if(entriesForChange(), [&](const Entry& e) { return e.owner == gone; });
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

  // Returns the list for changes. While `raise` is going through it, that is a copy.
  std::vector<Entry>& entriesForChange() {
    if (!entries_) entries_ = std::make_shared<std::vector<Entry>>();
    if (entries_.use_count() > 1) entries_ = std::make_shared<std::vector<Entry>>(*entries_);
    // Static events outlive many scenes, so handlers of destroyed objects are removed here.
    if (entries_->size() == entries_->capacity())
      std::erase_if(*entries_, [](const Entry& e) { return life::isOver(e.owner.handle()); });
    return *entries_;
  }

  std::shared_ptr<std::vector<Entry>> entries_;
};

}  // namespace engine
