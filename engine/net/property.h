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

using EntityId = std::uint32_t;  // the same in all games of a session; 0: none

// The name of a property or group of properties. Elements of an array share the array's name.
struct Member {
  std::string_view name;
  int element = -1;

  Member(const char* name) : name(name) {}
  Member(std::string_view name, int element) : name(name), element(element) {}
};

// Properties that are sent together: a state, an event, or a named part of one. They are members of
// a derived class, and must have the same order in all games:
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

  const std::vector<Property*>& all() const { return all_; }  // including those of its parts

 private:
  friend class Property;
  friend class State;
  Properties& whole() { return whole_ ? whole_->whole() : *this; }

  Properties* whole_ = nullptr;  // null in a state or event itself
  Member member_{""};
  std::vector<Property*> all_;
  bool copy_ = false;  // of another game's state: only changed by what arrives
};

// The values that can be sent, and their precision. These determine the number of bits.
struct Range {
  float least = 0, most = 0;  // both 0: not sent, and read as 0
  float precision = 0;        // 0: a plain float

  int bits() const;
  void write(Packet& packet, float value) const;
  float read(Packet& packet) const;
};
constexpr Range wholeFloat{-3.4e38f, 3.4e38f, 0};

struct Sending {
  int priority = 1;       // 1 to 100: if not all fit into one packet, higher ones are sent first
  bool animated = false;  // follows the parameter with this name in the state's animator
  float snap = 0;         // above 0: copies move smoothly, except over longer distances
  bool returns = false;   // a copy moved by something else returns
};

// A value of a state or event. New values are clamped, and sent with the next update if different.
class Property {
 public:
  Property(Properties& in, Member member, Sending sending = {});
  virtual ~Property() = default;
  Property(const Property&) = delete;
  Property& operator=(const Property&) = delete;

  std::string_view name() const { return member_.name; }
  int element() const { return member_.element; }  // -1: not in an array
  // For example "Attributes.HP_cur", "Map[]" or "ObjectsArray[].ObjectScale".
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

  virtual void take(Animator&) {}         // reads the owner's animator
  virtual void give(Animator&) const {}   // changes the copy's animator
  virtual void step() {}                  // called before the owner's state is sent
  virtual void glide(float /*share*/) {}  // moves a copy towards its new value
  virtual void arrived() {}               // called after the whole update
  // False if games that join later do not get it.
  virtual bool isSentToNewcomers() const { return true; }
  // False if its changes are not reported to State::changed.
  virtual bool hasListeners() const { return true; }

  const Properties &in_, &whole_;
  Member member_;
  Sending sending_;
  bool changed_ = false;         // since the last update; in a copy: by the current one
  bool sentUnreliably_ = false;  // the last value may have been lost on the way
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
  void operator()(Vec3 value);  // z is not clamped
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

// Refers to another entity or none. It reads as empty as long as that entity has not arrived.
class EntityLink : public Property {
 public:
  using Property::Property;
  Ref<Entity> operator()() const;
  void operator()(const Ref<Entity>& entity);
  EntityId id() const { return id_; }
  void id(EntityId id);
  int owner() const;  // number of its game, even after its end; 0: none
  void write(Packet& packet) const override;
  void read(Packet& packet) override;
  std::string text() const override;

 private:
  EntityId id_ = 0;
};

// Any object of a class that can write itself to a packet; see session.h.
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

// A signal from the owner that every other game gets once. Can be the trigger of an animator.
class Trigger : public Property {
 public:
  using Property::Property;
  void operator()() { mark(); }
  engine::Event<> raised;  // in the other games

  void write(Packet&) const override {}
  void read(Packet&) override {}
  std::string text() const override { return {}; }

 private:
  void give(Animator& animator) const override;
  void arrived() override { raised(); }
  bool isSentToNewcomers() const override { return false; }
};

// The position and angle of a scene object. Each update has the owner's, and copies follow.
class Transform : public Property {
 public:
  struct Ranges {
    Range x, y, angle;   // the angle keeps its value if it is not sent
    bool local = false;  // relative to the parent
  };

  Transform(Properties& in, Member member, Ranges ranges, Sending sending = {});
  void bind(const Ref<SceneObject>& object);  // empty: nothing is moved or sent
  void jump();                                // copies jump to the current position
  void yields(bool y) { yields_ = y; }        // for a copy: something may push it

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
  Place place_;         // the owner's: as last sent; a copy's: its target
  bool jumps_ = false;  // without gliding
  bool known_ = false;  // in a copy: it has been received
  bool yields_ = false;
};

// A fixed number of properties or groups with the same name.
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
