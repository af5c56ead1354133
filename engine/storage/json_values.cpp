/*
 * Fills C++ values in place from JSON, led by their type descriptions. value() looks at the next
 * token and picks a method by kind; lists, records, dictionaries and optionals call it again for
 * their parts. All methods share one Reader, so a value that does not fit must still be skipped
 * before the next entry or member can be read. The form decides what a misfit causes: silence in a
 * save, an exception in a map, a complaint in content. Positions for messages are taken before a
 * value is read, because reading moves the Reader on.
 */
#include "engine/storage/json_values.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

#include "engine/assets/resources.h"
#include "engine/core/colour32.h"
#include "engine/physics/layers.h"

namespace engine::json {

using Kind = ValueType::Kind;

// Must be called while the value is still unread, since peek() names what was found and skip()
// steps over it. The target is not touched and so keeps what it held. In a map the exception comes
// before the skip, so reading ends there.
void ValueReader::reportMisfit(const std::string& expected) {
  std::size_t at = in.position();
  Token found = in.peek();
  std::string message = "expected " + expected + ", found " + nameOf(found);
  if (form == Form::Map) throw Error(message, at);
  if (form == Form::Content) complain(at, message);
  in.skip();
}

void ValueReader::unknownMember(const Type&, std::string_view) {}

// An empty path empties the reference without a search. Otherwise the class name from the
// description goes along with the path.
void ValueReader::reference(const ValueType& type, Ref<Object>& value, std::string_view path,
                            std::size_t) {
  value = path.empty() ? Ref<Object>() : resources::findObject(path, type.className);
}

// Events mean nothing to this base class, but the value has to be skipped so that the next member
// can be read.
void ValueReader::event(std::vector<WiredCall>&) { in.skip(); }

// T must be the type that really lies at the address. For a byte, 300 is clamped to 255: a save
// stores 255, a map throws, and content complains and keeps the old value.
template <class T>
void ValueReader::whole(void* at) {
  if (in.peek() != Token::Number) return reportMisfit("a whole number");
  std::size_t where = in.position();
  std::string_view text = in.number();
  std::int64_t number = toWhole(text);
  std::int64_t fitting = number;
  // toWhole() has already limited the number to 64 bits, so only narrower types need a second
  // limit.
  if constexpr (sizeof(T) < 8)
    fitting = std::clamp<std::int64_t>(number, std::numeric_limits<T>::min(),
                                       std::numeric_limits<T>::max());
  // Clamping changes a number only if it is outside the range of T, so this comparison finds
  // overflow. Fractions are found by isWhole().
  if (form != Form::Save && (fitting != number || !isWhole(text))) {
    std::string message = "expected a whole number that fits, found " + std::string(text);
    if (form == Form::Map) throw Error(message, where);
    return complain(where, message);
  }
  *static_cast<T*>(at) = T(fitting);
}

// Infinite positions and sizes would spread to all results. Single numbers in saves may be
// infinite, which means "forever".
template <class T>
void ValueReader::decimal(T& value, bool mayBeInfinite) {
  if (in.peek() != Token::Number) return reportMisfit("a number");
  std::size_t where = in.position();
  std::string_view text = in.number();
  // A float is converted straight from the text, so the check below sees the number in the
  // precision that will be stored.
  const T number = sizeof(T) == sizeof(float) ? T(toFloat(text)) : T(toDouble(text));
  if (mayBeInfinite || std::isfinite(number)) {
    value = number;
    return;
  }
  // From here on the value keeps what it held; a save drops the number without a message.
  std::string message = "expected a number that fits, found " + std::string(text);
  if (form == Form::Map) throw Error(message, where);
  if (form == Form::Content) complain(where, message);
}

namespace {

// Finds a member by name, ignoring case, or by a number in quotes.
const int* tolerantMember(const EnumTable& table, std::string_view text) {
  // Setting the bit 32 turns ASCII capitals into small letters, so "Red" and "rED" compare as
  // equal.
  auto same = [](char a, char b) { return (a | 32) == (b | 32); };
  int number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The number must fill the whole text: "12" is compared with the members' values, but "12a" with
  // their names. A number that belongs to no member gives null.
  bool isNumber = error == std::errc() && end == text.data() + text.size();
  for (const EnumTable::Member& m : table.members)
    if (isNumber ? m.value == number
                 : m.name.size() == text.size() &&
                       std::equal(text.begin(), text.end(), m.name.begin(), same))
      return &m.value;
  return nullptr;
}

// If the value is broken, returns it with the rest of the text, whose own reader can report the
// exact mistake. If that reader accepts it, reading still fails, because this one has not moved on.
std::string_view valueOrRest(Reader& in) {
  const std::size_t start = in.position();
  try {
    return in.skip();
  } catch (const Error&) {
    // skip() may have stopped in the middle of the value. Going back makes the rest start where
    // the caller took its position, so that the two can be added up in an error.
    in.seek(start);
    return in.source().substr(start);
  }
}

}  // namespace

void ValueReader::enumerated(const ValueType& type, int& value) {
  const EnumTable& table = *type.enumTable();
  Token token = in.peek();
  std::size_t where = in.position();
  // Such enums accept anything in a map. Null arrives here too, because value() lets it through
  // for them; like lists and objects it is skipped and leaves an empty text to look up.
  if (form == Form::Map && type.enumForm == EnumForm::TolerantName) {
    std::string_view text = token == Token::Text     ? in.text()
                            : token == Token::Number ? in.number()
                                                     : (in.skip(), std::string_view());
    if (const int* member = tolerantMember(table, text)) {
      value = *member;
    } else {
      // Without a match the member with the smallest value is taken: values 3, -1 and 2 give -1.
      // The first member only starts the search, and at() throws if the table is empty.
      value = table.members.at(0).value;
      for (const EnumTable::Member& m : table.members) value = std::min(value, m.value);
    }
    return;
  }
  // Numbers are stored without a look at the table; names are accepted in maps and content, but
  // not in saves.
  if (token == Token::Number) return whole<int>(&value);
  if (token != Token::Text || form == Form::Save) return reportMisfit("a member's name or number");
  std::string_view name = in.text();
  const int* member = form == Form::Map ? tolerantMember(table, name) : table.value(name);
  if (member) {
    value = *member;
    return;
  }
  std::string message = "\"" + std::string(name) + "\" is no member of this enum";
  if (form == Form::Map) throw Error(message, where);
  complain(where, message);
}

// Two to four numbers: an object with these one-letter names or, in content, a list.
void ValueReader::numbers(void* at, std::string_view names) {
  // The parts must lie one after another in memory, in the order of the names, since the same
  // index serves for both.
  float* parts = static_cast<float*>(at);
  // Capital letters mark the vector of ints; the other vectors consist of floats.
  bool isWholeVector = names == "XY";
  auto read = [&](std::size_t i) {
    if (isWholeVector)
      whole<int>(static_cast<int*>(at) + i);
    else
      decimal(parts[i], false);
  };
  Token token = in.peek();
  if (token == Token::Object) {
    std::string_view name;
    in.beginObject();
    while (in.member(name)) {
      // For int vectors the name is turned into a capital first, so "x" and "X" both work. For
      // floats the case must match. Other names are skipped, and parts that are not mentioned keep
      // their values.
      std::size_t i =
          name.size() == 1 ? names.find(isWholeVector ? char(name[0] & ~32) : name[0]) : names.npos;
      i == names.npos ? void(in.skip()) : read(i);
    }
  } else if (token == Token::List && form == Form::Content) {
    std::size_t i = 0, where = in.position();
    in.beginList();
    while (in.element()) {
      // Surplus entries are skipped but still counted, so that the check after the loop can notice
      // them.
      i < names.size() ? read(i) : void(in.skip());
      ++i;
    }
    // A list may leave out the last parts: [1, 2] is enough for three dimensions and keeps the
    // third. A single number is reported, though it has been stored by then.
    if (i > names.size() || i < 2)
      complain(where, "expected " + std::to_string(names.size()) + " numbers");
  } else {
    reportMisfit("a vector");
  }
}

bool parseColour(std::string_view text, Colour& value) {
  std::uint32_t hex = 0;
  // The lengths stand for six or eight digits after the "#". If the text is refused, the colour
  // stays untouched.
  if (text.empty() || text[0] != '#' || (text.size() != 7 && text.size() != 9)) return false;
  auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), hex, 16);
  if (error != std::errc() || end != text.data() + text.size()) return false;
  // With eight digits the last two are the alpha: "#FF800080" is split into FF8000 and 128 / 255,
  // about 0.5.
  value = text.size() == 9 ? rgb(hex >> 8, float(hex & 255) / 255) : rgb(hex);
  return true;
}

void ValueReader::colourObject(Colour& value) {
  // Unlike the parts of a vector, channels that are missing here do not keep their old values but
  // get those of a new Colour.
  value = {};
  std::string_view name;
  in.beginObject();
  while (in.member(name)) {
    std::size_t i = name.size() == 1 ? std::string_view("rgba").find(name[0]) : name.npos;
    Token token = in.peek();
    if (i == name.npos || token == Token::List || token == Token::Object || token == Token::Bool) {
      in.skip();
      continue;
    }
    // Null counts as 0, and a text is read as a number. Lists, objects and booleans were skipped
    // above and leave the channel alone.
    float channel = token == Token::Null     ? (in.null(), 0.f)
                    : token == Token::Number ? toFloat(in.number())
                                             : toFloat(in.text());
    // An infinite channel becomes 1 or 0, depending on its sign, so that it cannot spread through
    // later calculations.
    if (std::isinf(channel)) channel = channel > 0 ? 1 : 0;
    (i == 0 ? value.r : i == 1 ? value.g : i == 2 ? value.b : value.a) = channel;
  }
}

// An object is accepted in all forms. Maps accept nothing else, saves also "#" texts, and content
// also lists.
void ValueReader::colour(Colour& value) {
  Token token = in.peek();
  if (token == Token::Object) return colourObject(value);
  if (form == Form::Map)
    // This message is shown to players.
    throw Error(
        std::string("Цвет должен быть JSON-объектом с полями r,g,b,a, получено: ") + nameOf(token),
        in.position());
  if (token == Token::List && form == Form::Content) return numbers(&value, "rgba");
  std::size_t where = in.position();
  if (token != Token::Text) return reportMisfit("a colour");
  if (!parseColour(in.text(), value)) complain(where, "expected a colour such as \"#FF8000\"");
}

void ValueReader::mask(LayerMask& value) {
  Token token = in.peek();
  if (token == Token::Number) {
    // The conversion keeps the low 32 bits, so -1 sets all of them.
    value.bits = std::uint32_t(toWhole(in.number()));
    return;
  }
  // Reads one name. "all" replaces the mask, while other names add their bit to it, so a list
  // collects its layers. An unknown name is reported and adds nothing.
  auto layer = [&] {
    if (in.peek() != Token::Text) return reportMisfit("a layer's name");
    std::size_t where = in.position();
    std::string name(in.text());
    if (name == "all")
      value = LayerMask::all();
    else if (int number = layers::number(name); number >= 0)
      value.bits |= 1u << number;
    else
      complain(where, "there is no layer \"" + name + "\"");
  };
  if (form != Form::Content) return reportMisfit("a mask");
  // Names are added to a new mask; otherwise layers from the default would remain set.
  value = {};
  if (token != Token::List) return layer();
  in.beginList();
  while (in.element()) layer();
}

// In content: a number, or keys [time, value], joined by straight lines unless two slopes follow.
void ValueReader::curve(Curve& value) {
  Token token = in.peek();
  if (token == Token::Number) {
    // A single number becomes one key at time 0.
    value.keys = {{0, toFloat(in.number())}};
    return;
  }
  if (token != Token::List) return reportMisfit("a curve");
  value.keys.clear();
  // Runs parallel to the keys: both grow by one entry per key, and the last loop uses the same
  // index for both. True means that the key brought slopes of its own.
  std::vector<bool> sloped;
  in.beginList();
  while (in.element()) {
    if (in.peek() != Token::List) {
      reportMisfit("a key [time, value]");
      continue;
    }
    float parts[4] = {};
    std::size_t i = 0;
    in.beginList();
    while (in.element()) {
      if (i < 4 && in.peek() == Token::Number)
        parts[i++] = toFloat(in.number());
      else
        reportMisfit("up to four numbers");
    }
    value.keys.push_back({parts[0], parts[1], parts[2], parts[3]});
    sloped.push_back(i > 2);
  }
  // Keys without slopes get that of the straight line to their neighbour: [0, 0] and [2, 1] give
  // 0.5 on both facing sides. Slopes from the text stay. Keys are not sorted; if time does not
  // increase, the slope is 0, which also avoids a division by zero.
  for (std::size_t i = 1; i < value.keys.size(); ++i) {
    Curve::Key &a = value.keys[i - 1], &b = value.keys[i];
    float slope = b.time > a.time ? (b.value - a.value) / (b.time - a.time) : 0;
    if (!sloped[i - 1]) a.slopeOut = slope;
    if (!sloped[i]) b.slopeIn = slope;
  }
}

void ValueReader::argument(Argument& value) {
  switch (in.peek()) {
    case Token::Text:
      // The text is copied because the Reader's view ends with the next text that is read.
      value = Argument(std::string(in.text()));
      break;
    case Token::Bool:
      // There is no boolean argument here: true becomes 1 and false 0.
      value = Argument(int(in.boolean()));
      break;
    case Token::Number: {
      std::string_view number = in.number();
      value = isWhole(number) ? Argument(int(toWhole(number))) : Argument(toDouble(number));
      break;
    }
    default:
      reportMisfit("a number or text");
  }
}

void ValueReader::list(const ValueType& type, void* at) {
  if (in.peek() != Token::List) return reportMisfit("a list");
  std::size_t where = in.position(), size = 0;
  // Lists of fixed size are filled in place. Entries that the text lacks keep their values, and
  // surplus ones are skipped, with a complaint in content.
  if (type.fixedSize) {
    std::size_t most = type.fixedSize;
    in.beginList();
    while (in.element()) {
      if (size < most)
        value(*type.element, type.at(at, size));
      else
        in.skip();
      ++size;
    }
    if (size > most && form == Form::Content)
      complain(where, "expected at most " + std::to_string(most) + " entries");
    return;
  }
  // Emptying the list first removes its defaults, so the text replaces them instead of adding to
  // them.
  type.resize(at, 0);
  in.beginList();
  while (in.element()) {
    // The entry must exist before value() can write to it, and its address is asked for after the
    // resize, which may move the entries. An entry that does not fit stays as a new one, so the
    // later ones keep their index. Lists of booleans are written by index, since std::vector<bool>
    // has no addressable bools.
    type.resize(at, size + 1);
    // There is no value that null could keep here.
    if (form == Form::Map && type.element && type.element->kind <= Kind::Double &&
        in.peek() == Token::Null)
      reportMisfit("a number");
    else if (type.kind == Kind::List)
      value(*type.element, type.at(at, size));
    else if (in.peek() == Token::Bool)
      (*static_cast<std::vector<bool>*>(at))[size] = in.boolean();
    else
      reportMisfit("true or false");
    ++size;
  }
}

// Enum keys are looked up by name first and then read as numbers, like the keys of whole-number
// dictionaries. The number must fill the whole name.
void ValueReader::key(const ValueType& type, void* at, std::string_view name, std::size_t where) {
  if (type.kind == Kind::Text) {
    *static_cast<std::string*>(at) = name;
  } else if (type.kind == Kind::Reference) {
    reference(type, *static_cast<Ref<Object>*>(at), name, where);
  } else {
    const int* member = type.kind == Kind::Enum ? type.enumTable()->value(name) : nullptr;
    int& number = *static_cast<int*>(at);
    if (member)
      number = *member;
    else if (std::from_chars(name.data(), name.data() + name.size(), number).ptr !=
             name.data() + name.size())
      complain(where, "\"" + std::string(name) + "\" is no key of this dictionary");
  }
}

// In content, a dictionary is an object, whose member names are the keys.
void ValueReader::dictionary(const Type& type, void* owner) {
  const std::vector<const Field*>& parts = type.allFields();
  // The two fields are parallel lists: {"a": 1, "b": 2} gives the keys a, b and the values 1, 2. A
  // name that occurs twice makes two entries.
  void *keys = parts[0]->at(owner), *values = parts[1]->at(owner);
  const ValueType &keyList = *parts[0]->type, &valueList = *parts[1]->type;
  std::size_t size = 0;
  keyList.resize(keys, 0);
  valueList.resize(values, 0);
  in.beginObject();
  std::string_view name;
  while (in.member(name)) {
    keyList.resize(keys, size + 1);
    valueList.resize(values, size + 1);
    // The key must be stored before the value is read, since reading may end the life of the
    // name's view. The position is already that of the value, so complaints about a key point
    // there.
    key(*keyList.element, keyList.at(keys, size), name, in.position());
    value(*valueList.element, valueList.at(values, size));
    ++size;
  }
}

void ValueReader::record(const ValueType& type, void* at) {
  if (in.peek() != Token::Object) return reportMisfit("an object");
  if (form == Form::Map) {
    // Checked before the subtraction, because the unsigned rest would wrap around. A text of 1000
    // bytes may use 16777216 + 4000 bytes, enough for 16387 records of 1024 bytes.
    if (type.bytes > recordBytesLeft_) in.fail("too many records for a text of this size");
    recordBytesLeft_ -= type.bytes;
  }
  if (const Type* described = type.record()) return fields(*described, at);
  in.skip();
}

void ValueReader::value(const ValueType& type, void* at) {
  Token token = in.peek();
  // Optionals, custom types and tolerant enums deal with null themselves further down.
  if (token == Token::Null && type.kind != Kind::Optional && type.kind != Kind::Custom &&
      !(type.kind == Kind::Enum && type.enumForm == EnumForm::TolerantName)) {
    // null keeps the default; only references can be empty
    in.null();
    if (type.kind == Kind::Reference) {
      *static_cast<Ref<Object>*>(at) = {};
      // Tells derived classes that the reference was emptied on purpose, which they could not see
      // from the value.
      explicitNull(at);
    }
    return;
  }
  switch (type.kind) {
    case Kind::Bool:
      if (token == Token::Bool)
        *static_cast<bool*>(at) = in.boolean();
      else
        reportMisfit("true or false");
      return;
    case Kind::Int:
      return whole<int>(at);
    case Kind::UInt:
      return whole<unsigned>(at);
    case Kind::Int64:
      return whole<std::int64_t>(at);
    case Kind::UInt8:
      return whole<std::uint8_t>(at);
    case Kind::Float:
      return decimal(*static_cast<float*>(at), form == Form::Save);
    case Kind::Double:
      return decimal(*static_cast<double*>(at), form == Form::Save);
    case Kind::Text:
      if (token == Token::Text)
        *static_cast<std::string*>(at) = in.text();
      else
        reportMisfit("a text");
      return;
    case Kind::LocalText:
      if (token == Token::Text) {
        std::size_t where = in.position();
        static_cast<LocalText*>(at)->term = in.text();
        checkTerm(static_cast<LocalText*>(at)->term, where);
      } else {
        reportMisfit("a term");
      }
      return;
    case Kind::Enum:
      return enumerated(type, *static_cast<int*>(at));
    case Kind::Vec2:
      return numbers(at, "xy");
    case Kind::Vec3:
      return numbers(at, "xyz");
    case Kind::Int2:
      return numbers(at, "XY");
    case Kind::Rect:
      return numbers(at, "xywh");
    case Kind::Colour:
      return colour(*static_cast<Colour*>(at));
    case Kind::Colour32: {
      // Starts from the present colour, so that a misfit writes the old one back.
      Colour c = *static_cast<Colour32*>(at);
      colour(c);
      *static_cast<Colour32*>(at) = toColour32(c);
      return;
    }
    case Kind::LayerMask:
      return mask(*static_cast<LayerMask*>(at));
    case Kind::Curve:
      return curve(*static_cast<Curve*>(at));
    case Kind::Argument:
      return argument(*static_cast<Argument*>(at));
    case Kind::Reference: {
      if (token != Token::Text) return reportMisfit("a path");
      std::size_t where = in.position();
      return reference(type, *static_cast<Ref<Object>*>(at), in.text(), where);
    }
    case Kind::Event:
      return event(*static_cast<std::vector<WiredCall>*>(at));
    case Kind::List:
    case Kind::BoolList:
      return list(type, at);
    case Kind::Record:
      return record(type, at);
    case Kind::Optional:
      if (token == Token::Null) {
        in.null();
        type.clear(at);
      } else {
        // A value that is already there is read into, so members missing from the text survive.
        // Otherwise one is created first, and it remains even if the text does not fit.
        void* held = type.held(at);
        value(*type.element, held ? held : type.fill(at));
      }
      return;
    case Kind::Custom: {
      std::size_t where = in.position();
      try {
        // The type gets its value as text and counts error positions from the start of it, so
        // `where` is added: an error at 3 in a value at 40 is reported at 43.
        type.fromJson(at, form == Form::Map ? valueOrRest(in) : in.skip());
      } catch (const Error& e) {
        if (form == Form::Map) throw Error(e.what(), where + e.at);
        if (form == Form::Content) complain(where + e.at, e.what());
      }
      return;
    }
  }
}

void ValueReader::fields(const Type& type, void* owner) {
  const std::vector<const Field*>& all = type.allFields();
  // A type with exactly these two fields is a dictionary, which content writes as a plain object.
  if (form == Form::Content && all.size() == 2 && all[0]->name == "keyData" &&
      all[1]->name == "valueData")
    return dictionary(type, owner);
  std::size_t next = 0;  // most texts have the members in this order
  std::string_view name;
  in.beginObject();
  while (in.member(name)) {
    const Field* known = nullptr;
    // With fields a, b, c and a text in the order b, c, a, the search finds b, c is met directly,
    // and a is searched for again. A member that occurs twice is read twice, and the later one
    // wins.
    if (next < all.size() && all[next]->name == name)
      known = all[next++];
    else
      for (std::size_t i = 0; i < all.size(); ++i)
        if (all[i]->name == name) {
          known = all[i];
          next = i + 1;
        }
    // In saves and maps this comes before value(), so null does not empty references or optionals
    // that are members. In content it does.
    if (known && form != Form::Content && in.peek() == Token::Null) {
      in.null();  // same as a missing member
    } else if (known) {
      if (form == Form::Content) knownMember(type, *known);
      // Reading the value may lead back into this method for a nested record, so the outer name is
      // put back afterwards. The name comes from the description, as the Reader's view may not
      // outlast the value.
      std::string_view outer = std::exchange(field, known->name);
      value(*known->type, known->at(owner));
      field = outer;
    } else {
      if (form == Form::Content) unknownMember(type, name);
      in.skip();
    }
  }
}

}  // namespace engine::json
