#pragma once

namespace httplib {
class Server;
}

namespace services {

class Rooms;

// Lets games open, list and join rooms over the web: POST with JSON.
//   /rooms/list    {region}                         → {rooms: [{id, connections, most, token}]}
//   /rooms/create  {id, region, most, token, key}   → {ticket, port}
//   /rooms/join    {id}                             → {ticket, port, token, key}
// Tokens and keys are written as hexadecimal digits; the port is the relay's.
void offerDirectory(httplib::Server& web, Rooms& rooms, int relayPort);

}  // namespace services
