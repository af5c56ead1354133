#pragma once

#include "engine/net/property.h"

namespace engine::net {

// Games that receive an event of an entity. The controller in these names is the owner.
enum class EntityTargets : std::uint8_t {
  Everyone = 1,
  EveryoneExceptOwner = 3,
  EveryoneExceptController = 5,
  OnlyController = 7,
  OnlyOwner = 9,
  OnlySelf = 11,
  EveryoneExceptOwnerAndController = 13,
  OnlyControllerAndOwner = 15
};
// Games that receive an event of the session.
enum class GlobalTargets : std::uint8_t {
  Everyone = 2,
  Others = 4,
  OnlyServer = 6,
  AllClients = 8,
  Connection = 10,
  OnlySelf = 12
};
enum class Reliability : std::uint8_t { Unreliable = 0, ReliableOrdered = 2 };

// Something that happens once and is sent to other games: to the listeners of an entity, or to the
// global ones. All of its properties are always sent.
//
//   class Event_OnRoll : public engine::net::EventOf<Event_OnRoll> {
//    public:
//     using EventOf::EventOf;
//   };
//   const engine::net::Definition<Event_OnRoll> onRoll(16);
//
//   Event_OnRoll(entity).Send();
class Event : public Properties {
 public:
  // Throws if the entity is empty or not attached.
  explicit Event(const Ref<Entity>& entity, EntityTargets targets = EntityTargets::Everyone,
                 Reliability reliability = Reliability::Unreliable);
  explicit Event(GlobalTargets targets = GlobalTargets::Everyone,
                 Reliability reliability = Reliability::ReliableOrdered);
  explicit Event(Reliability reliability) : Event(GlobalTargets::Everyone, reliability) {}
  explicit Event(int connection, Reliability reliability = Reliability::ReliableOrdered);

  // All recipients, including this game, get it later in this frame at the earliest.
  void Send() const;

  bool FromSelf() const;                  // raised by this game
  int RaisedBy() const { return from_; }  // number of the game that raised it
  bool IsFromHost() const;
  bool IsFromOwner() const;  // raised by the entity's owner
  // Whether the sender had the right to raise it. If not, it is ignored.
  virtual bool IsAllowed() const { return true; }
  const Ref<Entity>& entity() const { return entity_; }
  std::string ToString() const;  // "[Event_ShowPopup PopupText=Hello]"

  virtual std::string_view name() const = 0;
  virtual void dispatch(Component& listener) = 0;

 private:
  friend struct Exchange;
  Ref<Entity> entity_;
  std::uint8_t targets_;
  Reliability reliability_;
  int connection_ = 0, from_ = 0;
};

// Base class for components that receive events of this class.
template <class E>
class Hears {
 public:
  virtual ~Hears() = default;
  virtual void OnEvent(E& event) = 0;
};

template <class Self>
class EventOf : public Event {
 public:
  using Event::Event;
  std::string_view name() const override { return className<Self>(); }
  void dispatch(Component& listener) override {
    if (auto* hears = dynamic_cast<Hears<Self>*>(&listener))
      hears->OnEvent(static_cast<Self&>(*this));
  }
};

}  // namespace engine::net
