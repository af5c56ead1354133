#include "services/relay.h"

#include <enet/enet.h>
#include <enet/time.h>

#include <algorithm>
#include <set>
#include <stdexcept>
#include <utility>

#include "services/limits.h"

namespace services {

struct Relay::Guest {
  std::shared_ptr<Table> table;
  std::uint16_t number = 0;   // 0: the host has not answered yet
  std::uint16_t request = 0;  // number of the request, until the host has answered
  int place = 0;              // the lowest free one at its arrival
  std::size_t sent = 0;       // bytes since its waiting data was last measured
  std::size_t said = 0;       // bytes that still count for saysTooMuch
  std::uint32_t saidAt = 0;   // time of the last message

  bool saysTooMuch(const ENetPacket& packet);
};

struct Relay::Table {
  std::string id;
  int most = 0;
  std::map<std::uint16_t, ENetPeer*> members, requests;
  std::uint16_t lastMember = 0, lastRequest = 0;
};

namespace {

constexpr std::size_t mostLinks = 1000;
constexpr std::size_t mostUnfinished = 40;  // in addition, for callers who have not used the web
constexpr int receiveBuffer = 1 << 22;      // bytes; the system may allow less
constexpr std::uint16_t hostNumber = 1, lastNumber = 0xfff;
constexpr int nap = 50;  // longest wait for messages, in milliseconds
// For each batch of messages, ENet checks all links. So the relay waits a little for larger
// batches.
constexpr std::chrono::milliseconds gathering(2);
// Bytes that may wait for a link that does not read. A game that is loading a scene needs far less.
constexpr std::size_t mostWaiting = 1 << 22;

thread_local Relay* running = nullptr;

std::size_t waitingFor(const ENetPeer& link) {
  std::size_t bytes = 0;
  for (const ENetList* list : {&link.outgoingCommands, &link.sentReliableCommands})
    for (const ENetListNode* one = list->sentinel.next; one != &list->sentinel; one = one->next)
      bytes += sizeof(ENetOutgoingCommand) +
               reinterpret_cast<const ENetOutgoingCommand*>(one)->fragmentLength;
  return bytes;
}

// Includes the memory that each receiver's queue needs.
std::size_t weightOf(const ENetPacket& packet) {
  return packet.dataLength + sizeof(ENetOutgoingCommand);
}

}  // namespace

// In a crowded fight, a guest's game sends 15 KB per second and the host's 60, never much at once.
// Far more would fill the other players' connections, or slow down other rooms.
bool Relay::Guest::saysTooMuch(const ENetPacket& packet) {
  constexpr std::size_t mostAtOnce = 1 << 19, forgottenEachMillisecond = 64;
  const std::size_t share = number == hostNumber ? 8 : 1;
  const std::uint32_t now = enet_time_get();
  said -= std::min(said, (now - std::exchange(saidAt, now)) * forgottenEachMillisecond * share);
  said += weightOf(packet);
  return said > mostAtOnce * share;
}

Relay::Relay(Rooms& rooms, int port, const Limits* limits, int patience, Watch watch)
    : rooms_(rooms), limits_(limits), patience_(patience), watch_(watch) {
  if (enet_initialize() != 0) throw std::runtime_error("no network");
  ENetAddress address{ENET_HOST_ANY, std::uint16_t(port)};
  if (!limits) enet_address_set_host_ip(&address, "127.0.0.1");
  ENetHost* host = enet_host_create(&address, mostLinks + mostUnfinished, channels, 0, 0);
  if (!host) throw std::runtime_error("port " + std::to_string(port) + " is taken");
  host_ = {host, [](ENetHost* h) { enet_host_destroy(h); }};
  enet_socket_set_option(host->socket, ENET_SOCKOPT_RCVBUF, receiveBuffer);
  if (limits) {
    // The directory refuses too many links with an explanation. The margin is for those that are
    // still connecting or closing.
    host->duplicatePeers = Rooms::mostLinksOfCaller + 16;
    host->intercept = inspectDatagram;
  }
  host->maximumPacketSize = longestFrame;
  host->maximumWaitingData = 8 * longestFrame;
  if (enet_socket_get_address(host->socket, &address) == 0) port_ = address.port;
  thread_ = std::thread([this] { run(); });
}

Relay::~Relay() {
  ends_ = true;
  thread_.join();
  for (std::size_t i = 0; i < host_->peerCount; ++i) {
    delete static_cast<Guest*>(host_->peers[i].data);
    enet_peer_disconnect_now(&host_->peers[i], 0);
  }
  enet_host_flush(host_.get());
}

void Relay::run() {
  running = this;
  while (!ends_) {
    countLinks();
    disconnectStrangers();
    disconnectSlow();
    removeLost();
    ENetEvent event;
    if (enet_host_service(host_.get(), &event, 0) <= 0) {
      std::uint32_t message = ENET_SOCKET_WAIT_RECEIVE;
      if (enet_socket_wait(host_->socket, &message, nap) == 0 && message)
        std::this_thread::sleep_for(gathering);
      continue;
    }
    switch (event.type) {
      case ENET_EVENT_TYPE_CONNECT:
        Watch::disableTimeout(*event.peer);
        // Disables ENet's throttling: it would take slow frames for a bad network, and drop
        // messages on purpose.
        enet_peer_throttle_configure(event.peer, ENET_PEER_PACKET_THROTTLE_INTERVAL,
                                     ENET_PEER_PACKET_THROTTLE_SCALE, 0);
        strangers_.push_back(
            {event.peer, event.peer->connectID, enet_time_get() + std::uint32_t(patience_)});
        break;
      case ENET_EVENT_TYPE_RECEIVE:
        hear(*event.peer, *event.packet, event.channelID);
        if (!event.packet->referenceCount) enet_packet_destroy(event.packet);
        break;
      case ENET_EVENT_TYPE_DISCONNECT:
        lose(*event.peer);
        break;
      default:
        break;
    }
  }
}

// ENet reserves a link for every connection request, for half a minute even if its address is
// forged. Players have asked the web for a ticket before, which is impossible with a forged
// address. Few others are allowed, because some networks use different addresses for TCP and UDP.
int Relay::inspectDatagram(ENetHost* host, ENetEvent*) {
  constexpr int readOn = 0, drop = 1;
  return running->tryAccepting(*host) ? readOn : drop;
}

bool Relay::tryAccepting(const ENetHost& host) {
  const std::uint8_t* to = host.receivedData;
  const bool isKnock =
      host.receivedDataLength > 1 &&
      ((to[0] << 8 | to[1]) & ENET_PROTOCOL_MAXIMUM_PEER_ID) == ENET_PROTOCOL_MAXIMUM_PEER_ID;
  char address[INET_ADDRSTRLEN] = "";
  if (!isKnock) return true;
  enet_address_get_host_ip(&host.receivedAddress, address, sizeof address);
  return limits_->hasCalledLately(callerAt(address)) || ++unfinished_ <= mostUnfinished;
}

void Relay::countLinks() {
  constexpr std::uint32_t pause = 100;  // milliseconds
  if (enet_time_get() - counted_ < pause) return;
  counted_ = enet_time_get();
  const auto count = [this](ENetPeerState state) {
    return std::size_t(std::count_if(host_->peers, host_->peers + host_->peerCount,
                                     [=](const ENetPeer& link) { return link.state == state; }));
  };
  unfinished_ = count(ENET_PEER_STATE_ACKNOWLEDGING_CONNECT);
  rooms_.linksLeft(count(ENET_PEER_STATE_DISCONNECTED));
  if (!limits_) return;
  std::map<Caller, std::size_t> ofCallers;
  for (std::size_t i = 0; i < host_->peerCount; ++i)
    if (host_->peers[i].state != ENET_PEER_STATE_DISCONNECTED)
      ++ofCallers[ENET_NET_TO_HOST_32(host_->peers[i].address.host)];
  rooms_.links(std::move(ofCallers));
}

// Closes links that have shown no ticket in time. Otherwise, a few could keep all players out.
void Relay::disconnectStrangers() {
  for (; !strangers_.empty(); strangers_.pop_front()) {
    const Stranger& one = strangers_.front();
    if (ENET_TIME_LESS(enet_time_get(), one.until)) return;
    if (!one.link->data && one.link->connectID == one.connection)
      enet_peer_disconnect_now(one.link, 0);
  }
}

// Closes links that do not read their messages, which would fill the memory.
void Relay::disconnectSlow() {
  for (ENetPeer* link : std::exchange(slow_, {})) {
    lose(*link);
    enet_peer_disconnect(link, 0);  // drops the data that was waiting
  }
}

void Relay::removeLost() {
  for (ENetPeer* link : watch_.lost(*host_)) dismiss(*link);
}

// Handles a message. Links that break the rules are closed.
void Relay::hear(ENetPeer& link, ENetPacket& packet, std::uint8_t channel) {
  const std::optional<Frame> frame =
      Frame::unpack({reinterpret_cast<char*>(packet.data), packet.dataLength});
  auto* guest = static_cast<Guest*>(link.data);
  if (!frame) return enet_peer_disconnect(&link, 0);
  if (!guest) {
    if (frame->kind == Frame::Kind::Hello) return admit(link, *frame);
    return enet_peer_disconnect(&link, 0);
  }
  // Local games may run faster than real time.
  if (limits_ && guest->saysTooMuch(packet)) return dismiss(link);
  if (!guest->number) return;  // it has to wait for the host's answer
  if (frame->kind == Frame::Kind::Data)
    return forward(*guest->table, *guest, frame->number, packet, channel);
  if (guest->number != hostNumber) return enet_peer_disconnect(&link, 0);
  if (frame->kind == Frame::Kind::Publish) return publish(*guest->table, frame->bytes);
  if (frame->kind == Frame::Kind::Remove) return remove(*guest->table, frame->number);
  answer(*guest->table, *frame);
}

void Relay::admit(ENetPeer& link, const Frame& hello) {
  constexpr std::size_t longestHello = 1 << 12;  // small, because anybody can send one
  if (hello.bytes.size() > longestHello) return enet_peer_disconnect(&link, 0);
  const auto seat = rooms_.redeem(std::string(hello.bytes.substr(0, ticketLength)));
  if (!seat) {
    send(link, {Frame::Kind::Over});
    return enet_peer_disconnect_later(&link, 0);
  }
  std::shared_ptr<Table>& table = tables_[seat->room];
  if (!table) table = std::make_shared<Table>(Table{seat->room, seat->most});
  link.data = new Guest{table};
  if (seat->isHost) return welcome(*table, link);
  const std::uint16_t request = ++table->lastRequest;
  static_cast<Guest*>(link.data)->request = request;
  table->requests[request] = &link;
  send(*table->members.at(hostNumber), {Frame::Kind::Request, request, hello.bytes});
}

void Relay::welcome(Table& table, ENetPeer& link) {
  auto& guest = *static_cast<Guest*>(link.data);
  guest.number = ++table.lastMember;
  std::set<int> taken;
  for (const auto& [number, member] : table.members)
    taken.insert(static_cast<Guest*>(member->data)->place);
  while (taken.contains(guest.place)) ++guest.place;
  std::string others(1, char(guest.place));
  for (const auto& [number, member] : table.members) {
    others += {char(number & 0xff), char(number >> 8)};
    send(*member, {Frame::Kind::Joined, guest.number});
  }
  send(link, {Frame::Kind::Welcome, guest.number, others});
  table.members[guest.number] = &link;
  rooms_.count(table.id, int(table.members.size()));
}

void Relay::answer(Table& table, const Frame& frame) {
  const auto request = table.requests.find(frame.number);
  if (request == table.requests.end()) return;  // the guest has left
  ENetPeer& link = *request->second;
  table.requests.erase(request);
  const bool hasRoom = int(table.members.size()) < table.most && table.lastMember < lastNumber;
  if (frame.kind == Frame::Kind::Accept && hasRoom) return welcome(table, link);
  send(link, {Frame::Kind::Refused, 0, frame.bytes});
  enet_peer_disconnect_later(&link, 0);
}

void Relay::publish(Table& table, std::string_view token) {
  rooms_.publish(table.id, std::string(token));
  for (const auto& [number, member] : table.members)
    if (number != hostNumber) send(*member, {Frame::Kind::Publish, 0, token});
}

void Relay::remove(Table& table, std::uint16_t number) {
  const auto member = table.members.find(number);
  if (member == table.members.end() || number == hostNumber) return;
  ENetPeer& link = *member->second;
  lose(link);  // at once, without waiting for its answer
  enet_peer_disconnect(&link, 0);
}

// Sends the same packet to all receivers.
void Relay::forward(Table& table, const Guest& from, std::uint16_t to, ENetPacket& packet,
                    std::uint8_t channel) {
  Frame::renumber(reinterpret_cast<char*>(packet.data), from.number);
  packet.flags = channel == reliableChannel ? std::uint32_t(ENET_PACKET_FLAG_RELIABLE) : 0;
  for (const auto& [number, member] : table.members)
    if (to ? number == to : number != from.number) send(*member, packet, channel);
}

void Relay::send(ENetPeer& link, const Frame& frame) {
  const std::string bytes = frame.packed();
  ENetPacket* packet = enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE);
  send(link, *packet, reliableChannel);
  if (!packet->referenceCount) enet_packet_destroy(packet);
}

void Relay::send(ENetPeer& link, ENetPacket& packet, std::uint8_t channel) {
  enet_peer_send(&link, channel, &packet);
  auto* guest = static_cast<Guest*>(link.data);
  if (!guest) return;
  guest->sent += weightOf(packet);
  if (guest->sent < mostWaiting / 4) return;
  guest->sent = 0;
  if (waitingFor(link) > mostWaiting) slow_.push_back(&link);
}

// Closes a link at once, without waiting for its answer.
void Relay::dismiss(ENetPeer& link) {
  lose(link);
  enet_peer_disconnect_now(&link, 0);
}

void Relay::lose(ENetPeer& link) {
  const std::unique_ptr<Guest> guest(static_cast<Guest*>(link.data));
  link.data = nullptr;
  if (!guest) return;
  Table& table = *guest->table;
  table.requests.erase(guest->request);
  if (!guest->number) return;
  table.members.erase(guest->number);
  if (guest->number != hostNumber) {
    for (const auto& [number, member] : table.members)
      send(*member, {Frame::Kind::Left, guest->number});
    return rooms_.count(table.id, int(table.members.size()));
  }
  // Without its host, a room is closed.
  for (auto* links : {&table.members, &table.requests})
    for (const auto& [number, member] : std::exchange(*links, {})) {
      send(*member, {Frame::Kind::Over});
      enet_peer_disconnect_later(member, 0);
    }
  rooms_.close(table.id);
  tables_.erase(std::exchange(table.id, {}));
}

}  // namespace services
