/*
 * Takes this game through a network session as a state machine over one shared record, `layer`,
 * whose phase goes from Off over Starting and Running to Stopping and back to Off. Answers from
 * the server lead to a link, and messages from the link either change the record or go on to
 * Exchange. Reports to listeners are mostly queued in `layer.news` and raised once per frame,
 * after the link has been read. Each run has a number, by which late answers and reports are
 * recognised and dropped. receiveFromPlayers and sendToPlayers drive all this, one at each end of
 * the frame's exchange.
 */
#include "engine/net/session.h"

#include <nlohmann/json.hpp>
#include <typeindex>

#include "engine/core/event.h"
#include "engine/core/time.h"
#include "engine/net/exchange.h"
#include "engine/net/link.h"
#include "engine/net/seal.h"
#include "engine/net/server.h"
#include "engine/net/session_state.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/scene.h"
#include "services/identity.h"

COMPONENT(engine::net::GlobalListener)

namespace engine {

namespace net {

namespace {

using Json = nlohmann::json;
using services::Frame;

constexpr double listSeconds = 2;     // between requests for the list of sessions
constexpr int mostMisses = 3;         // unanswered requests before the server is considered down
constexpr double goodbyeSeconds = 2;  // at most, for delivering the last messages

enum class Phase { Off, Starting, Running, Stopping };

// The state of a running network.
struct Running {
  Phase phase = Phase::Off;
  Role role = Role::Client;
  int number = 0;           // this game's, in the session
  int place = 0;            // this game's, in the session
  std::vector<int> others;  // numbers of the other games
  std::unique_ptr<Link> link;
  std::optional<Seal> seal;        // for hosts
  std::optional<Session> session;  // hosted or joined
  std::optional<Session> wanted;   // being joined

  std::vector<Session> list;
  std::string listText;  // as last reported
  bool asksForList = false;
  int misses = 0;
  double nextList = 0;  // real time

  std::vector<std::function<void()>> whenDone;
  double stoppingSince = 0;
};

// begin() and finishStop() assign only to the Running part, so what is declared here outlives a
// run. That is why a game can still ask for the trouble or the region after a stop.
struct Layer : Running {
  int run = 0;  // increased at every start; answers to earlier runs are ignored
  Trouble trouble = Trouble::NoServer;
  std::string region;
  // stopAsked waits for sendToPlayers, so that this frame's messages still go out. isEnding is set
  // while beginStop calls the listeners, whose own calls to start() or leave() must not ask for a
  // second stop.
  bool stopAsked = false, isEnding = false;
  std::optional<Role> next;                 // role to start with after the current run
  std::vector<std::function<void()>> news;  // reports for the next frame
} layer;

// Keeps only a view of the name, so the text given to registerToken must outlive its entry.
struct TokenClass {
  std::string_view name;
  std::shared_ptr<Token> (*make)();
};
std::map<std::type_index, TokenClass>& tokenClasses() {
  static std::map<std::type_index, TokenClass> all;
  return all;
}

using News = std::function<void(GlobalListener&)>;
// Reports something in the next frame, unless an earlier report has ended this run.
void reportLater(News news) {
  // The run is noted now and compared when the report is raised. Phase Off is let through, because
  // giveUp() sets it before its own report is due.
  layer.news.push_back([run = layer.run, news = std::move(news)] {
    if (run == layer.run && layer.phase != Phase::Stopping) tell(news);
  });
}

// --- Tokens and sessions as texts ---

std::string bytesOf(const std::shared_ptr<Token>& token) {
  Packet packet;
  writeToken(packet, token.get());
  return packet.bytes();
}

// A token's Read may throw on bytes sent by another game. Null instead of an exception lets hear()
// and receiveList() carry on with the rest.
std::shared_ptr<Token> tokenIn(std::string bytes) {
  try {
    Packet packet(std::move(bytes));
    return readToken(packet);
  } catch (const std::exception&) {
    return {};  // invalid, or from another version
  }
}

// Returns null if the server's answer is unusable.
Json parsed(const server::Answer& answer) {
  // With `false`, a syntax error gives a discarded value instead of an exception. That is no
  // object either, so callers only have to test for one.
  Json json = Json::parse(answer.body, nullptr, false);
  return answer.status == 200 && json.is_object() ? json : Json();
}

template <class T>
T valueIn(const Json& json, const char* name, T otherwise) {
  // find() gives end() for anything that is not an object, so the null from parsed() and odd
  // entries in a list are fine here. A value of the wrong type, such as a text for "most", also
  // becomes `otherwise`.
  const auto found = json.find(name);
  try {
    return found == json.end() ? otherwise : found->get<T>();
  } catch (const Json::exception&) {
    return otherwise;
  }
}

std::shared_ptr<Token> tokenIn(const Json& json) {
  return tokenIn(services::fromHex(valueIn<std::string>(json, "token", "")));
}

// Sends a request whose answer is ignored if this run has ended by then.
void ask(const std::string& path, const Json& json,
         std::function<void(const server::Answer&)> done) {
  // dump() would throw on invalid UTF-8, which an id or a region may contain; `replace`
  // substitutes such bytes.
  server::ask(path, json.dump(-1, ' ', false, Json::error_handler_t::replace),
              [run = layer.run, done = std::move(done)](const server::Answer& answer) {
                if (run == layer.run && layer.phase != Phase::Stopping) done(answer);
              });
}

// The order matters: 404 wins over everything, then the "crowd" flag over the status. So 429 with
// the flag gives Crowd, 429 without it TooMuch, and 500 without it NoServer.
Trouble troubleOf(const server::Answer& answer) {
  constexpr int gone = 404, tooMuch[] = {429, 503};
  if (answer.status == gone) return Trouble::Gone;
  const Json json = Json::parse(answer.body, nullptr, false);
  if (json.is_object() && valueIn(json, "crowd", false)) return Trouble::Crowd;
  return std::ranges::count(tooMuch, answer.status) ? Trouble::TooMuch : Trouble::NoServer;
}

// Goes to Off without beginStop, as there is no session to end yet. The run number stays the same,
// or the report queued here would be dropped.
void giveUp(const server::Answer& answer) {
  layer.phase = Phase::Off;
  layer.trouble = troubleOf(answer);
  reportLater([](GlobalListener& l) { l.NetworkStartFailed("the server does not answer"); });
}

// --- The list ---

void receiveList(const server::Answer& answer) {
  layer.asksForList = false;
  // The pause counts from the answer, not from the request, so a slow server is asked less often.
  layer.nextList = time::sinceStart() + listSeconds;
  // Only failures in a row count: after two of them, one good answer starts again from 0, while a
  // third reaches mostMisses.
  layer.misses = answer.status == 200 ? 0 : layer.misses + 1;
  // Otherwise, the player would wait for a friend's room in a list that is no longer updated.
  if (layer.misses >= mostMisses && !layer.wanted && !layer.session) return giveUp(answer);
  // Nobody looks at the list while joining a room.
  if (answer.status != 200 || answer.body == layer.listText || layer.wanted) return;
  // Comparing the raw text spares parsing the list and reporting it again when nothing has
  // changed.
  layer.listText = answer.body;
  layer.list.clear();
  const Json json = parsed(answer);
  const auto rooms = json.find("rooms");
  if (rooms != json.end() && rooms->is_array())
    for (const Json& room : *rooms)
      layer.list.push_back({valueIn<std::string>(room, "id", ""), valueIn(room, "connections", 0),
                            valueIn(room, "most", 0), tokenIn(room)});
  reportLater([](GlobalListener& l) { l.SessionListUpdated(layer.list); });
}

// The flag stays set until receiveList clears it, which keeps keepListFresh from sending a second
// request while one is on its way.
void requestList(std::function<void(const server::Answer&)> done) {
  layer.asksForList = true;
  ask("/rooms/list", {{"region", layer.region}}, std::move(done));
}

void keepListFresh() {
  const bool looksAround = layer.phase == Phase::Running && layer.role == Role::Client &&
                           !layer.session && !layer.wanted;
  if (looksAround && !layer.asksForList && time::sinceStart() >= layer.nextList)
    requestList(receiveList);
}

// --- Starting and stopping ---

void begin(Role role) {
  static_cast<Running&>(layer) = {};
  ++layer.run;
  layer.phase = Phase::Starting;
  layer.role = role;
  reportLater([](GlobalListener& l) { l.NetworkStartBegin(); });
  // Queued behind the report above, so a region that a listener sets on NetworkStartBegin already
  // counts for this request. Such a listener may also call leaveNow(), hence the second look at
  // run and phase.
  layer.news.push_back([run = layer.run] {
    if (run != layer.run || layer.phase != Phase::Starting) return;
    requestList([](const server::Answer& answer) {
      // Hosts ask for the list too, as a test of whether the server answers. This first request
      // has no second chance, unlike later ones.
      if (answer.status != 200) return giveUp(answer);
      layer.phase = Phase::Running;
      // A host has its number from here on, before it has created any session, so isHost() does
      // not imply that session() is set. A client gets its number in enter().
      if (layer.role == Role::Host) Exchange::begin(layer.number = hostNumber);
      reportLater([](GlobalListener& l) { l.NetworkStartDone(); });
      if (layer.role == Role::Client) receiveList(answer);
    });
  });
}

void finishStop() {
  // Moved out first, since the next line clears the record. The functions then run in phase Off
  // and may call start(), which begins a new run directly; in that case the role in `next` is
  // dropped.
  const std::vector<std::function<void()>> whenDone = std::move(layer.whenDone);
  static_cast<Running&>(layer) = {};
  ++layer.run;
  for (const auto& function : whenDone) guarded("end of a session", nullptr, function);
  if (const auto role = std::exchange(layer.next, {}); role && layer.phase == Phase::Off)
    begin(*role);
}

void beginStop(const std::string& reason) {
  layer.isEnding = true;
  // Told at once rather than queued, as the queue is cleared below. Listeners still see the
  // session and its numbers here, and can hand over functions for finishStop to call.
  tell([&](GlobalListener& l) {
    l.NetworkShutdownBegin(
        [self = Ref<GlobalListener>(&l)](std::function<void()> done) {
          layer.whenDone.push_back([self, done = std::move(done)] {
            if (self) done();
          });
        },
        reason);
  });
  layer.isEnding = layer.stopAsked = false;
  // From here on, answers, reports and messages from the link are dropped. The link itself stays
  // until finishStop, to deliver what it still holds.
  layer.phase = Phase::Stopping;
  layer.stoppingSince = time::sinceStart();
  layer.number = 0;
  layer.others.clear();
  // Without a session, post() sends nothing more.
  layer.session.reset();
  layer.news.clear();
  Exchange::end();
  if (layer.link) layer.link->leave();
}

// --- The link ---

void linkTo(const server::Answer& answer, const Json& json, std::string_view forHost = "") {
  // `forHost` carries a guest's sealed token; hosts leave it empty.
  layer.link = std::make_unique<Link>(answer.host, valueIn(json, "port", 0),
                                      valueIn<std::string>(json, "ticket", ""), forHost);
}

std::string sealedFor(const Json& room, const std::shared_ptr<Token>& token) {
  return sealed(bytesOf(token), valueIn<std::string>(room, "ticket", ""),
                services::fromHex(valueIn<std::string>(room, "key", "")));
}

// The hello starts with the ticket, followed by the sealed token. The ticket is needed for
// opening, just as sealedFor needs it for sealing, so both sides must use the same text.
std::shared_ptr<Token> tokenOfGuest(std::string_view hello) {
  const std::string_view ticket = hello.substr(0, services::ticketLength);
  return tokenIn(layer.seal ? layer.seal->open(hello.substr(ticket.size()), ticket) : "");
}

// The first byte is the place, then come two bytes per other game, the low one first. The bytes 2,
// 1, 0, 44, 1 mean place 2 and the games 1 and 300 (44 + 256), which makes three connections.
// `wanted` must be set, as it becomes the session.
void enter(int number, std::string_view bytes) {
  layer.number = number;
  layer.place = bytes.empty() ? 0 : std::uint8_t(bytes[0]);
  const std::string_view others = bytes.substr(std::min<std::size_t>(bytes.size(), 1));
  layer.session = std::exchange(layer.wanted, {});
  // The casts keep bytes above 127 from turning negative where char is signed. A single byte left
  // at the end is ignored.
  for (std::size_t i = 0; i + 1 < others.size(); i += 2)
    layer.others.push_back(std::uint8_t(others[i]) | std::uint8_t(others[i + 1]) << 8);
  layer.session->connections = int(layer.others.size()) + 1;
  if (layer.role == Role::Host)
    return reportLater([](GlobalListener& l) { l.SessionCreatedOrUpdated(*layer.session); });
  // Only for clients: a host's Exchange has been running since begin().
  Exchange::begin(number);
  reportLater([](GlobalListener& l) { l.SessionConnected(*layer.session); });
  for (const int other : layer.others)
    reportLater([other](GlobalListener& l) { l.Connected(other); });
}

void hear(Link::Message& message) {
  const int number = message.number;
  const bool isOutside =
      message.kind == Frame::Kind::Welcome || message.kind == Frame::Kind::Refused;
  // Welcome and Refused make sense only outside a session, all other kinds only inside one. Data
  // that comes before Welcome, for example, is dropped here.
  if (isOutside != !layer.session) return;  // invalid
  switch (message.kind) {
    case Frame::Kind::Data:
      return Exchange::receive(number, std::move(message.bytes));
    case Frame::Kind::Welcome:
      if (layer.wanted) enter(number, message.bytes);
      return;
    case Frame::Kind::Joined:
      layer.others.push_back(number);
      ++layer.session->connections;
      Exchange::playerJoined(number);
      return reportLater([number](GlobalListener& l) { l.Connected(number); });
    case Frame::Kind::Left:
      // Must come before the game is taken off the list, so that its messages are handled while it
      // still counts as present. Handling them can end the session, so that is checked again
      // afterwards.
      Exchange::deliver();  // its last messages
      if (!layer.session) return;
      std::erase(layer.others, number);
      --layer.session->connections;
      Exchange::playerLeft(number);
      return reportLater([number](GlobalListener& l) { l.Disconnected(number); });
    case Frame::Kind::Publish:
      // The host is the source of the token and has already set it in updateSession.
      if (layer.role == Role::Host) return;
      layer.session->token = tokenIn(message.bytes);
      return reportLater([](GlobalListener& l) { l.SessionCreatedOrUpdated(*layer.session); });
    case Frame::Kind::Request:
      return reportLater([number, token = tokenOfGuest(message.bytes)](GlobalListener& l) {
        l.ConnectRequest(number, token);
      });
    case Frame::Kind::Refused: {
      // A host always sends a token. The relay does not: the room has just become full.
      const auto token =
          message.bytes.empty() && layer.wanted ? layer.wanted->token : tokenIn(message.bytes);
      layer.wanted.reset();
      layer.link.reset();  // or its end would be taken for that of the next attempt
      return reportLater([token](GlobalListener& l) { l.ConnectRefused(token); });
    }
    default:
      return;  // the room is closed, which also ends the link
  }
}

// If there was a session, it has ended. Otherwise, joining has failed.
void onLinkLost() {
  Exchange::deliver();  // the host's last messages
  // Delivering may have run game code that ended this run, and with it the link used below.
  if (layer.phase != Phase::Running) return;
  const bool isOver = layer.session.has_value();
  layer.trouble = layer.link->wasOpen() ? Trouble::Gone : Trouble::NoRelay;
  // Without a link, the next sendToPlayers completes the stop at once instead of waiting for
  // goodbyeSeconds. If only joining has failed, the network keeps running and the game can try
  // again.
  layer.link.reset();
  if (isOver) return beginStop("the session has ended");
  layer.wanted.reset();
  reportLater([](GlobalListener& l) {
    layer.role == Role::Host ? l.SessionCreationFailed() : l.ConnectFailed();
  });
}

void receiveFromLink() {
  if (!layer.link) return;
  for (Link::Message& message : layer.link->receive())
    if (layer.phase == Phase::Running) hear(message);
  // Checked again because a message may have ended the run or, like Refused, removed the link.
  if (layer.phase == Phase::Running && layer.link && layer.link->isClosed()) onLinkLost();
}

}  // namespace

// --- What games ask ---

bool connected() { return layer.number; }
bool isHost() { return layer.number && layer.role == Role::Host; }
bool isClient() { return layer.number && layer.role == Role::Client; }
int peerCount() { return int(layer.others.size()); }
const std::vector<int>& connections() { return layer.others; }
int ownNumber() { return layer.number; }
int ownPlace() { return layer.place; }
// Also true while starting and stopping.
bool isRunning() { return layer.phase != Phase::Off; }
// Points into the record, so it must not be kept beyond the end of the session.
const Session* session() { return layer.session ? &*layer.session : nullptr; }
const std::vector<Session>& sessions() { return layer.list; }
Trouble trouble() { return layer.trouble; }

// --- What they ask for ---

void start(Role role) {
  // Unless the network is off, the role is only noted, and finishStop begins the new run once the
  // old one has ended.
  if (layer.phase == Phase::Off) return begin(role);
  layer.next = role;
  if (layer.phase != Phase::Stopping && !layer.isEnding) layer.stopAsked = true;
}

void leave() {
  // Also cancels a start() that was waiting for the current run to end.
  layer.next.reset();
  layer.stopAsked = layer.phase != Phase::Off && layer.phase != Phase::Stopping && !layer.isEnding;
}

void leaveNow() {
  layer.next.reset();
  // While beginStop is calling the listeners, the stop is already under way and cannot be
  // completed from inside it.
  if (layer.phase == Phase::Off || layer.isEnding) return;
  if (layer.phase != Phase::Stopping) beginStop("");
  // One flush replaces the wait for the link to close, so the functions in whenDone run before
  // this returns.
  if (layer.link) layer.link->flush();
  finishStop();
}

void createSession(const std::string& id, std::shared_ptr<Token> token, int most) {
  if (!isHost() || layer.session || layer.wanted) return;
  // Set before the answer is there, so that a second call in the meantime does nothing. It becomes
  // the session only when the relay's Welcome arrives.
  layer.wanted = Session{id, 1, most, token};
  // Each attempt makes a new seal, and its key goes to the server along with the room.
  // tokenOfGuest later opens the tokens of guests with this seal.
  const Json room{{"id", id},
                  {"region", layer.region},
                  {"most", most},
                  {"token", services::toHex(bytesOf(token))},
                  {"key", services::toHex(layer.seal.emplace().key())}};
  ask("/rooms/create", room, [](const server::Answer& answer) {
    const Json json = parsed(answer);
    if (json.is_object()) return linkTo(answer, json);
    layer.wanted.reset();
    layer.trouble = troubleOf(answer);
    reportLater([](GlobalListener& l) { l.SessionCreationFailed(); });
  });
}

void updateSession(std::shared_ptr<Token> token) {
  if (!isHost() || !layer.session) return;
  layer.session->token = std::move(token);
  if (layer.link) layer.link->send({Frame::Kind::Publish, 0, bytesOf(layer.session->token)});
  // The host ignores Publish in hear(), so it reports the change to its own listeners here.
  reportLater([](GlobalListener& l) { l.SessionCreatedOrUpdated(*layer.session); });
}

void join(const Session& session, std::shared_ptr<Token> token) {
  if (layer.phase != Phase::Running || layer.role != Role::Client || layer.session || layer.wanted)
    return;
  // A copy is needed, as the argument may be an element of sessions(), which a later list
  // replaces.
  layer.wanted = session;
  ask("/rooms/join", {{"id", session.id}}, [token](const server::Answer& answer) {
    const Json json = parsed(answer);
    if (json.is_object()) {
      layer.wanted->token = tokenIn(json);  // it may have changed since the list was sent
      return linkTo(answer, json, sealedFor(json, token));
    }
    layer.trouble = troubleOf(answer);
    constexpr int full = 409;
    // Emptying `wanted` now lets the game join another room at once; the report keeps its own
    // copy. A full room (409) counts as refused, any other failure as a failed connection.
    reportLater([gone = *std::exchange(layer.wanted, {}),
                 isFull = answer.status == full](GlobalListener& l) {
      isFull ? l.ConnectRefused(gone.token) : l.SessionConnectFailed(gone);
    });
  });
}

// Only sends the answer. The guest is added to the connections when Joined arrives in hear(), and
// remove() likewise takes effect there with Left.
void accept(int request) {
  if (isHost() && layer.link) layer.link->send({Frame::Kind::Accept, std::uint16_t(request)});
}

void refuse(int request, std::shared_ptr<Token> token) {
  if (isHost() && layer.link)
    layer.link->send({Frame::Kind::Refuse, std::uint16_t(request), bytesOf(token)});
}

void remove(int connection) {
  if (isHost() && layer.link) layer.link->send({Frame::Kind::Remove, std::uint16_t(connection)});
}

void region(std::string name) { layer.region = std::move(name); }
const std::string& region() { return layer.region; }

void loadScene(std::string_view name) {
  // Works offline too, since isClient() needs a number; in a client's session the call does
  // nothing.
  if (!isClient()) Exchange::loadScene(std::string(name));
}

// --- Tokens ---

void registerToken(std::string_view name, const std::type_info& type,
                   std::shared_ptr<Token> (*make)()) {
  tokenClasses()[type] = {name, make};
}

// Writes a flag, the name and then the content. A token whose exact class is not registered is
// written like null, as a lone `false`.
void writeToken(Packet& packet, const Token* token) {
  const auto found = token ? tokenClasses().find(typeid(*token)) : tokenClasses().end();
  packet.write(found != tokenClasses().end());
  if (found == tokenClasses().end()) return;
  packet.write(found->second.name);
  token->Write(packet);
}

std::shared_ptr<Token> readToken(Packet& packet) {
  if (!packet.readBool()) return {};
  const std::string name = packet.readText();
  for (const auto& [type, known] : tokenClasses())
    if (known.name == name) {
      std::shared_ptr<Token> token = known.make();
      token->Read(packet);
      return token;
    }
  // The content of an unknown token stays unread, so nothing that follows it in the packet can be
  // read correctly.
  return {};
}

// --- Internal to this folder ---

void post(int to, const Packet& message, bool mayGetLost) {
  if (layer.link && layer.session) layer.link->post(to, message.bytes(), mayGetLost);
}

Link::Traffic traffic() { return layer.link ? layer.link->traffic() : Link::Traffic(); }
Link* link() { return layer.link.get(); }

void tell(const News& news) {
  // Each listener is checked just before its turn, because an earlier one may have destroyed or
  // disabled it.
  for (const Ref<GlobalListener>& listener : findAll<GlobalListener>())
    if (listener && listener->isActiveAndEnabled())
      guarded("news of the session", listener.get(), [&] { news(*listener); });
}

}  // namespace net

void steps::receiveFromPlayers() {
  net::server::deliver();
  net::receiveFromLink();
  // The queue is taken out before it is run, so reports that a listener causes wait for the next
  // frame.
  for (const auto& news : std::exchange(net::layer.news, {})) news();
  net::Exchange::beginFrame(time::unscaledDelta());
  net::keepListFresh();
}

void steps::sendToPlayers() {
  using namespace net;
  // Comes before beginStop, which ends Exchange, so that the last changes of this frame are still
  // sent.
  Exchange::endFrame(time::unscaledDelta());
  if (layer.stopAsked) beginStop("");
  if (layer.link) layer.link->flush();
  if (layer.phase != Phase::Stopping) return;
  if (!layer.link || layer.link->isClosed() ||
      time::sinceStart() > layer.stoppingSince + goodbyeSeconds)
    finishStop();
}

void steps::forgetPlayers() {
  net::Exchange::end();
  // This also sets the run number back to 0. An answer from before must not arrive after this, as
  // it could match a later run.
  net::layer = {};
  net::server::forget();
}

}  // namespace engine
