/*
 * Carries the properties of an entity from its owner to the copies in other games. On the owner's
 * side, step() collects what has changed and pack() splits it into parcels, while writeAll()
 * writes the full state for a newcomer. A copy starts with becomeCopy(), takes parcels in
 * receive() and moves towards the new values in glide(). Properties are identified by their
 * position in `all_`, so all games must declare them in the same order and use the same limits.
 */
#include "engine/net/state.h"

#include "engine/animation/animator.h"
#include "engine/net/exchange.h"

namespace engine::net {

namespace {

// Copies reach a new position later than they could, so as to keep moving if an update is late.
constexpr float delay = 2.5f * stepSeconds;

struct Class {
  std::string_view name;
  MakeProperties make;
};
// Made on first use, because Definition objects in other files may register before this file's own
// globals exist.
std::map<int, Class>& classes() {
  static std::map<int, Class> all;
  return all;
}

// Five properties need 3 bits, which can also express 5 to 7; receive() therefore checks the place
// it reads.
int idBits(std::size_t properties) { return std::max(1, int(std::bit_width(properties))); }

// Measures the value alone. The header and the places that pack() adds come on top of
// `limits_.bits`.
int bitsOf(const Property& property) {
  Packet alone;
  property.write(alone);
  return alone.size();
}

}  // namespace

// --- Classes ---

void define(int number, std::string_view name, MakeProperties make) {
  classes()[number] = {name, make};
}

int numberOf(std::string_view name) {
  for (const auto& [number, one] : classes())
    if (one.name == name) return number;
  return 0;
}

std::unique_ptr<Properties> makeProperties(int number) {
  const auto found = classes().find(number);
  return found == classes().end() ? nullptr : found->second.make();
}

std::unique_ptr<Properties> makeProperties(std::string_view name) {
  return makeProperties(numberOf(name));
}

// --- The owner ---

std::vector<State::Parcel> State::step(Moves moves) {
  std::vector<Property*> sure, loose, changes;
  for (Property* p : all_) {
    if (animator_ && p->sending_.animated && p->isSentToNewcomers()) p->take(*animator_);
    p->step();
    // A value that moves in two updates and then rests is sent loosely twice, then once more
    // reliably, then no longer.
    if (!p->changed_ && !p->sentUnreliably_) continue;
    // Moving values are sent again soon, so they may get lost. Their final value must arrive.
    const bool movesOn = p->changed_ && p->sending_.snap > 0;
    // Leaves changed_ set, so the value goes out with a later update.
    if (movesOn && moves == Moves::Wait) continue;
    if (p->changed_) changes.push_back(p);
    (movesOn ? loose : sure).push_back(p);
    p->sentUnreliably_ = movesOn;
    p->changed_ = false;
  }
  std::vector<Parcel> parcels;
  pack(std::move(sure), false, parcels);
  pack(std::move(loose), true, parcels);
  tell(changes);
  return parcels;
}

void State::pack(std::vector<Property*> chosen, bool mayGetLost,
                 std::vector<Parcel>& parcels) const {
  const auto priority = [](const Property* p) { return std::clamp(p->sending_.priority, 1, 100); };
  std::stable_sort(chosen.begin(), chosen.end(),
                   [&](auto* a, auto* b) { return priority(a) > priority(b); });
  for (std::size_t from = 0; from < chosen.size();) {
    std::size_t to = from;
    // With a limit of 512 bits, values of 300, 200 and 100 add up to 300, 500 and 600, so the
    // third starts the next packet.
    for (int bits = 0; to < chosen.size() && int(to - from) < limits_.properties; ++to) {
      bits += bitsOf(*chosen[to]);
      if (bits > limits_.bits && to > from) break;  // a single large one is still sent
    }
    Packet packet;
    packet.write(to < chosen.size());
    packet.writeBits(std::uint32_t(to - from), std::bit_width(std::uint32_t(limits_.properties)));
    for (; from < to; ++from) {
      const auto place = std::find(all_.begin(), all_.end(), chosen[from]) - all_.begin();
      packet.writeBits(std::uint32_t(place), idBits(all_.size()));
      chosen[from]->write(packet);
    }
    parcels.push_back({std::move(packet), mayGetLost});
  }
}

// Writes no places, so becomeCopy() must skip exactly the same properties in the same order.
void State::writeAll(Packet& packet) {
  for (Property* p : all_) {
    if (!p->isSentToNewcomers()) continue;
    if (animator_ && p->sending_.animated) p->take(*animator_);
    p->step();
    p->write(packet);
  }
}

// --- A copy ---

void State::becomeCopy(Packet& packet) {
  copy_ = true;
  for (Property* p : all_) {
    if (!p->isSentToNewcomers()) continue;
    p->read(packet);
    p->glide(1);
  }
}

void State::reportInitialValues() {
  std::vector<Property*> changes;
  for (Property* p : all_)
    if (std::exchange(p->changed_, false)) changes.push_back(p);
  tell(changes);
}

void State::receive(Packet& packet, bool couldGetLost) {
  const bool moreFollows = packet.readBool();
  std::vector<Property*> changes;
  const int count = int(packet.readBits(std::bit_width(std::uint32_t(limits_.properties))));
  for (int i = 0; i < count; ++i) {
    const std::uint32_t place = packet.readBits(idBits(all_.size()));
    if (place >= all_.size()) throw Nonsense("a state has no such property");
    Property* p = all_[place];
    p->read(packet);
    if (p->sending_.snap > 0) secondsToGo_ = delay;
    // A game that has just joined gets recent changes twice.
    if (std::exchange(p->changed_, false) || !p->isSentToNewcomers()) changes.push_back(p);
  }
  if (!couldGetLost) {
    // A property occurs at most once in an update, so more changes than properties cannot be
    // right.
    if (arriving_.size() > all_.size()) throw Nonsense("a step of a state has no end");
    arriving_.insert(arriving_.end(), changes.begin(), changes.end());
    if (moreFollows) return;
    // Parcels that may get lost do not wait for others; reliable ones are held back until the last
    // has come, so listeners see the whole update.
    changes = std::exchange(arriving_, {});
  }
  if (animator_)
    for (const Property* p : changes)
      if (p->sending_.animated) p->give(*animator_);
  for (Property* p : changes) p->arrived();
  tell(changes);
}

void State::glide(float seconds) {
  const bool isNews = secondsToGo_ > 0;
  // With 0.04 s to go and frames of 0.01 s, the shares of the remaining way are 1/4, 1/3, 1/2 and
  // 1, which gives an even speed.
  const float share = std::min(1.f, seconds / (isNews ? secondsToGo_ : delay));
  if (isNews) secondsToGo_ -= seconds;
  for (Property* p : all_) {
    if (p->sending_.snap <= 0 || !(isNews || p->sending_.returns)) continue;
    p->glide(share);
    if (animator_ && p->sending_.animated) p->give(*animator_);
  }
}

// --- Both ---

// A change of "DungeonMap.Map[]" is reported to listeners of "DungeonMap" and of the full path.
void State::tell(const std::vector<Property*>& changes) {
  if (listeners_.empty()) return;
  for (const Property* p : changes) {
    if (!p->hasListeners()) continue;
    const std::string path = p->path();
    for (std::size_t end = 0; end != path.npos;) {
      end = path.find('.', end + 1);
      const auto found = listeners_.find(path.substr(0, end));
      // A handler may call changed() for a new path, as inserting into a map leaves `found` valid.
      if (found != listeners_.end()) found->second(p->element());
    }
  }
}

void State::animator(const Ref<Animator>& animator) {
  animator_ = animator;
  // Makes the handler on an earlier animator do nothing, since its weak pointer has now expired.
  self_.reset();
  if (!animator) return;
  if (copy_) {
    for (const Property* p : all_)
      if (p->sending_.animated && p->isSentToNewcomers()) p->give(*animator);
    return;
  }
  self_ = std::make_shared<State*>(this);
  animator->onTrigger.add(animator.get(), [self = std::weak_ptr(self_)](std::string name) {
    if (const auto state = self.lock()) (*state)->markTrigger(name);
  });
}

// Triggers are the animated properties that newcomers do not get. They are marked as they happen,
// while step() reads the other parameters from the animator.
void State::markTrigger(std::string_view name) {
  for (Property* p : all_)
    if (p->sending_.animated && !p->isSentToNewcomers() && p->name() == name) p->mark();
}

}  // namespace engine::net
