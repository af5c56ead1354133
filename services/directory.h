#pragma once

namespace httplib {
class Server;
}

namespace services {

class Rooms;

// Lets games open, list and join rooms over the web: POST with JSON.
//   /rooms/list    {}                       → {rooms: [{id, connections, most, token}]}
//   /rooms/create  {id, most, token, key}   → {ticket, port}
//   /rooms/join    {id}                     → {ticket, port, token, key}
// Games also send a region, which is ignored: one server has too few players to separate them.
// Tokens and keys are hexadecimal; the port is the relay's.
void addDirectoryRoutes(httplib::Server& web, Rooms& rooms, int relayPort);

}  // namespace services
