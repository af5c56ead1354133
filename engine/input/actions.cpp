/*
 * Reads the named actions and their first bindings from the game's input.json when they are first
 * asked for, and translates between element names, button numbers and captions. The queries about
 * actions go through `all`, which fills `known` once and then keeps it until `forgetActions`.
 * While reading, `findElement` decides whether a name exists on its device, and `bindingOf` goes
 * the other way, from a number to a name.
 */
#include <SDL.h>

#include <filesystem>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/input/state.h"
#include "engine/scene/game.h"
#include "engine/storage/files.h"
#include "engine/storage/json_reader.h"
#include "engine/storage/texts.h"

namespace engine::input {

namespace {

// An action's number is its index in both `names` and `axes`, so the two must grow together.
// `numbers` leads back from the name.
struct Actions {
  std::vector<std::string> names;
  std::vector<bool> axes;
  std::map<std::string, int, std::less<>> numbers;
  std::vector<Binding> bindings;
  std::set<std::string, std::less<>> missing;  // unknown names that were requested
};
// Empty means not read yet. A value without names means that reading found no actions, and it is
// not tried again.
std::optional<Actions> known;

// "A" or "leftx". "-A" moves an axis action the other way; "-leftx" is the left half of the stick.
Binding readElement(std::string_view text, const std::string& action, Device device) {
  // A lone "-" is an element name, not a sign, hence the test of the length. "-a" gives the
  // element "a" with `positive` false.
  bool positive = text.size() < 2 || text[0] != '-';
  return {action, device, std::string(positive ? text : text.substr(1)), positive};
}

void readBindings(json::Reader& in, const std::string& action, Actions& all) {
  std::string_view name;
  in.beginObject();
  while (in.member(name)) {
    Device device = name == "keyboard"  ? Device::Keyboard
                    : name == "mouse"   ? Device::Mouse
                    : name == "gamepad" ? Device::Gamepad
                                        : Device::None;
    if (device == Device::None) in.fail("keyboard, mouse or gamepad was expected");
    in.beginList();
    while (in.element()) {
      // Taken before the text is read, so that the error points at the element and not behind it.
      std::size_t at = in.position();
      Binding binding = readElement(in.text(), action, device);
      if (findElement(binding).device == Device::None)
        throw json::Error("there is no \"" + binding.element + "\" on this device", at);
      all.bindings.push_back(std::move(binding));
    }
  }
}

void readActions(json::Reader& in, Actions& all) {
  std::string_view name;
  in.beginObject();
  while (in.member(name)) {
    if (name != "axes" && name != "buttons") in.fail("axes or buttons was expected");
    // Must be kept here, because the inner loop reuses `name` for the actions.
    bool areAxes = name == "axes";
    in.beginObject();
    while (in.member(name)) {
      std::string action(name);
      // The number is the size before the name is added: the first action gets 0. Should a name
      // come twice, the later number replaces the earlier one here.
      all.numbers[action] = int(all.names.size());
      all.names.push_back(action);
      all.axes.push_back(areAxes);
      readBindings(in, action, all);
    }
  }
  in.finish();
}

const Actions& all() {
  if (known) return *known;
  // Set before the file is read, so the early returns and a failed reading also count as done.
  known.emplace();
  const std::string& content = Game::current()->options().content;
  if (content.empty()) return *known;
  const std::string file = content + "/input.json", text = files::textOf(file);
  if (!std::filesystem::exists(file)) return *known;
  try {
    json::Reader reader(text, json::Reader::Dialect::Commented);
    readActions(reader, *known);
  } catch (const json::Error& e) {
    // What was read before the error stays in `known`, so the actions above the faulty place still
    // work.
    resources::report({file, json::lineOf(text, e.at), "", e.what()});
  }
  return *known;
}

// The index is the button number. The loops and lookups below go up to `wheelUp`, so a change of
// that constant needs a matching change here.
constexpr const char* mouseNames[] = {"Left", "Right", "Middle", "Back", "Forward"};

// Names shown to players.
const std::map<std::string_view, std::string_view> captions = {{"Left", "Left Button"},
                                                               {"Right", "Right Button"},
                                                               {"Middle", "Middle Button"},
                                                               {"Back", "Back Button"},
                                                               {"Forward", "Next Button"},
                                                               {"wheel", "Wheel"},
                                                               {"a", "A"},
                                                               {"b", "B"},
                                                               {"x", "X"},
                                                               {"y", "Y"},
                                                               {"back", "Back"},
                                                               {"guide", "Guide"},
                                                               {"start", "Start"},
                                                               {"leftstick", "L3"},
                                                               {"rightstick", "R3"},
                                                               {"leftshoulder", "L1"},
                                                               {"rightshoulder", "R1"},
                                                               {"lefttrigger", "L2"},
                                                               {"righttrigger", "R2"},
                                                               {"dpup", "D-Pad Up"},
                                                               {"dpdown", "D-Pad Down"},
                                                               {"dpleft", "D-Pad Left"},
                                                               {"dpright", "D-Pad Right"},
                                                               {"leftx", "Left Stick X"},
                                                               {"lefty", "Left Stick Y"},
                                                               {"rightx", "Right Stick X"},
                                                               {"righty", "Right Stick Y"},
                                                               {"misc1", "Share"},
                                                               {"touchpad", "Touchpad"},
                                                               {"paddle1", "Paddle 1"},
                                                               {"paddle2", "Paddle 2"},
                                                               {"paddle3", "Paddle 3"},
                                                               {"paddle4", "Paddle 4"}};

}  // namespace

// The reference points into `known` and is valid only until `forgetActions`.
const std::vector<std::string>& actions() { return all().names; }
// Needs a number from `actionNumber` that is not -1, as the index is not checked.
bool isAxis(int action) { return all().axes[std::size_t(action)]; }
bool isAxis(std::string_view action) {
  int number = actionNumber(action);
  return number >= 0 && isAxis(number);
}
const std::vector<Binding>& firstBindings() { return all().bindings; }
// Also forgets which unknown names were requested, so their warnings can appear again.
void forgetActions() { known.reset(); }

int actionNumber(std::string_view name) {
  auto found = all().numbers.find(name);
  if (found != all().numbers.end()) return found->second;
  // Each unknown name is logged once, and none if there are no actions at all. `known` can be used
  // directly because `all` has just filled it.
  if (!all().names.empty() && known->missing.emplace(name).second)
    log::warning("There is no action \"" + std::string(name) + "\" in input.json");
  return -1;
}

// Gives an empty element if the device has no such name; `readBindings` tests for this.
Element findElement(const Binding& b) {
  if (b.device == Device::Keyboard) {
    int key = keyNumber(b.element);
    return key < 0 ? Element{} : Element{b.device, key};
  }
  if (b.device == Device::Mouse) {
    // The wheel counts as two buttons, one for each direction, and as axis 0.
    if (b.element == "wheel") return {b.device, b.positive ? wheelUp : wheelDown, 0};
    for (int button = 0; button < wheelUp; ++button)
      if (b.element == mouseNames[button]) return {b.device, button};
  }
  if (b.device == Device::Gamepad) {
    if (int button = padButtonNumber(b.element); button >= 0) return {b.device, button};
    // Each axis takes two numbers after the real buttons, the positive half first. Axis 2 gives
    // `padButtons` + 4, and + 5 with a minus sign.
    if (int axis = padAxisNumber(b.element); axis >= 0)
      return {b.device, padButtons + 2 * axis + !b.positive, axis};
  }
  return {};
}

// The reverse of `findElement`, with the action left empty. A negative button gives a binding
// without an element.
Binding bindingOf(Device device, int button) {
  Binding b{.device = device};
  if (button < 0) return b;
  if (device == Device::Keyboard) b.element = SDL_GetScancodeName(SDL_Scancode(button));
  if (device == Device::Mouse) {
    b.positive = button != wheelDown;
    b.element = button < wheelUp ? mouseNames[button] : "wheel";
  }
  if (device == Device::Gamepad && button < padButtons)
    b.element = SDL_GameControllerGetStringForButton(SDL_GameControllerButton(button));
  if (device == Device::Gamepad && button >= padButtons) {
    // Undoes the numbering of the halves: an offset of 5 is odd, so it is the negative half of
    // axis 5 / 2 = 2.
    b.positive = (button - padButtons) % 2 == 0;
    b.element =
        SDL_GameControllerGetStringForAxis(SDL_GameControllerAxis((button - padButtons) / 2));
  }
  return b;
}

// Keys are bound by position, but shown with the letter that the player's keyboard has there.
std::string elementCaption(const Binding& b) {
  if (b.device == Device::Keyboard)
    if (int key = keyNumber(b.element); key >= 0) {
      // Goes from the position to the letter of the current layout: the key bound as "Q" shows "A"
      // on a French keyboard.
      std::string printed = SDL_GetKeyName(SDL_GetKeyFromScancode(SDL_Scancode(key)));
      // SDL writes only Latin letters in capitals. "ß" has none.
      const std::string capital = texts::upper(printed);
      // Only single letters are replaced by their capital. Names like "Left Shift" stay as SDL
      // writes them, and so does a letter whose capital takes two.
      if (texts::length(printed) == 1 && texts::length(capital) == 1) return capital;
      return printed.empty() ? b.element : printed;
    }
  // Case matters here: "Back" is a mouse button, "back" one of the gamepad. The direction is not
  // shown.
  auto caption = captions.find(b.element);
  return caption == captions.end() ? b.element : std::string(caption->second);
}

}  // namespace engine::input
