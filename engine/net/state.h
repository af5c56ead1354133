#pragma once

#include <map>

#include "engine/net/packet.h"
#include "engine/net/property.h"

namespace engine::net {

// What the owner of an entity tells the other programs about it. One class for each kind:
//
//   class DoorState : public engine::net::State {
//    public:
//     engine::net::Bool needsKey{*this, "needsKey"};
//   };
//   const engine::net::Definition<DoorState> doorState(39);  // the number travels
//
// What the owner writes between two steps arrives together.
class State : public Properties {
 public:
  struct Limits {
    int bits = 512, properties = 16;  // in one packet; a step can take several
    bool coarsePlace = false;  // a new entity's place is sent within 64 cells, to a twentieth
  };
  State() = default;
  explicit State(Limits limits) : limits_(limits) {}

  // Raised in every program, the owner's too, when all that arrived together is there. The path is
  // that of a property or of a group that holds it ("Attributes", "Map[]", "DungeonMap.MinX");
  // handlers get the element of an array, or -1.
  engine::Event<int>& changed(const std::string& path) { return listeners_[path]; }

  // From now on its parameters and triggers travel with the properties that mirror them.
  void animator(const Ref<Animator>& animator);

 private:
  friend struct Exchange;

  // The owner's
  struct Parcel {
    Packet packet;
    bool mayGetLost;
  };
  // What has changed since the last one. Things that move on can wait for the next.
  enum class Moves { Go, Wait };
  std::vector<Parcel> step(Moves moves);
  void everything(Packet& packet);  // that lasts, for a program that knows nothing of it yet

  // A copy's. Nonsense throws.
  void becomeCopy(Packet& everything);
  void tellAll();  // the listeners, of what it began with
  void receive(Packet& parcel, bool couldGetLost);
  void glide(float seconds);

  void pack(std::vector<Property*> chosen, bool mayGetLost, std::vector<Parcel>& parcels) const;
  void tell(const std::vector<Property*>& changes);
  void hearTrigger(std::string_view name);

  Limits limits_;
  std::map<std::string, engine::Event<int>> listeners_;
  Ref<Animator> animator_;
  std::shared_ptr<State*> self_;     // for the animator, which can live longer
  std::vector<Property*> arriving_;  // of a step whose last parcel is still to come
  float secondsToGo_ = 0;            // until a copy shows what has arrived
};

// Lets all programs know a class of states or events by its number. One for each, in a .cpp.
template <class T>
struct Definition {
  explicit Definition(int number);
};

using MakeProperties = std::unique_ptr<Properties> (*)();
void define(int number, std::string_view name, MakeProperties make);
std::unique_ptr<Properties> makeProperties(int number);             // none: no such class
std::unique_ptr<Properties> makeProperties(std::string_view name);  // the same
int numberOf(std::string_view name);                                // 0: no such class

template <class T>
Definition<T>::Definition(int number) {
  define(number, className<T>(),
         []() -> std::unique_ptr<Properties> { return std::make_unique<T>(); });
}

}  // namespace engine::net
