#pragma once

#include <deque>

#include "engine/core/types/values.h"

namespace engine {
class Animator;
}

namespace engine::net {

class Entity;
class Packet;
class Property;
class Token;

using EntityId = std::uint32_t;  // the same in all programs of a session; 0: none

// The name of a property or of a group of them; an element of an array has its array's.
struct Member {
  std::string_view name;
  int element = -1;

  Member(const char* name) : name(name) {}
  Member(std::string_view name, int element) : name(name), element(element) {}
};

// Properties that travel together: a state, an event, or a named part of one. They are members of
// a class that derives from this, in the order in which every program knows them:
//
//   class CreatureAtts : public engine::net::Properties {
//    public:
//     using Properties::Properties;
//     engine::net::Float HP_cur{*this, "HP_cur", {0, 2048, 0.1f}, {.priority = 3}};
//   };
//
//   state.Attributes.HP_cur(12.5f);
//   float health = state.Attributes.HP_cur();
class Properties {
 public:
  Properties() = default;
  Properties(Properties& whole, Member member) : whole_(&whole), member_(member) {}
  virtual ~Properties() = default;
  Properties(const Properties&) = delete;
  Properties& operator=(const Properties&) = delete;

  const std::vector<Property*>& all() const { return all_; }  // of a whole: its parts' included

 private:
  friend class Property;
  friend class State;
  Properties& whole() { return whole_ ? whole_->whole() : *this; }

  Properties* whole_ = nullptr;  // none: a state or event itself
  Member member_{""};
  std::vector<Property*> all_;
  bool copy_ = false;  // of another program's: only what arrives changes it
};

// The values that travel, and how exactly. The bits follow from it.
struct Range {
  float least = 0, most = 0;  // both 0: the value is not sent, and arrives as 0
  float precision = 0;        // 0: a float as it is

  int bits() const;
  void write(Packet& packet, float value) const;
  float read(Packet& packet) const;
};
constexpr Range wholeFloat{-3.4e38f, 3.4e38f, 0};

struct Sending {
  int priority = 1;       // 1 to 100: the highest go first when not all fit into one packet
  bool animated = false;  // mirrors the parameter of this name of the state's animator
  float snap = 0;         // above 0: others see it move smoothly, except for longer jumps
  bool returns = false;   // a copy that something else has moved comes back
};

// One value of a state or event. A new value is brought into its range; one that differs goes to
// the other programs with the next step.
class Property {
 public:
  Property(Properties& in, Member member, Sending sending = {});
  virtual ~Property() = default;
  Property(const Property&) = delete;
  Property& operator=(const Property&) = delete;

  std::string_view name() const { return member_.name; }
  int element() const { return member_.element; }  // -1: not of an array
  // "Attributes.HP_cur", "Map[]", "ObjectsArray[].ObjectScale"
  std::string path() const;

  virtual void write(Packet& packet) const = 0;
  virtual void read(Packet& packet) = 0;
  virtual std::string text() const = 0;

 protected:
  friend class State;
  bool isCopy() const { return whole_.copy_; }
  void mark() { changed_ |= !isCopy(); }
  template <class V>
  void set(V& mine, V value);
  template <class V>
  void receive(V& mine, V value);

  virtual void take(Animator&) {}                     // what the owner's animator has now
  virtual void give(Animator&) const {}               // to the copy's animator
  virtual void step() {}                              // the owner's, before it is sent
  virtual void glide(float /*share*/) {}              // a copy's, of the way to what arrived
  virtual void arrived() {}                           // with all that was sent together
  virtual bool isLasting() const { return true; }     // false: later joiners do not get it
  virtual bool hasListeners() const { return true; }  // of changes

  const Properties &in_, &whole_;
  Member member_;
  Sending sending_;
  bool changed_ = false;   // since it was last sent; of a copy: by what arrives now
  bool restless_ = false;  // its last value was sent in a way that can get lost
};

class Int : public Property {
 public:
  Int(Properties& in, Member member, Int2 range, Sending sending = {});
  int operator()() const { return value_; }
  void operator()(int value);
  void write(Packet& packet) const override;
  void read(Packet& packet) override;
  std::string text() const override;

 private:
  void take(Animator& animator) override;
  void give(Animator& animator) const override;
  int least_, most_, value_ = 0;
};

class Float : public Property {
 public:
  Float(Properties& in, Member member, Range range, Sending sending = {});
  float operator()() const { return value_; }
  void operator()(float value);
  void write(Packet& packet) const override;
  void read(Packet& packet) override;
  std::string text() const override;

 private:
  void take(Animator& animator) override;
  void give(Animator& animator) const override;
  void glide(float share) override;
  Range range_;
  float value_ = 0, goal_ = 0;
};

class Bool : public Property {
 public:
  using Property::Property;
  bool operator()() const { return value_; }
  void operator()(bool value);
  void write(Packet& packet) const override;
  void read(Packet& packet) override;
  std::string text() const override;

 private:
  void take(Animator& animator) override;
  void give(Animator& animator) const override;
  bool value_ = false;
};

class Text : public Property {
 public:
  using Property::Property;
  const std::string& operator()() const { return value_; }
  void operator()(std::string value);
  void write(Packet& packet) const override;
  void read(Packet& packet) override;
  std::string text() const override { return value_; }

 private:
  std::string value_;
};

class Vector : public Property {
 public:
  Vector(Properties& in, Member member, Range x, Range y, Range z = {}, Sending sending = {});
  Vec3 operator()() const { return value_; }
  void operator()(Vec3 value);  // z is kept as it is
  void write(Packet& packet) const override;
  void read(Packet& packet) override;
  std::string text() const override;

 private:
  Range x_, y_, z_;
  Vec3 value_;
};

class Colours : public Property {
 public:
  using Property::Property;
  Colour32 operator()() const { return value_; }
  void operator()(Colour32 value);
  void write(Packet& packet) const override;
  void read(Packet& packet) override;
  std::string text() const override;

 private:
  Colour32 value_;
};

// Another entity, or none; also one that has not arrived yet, which reads as none until then.
class EntityLink : public Property {
 public:
  using Property::Property;
  Ref<Entity> operator()() const;
  void operator()(const Ref<Entity>& entity);
  EntityId id() const { return id_; }
  void id(EntityId id);
  int owner() const;  // its program's number, also once it is gone; 0: none was meant
  void write(Packet& packet) const override;
  void read(Packet& packet) override;
  std::string text() const override;

 private:
  EntityId id_ = 0;
};

// Anything of a class that writes itself; see session.h.
class TokenLink : public Property {
 public:
  using Property::Property;
  const std::shared_ptr<Token>& operator()() const { return value_; }
  void operator()(std::shared_ptr<Token> value);
  void write(Packet& packet) const override;
  void read(Packet& packet) override;
  std::string text() const override;

 private:
  std::shared_ptr<Token> value_;
};

// A signal of the owner, which every other program hears once. With an animator it is the trigger
// of this name.
class Trigger : public Property {
 public:
  using Property::Property;
  void operator()() { mark(); }
  engine::Event<> raised;  // in the other programs

  void write(Packet&) const override {}
  void read(Packet&) override {}
  std::string text() const override { return {}; }

 private:
  void give(Animator& animator) const override;
  void arrived() override { raised(); }
  bool isLasting() const override { return false; }
};

// The place of a scene object: the owner's is sent after each step, the copies follow it.
class Transform : public Property {
 public:
  struct Ranges {
    Range x, y, angle;   // an angle that is not sent stays as it is
    bool local = false;  // relative to the parent
  };

  Transform(Properties& in, Member member, Ranges ranges, Sending sending = {});
  void bind(const Ref<SceneObject>& object);  // none: nothing moves it, and nothing is sent
  void jump();                                // the others take the present place at once
  void yields(bool y) { yields_ = y; }        // of a copy: something pushes it along

  void write(Packet& packet) const override;
  void read(Packet& packet) override;
  std::string text() const override;

 private:
  struct Place {
    Vec2 position;
    float angle = 0;
    friend bool operator==(const Place&, const Place&) = default;
  };
  void step() override;
  void glide(float share) override;
  bool hasListeners() const override { return false; }
  Place present() const;
  void put(const Place& place) const;

  Ranges ranges_;
  Ref<SceneObject> object_;
  Place place_;         // of the owner's: as it was sent; of a copy: where it goes
  bool jumps_ = false;  // there at once
  bool known_ = false;  // of a copy: a place has arrived
  bool yields_ = false;
};

// A fixed number of properties, or of groups of them, with the same name.
template <class Element>
class Array {
 public:
  template <class... Settings>
  Array(Properties& in, std::string_view name, int length, const Settings&... settings) {
    for (int i = 0; i < length; ++i) elements_.emplace_back(in, Member(name, i), settings...);
  }
  int length() const { return int(elements_.size()); }
  Element& operator[](int index) { return elements_.at(std::size_t(index)); }
  const Element& operator[](int index) const { return elements_.at(std::size_t(index)); }
  auto begin() { return elements_.begin(); }
  auto end() { return elements_.end(); }

 private:
  std::deque<Element> elements_;
};

}  // namespace engine::net
