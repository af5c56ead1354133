#include "engine/net/exchange.h"

#include <chrono>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/net/listener.h"
#include "engine/net/session_state.h"
#include "engine/scene/scene.h"

namespace engine::net {

namespace {

using Clock = std::chrono::steady_clock;

enum class Kind : int { Create, Destroy, Update, Event, Scene, SceneDone, Welcome };
constexpr int kindBits = 3, idBits = 32, templateBits = 12, eventBits = 8;
constexpr int ownerShift = 20;  // position of the owner's number in an entity's id
constexpr std::uint32_t mostIds = (1u << ownerShift) - 1;
constexpr int mostChangeBits = 1100 * 8, leastChangeBits = 16;
// Bits of movement in an update. If there are more, each object is only sent in every second one,
// and copies bridge the gap by gliding.
constexpr int crowdedBits = 600 * 8;
constexpr std::size_t mostOfHost = 20000, mostOfGuest = 500;
// Limits what guests can do to this game: in each frame, it handles the first messages of each
// guest, and more as long as there is time. The rest waits for the next frame.
constexpr int heardAtOnce = 20, mostWaiting = 10000;
constexpr std::chrono::milliseconds patience(4);
constexpr std::size_t longestOfGuest = 8000, longestEvent = 1000;  // bytes per message
constexpr float farthest = 100000;                                 // cells; beyond any map
constexpr Range coarse{-64, 64, 0.05f}, coarseAngle{0, 360, 0.1f};

struct Shared {
  EntityId id;
  Ref<Entity> entity;
  bool isNew = true;  // not sent to the others yet
};

// Changes of many objects are sent as one message: the number of the update and then, for each
// object, the difference of its id to the previous one, the number of bits, and the bits.
struct Changes {
  bool mayGetLost;
  Packet packet;  // empty: no changes
  EntityId last = 0;
  int bits = 0;  // in this update

  void add(EntityId id, const Packet& change);
  void send();
};

// What has been handled in this frame for one player.
struct Turn {
  int heard = 0, waiting = 0;  // messages
  Clock::duration taken{};

  bool isOver() const { return heard >= heardAtOnce && taken > patience; }
  void count(Clock::duration time) {
    ++heard;
    taken += time;
  }
};

struct Known {
  int number = 0;           // 0: no session
  bool isNewcomer = false;  // still waiting for the host's welcome
  std::vector<Shared> entities;
  std::unordered_map<EntityId, Ref<Entity>> byId;
  std::uint32_t counter = 0;
  float sinceStep = 0;
  std::uint16_t step = 0;
  Changes reliable{false, {}}, unreliable{true, {}};
  int movedBefore = 0;  // bits of unreliable changes in the previous update
  bool isCrowded = false;
  std::map<int, std::uint16_t> steps;                      // latest number from each game
  std::deque<std::pair<int, std::string>> arrived, later;  // `later` waits for the next frame
  std::map<int, Turn> turns;
  std::set<int> nonsenseSenders;  // players, to log each of them once
  std::string scene;              // to which the host has taken everybody
  int scenes = 0;                 // number of scene changes by the host
  std::map<int, int> arrivals;    // at the host: number of these that each guest has completed
  int sceneAskedAt = 0;           // frame; 0: not loading
} now;

std::vector<std::string>& numbered() {
  static std::vector<std::string> templates;  // static objects may need it early
  return templates;
}

// 0: sent by name
int templateNumber(std::string_view name) {
  const auto found = std::find(numbered().begin(), numbered().end(), name);
  return found == numbered().end() ? 0 : int(found - numbered().begin()) + 1;
}

// Returns an empty reference if there is no such template that can be shared.
Ref<SceneObject> templateNamed(std::string_view name) {
  const auto model = resources::find<SceneObject>(name);
  return model && model->get<Entity>() ? model : nullptr;
}

// Returns an empty text if the object cannot be shared.
std::string templateNameOf(const SceneObject& object) {
  const Ref<Entity> entity = object.get<Entity>();
  if (!entity) return {};
  const std::string name = entity->sharedName.empty() ? object.templateName() : entity->sharedName;
  return templateNamed(name) ? name : "";
}

Packet messageOf(Kind kind) {
  Packet packet;
  packet.writeBits(std::uint32_t(kind), kindBits);
  return packet;
}

Packet messageOf(Kind kind, EntityId id) {
  Packet packet = messageOf(kind);
  packet.writeBits(id, idBits);
  return packet;
}

// Returns null if the class is unknown.
std::unique_ptr<State> stateOf(const Entity& entity) {
  if (entity.stateClass.empty()) return std::make_unique<State>();
  std::unique_ptr<Properties> properties = makeProperties(entity.stateClass);
  auto* state = dynamic_cast<State*>(properties.get());
  if (state) properties.release();
  return std::unique_ptr<State>(state);
}

bool contains(const std::vector<int>& numbers, int number) {
  return std::find(numbers.begin(), numbers.end(), number) != numbers.end();
}

void Changes::add(EntityId id, const Packet& change) {
  if (packet.size() + change.size() > mostChangeBits) send();
  if (!packet.size()) {
    packet = messageOf(Kind::Update);
    packet.writeBits(now.step, 16);
    packet.write(mayGetLost);
  }
  bits += change.size();
  packet.writeCount((id - std::exchange(last, id)) & mostIds);
  packet.writeCount(std::uint32_t(change.size()));
  packet.append(change);
}

void Changes::send() {
  if (packet.size()) post(everybody, packet, mayGetLost);
  packet = {};
  last = 0;
}

// Whether one update is older than another. Their numbers wrap around.
bool isOlder(std::uint16_t step, std::uint16_t than) { return std::int16_t(step - than) < 0; }

void reportNonsense(int player, const std::exception& e) {
  if (now.nonsenseSenders.insert(player).second)
    log::warning("A message of player " + std::to_string(player) + " was dropped: " + e.what());
}

// Returns false if this guest must wait for the next frame.
bool acceptOrPostpone(int from, std::string& message) {
  if (from == now.number || from == hostNumber) return true;
  if (message.size() > longestOfGuest) throw Nonsense("it is too long");
  Turn& turn = now.turns[from];
  if (!turn.isOver()) return true;
  if (++turn.waiting > mostWaiting) {
    remove(from);  // only has an effect at the host
    throw Nonsense("he says too much");
  }
  now.later.emplace_back(from, std::move(message));
  return false;
}

float readCoordinate(Packet& packet) {
  const float value = packet.readFloat();
  if (std::abs(value) > farthest) throw Nonsense("an object lies outside the world");
  return value;
}

}  // namespace

int Exchange::ownerOf(EntityId id) { return int(id >> ownerShift); }

// --- A session ---

void Exchange::begin(int ownNumber) {
  now = {};
  now.number = ownNumber;
  now.isNewcomer = ownNumber != hostNumber;
}

void Exchange::end() {
  // Otherwise, a guest would follow the host to a scene and be alone there.
  if (now.number > hostNumber && now.sceneAskedAt == time::frameNumber()) scenes::cancelLoad();
  const std::vector<Shared> all = std::exchange(now.entities, {});
  now = {};
  for (const Shared& one : all) {
    if (!one.entity) continue;
    const bool goes = one.entity->endsWithSession || ownerOf(one.id) != one.entity->ownNumber_;
    markDetached(*one.entity);
    if (goes && one.entity) engine::destroy(Ref<SceneObject>(&one.entity->object()));
  }
}

void Exchange::playerJoined(int number) {
  if (isHost()) {
    Packet order = messageOf(Kind::Welcome);
    order.write(now.scene);
    post(number, order);
  }
  for (const Shared& one : now.entities)
    if (!one.isNew && one.entity && one.entity->isOwner())
      post(number, creationMessage(*one.entity));
}

void Exchange::playerLeft(int number) {
  for (const Shared& one : std::vector(now.entities))
    if (ownerOf(one.id) == number && one.entity)
      engine::destroy(Ref<SceneObject>(&one.entity->object()));
}

// --- Entities of this game ---

bool Exchange::attach(Entity& entity) {
  if (!now.number || entity.isAttached() || (!isHost() && !entity.isGuestsToo)) return false;
  const std::string name = templateNameOf(entity.object());
  if (name.empty()) return false;
  entity.sharedName = name;  // the object may be renamed
  std::unique_ptr<State> state = stateOf(entity);
  if (!state) throw std::invalid_argument("no state is called \"" + entity.stateClass + "\"");
  EntityId id;
  do id = EntityId(now.number) << ownerShift | (now.counter = now.counter % mostIds + 1);
  while (now.byId.contains(id));
  attach(entity, id, std::move(state));
  return true;
}

void Exchange::attach(Entity& entity, EntityId id, std::unique_ptr<State> state) {
  entity.id_ = id;
  entity.ownNumber_ = now.number;
  entity.state_ = std::move(state);
  entity.listeners_.clear();
  for (const auto& listener :
       entity.object().getAllInChildren<EntityListener>(SceneObject::Inactive::Include))
    if (listener->entity() == &entity) entity.listeners_.push_back(listener);
  now.entities.push_back({id, &entity});
  now.byId[id] = &entity;
  if (entity.outlivesScenes && !entity.object().parent())
    scenes::keep(Ref<SceneObject>(&entity.object()));
  const Ref<Entity> alive(&entity);
  for (const auto& listener : std::vector(entity.listeners_))
    if (alive && listener) guarded("Attached", listener.get(), [&] { listener->Attached(); });
}

void Exchange::markDetached(Entity& entity) {
  for (const auto& listener : std::vector(entity.listeners_))
    if (listener) guarded("Detached", listener.get(), [&] { listener->Detached(); });
  entity.id_ = 0;
}

void Exchange::detach(Entity& entity) {
  const EntityId id = entity.id_;
  if (!id) return;
  const bool wasOwner = entity.isOwner();
  markDetached(entity);
  now.byId.erase(id);
  const auto known = std::find_if(now.entities.begin(), now.entities.end(),
                                  [&](const Shared& one) { return one.id == id; });
  if (known == now.entities.end()) return;
  const bool wasNew = known->isNew;
  now.entities.erase(known);
  if (wasOwner && !wasNew) post(everybody, messageOf(Kind::Destroy, id));
}

Packet Exchange::creationMessage(Entity& entity) {
  const SceneObject& object = entity.object();
  Packet packet = messageOf(Kind::Create, entity.id_);
  const int number = templateNumber(entity.sharedName);
  packet.writeBits(std::uint32_t(number), templateBits);
  if (!number) packet.write(entity.sharedName);
  const Vec3 at = object.position();
  const float angle = object.angle() - 360 * std::floor(object.angle() / 360);
  if (entity.state_->limits_.coarsePlace) {
    coarse.write(packet, at.x);
    coarse.write(packet, at.y);
    coarseAngle.write(packet, angle);
  } else {
    for (const float value : {at.x, at.y, at.z, angle}) packet.write(value);
  }
  entity.state_->writeAll(packet);
  return packet;
}

// Sends all new objects, with what has been written to their states so far.
void Exchange::sendNewEntities() {
  for (std::size_t i = 0; i < now.entities.size(); ++i) {
    Shared& one = now.entities[i];
    if (!std::exchange(one.isNew, false) || !one.entity || !one.entity->isOwner()) continue;
    post(everybody, creationMessage(*one.entity));
  }
}

void Exchange::update(Entity& entity) {
  const Ref<Entity> alive(&entity);
  for (const auto& listener : std::vector(entity.listeners_))
    if (alive && listener)
      guarded("SimulateOwner", listener.get(), [&] { listener->SimulateOwner(); });
  if (!alive || !entity.isAttached()) return;
  const bool waits = now.isCrowded && (entity.id_ + now.step) % 2;
  for (const State::Parcel& parcel :
       entity.state_->step(waits ? State::Moves::Wait : State::Moves::Go))
    (parcel.mayGetLost ? now.unreliable : now.reliable).add(entity.id_, parcel.packet);
}

void Exchange::endFrame(float seconds) {
  if (!now.number) return;
  // Objects that were never enabled are destroyed without a callback.
  for (std::size_t i = now.entities.size(); i-- > 0;)
    if (const Shared one = now.entities[i]; !one.entity && life::isOver(one.entity.handle())) {
      now.entities.erase(now.entities.begin() + std::ptrdiff_t(i));
      now.byId.erase(one.id);
      if (ownerOf(one.id) == now.number && !one.isNew)
        post(everybody, messageOf(Kind::Destroy, one.id));
    }
  sendNewEntities();
  now.sinceStep += seconds;
  if (now.sinceStep < stepSeconds - 1e-4f) return;
  now.sinceStep = std::min(now.sinceStep - stepSeconds, stepSeconds);
  for (const Shared& one : std::vector(now.entities))
    if (one.entity && one.entity->isOwner()) update(*one.entity);
  if (now.reliable.packet.size() || now.unreliable.packet.size()) ++now.step;
  now.reliable.send();
  now.unreliable.send();
  const int moved = std::exchange(now.unreliable.bits, 0);
  now.isCrowded = moved + (now.isCrowded ? now.movedBefore : 0) > crowdedBits;
  now.movedBefore = moved;
}

// --- What others have sent ---

// A new guest must first be told by the host which scene everybody is in, because all other
// messages refer to that scene. The welcome also repeats everything that the host sent before.
void Exchange::receive(int from, std::string message) {
  if (!now.number || message.empty()) return;
  if (!now.isNewcomer || from != hostNumber) {
    now.arrived.emplace_back(from, std::move(message));
  } else if (Kind(Packet(message).readBits(kindBits)) == Kind::Welcome) {
    now.isNewcomer = false;
    now.arrived.emplace_front(from, std::move(message));
  }
}

void Exchange::deliver() {
  if (now.isNewcomer) return;
  for (std::size_t left = now.arrived.size(); left > 0 && !now.sceneAskedAt; --left) {
    auto [from, message] = std::move(now.arrived.front());
    now.arrived.pop_front();
    const auto begun = Clock::now();
    try {
      if (from != now.number && !contains(connections(), from)) continue;
      if (acceptOrPostpone(from, message)) handle(from, message);
    } catch (const std::exception& e) {  // including those thrown by tokens
      reportNonsense(from, e);
    }
    now.turns[from].count(Clock::now() - begun);
    if (now.arrived.empty()) return;  // also if the message ended the session
  }
}

void Exchange::beginFrame(float seconds) {
  if (!now.number || !isSceneReady()) return;
  now.turns.clear();
  now.arrived.insert(now.arrived.begin(), std::move_iterator(now.later.begin()),
                     std::move_iterator(now.later.end()));
  now.later.clear();
  deliver();
  for (const Shared& one : std::vector(now.entities))
    if (one.entity && !one.entity->isOwner()) one.entity->state_->glide(seconds);
}

void Exchange::handle(int from, const std::string& message) {
  Packet packet(message);
  const auto kind = Kind(packet.readBits(kindBits));
  if (kind == Kind::Create) return create(from, packet);
  if (kind == Kind::Update) return receiveUpdate(from, packet);
  if (kind == Kind::Event) return receiveEvent(from, packet);
  if (kind == Kind::Scene || kind == Kind::Welcome) {
    const std::string scene = packet.readText();
    if (kind == Kind::Welcome && scene.empty()) return;  // nobody has to change the scene
    if (from != hostNumber || !scenes::exists(scene)) throw Nonsense("nobody can go there");
    now.scene = scene;
    now.sceneAskedAt = time::frameNumber();
    return scenes::load(scene);
  }
  if (kind == Kind::SceneDone) {
    if (!isHost() || ++now.arrivals[from] > now.scenes) throw Nonsense("he was there already");
    return tell([&](GlobalListener& l) { l.SceneLoadRemoteDone(from); });
  }
  if (kind != Kind::Destroy) throw Nonsense("nobody understands it");
  const EntityId id = packet.readBits(idBits);
  if (ownerOf(id) != from) throw Nonsense("the object is another player's");
  if (const Ref<Entity> entity = find(id)) engine::destroy(Ref<SceneObject>(&entity->object()));
}

void Exchange::receiveUpdate(int from, Packet& packet) {
  const auto step = std::uint16_t(packet.readBits(16));
  const bool couldGetLost = packet.readBool();
  std::uint16_t& newest = now.steps.try_emplace(from, step).first->second;
  if (!isOlder(step, newest))
    newest = step;
  else if (couldGetLost)
    return;  // a newer update has already arrived
  EntityId id = 0;
  while (packet.left() >= leastChangeBits) {
    id = (id + packet.readCount()) & mostIds;
    Packet change = packet.readPart(int(packet.readCount()));
    const Ref<Entity> entity = find(EntityId(from) << ownerShift | id);
    // It may have been removed with its scene, or not been introduced yet.
    if (entity && !entity->isOwner()) try {
        entity->state_->receive(change, couldGetLost);
      } catch (const std::exception& e) {
        reportNonsense(from, e);
      }
  }
}

void Exchange::create(int from, Packet& packet) {
  const EntityId id = packet.readBits(idBits);
  const std::uint32_t number = packet.readBits(templateBits);
  if (ownerOf(id) != from || from == now.number) throw Nonsense("the object is another player's");
  if (number > numbered().size()) throw Nonsense("there is no such object");
  const std::string name = number ? numbered()[number - 1] : packet.readText();
  if (now.byId.contains(id)) return;  // a new guest is told twice
  if (std::size_t(std::count_if(now.entities.begin(), now.entities.end(), [&](const Shared& one) {
        return ownerOf(one.id) == from;
      })) >= (from == hostNumber ? mostOfHost : mostOfGuest))
    throw Nonsense("there are too many objects");

  const Ref<SceneObject> model = templateNamed(name);
  std::unique_ptr<State> owned = model ? stateOf(*model->get<Entity>()) : nullptr;
  State* state = owned.get();
  if (!state) throw Nonsense("nobody can share that object");
  if (from != hostNumber && !model->get<Entity>()->isGuestsToo)
    throw Nonsense("only the host may make that object");

  Place place;
  if (state->limits_.coarsePlace) {
    place.position.x = coarse.read(packet);
    place.position.y = coarse.read(packet);
    place.angle = coarseAngle.read(packet);
  } else {
    for (float* value : {&place.position.x, &place.position.y, &place.position.z, &place.angle})
      *value = readCoordinate(packet);
  }
  state->becomeCopy(packet);
  const Ref<SceneObject> object = spawn(model, place);
  if (!object) return;  // the scene is being unloaded
  const Ref<Entity> entity = object->get<Entity>();
  attach(*entity, id, std::move(owned));
  if (entity) state->reportInitialValues();
}

// --- Events ---

void Exchange::send(const Event& event) {
  if (!now.number) return;
  sendNewEntities();  // the event may refer to new entities
  const int number = numberOf(event.name());
  if (!number) throw std::invalid_argument("nobody knows " + std::string(event.name()));
  Packet packet = messageOf(Kind::Event, event.entity_ ? event.entity_->id() : 0);
  packet.writeBits(std::uint32_t(number), eventBits);
  for (const Property* property : event.all()) property->write(packet);

  const int owner = event.entity_ ? event.entity_->owner() : 0;
  const auto isMeant = [&](int program) {
    const bool isSelf = program == now.number;
    if (event.entity_) switch (EntityTargets(event.targets_)) {
        case EntityTargets::Everyone:
          return true;
        case EntityTargets::OnlySelf:
          return isSelf;
        case EntityTargets::OnlyController:
        case EntityTargets::OnlyOwner:
        case EntityTargets::OnlyControllerAndOwner:
          return program == owner;
        default:
          return program != owner;
      }
    switch (GlobalTargets(event.targets_)) {
      case GlobalTargets::Everyone:
        return true;
      case GlobalTargets::Others:
        return !isSelf;
      case GlobalTargets::OnlyServer:
        return program == hostNumber;
      case GlobalTargets::AllClients:
        return program != hostNumber;
      case GlobalTargets::Connection:
        return program == event.connection_;
      default:
        return isSelf;
    }
  };
  for (const int program : connections())
    if (isMeant(program)) post(program, packet, event.reliability_ == Reliability::Unreliable);
  if (isMeant(now.number)) receive(now.number, packet.bytes());
}

void Exchange::receiveEvent(int from, Packet& packet) {
  if (from != now.number && from != hostNumber && packet.size() > int(longestEvent * 8))
    throw Nonsense("it is too long");
  const EntityId id = packet.readBits(idBits);
  const std::unique_ptr<Properties> properties = makeProperties(int(packet.readBits(eventBits)));
  auto* event = dynamic_cast<Event*>(properties.get());
  if (!event) throw Nonsense("there is no such event");
  for (Property* property : event->all()) property->read(packet);
  event->from_ = from;
  if (id) event->entity_ = find(id);
  const Ref<Entity> entity = event->entity_;
  if (id && !entity) return;  // already destroyed
  if (!event->IsAllowed()) throw Nonsense("he has no right to raise " + std::string(event->name()));
  if (!id) return tell([&](GlobalListener& listener) { event->dispatch(listener); });
  for (const auto& listener : std::vector(entity->listeners_))
    if (listener) guarded("OnEvent", listener.get(), [&] { event->dispatch(*listener); });
}

// --- Scenes ---

void Exchange::loadScene(const std::string& name) {
  if (now.number) {
    Packet order = messageOf(Kind::Scene);
    order.write(name);
    post(everybody, order);
    now.scene = name;
    ++now.scenes;
    now.sceneAskedAt = time::frameNumber();
  }
  scenes::load(name);
}

// The requested scene exists from the next frame on. Messages must wait for it.
bool Exchange::isSceneReady() {
  if (!now.sceneAskedAt) return true;
  if (time::frameNumber() <= now.sceneAskedAt) return false;
  now.sceneAskedAt = 0;
  const std::string scene = now.scene;
  tell([&](GlobalListener& listener) { listener.SceneLoadLocalDone(scene); });
  if (now.number && !isHost()) post(hostNumber, messageOf(Kind::SceneDone));
  return now.number;
}

// --- For games ---

void sharedTemplates(std::vector<std::string> names) { numbered() = std::move(names); }
bool isSharedTemplate(const SceneObject& model) { return !templateNameOf(model).empty(); }

Ref<Entity> find(EntityId id) {
  const auto found = now.byId.find(id);
  return found == now.byId.end() ? Ref<Entity>() : found->second;
}

std::vector<Ref<Entity>> entities() {
  std::vector<Ref<Entity>> all;
  for (const Shared& one : now.entities)
    if (one.entity) all.push_back(one.entity);
  return all;
}

}  // namespace engine::net
