/*
 * Keeps rooms and tickets in two maps under one mutex, which each public method here locks first.
 * create() stores a hidden room and issues its host's ticket. Redeeming that ticket gives the room
 * its opening number, and only then do list() and join() find it. Expired tickets are cleared at
 * the start of create(), join() and redeem(), not by a timer.
 */
#include "services/rooms.h"

#include <algorithm>
#include <chrono>

#include "services/frame.h"
#include "services/identity.h"

namespace services {

namespace {

constexpr std::size_t mostRooms = 2000, mostTickets = 4000;
constexpr long ticketSeconds = 60;

long secondsNow() {
  return long(std::chrono::duration_cast<std::chrono::seconds>(
                  std::chrono::steady_clock::now().time_since_epoch())
                  .count());
}

}  // namespace

// Like isCrowd() and forgetExpired(), this expects the caller to hold the mutex. It must not lock
// it again, as std::mutex is not recursive.
std::string Rooms::issue(Seat seat, Caller caller) {
  const std::string text = randomHex(ticketLength / 2);
  tickets_[text] = {std::move(seat), secondsNow() + ticketSeconds, caller};
  return text;
}

// Also removes the rooms whose hosts never came.
void Rooms::forgetExpired() {
  std::erase_if(tickets_, [&, now = secondsNow()](const auto& entry) {
    const Issued& ticket = entry.second;
    // A ticket issued in second 100 still works in second 159 and is gone in second 160.
    if (ticket.until > now) return false;
    // redeem() erases the tickets it accepts, so a host's ticket that is still here belongs to a
    // room that was never opened.
    if (ticket.seat.isHost) rooms_.erase(ticket.seat.room);
    return true;
  });
}

void Rooms::links(std::map<Caller, std::size_t> ofCallers) {
  std::lock_guard lock(mutex_);
  links_ = std::move(ofCallers);
}

// Unused tickets count as links, because their owners are about to connect.
bool Rooms::isCrowd(Caller caller) const {
  const auto taken = links_.find(caller);
  // A caller without an entry in the links is never a crowd, however many tickets it holds.
  // Otherwise 100 links and 28 unused tickets reach the limit of 128.
  return taken != links_.end() &&
         taken->second +
                 std::size_t(std::ranges::count_if(
                     tickets_, [&](const auto& entry) { return entry.second.caller == caller; })) >=
             mostLinksOfCaller;
}

Rooms::Ticket Rooms::create(Room room, Caller caller) {
  std::lock_guard lock(mutex_);
  forgetExpired();
  if (isCrowd(caller)) return {{}, Refusal::Crowd};
  // There must be links for the whole room: with 7 left, a room for 8 is refused.
  if (rooms_.size() >= mostRooms || tickets_.size() >= mostTickets ||
      linksLeft_ < std::size_t(room.most))
    return {{}, Refusal::TooMany};
  if (rooms_.contains(room.id)) return {{}, Refusal::Exists};
  // Copied first, because the room is moved into the map before the ticket is put together.
  const std::string id = room.id, token = room.token;
  const int most = room.most;
  rooms_[id] = {std::move(room)};
  return {issue({id, true, most}, caller), Refusal::None, token};
}

Rooms::Ticket Rooms::join(const std::string& id, Caller caller) {
  std::lock_guard lock(mutex_);
  forgetExpired();
  const auto found = rooms_.find(id);
  if (found == rooms_.end() || !found->second.opened) return {{}, Refusal::Gone};
  const Entry& room = found->second;
  if (room.connections >= room.most) return {{}, Refusal::Full};
  if (isCrowd(caller)) return {{}, Refusal::Crowd};
  if (tickets_.size() >= mostTickets || !linksLeft_) return {{}, Refusal::TooMany};
  return {issue({id, false, room.most}, caller), Refusal::None, room.token, room.key};
}

std::vector<Room> Rooms::list() const {
  std::lock_guard lock(mutex_);
  std::vector<const Entry*> found;
  for (const auto& [id, room] : rooms_)
    if (room.opened) found.push_back(&room);
  // The map is sorted by id, so the order of opening has to be restored. The pointers stay valid
  // while the lock is held.
  std::sort(found.begin(), found.end(),
            [](const Entry* a, const Entry* b) { return a->opened < b->opened; });
  std::vector<Room> rooms;
  for (const Entry* room : found) rooms.push_back(*room);
  return rooms;
}

std::optional<Rooms::Seat> Rooms::redeem(const std::string& ticket) {
  std::lock_guard lock(mutex_);
  forgetExpired();
  const auto found = tickets_.find(ticket);
  if (found == tickets_.end()) return {};
  const Seat seat = found->second.seat;
  // The ticket is used up even if its room turns out to be gone. The seat was copied above, as
  // erasing destroys the original.
  tickets_.erase(found);
  const auto room = rooms_.find(seat.room);
  if (room == rooms_.end()) return {};
  if (seat.isHost) {
    // Counts from 1, because 0 marks a room whose host has not connected.
    room->second.opened = ++opened_;
    room->second.connections = 1;
  }
  return seat;
}

void Rooms::publish(const std::string& id, std::string token) {
  std::lock_guard lock(mutex_);
  const auto room = rooms_.find(id);
  // A token that is too long is ignored, and the room keeps its former one.
  if (room != rooms_.end() && token.size() <= longestToken) room->second.token = std::move(token);
}

void Rooms::count(const std::string& id, int connections) {
  std::lock_guard lock(mutex_);
  if (const auto room = rooms_.find(id); room != rooms_.end())
    room->second.connections = connections;
}

void Rooms::close(const std::string& id) {
  std::lock_guard lock(mutex_);
  rooms_.erase(id);
  // Another room may soon have the same id.
  std::erase_if(tickets_, [&](const auto& entry) { return entry.second.seat.room == id; });
}

}  // namespace services
