#include "engine/net/link.h"

#include <enet/enet.h>

namespace engine::net {

using services::Frame;

Link::Link(const std::string& address, int port, const std::string& ticket,
           std::string_view forHost)
    : hello_(ticket + std::string(forHost)) {
  ENetAddress relay{0, std::uint16_t(port)};
  if (enet_initialize() != 0 || enet_address_set_host_ip(&relay, address.c_str()) != 0) return;
  host_ = {enet_host_create(nullptr, 1, services::channels, 0, 0), [](ENetHost* host) {
             if (host) enet_host_destroy(host);
           }};
  if (!host_) return;
  host_->maximumPacketSize = services::longestFrame;
  peer_ = enet_host_connect(host_.get(), &relay, services::channels, 0);
}

Link::~Link() {
  if (peer_) enet_peer_disconnect_now(peer_, 0);
  if (host_) enet_host_flush(host_.get());
}

std::vector<Link::Message> Link::receive() {
  std::vector<Message> messages;
  ENetEvent event;
  while (peer_ && enet_host_service(host_.get(), &event, 0) > 0) {
    if (event.type == ENET_EVENT_TYPE_CONNECT) {
      enet_peer_timeout(peer_, 0, services::leastSilence, services::mostSilence);
      send({Frame::Kind::Hello, 0, hello_});
    }
    if (event.type == ENET_EVENT_TYPE_DISCONNECT) peer_ = nullptr;
    if (event.type != ENET_EVENT_TYPE_RECEIVE) continue;
    const auto frame =
        Frame::unpack({reinterpret_cast<char*>(event.packet->data), event.packet->dataLength});
    if (frame) messages.push_back({frame->kind, frame->number, std::string(frame->bytes)});
    enet_packet_destroy(event.packet);
  }
  return messages;
}

void Link::send(const Frame& frame, bool mayGetLost) {
  if (!peer_) return;
  const std::string bytes = frame.packed();
  ENetPacket* packet = enet_packet_create(
      bytes.data(), bytes.size(), mayGetLost ? 0 : std::uint32_t(ENET_PACKET_FLAG_RELIABLE));
  const std::uint8_t channel = mayGetLost ? services::looseChannel : services::sureChannel;
  if (enet_peer_send(peer_, channel, packet) < 0) enet_packet_destroy(packet);
}

void Link::flush() {
  if (host_) enet_host_flush(host_.get());
}

void Link::leave() {
  if (peer_) enet_peer_disconnect_later(peer_, 0);
}

}  // namespace engine::net
