#pragma once

#include <map>

#include "engine/net/packet.h"
#include "engine/net/property.h"

namespace engine::net {

// What the owner of an entity sends to the other games. Each kind has its own class:
//
//   class DoorState : public engine::net::State {
//    public:
//     engine::net::Bool needsKey{*this, "needsKey"};
//   };
//   const engine::net::Definition<DoorState> doorState(39);  // the number is sent
//
// Everything that the owner changes between two updates arrives together.
class State : public Properties {
 public:
  struct Limits {
    int bits = 512, properties = 16;  // in one packet; an update can have several
    bool coarsePlace = false;         // sends the first position in steps of 0.05, within ±64
  };
  State() = default;
  explicit State(Limits limits) : limits_(limits) {}

  // Raised in all games, including the owner's, when everything that was sent together has arrived.
  // The path is that of a property or of a group ("Attributes", "Map[]", "DungeonMap.MinX").
  // Handlers get the index in the array, or -1.
  engine::Event<int>& changed(const std::string& path) { return listeners_[path]; }

  // Sends the parameters and triggers of this animator, by the properties with the same names.
  void animator(const Ref<Animator>& animator);

 private:
  friend struct Exchange;

  // For the owner
  struct Parcel {
    Packet packet;
    bool mayGetLost;
  };
  // Returns the changes since the last update. With Wait, values that are still moving are left
  // out.
  enum class Moves { Go, Wait };
  std::vector<Parcel> step(Moves moves);
  void writeAll(Packet& packet);  // for a game that does not know the entity yet

  // For copies. Invalid data throws.
  void becomeCopy(Packet& everything);
  void reportInitialValues();  // reports the initial values to the listeners
  void receive(Packet& parcel, bool couldGetLost);
  void glide(float seconds);

  void pack(std::vector<Property*> chosen, bool mayGetLost, std::vector<Parcel>& parcels) const;
  void tell(const std::vector<Property*>& changes);
  void markTrigger(std::string_view name);

  Limits limits_;
  std::map<std::string, engine::Event<int>> listeners_;
  Ref<Animator> animator_;
  std::shared_ptr<State*> self_;     // for the animator, which may outlive this
  std::vector<Property*> arriving_;  // changes in an update that is not complete yet
  float secondsToGo_ = 0;            // until a copy reaches what has arrived
};

// Registers a class of states or events under a number, which must be the same in all games. To be
// defined once per class, in a .cpp file.
template <class T>
struct Definition {
  explicit Definition(int number);
};

using MakeProperties = std::unique_ptr<Properties> (*)();
void define(int number, std::string_view name, MakeProperties make);
std::unique_ptr<Properties> makeProperties(int number);             // null: unknown
std::unique_ptr<Properties> makeProperties(std::string_view name);  // null: unknown
int numberOf(std::string_view name);                                // 0: unknown

template <class T>
Definition<T>::Definition(int number) {
  define(number, className<T>(),
         []() -> std::unique_ptr<Properties> { return std::make_unique<T>(); });
}

}  // namespace engine::net
