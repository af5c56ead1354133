/*
 * Writes values as JSON by following the descriptions of their types, and reads them through
 * Reader and ValueReader. In Writer, fields opens an object and passes each field to value, which
 * picks the form by kind and comes back to itself through list or fields for nested values. All of
 * it is appended to one string. The loading functions run inside guardedRead, which turns an Error
 * into false and a message with its line.
 */
#include "engine/storage/json.h"

#include <charconv>
#include <cmath>

#include "engine/assets/resources.h"
#include "engine/core/types/fields.h"
#include "engine/storage/json_values.h"
#include "engine/storage/texts.h"

namespace engine::json {

namespace {

using Kind = ValueType::Kind;

// Builds one JSON text. open, next and close share depth_ and first_: next puts a comma before
// each entry but the first, and must run before an entry is written. Code that writes its own
// brackets, such as curve, must also place its own commas.
class Writer {
 public:
  // Save writes enums as numbers and fills in defaults for missing values. Map can write enums by
  // name and leaves missing fields out.
  enum class Form : int { Save, Map };
  Writer(Form form, Layout layout) : form_(form), indented_(layout == Layout::Indented) {}

  std::string out;

  void value(const ValueType& type, const void* at);
  void fields(const Type& type, const void* owner);
  void text(std::string_view text);

  template <class F>
  void decimal(F number) {
    // to_chars would write "inf" or "nan" here, which JSON does not have.
    if (!std::isfinite(number)) {
      // Too large for any number type, so it reads back as infinite.
      out += std::isnan(number) ? "0.0" : number > 0 ? "1.0e999" : "-1.0e999";
      return;
    }
    // The shortest form of a double has at most 24 characters, so to_chars cannot run out of room.
    char digits[32];
    char* end = std::to_chars(digits, digits + sizeof digits, number).ptr;
    // The digits are split at the first point or exponent, so that ".0" can go between: 5 becomes
    // 5.0 and 1e+20 becomes 1.0e+20. isWhole can then tell a decimal from a whole number.
    char* mark = digits;
    while (mark != end && *mark != '.' && *mark != 'e') ++mark;
    out.append(digits, mark);
    if (mark == end || *mark == 'e') out += ".0";
    out.append(mark, end);
  }

 private:
  template <class N>
  void whole(N number) {
    char digits[24];
    out.append(digits, std::to_chars(digits, digits + sizeof digits, number).ptr);
  }
  void numbers(const float* parts, std::string_view names);
  void list(const ValueType& type, const void* at);
  void curve(const Curve& curve);
  void argument(const Argument& argument);
  void enumerated(const ValueType& type, int value);
  // Writes the default for a missing value, since saves have no null.
  void zero(const ValueType& type);
  bool isLeftOut(const ValueType& type, const void* at) const;
  bool isInside(const ValueType& optional) const;

  void open(char bracket) {
    out += bracket;
    ++depth_;
    first_ = true;
  }
  void close(char bracket) {
    // The depth drops first, so the bracket lines up with the line that opened it. An empty pair
    // stays on one line.
    --depth_;
    if (indented_ && !first_) line();
    out += bracket;
    // The closed bracket was itself an entry of the one around it, so whatever follows needs a
    // comma.
    first_ = false;
  }
  void next() {
    if (!first_) out += ',';
    first_ = false;
    if (indented_) line();
  }
  void member(std::string_view name) {
    next();
    out += '"';
    // Names are not escaped, so they must not contain quotes, backslashes or control characters.
    out += name;
    out += indented_ ? "\": " : "\":";
  }
  void line() {
    out += '\n';
    out.append(std::size_t(depth_) * 2, ' ');
  }

  const Form form_;
  const bool indented_;
  int depth_ = 0;
  bool first_ = true;
  std::vector<const Type*> records_;  // being written, outermost first
};

void Writer::text(std::string_view text) {
  out += '"';
  // Start of the run of characters that need no escape. Each run is copied in one go when an
  // escape or the end is reached.
  std::size_t plain = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    char c = text[i];
    // Where char is signed, the bytes of UTF-8 letters are negative and would pass for control
    // characters without the cast.
    if (static_cast<unsigned char>(c) >= 0x20 && c != '"' && c != '\\') continue;
    out.append(text, plain, i - plain);
    plain = i + 1;
    out += '\\';
    switch (c) {
      case '\n':
        out += 'n';
        break;
      case '\t':
        out += 't';
        break;
      case '\r':
        out += 'r';
        break;
      case '"':
      case '\\':
        out += c;
        break;
      default:
        constexpr char digits[] = "0123456789abcdef";
        out += "u00";
        out += digits[c >> 4];
        out += digits[c & 15];
    }
  }
  out.append(text, plain);
  out += '"';
}

// Each letter in `names` is the name of one member, and its index is that of the number in
// `parts`. So `parts` must hold at least as many floats as there are letters, in the same order.
void Writer::numbers(const float* parts, std::string_view names) {
  open('{');
  for (std::size_t i = 0; i < names.size(); ++i) {
    member(names.substr(i, 1));
    decimal(parts[i]);
  }
  close('}');
}

void Writer::enumerated(const ValueType& type, int value) {
  // Saves hold the number even if the enum has names.
  if (form_ == Form::Save || type.enumForm == EnumForm::Number) return whole(value);
  const std::string* name = type.enumTable()->name(value);
  if (!name) return whole(value);  // as a text, the number could not be read back
  text(*name);
}

// Each key becomes a list of time, value, slope in and slope out, such as [[0.0,1.0,0.0,0.0]],
// without line breaks in either layout. first_ can be left alone, because the call to next before
// this value has already cleared it.
void Writer::curve(const Curve& curve) {
  out += '[';
  for (const Curve::Key& key : curve.keys) {
    out += &key == curve.keys.data() ? "[" : ",[";
    decimal(key.time);
    for (float part : {key.value, key.slopeIn, key.slopeOut}) {
      out += ',';
      decimal(part);
    }
    out += ']';
  }
  out += ']';
}

void Writer::argument(const Argument& argument) {
  switch (argument.kind) {
    case Argument::Kind::None:
      out += "null";
      break;
    case Argument::Kind::Whole:
      whole(std::int64_t(argument.number));
      break;
    case Argument::Kind::Decimal:
      decimal(argument.number);
      break;
    case Argument::Kind::Text:
      text(argument.text);
      break;
  }
}

void Writer::list(const ValueType& type, const void* at) {
  std::size_t size = type.size(at);
  // Lists of numbers stay on one line.
  bool onOneLine = type.kind == Kind::BoolList || type.element->kind <= Kind::Double;
  onOneLine ? void(out += '[') : open('[');
  for (std::size_t i = 0; i < size; ++i) {
    if (!onOneLine)
      next();
    else if (i)
      out += ',';
    // A vector<bool> packs its bits, so its elements have no address that value could take.
    if (type.kind == Kind::List)
      value(*type.element, type.at(const_cast<void*>(at), i));
    else
      out += (*static_cast<const std::vector<bool>*>(at))[i] ? "true" : "false";
  }
  onOneLine ? void(out += ']') : close(']');
}

void Writer::zero(const ValueType& type) {
  switch (type.kind) {
    case Kind::Bool:
      out += "false";
      return;
    case Kind::Float:
    case Kind::Double:
      out += "0.0";
      return;
    case Kind::Text:
    case Kind::LocalText:
    case Kind::Reference:
      out += "\"\"";
      return;
    case Kind::List:
    case Kind::BoolList:
      open('[');
      // A list of fixed size needs all its entries even in a default. Otherwise fixedSize is 0 and
      // the result is [].
      for (std::size_t i = 0; i < type.fixedSize; ++i) {
        next();
        zero(*type.element);
      }
      close(']');
      return;
    case Kind::Curve:
      out += "[]";
      return;
    case Kind::Vec2:
    case Kind::Vec3:
    case Kind::Int2:
    case Kind::Colour:
    case Kind::Colour32:
    case Kind::Rect: {
      // These kinds are plain numbers, so value can read them from zeroed memory: a Vec2 gives
      // {"x":0.0,"y":0.0}. The buffer must be at least as large and as strictly aligned as each of
      // them.
      alignas(16) static const char zeros[64] = {};
      return value(type, zeros);
    }
    case Kind::Optional:
      return zero(*type.element);
    case Kind::Record: {
      const Type* record = type.record();
      // While this record is open, isInside finds it here and stops a record that contains its own
      // type from being written without end.
      records_.push_back(record);
      open('{');
      for (const Field* f : record ? record->allFields() : std::vector<const Field*>()) {
        Kind kind = f->type->kind;
        // A custom converter needs a real value to convert, and there is none here.
        if (kind == Kind::Event || kind == Kind::Custom || isInside(*f->type)) continue;
        member(f->name);
        zero(*f->type);
      }
      close('}');
      records_.pop_back();
      return;
    }
    default:
      out += '0';
  }
}

// The memory at `at` is cast by kind without a check, so it must hold a value of just the type
// described.
void Writer::value(const ValueType& type, const void* at) {
  switch (type.kind) {
    case Kind::Bool:
      out += *static_cast<const bool*>(at) ? "true" : "false";
      return;
    case Kind::Int:
      return whole(*static_cast<const int*>(at));
    case Kind::UInt:
      return whole(*static_cast<const unsigned*>(at));
    case Kind::Int64:
      return whole(*static_cast<const std::int64_t*>(at));
    case Kind::UInt8:
      return whole(int(*static_cast<const std::uint8_t*>(at)));
    case Kind::Float:
      return decimal(*static_cast<const float*>(at));
    case Kind::Double:
      return decimal(*static_cast<const double*>(at));
    case Kind::Text:
      return text(*static_cast<const std::string*>(at));
    case Kind::LocalText:
      return text(static_cast<const LocalText*>(at)->term);
    case Kind::Enum:
      return enumerated(type, *static_cast<const int*>(at));
    case Kind::Vec2:
      return numbers(static_cast<const float*>(at), "xy");
    case Kind::Vec3:
      return numbers(static_cast<const float*>(at), "xyz");
    case Kind::Rect:
      return numbers(static_cast<const float*>(at), "xywh");
    case Kind::Colour:
      return numbers(static_cast<const float*>(at), "rgba");
    case Kind::Colour32: {
      // Converted first, because numbers expects four floats in a row.
      Colour colour = *static_cast<const Colour32*>(at);
      return numbers(&colour.r, "rgba");
    }
    case Kind::Int2:
      open('{');
      member("x");
      whole(static_cast<const Int2*>(at)->x);
      member("y");
      whole(static_cast<const Int2*>(at)->y);
      return close('}');
    case Kind::LayerMask:
      return whole(static_cast<const LayerMask*>(at)->bits);
    case Kind::Curve:
      return curve(*static_cast<const Curve*>(at));
    case Kind::Argument:
      return argument(*static_cast<const Argument*>(at));
    case Kind::Reference: {
      const Object* named = static_cast<const Ref<Object>*>(at)->get();
      // References are stored as the path of the asset, and a reference to nothing as an empty
      // text.
      return text(named ? resources::pathOf(*named) : std::string());
    }
    case Kind::Record:
      if (const Type* record = type.record()) return fields(*record, at);
      out += "{}";
      return;
    case Kind::List:
    case Kind::BoolList:
      return list(type, at);
    case Kind::Optional:
      if (const void* held = type.held(const_cast<void*>(at))) return value(*type.element, held);
      if (form_ == Form::Save) return zero(*type.element);
      out += "null";  // entries of a list must keep their position
      return;
    case Kind::Custom:
      // Goes into the output as it is, so the converter must return one complete JSON value.
      out += type.toJson(at);
      return;
    case Kind::Event:
      return;
  }
}

// A missing record inside a record of the same type must be left out, because its default value
// would contain another one, and so on.
bool Writer::isInside(const ValueType& optional) const {
  return optional.kind == Kind::Optional && optional.element->kind == Kind::Record &&
         std::find(records_.begin(), records_.end(), optional.element->record()) != records_.end();
}

bool Writer::isLeftOut(const ValueType& type, const void* at) const {
  if (type.kind == Kind::Event) return true;  // handlers are not data
  bool isNone = type.kind == Kind::Optional && !type.held(const_cast<void*>(at));
  // A save leaves out a missing record only where its default would never end; other missing
  // values are written as defaults. A map also drops empty references and arguments, which keep
  // their old value when it is read.
  if (form_ == Form::Save) return isNone && isInside(type);
  return isNone || (type.kind == Kind::Reference && !*static_cast<const Ref<Object>*>(at)) ||
         (type.kind == Kind::Argument &&
          static_cast<const Argument*>(at)->kind == Argument::Kind::None);
}

void Writer::fields(const Type& type, const void* owner) {
  // Must be in place before the first field, since isLeftOut searches it, and must be removed
  // afterwards, or later records of this type beside this one would seem to be inside it.
  records_.push_back(&type);
  open('{');
  for (const Field* f : type.allFields()) {
    const void* at = f->at(const_cast<void*>(owner));  // ValueType's functions take non-const
    if (isLeftOut(*f->type, at)) continue;
    member(f->name);
    value(*f->type, at);
  }
  close('}');
  records_.pop_back();
}

// error.at is an offset, so `text` must be the same text that the Reader was given.
std::string errorText(const Error& error, std::string_view text) {
  return std::string(error.what()) + ", line " + std::to_string(lineOf(text, error.at));
}

// Runs `read` and reports an Error as false. Other exceptions pass through, and on success `error`
// is left as it was.
template <class Read>
bool guardedRead(std::string_view text, std::string* error, Read read) {
  try {
    read();
    return true;
  } catch (const Error& e) {
    if (error) *error = errorText(e, text);
    return false;
  }
}

}  // namespace

std::string save(const Type& type, const void* value) {
  Writer writer(Writer::Form::Save, Layout::Compact);
  writer.fields(type, value);
  return std::move(writer.out);
}

bool load(const Type& type, void* value, std::string_view text, std::string* error) {
  if (texts::isBlank(text)) return false;
  // Checks the whole text first, so that a broken one changes nothing.
  return guardedRead(text, error, [&] {
    Reader whole(text);
    // skip accepts a value of any kind, so the kind has to be checked separately.
    if (whole.peek() != Token::Object) whole.fail("an object was expected");
    whole.skip();
    whole.finish();
    // The first Reader is at the end by now, so the second pass needs a new one.
    Reader in(text);
    ValueReader(in, ValueReader::Form::Save).fields(type, value);
  });
}

std::string saveMap(const Type& type, const void* value, Layout layout) {
  Writer writer(Writer::Form::Map, layout);
  writer.fields(type, value);
  return std::move(writer.out);
}

bool loadMap(const Type& type, void* value, std::string_view text, std::string* error) {
  return guardedRead(text, error, [&] {
    Reader in(text);
    ValueReader(in, ValueReader::Form::Map).fields(type, value);
    // Refuses text after the object. By this time the fields have already been read into `value`.
    in.finish();
  });
}

bool loadMember(std::string_view text, std::string_view member, const Type& type, void* value,
                std::string* error) {
  bool found = false;
  bool sound = guardedRead(text, error, [&] {
    Reader in(text);
    std::string_view name;
    in.beginObject();
    while (!found && in.member(name)) {
      // A member that is null counts as missing, and the search goes on behind it.
      if (name != member || in.peek() == Token::Null) {
        in.skip();
        continue;
      }
      ValueReader(in, ValueReader::Form::Map).fields(type, value);
      found = true;
    }
  });
  // If the text was broken, `error` already holds the message from guardedRead, which must not be
  // replaced.
  if (sound && !found && error) *error = "there is no member " + std::string(member);
  return sound && found;
}

// Follows the rules of Writer::decimal, so 5 gives "5.0" and NaN gives "0.0".
std::string number(float value) {
  Writer writer(Writer::Form::Save, Layout::Compact);
  writer.decimal(value);
  return std::move(writer.out);
}

std::string quoted(std::string_view text) {
  Writer writer(Writer::Form::Save, Layout::Compact);
  writer.text(text);
  return std::move(writer.out);
}

}  // namespace engine::json
