/*
 * Keeps one connection to a relay and passes messages over it in bundles. Outgoing messages
 * collect in a reliable and an unreliable bundle, which go out when the recipient changes, when
 * they are full or on flush(). Incoming packets are split again and queued until the game calls
 * receive(). A second thread serves the connection between those calls, so both threads take the
 * mutex before they touch the shared state.
 */
#include "engine/net/link.h"

#include <enet/enet.h>

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "services/watch.h"

namespace engine::net {

using services::Frame;
using Clock = std::chrono::steady_clock;

namespace {

// The thread's pause between two rounds of serving. It also wakes at once when the destructor
// notifies it.
constexpr auto nap = std::chrono::milliseconds(100);
// If the relay cannot be reached: four attempts, about 8 seconds.
constexpr std::uint32_t attempts = 1 << 3, leastKnocking = 5000, mostKnocking = 10000;
constexpr std::size_t lengthBytes = 3;      // before each message in a bundle
constexpr std::size_t mostTogether = 1200;  // bytes that fit into one packet on any network

}  // namespace

// Shared by the game's thread and a second one, which serves the link while a frame takes long.
struct Link::Wire {
  std::shared_ptr<ENetHost> host;
  ENetPeer* peer = nullptr;
  std::string hello;
  std::vector<Message> received;
  services::Watch watch;
  // Changed only by the constructor and receive(), so it needs no lock. Messages that arrived
  // before a loss are thus handed over by the same receive() that makes this true.
  bool isClosed = true;  // as last reported to the game
  bool wasOpen = false;
  // When the game last called receive(), which shows that it is still running.
  Clock::time_point heardAt = Clock::now();

  // Messages for the same recipient, sent together.
  struct Bundle {
    bool mayGetLost;
    int to = 0;
    std::string bytes = {};
  } reliable{false}, unreliable{true};

  // Not recursive: the methods of Wire expect it to be held already and don't lock it themselves.
  std::mutex mutex;
  std::condition_variable end;
  bool ends = false;
  std::thread thread;

  void serve();
  void serveInSlowFrames();
  void take(const Frame& bundle);
  void send(const Frame& frame, bool mayGetLost);
  void send(Bundle& bundle);
};

void Link::Wire::serveInSlowFrames() {
  std::unique_lock lock(mutex);
  // Waiting releases the lock, so the game can use the link meanwhile. Once receive() has not been
  // called for longestFrame, the thread stops serving, and a hung game no longer looks alive to
  // the relay.
  while (!end.wait_for(lock, nap, [this] { return ends; }))
    if (Clock::now() < heardAt + std::chrono::milliseconds(longestFrame)) serve();
}

void Link::Wire::serve() {
  ENetEvent event;
  // The timeout of 0 makes ENet return at once if nothing has happened. The loop also ends when a
  // disconnection clears the peer.
  while (peer && enet_host_service(host.get(), &event, 0) > 0) {
    if (event.type == ENET_EVENT_TYPE_CONNECT) {
      wasOpen = true;
      // From here on, the watch decides when the connection is lost, instead of ENet's own
      // timeout.
      services::Watch::disableTimeout(*peer);
      // Goes out directly instead of through a bundle, as soon as the relay has accepted the
      // connection.
      send({Frame::Kind::Hello, 0, hello}, false);
    }
    if (event.type == ENET_EVENT_TYPE_DISCONNECT) peer = nullptr;
    if (event.type != ENET_EVENT_TYPE_RECEIVE) continue;
    const auto frame =
        Frame::unpack({reinterpret_cast<char*>(event.packet->data), event.packet->dataLength});
    if (frame && frame->kind == Frame::Kind::Data)
      take(*frame);
    else if (frame)
      received.push_back({frame->kind, frame->number, std::string(frame->bytes)});
    // ENet leaves received packets to the caller. The bytes have been copied into `received` by
    // now.
    enet_packet_destroy(event.packet);
  }
  if (!peer || watch.lost(*host).empty()) return;
  // This call produces no disconnect event, so the peer must be cleared here.
  enet_peer_disconnect_now(peer, 0);
  peer = nullptr;
}

// Splits a bundle: each message is preceded by its length.
void Link::Wire::take(const Frame& bundle) {
  std::string_view rest = bundle.bytes;
  while (rest.size() >= lengthBytes) {
    std::size_t length = 0;
    // The lowest byte comes first: 44, 1, 0 means 44 + 256 = 300. Without the cast to eight
    // unsigned bits, a byte above 127 could become negative and spoil the higher bits.
    for (std::size_t i = 0; i < lengthBytes; ++i)
      length |= std::size_t(std::uint8_t(rest[i])) << 8 * i;
    rest.remove_prefix(lengthBytes);
    // Messages already split off stay in the queue; only the rest of the bundle is dropped.
    if (length > rest.size()) return;  // invalid
    received.push_back({bundle.kind, bundle.number, std::string(rest.substr(0, length))});
    rest.remove_prefix(length);
  }
}

void Link::Wire::send(Bundle& bundle) {
  // Empties the bundle even if there is no peer, so messages posted without a connection are
  // dropped, not kept for later.
  const std::string bytes = std::exchange(bundle.bytes, {});
  if (!bytes.empty()) send({Frame::Kind::Data, std::uint16_t(bundle.to), bytes}, bundle.mayGetLost);
}

void Link::Wire::send(const Frame& frame, bool mayGetLost) {
  if (!peer) return;
  const std::string bytes = frame.packed();
  ENetPacket* packet = enet_packet_create(
      bytes.data(), bytes.size(), mayGetLost ? 0 : std::uint32_t(ENET_PACKET_FLAG_RELIABLE));
  const std::uint8_t channel = mayGetLost ? services::unreliableChannel : services::reliableChannel;
  // ENet takes over the packet only on success. It refuses one while the connection is not yet
  // established, for example.
  if (enet_peer_send(peer, channel, packet) < 0) enet_packet_destroy(packet);
}

Link::Link(const std::string& address, int port, const std::string& ticket,
           std::string_view forHost)
    : wire_(std::make_unique<Wire>()) {
  Wire& w = *wire_;
  w.hello = ticket + std::string(forHost);
  ENetAddress relay{0, std::uint16_t(port)};
  // Any failure from here on leaves isClosed true and no thread running. The address must be
  // numeric, so no slow name lookup takes place.
  if (enet_initialize() != 0 || enet_address_set_host_ip(&relay, address.c_str()) != 0) return;
  // A shared_ptr calls its deleter even for a null pointer, hence the check.
  w.host = {enet_host_create(nullptr, 1, services::channels, 0, 0), [](ENetHost* host) {
              if (host) enet_host_destroy(host);
            }};
  if (!w.host) return;
  w.host->maximumPacketSize = services::longestFrame;
  w.peer = enet_host_connect(w.host.get(), &relay, services::channels, 0);
  // Applies only until the relay answers, since serve() then turns the timeout off.
  if (w.peer) enet_peer_timeout(w.peer, attempts, leastKnocking, mostKnocking);
  w.isClosed = !w.peer;
  // Comes last, so that the thread finds everything set up. The reference stays valid because the
  // destructor joins the thread before the Wire is freed.
  w.thread = std::thread([&w] { w.serveInSlowFrames(); });
}

Link::~Link() {
  Wire& w = *wire_;
  if (w.thread.joinable()) {
    {
      // The lock must be released before join(), because the thread needs it to wake up and see
      // `ends`.
      std::lock_guard lock(w.mutex);
      w.ends = true;
    }
    w.end.notify_one();
    w.thread.join();
  }
  if (w.peer) enet_peer_disconnect_now(w.peer, 0);
  if (w.host) enet_host_flush(w.host.get());
}

std::vector<Link::Message> Link::receive() {
  std::lock_guard lock(wire_->mutex);
  wire_->heardAt = Clock::now();
  wire_->serve();
  wire_->isClosed = !wire_->peer;
  return std::exchange(wire_->received, {});
}

bool Link::isClosed() const { return wire_->isClosed; }

bool Link::wasOpen() const {
  std::lock_guard lock(wire_->mutex);
  return wire_->wasOpen;
}

void Link::send(const Frame& frame) {
  std::lock_guard lock(wire_->mutex);
  wire_->send(wire_->reliable);  // keeps the order
  wire_->send(frame, false);
}

void Link::post(int to, std::string_view message, bool mayGetLost) {
  std::lock_guard lock(wire_->mutex);
  Wire::Bundle& bundle = mayGetLost ? wire_->unreliable : wire_->reliable;
  // With 1000 bytes waiting, a message of 300 sends them first, as 1300 exceeds 1200. A message
  // longer than the limit travels in a bundle of its own.
  if (bundle.to != to || bundle.bytes.size() + message.size() > mostTogether) wire_->send(bundle);
  bundle.to = to;
  for (std::size_t i = 0; i < lengthBytes; ++i) bundle.bytes += char(message.size() >> 8 * i);
  bundle.bytes += message;
}

void Link::flush() {
  std::lock_guard lock(wire_->mutex);
  wire_->send(wire_->reliable);
  wire_->send(wire_->unreliable);
  if (wire_->host) enet_host_flush(wire_->host.get());
}

void Link::leave() {
  // Must come before the lock, since flush() takes the same mutex.
  flush();
  std::lock_guard lock(wire_->mutex);
  // ENet disconnects only after the queued packets have gone out, so the link must still be served
  // for a while.
  if (wire_->peer) enet_peer_disconnect_later(wire_->peer, 0);
}

Link::Traffic Link::traffic() const {
  std::lock_guard lock(wire_->mutex);
  return wire_->host ? Traffic{wire_->host->totalSentData, wire_->host->totalReceivedData}
                     : Traffic();
}

void Link::askForReceipt() {
  std::lock_guard lock(wire_->mutex);
  if (!wire_->peer) return;
  enet_peer_ping(wire_->peer);  // otherwise, unreliable messages would not be confirmed
  enet_host_flush(wire_->host.get());
}

bool Link::hasReceipt() {
  std::lock_guard lock(wire_->mutex);
  wire_->serve();
  ENetPeer* relay = wire_->peer;
  // Both lists must be empty: commands still waiting to be sent, and reliable ones sent but not
  // yet confirmed. A lost connection counts as a receipt, so that nobody waits forever.
  return !relay || (enet_list_empty(&relay->outgoingCommands) &&
                    enet_list_empty(&relay->sentReliableCommands));
}

}  // namespace engine::net
