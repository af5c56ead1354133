#include "services/directory.h"

#include <httplib.h>

#include <nlohmann/json.hpp>

#include "services/callers.h"
#include "services/identity.h"
#include "services/limits.h"
#include "services/questions.h"
#include "services/rooms.h"

namespace services {

namespace {

using Json = nlohmann::json;

constexpr std::size_t longestName = 100;
constexpr int mostMembers = 16;

std::string textIn(const Json& json, const char* name, std::size_t longest) {
  std::string text = json.at(name).get<std::string>();
  if (text.size() > longest) throw std::invalid_argument(name);
  return text;
}

Room roomIn(const Json& json) {
  Room room{textIn(json, "id", longestName), fromHex(textIn(json, "token", 2 * longestToken)),
            numberIn(json.at("most")), 0, textIn(json, "key", longestName)};
  if (room.id.empty() || room.most < 1 || room.most > mostMembers)
    throw std::invalid_argument("room");
  return room;
}

int statusOf(Rooms::Refusal refusal) {
  switch (refusal) {
    case Rooms::Refusal::None:
      return 200;
    case Rooms::Refusal::Gone:
      return 404;
    case Rooms::Refusal::Exists:
    case Rooms::Refusal::Full:
      return 409;
    case Rooms::Refusal::TooMany:
    case Rooms::Refusal::Crowd:
      return tooManyStatus;
  }
  return 500;
}

}  // namespace

void addDirectoryRoutes(httplib::Server& web, Rooms& rooms, int relayPort) {
  const auto hand = [relayPort](const Rooms::Ticket& ticket, httplib::Response& response) {
    response.status = statusOf(ticket.refusal);
    return Json{{"ticket", ticket.text},
                {"port", relayPort},
                {"token", toHex(ticket.token)},
                {"key", ticket.key},
                {"crowd", ticket.refusal == Rooms::Refusal::Crowd}};
  };
  addRoute(web, "/rooms/list", [&rooms](const Json&, httplib::Response&) {
    Json list = Json::array();
    for (const Room& room : rooms.list())
      list.push_back({{"id", room.id},
                      {"connections", room.connections},
                      {"most", room.most},
                      {"token", toHex(room.token)}});
    return Json{{"rooms", list}};
  });
  addRoute(web, "/rooms/create", [&rooms, hand](const Json& json, httplib::Response& response) {
    return hand(rooms.create(roomIn(json), currentCaller()), response);
  });
  addRoute(web, "/rooms/join", [&rooms, hand](const Json& json, httplib::Response& response) {
    return hand(rooms.join(textIn(json, "id", longestName), currentCaller()), response);
  });
}

}  // namespace services
