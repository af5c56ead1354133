/*
 * Turns the state of the devices into named actions for each player. `Players::all()` holds the
 * players, the memory of who owned which gamepad, and a running capture. Each frame
 * `readPlayers()` shares out pads, ends a capture that found something or ran out of time, and
 * then rebuilds every action from the player's bindings. The queries of `Player` only look up what
 * that pass left behind. The steps at the end fix the order in which all input is read and
 * forgotten.
 */
#include "engine/core/clock.h"
#include "engine/core/event.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/input/state.h"
#include "engine/scene/frame_steps.h"
#include "engine/storage/json.h"

namespace engine::input {

// A binding with its names looked up.
struct BoundElement {
  Element element;
  int action;
  // -1 for the negative direction of an axis action, otherwise 1.
  float push;  // what a button adds to an axis action
};

// Rebuilt in every frame except for `virtualHeld`, which stays until `virtualButton()` changes it.
struct ActionState {
  float value = 0;
  bool held = false, pressed = false, released = false;
  // For on-screen controls
  bool virtualHeld = false;
};

// The form in which bindings are saved.
struct StoredBindings {
  std::vector<Binding> bindings;
};

struct Players {
  struct Capture {
    std::vector<Device> devices;
    double end;
    std::function<void(const Binding*)> done;
  };

  std::array<Player, playerCount> players;
  bool areBound = false;
  // Kept by kind, because SDL gives a pad a new id when it is connected again.
  std::vector<std::pair<std::string, std::size_t>> owners;  // of disconnected pads, by kind
  std::optional<Capture> capture;

  Players() { players[0].playing = players[0].usesKeyboard = players[0].usesMouse = true; }

  static Players& all() {
    static Players p;
    return p;
  }

  void bindAll() {
    // Runs once, and again after `forgetPlayers()` has put a fresh object in place.
    if (std::exchange(areBound, true)) return;
    for (Player& p : players) p.resetBindings();
  }

  // Null for an unknown action. Needs `bind()` to have run, as that gives `actions_` its size.
  static ActionState* find(Player& player, std::string_view action) {
    int number = actionNumber(action);
    return number < 0 ? nullptr : &player.actions_[std::size_t(number)];
  }
  static const ActionState& state(const Player& player, std::string_view action) {
    // Unknown actions read as resting, so asking for one neither throws nor adds it.
    static const ActionState rests;
    const ActionState* found = find(const_cast<Player&>(player), action);
    return found ? *found : rests;
  }

  // Gamepads
  static bool hasNoDevice(const Player& p) {
    return !p.usesKeyboard && !p.usesMouse && p.pads.empty();
  }
  std::size_t ownerOf(const std::string& kind);
  void forgetPad(const Pad& pad);
  void sharePads();

  // Actions
  static void add(const Player& p, const BoundElement& bound, ActionState& action);
  void read(Player& p) const;
  static void noteDevice(Player& p);
  static bool releasedLast(const Player& p);

  // Capture
  std::optional<Binding> captured() const;
  void endCapture(const Binding* found);
};

namespace {

bool isActive(const Buttons& buttons) { return buttons.anyPressed() >= 0 || buttons.anyReleased(); }

// `tilt()` reads the axis itself and knows nothing of muting, so this asks the two buttons derived
// from the axis. One that is held but does not count was muted or swallowed, and the stick is
// ignored until it is released.
bool isMuted(const Pad& pad, int axis) {
  for (int half : {0, 1})
    if (int button = padButtons + 2 * axis + half;
        pad.buttons.isHeld(button) && !pad.buttons.counts(button))
      return true;
  return false;
}

}  // namespace

std::size_t Players::ownerOf(const std::string& kind) {
  auto before = std::find_if(owners.begin(), owners.end(),
                             [&kind](const auto& owner) { return owner.first == kind; });
  if (before != owners.end()) {
    std::size_t owner = before->second;
    // Each entry serves once, so a second pad of the same kind takes the next entry or is assigned
    // by the rules below.
    owners.erase(before);
    return owner;
  }
  for (std::size_t i = 0; i < players.size(); ++i)
    if (players[i].playing && hasNoDevice(players[i])) return i;
  return 0;
}

void Players::forgetPad(const Pad& pad) {
  for (std::size_t i = 0; i < players.size(); ++i) {
    Player& p = players[i];
    // `erase` returns how many ids it removed, so only the player who had the pad is remembered as
    // its owner.
    if (std::erase(p.pads, pad.id)) owners.push_back({pad.kind, i});
    if (p.lastPad_ != pad.id) continue;
    p.lastPad_ = -1;
    if (p.lastDevice_ == Device::Gamepad) p.lastDevice_ = Device::None;
  }
}

// Runs every frame, so setting `playing` is enough to get a pad. If player 0 has pads 3 and 5 and
// player 1 starts playing without a device, player 1 gets 5. The last pad of a player is never
// taken.
void Players::sharePads() {
  for (Player& p : players) {
    if (!p.playing || !hasNoDevice(p)) continue;
    for (Player& rich : players)
      if (rich.pads.size() > 1) {
        p.pads.push_back(rich.pads.back());
        rich.pads.pop_back();
        break;
      }
  }
}

// Adds the state of one binding to its action.
void Players::add(const Player& p, const BoundElement& bound, ActionState& action) {
  const Element& element = bound.element;
  auto button = [&](const Buttons& buttons) {
    if (!buttons.counts(element.button)) return;
    action.held = true;
    // Contributions add up: keys for left and right held together give -1 + 1 = 0.
    action.value += bound.push;
  };
  bool asAxis = isAxis(bound.action);
  if (element.device == Device::Keyboard && p.usesKeyboard) button(raw().keys);
  if (element.device == Device::Mouse && p.usesMouse) {
    // An axis action takes the wheel's exact movement. A button action uses the wheel's
    // directions, which are kept among the mouse buttons.
    if (asAxis && element.axis >= 0)
      action.value += wheel();
    else
      button(raw().mouse);
  }
  if (element.device != Device::Gamepad) return;
  for (int id : p.pads) {
    const Pad* pad = findPad(id);
    if (!pad) continue;
    // Only a stick on an axis action gives a graded value. Otherwise the element counts as a
    // button, a stick through the half that was bound.
    if (!asAxis || !element.isStick())
      button(pad->buttons);
    else if (!isMuted(*pad, element.axis))
      action.value += tilt(*pad, element.axis);
  }
}

// Rebuilds each action from nothing and compares it with the previous frame to find presses and
// releases. While a capture runs the bindings are skipped, so an action held by a key is released;
// on-screen buttons still count.
void Players::read(Player& p) const {
  std::vector<bool> before;
  for (ActionState& a : p.actions_) {
    before.push_back(a.held);
    a.held = a.virtualHeld;
    a.value = float(a.virtualHeld);
  }
  if (!capture)
    for (const BoundElement& bound : p.elements_)
      add(p, bound, p.actions_[std::size_t(bound.action)]);
  for (std::size_t i = 0; i < before.size(); ++i) {
    ActionState& a = p.actions_[i];
    // A key and a stick pushing the same way may add up to 2.
    a.value = std::clamp(a.value, -1.f, 1.f);
    // Must follow the sum, since opposite keys that cancel out leave an axis action not held.
    if (isAxis(int(i))) a.held = a.value != 0;
    a.pressed = a.held && !before[i];
    a.released = !a.held && before[i];
  }
}

// If several devices are active in one frame, the later check wins: keyboard, then mouse or touch,
// then pads. Moving the mouse alone changes nothing, but a stick counts once it presses one of its
// halves.
void Players::noteDevice(Player& p) {
  if (p.usesKeyboard && isActive(raw().keys)) p.lastDevice_ = Device::Keyboard;
  if (p.usesMouse && isActive(raw().mouse))
    p.lastDevice_ = touches().empty() ? Device::Mouse : Device::Touch;
  for (int id : p.pads)
    if (const Pad* pad = findPad(id); pad && isActive(pad->buttons)) {
      p.lastDevice_ = Device::Gamepad;
      p.lastPad_ = id;
    }
}

bool Players::releasedLast(const Player& p) {
  if (p.lastDevice_ == Device::Keyboard) return raw().keys.anyReleased();
  if (p.lastDevice_ != Device::Gamepad) return raw().mouse.anyReleased();
  const Pad* pad = findPad(p.lastPad_);
  return pad && pad->buttons.anyReleased();
}

// Looks for a press in the order of the wanted devices. For gamepads, those of all players are
// searched and the first pressed button is taken.
std::optional<Binding> Players::captured() const {
  for (Device device : capture->devices) {
    int button = -1;
    if (device == Device::Keyboard) button = raw().keys.anyPressed();
    if (device == Device::Mouse) button = raw().mouse.anyPressed();
    if (device == Device::Gamepad)
      for (const Pad& pad : pads())
        if (button < 0) button = pad.buttons.anyPressed();
    if (Binding found = bindingOf(device, button); !found.element.empty()) return found;
  }
  return {};
}

void Players::endCapture(const Binding* found) {
  // Taken out before `done` is called, so that `done` can start another capture. A capture must be
  // running, or there is nothing to take.
  Capture ended = *std::exchange(capture, std::nullopt);
  raw().keys.swallow();
  raw().mouse.swallow();
  for (Pad& pad : pads()) pad.buttons.swallow();
  // `found` points to a local variable of the caller, so it is valid only during the call.
  guarded("capture", nullptr, [&] { ended.done(found); });
}

void padConnected(const Pad& pad) {
  Players& all = Players::all();
  all.players[all.ownerOf(pad.kind)].pads.push_back(pad.id);
}

void padDisconnected(const Pad& pad) { Players::all().forgetPad(pad); }

void readPlayers() {
  Players& all = Players::all();
  all.bindAll();
  all.sharePads();
  // Ended before the actions are read, so the captured press is already swallowed and triggers
  // nothing. A press in the very frame in which the time runs out still counts.
  if (all.capture) {
    std::optional<Binding> found = all.captured();
    if (found || clockState.unscaledNow >= all.capture->end)
      all.endCapture(found ? &*found : nullptr);
  }
  for (Player& p : all.players) {
    all.read(p);
    Players::noteDevice(p);
  }
}

// A capture still running is dropped without calling its `done`.
void forgetPlayers() { Players::all() = {}; }

Player& player(int index) {
  if (index < 0 || index >= playerCount)
    throw std::out_of_range("there is no player " + std::to_string(index));
  // Lets players be used before the first frame has been read.
  Players::all().bindAll();
  return Players::all().players[std::size_t(index)];
}

bool Player::pressed(std::string_view action) const {
  return Players::state(*this, action).pressed;
}
bool Player::held(std::string_view action) const { return Players::state(*this, action).held; }
bool Player::released(std::string_view action) const {
  return Players::state(*this, action).released;
}
float Player::axis(std::string_view action) const { return Players::state(*this, action).value; }
bool Player::lastDeviceReleased() const { return Players::releasedLast(*this); }

void Player::bind(std::vector<Binding> bindings) {
  bindings_.clear();
  elements_.clear();
  // Resized but not cleared, so actions held while the bindings change do not start afresh.
  actions_.resize(actions().size());
  for (Binding& b : bindings) {
    Element element = findElement(b);
    int action = actionNumber(b.action);
    if (element.device == Device::None || action < 0) continue;
    // Both lists get their entries together and stay in the same order.
    elements_.push_back({element, action, isAxis(action) && !b.positive ? -1.f : 1.f});
    bindings_.push_back(std::move(b));
  }
}

void Player::resetBindings() { bind(firstBindings()); }

std::string Player::bindingsText() const { return json::save(StoredBindings{bindings_}); }

bool Player::bindingsText(std::string_view text) {
  StoredBindings stored;
  if (!json::load(stored, text)) return false;
  // Actions added in a later version get their default bindings.
  std::vector<Binding> bindings = std::move(stored.bindings);
  std::set<std::string> known;
  for (const Binding& b : bindings) known.insert(b.action);
  // `known` is not extended here, so a new action with two default bindings gets both.
  for (const Binding& b : firstBindings())
    if (!known.contains(b.action)) bindings.push_back(b);
  bind(std::move(bindings));
  return true;
}

void Player::virtualButton(std::string_view action, bool held) {
  // Takes effect in the next `readPlayers()`.
  if (ActionState* a = Players::find(*this, action)) a->virtualHeld = held;
}

void capture(std::vector<Device> devices, float seconds, std::function<void(const Binding*)> done) {
  // A capture that is still running gets its null before the new one replaces it.
  stopCapture();
  Players::all().capture = {std::move(devices), clockState.unscaledNow + seconds, std::move(done)};
}
bool isCapturing() { return bool(Players::all().capture); }
void stopCapture() {
  if (isCapturing()) Players::all().endCapture(nullptr);
}

}  // namespace engine::input

RECORD(engine::input::Binding, action, device, element, positive)
RECORD(engine::input::StoredBindings, bindings)

namespace engine {

// Players come after the raw devices and pads, because bindings are evaluated from the new frame's
// state.
void steps::readDevices() {
  input::readRaw();
  input::readPads();
  input::readPlayers();
  input::noteActivity();
}

void steps::forgetInput() {
  // Pads go first: disconnecting them notes their owners in the players, which are cleared right
  // after.
  input::forgetPads();
  input::forgetPlayers();
  input::forgetActions();
  input::forgetRaw();
  input::forgetPointing();
  input::forgetCursor();
}

}  // namespace engine
