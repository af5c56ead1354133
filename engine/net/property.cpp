/*
 * Stores the values of a networked state or event and converts them to and from packets. In the
 * owner's game, set() stores a differing value and marks it for sending, and write() encodes it.
 * In a copy, set() does nothing: values change through read(), and some then glide towards what
 * was received. Each read() must take exactly the bits that the matching write() put in, in the
 * same order and with the same ranges, or all that follows is misread.
 */
#include "engine/net/property.h"

#include "engine/animation/animator.h"
#include "engine/net/exchange.h"
#include "engine/net/packet.h"
#include "engine/net/session.h"

namespace engine::net {

namespace {

std::string written(float value) {
  char text[32];
  return {text, std::to_chars(text, std::end(text), value).ptr};
}

std::string written(Vec3 v) { return written(v.x) + ", " + written(v.y) + ", " + written(v.z); }

}  // namespace

// --- How exactly a value travels ---

int Range::bits() const {
  if (most <= least) return 0;
  if (precision <= 0) return 32;
  // For {0, 2048, 0.1} there are 20480 steps, which need 15 bits.
  return std::bit_width(std::uint32_t(std::lround((most - least) / precision)));
}

void Range::write(Packet& packet, float value) const {
  const int count = bits();
  if (count == 32) return packet.write(value);
  // In that range 12.5 becomes step 125. Negative steps and NaN fail the test below and are sent
  // as 0, and larger ones are cut to the last step so that they fit into the bits.
  const float steps = std::nearbyint((value - least) / precision);
  const float mostSteps = std::nearbyint((most - least) / precision);
  if (count) packet.writeBits(steps > 0 ? std::uint32_t(std::min(steps, mostSteps)) : 0, count);
}

float Range::read(Packet& packet) const {
  const int count = bits();
  if (!count) return 0;
  const float value =
      count == 32 ? packet.readFloat() : float(packet.readBits(count)) * precision + least;
  return std::clamp(value, least, most);  // the sender may have ignored the range
}

// --- What all have in common ---

Property::Property(Properties& in, Member member, Sending sending)
    : in_(in), whole_(in.whole()), member_(member), sending_(sending) {
  // Parts register with the outermost whole, in the order of construction. Nothing is removed from
  // that list, so a property must live as long as its whole.
  in.whole().all_.push_back(this);
}

std::string Property::path() const {
  const auto shown = [](const Member& member) {
    return std::string(member.name) + (member.element < 0 ? "" : "[]");
  };
  std::string path = shown(member_);
  for (const Properties* part = &in_; part->whole_; part = part->whole_)
    path = shown(part->member_) + "." + path;
  return path;
}

template <class V>
void Property::set(V& mine, V value) {
  if (mine == value || isCopy()) return;
  mine = std::move(value);
  mark();
}

template <class V>
void Property::receive(V& mine, V value) {
  changed_ |= mine != value;
  mine = std::move(value);
}

// --- Whole numbers ---

Int::Int(Properties& in, Member member, Int2 range, Sending sending)
    : Property(in, member, sending), least_(range.x), most_(range.y) {}

void Int::operator()(int value) { set(value_, std::clamp(value, least_, most_)); }

void Int::write(Packet& packet) const {
  // Unsigned subtraction avoids signed overflow in wide ranges. With a range of -5 to 10, the
  // value 3 is sent as 8, in 4 bits. Clamping matters because value_ starts at 0, which may lie
  // outside the range.
  packet.writeBits(std::uint32_t(std::clamp(value_, least_, most_)) - std::uint32_t(least_),
                   std::bit_width(std::uint32_t(most_) - std::uint32_t(least_)));
}

void Int::read(Packet& packet) {
  const std::uint32_t above =
      packet.readBits(std::bit_width(std::uint32_t(most_) - std::uint32_t(least_)));
  // A range of 0 to 10 also takes 4 bits, in which 15 could arrive; it becomes 10.
  receive(value_, int(std::min(above, std::uint32_t(most_) - std::uint32_t(least_)) +
                      std::uint32_t(least_)));
}

std::string Int::text() const { return std::to_string(value_); }
void Int::take(Animator& animator) { (*this)(animator.getInt(name())); }
void Int::give(Animator& animator) const { animator.set(name(), value_); }

// --- Decimal numbers ---

Float::Float(Properties& in, Member member, Range range, Sending sending)
    : Property(in, member, sending), range_(range) {}

// NaN would get through std::clamp, and since it never equals itself, set() would mark a change at
// each call.
void Float::operator()(float value) {
  set(value_, std::isnan(value) ? range_.least : std::clamp(value, range_.least, range_.most));
}

void Float::write(Packet& packet) const { range_.write(packet, value_); }

void Float::read(Packet& packet) {
  receive(goal_, range_.read(packet));
  // With a snap of 0 any difference is enough, so the value is taken over at once.
  if (std::abs(goal_ - value_) >= sending_.snap) value_ = goal_;
}

// Only read() sets goal_, so in the owner's game this would pull the value towards 0.
void Float::glide(float share) { value_ = std::lerp(value_, goal_, share); }
std::string Float::text() const { return written(value_); }
void Float::take(Animator& animator) { (*this)(animator.getFloat(name())); }
void Float::give(Animator& animator) const { animator.set(name(), value_); }

// --- Yes or no ---

void Bool::operator()(bool value) { set(value_, value); }
void Bool::write(Packet& packet) const { packet.write(value_); }
void Bool::read(Packet& packet) { receive(value_, packet.readBool()); }
std::string Bool::text() const { return value_ ? "True" : "False"; }
void Bool::take(Animator& animator) { (*this)(animator.getBool(name())); }
void Bool::give(Animator& animator) const { animator.set(name(), value_); }

// --- Texts ---

void Text::operator()(std::string value) { set(value_, std::move(value)); }
void Text::write(Packet& packet) const { packet.write(std::string_view(value_)); }
void Text::read(Packet& packet) { receive(value_, packet.readText()); }

// --- Vectors and colours ---

Vector::Vector(Properties& in, Member member, Range x, Range y, Range z, Sending sending)
    : Property(in, member, sending), x_(x), y_(y), z_(z) {}

void Vector::operator()(Vec3 value) {
  value.x = std::clamp(value.x, x_.least, x_.most);
  value.y = std::clamp(value.y, y_.least, y_.most);
  const Vec3 way{value.x - value_.x, value.y - value_.y, value.z - value_.z};
  // Moves shorter than 0.00001 are ignored. They are measured from the stored value, so slow drift
  // still counts in the end. A NaN fails the comparison too, and the old value stays.
  if (way.x * way.x + way.y * way.y + way.z * way.z >= 1e-10f) set(value_, value);
}

void Vector::write(Packet& packet) const {
  x_.write(packet, value_.x);
  y_.write(packet, value_.y);
  z_.write(packet, value_.z);
}

void Vector::read(Packet& packet) {
  // Declarators and the parts of a braced list are evaluated in order, so x, y and z are read as
  // they were written. Function arguments would have no fixed order.
  const float x = x_.read(packet), y = y_.read(packet);
  receive(value_, Vec3{x, y, z_.read(packet)});
}

std::string Vector::text() const { return written(value_); }

void Colours::operator()(Colour32 value) { set(value_, value); }

void Colours::write(Packet& packet) const {
  for (const std::uint8_t channel : {value_.r, value_.g, value_.b, value_.a})
    packet.writeBits(channel, 8);
}

void Colours::read(Packet& packet) {
  Colour32 value;
  for (std::uint8_t* channel : {&value.r, &value.g, &value.b, &value.a})
    *channel = std::uint8_t(packet.readBits(8));
  receive(value_, value);
}

std::string Colours::text() const {
  return std::to_string(value_.r) + ", " + std::to_string(value_.g) + ", " +
         std::to_string(value_.b) + ", " + std::to_string(value_.a);
}

// --- Other things ---

Ref<Entity> EntityLink::operator()() const { return find(id_); }
void EntityLink::operator()(const Ref<Entity>& entity) { id(entity ? entity->id() : 0); }
void EntityLink::id(EntityId id) { set(id_, id); }
int EntityLink::owner() const { return Exchange::ownerOf(id_); }
void EntityLink::write(Packet& packet) const { packet.writeBits(id_, 32); }
void EntityLink::read(Packet& packet) { receive(id_, packet.readBits(32)); }
std::string EntityLink::text() const { return std::to_string(id_); }

// Pointers are compared, not contents, so a token that was altered in place does not count as new.
void TokenLink::operator()(std::shared_ptr<Token> value) { set(value_, std::move(value)); }
void TokenLink::write(Packet& packet) const { writeToken(packet, value_.get()); }
void TokenLink::read(Packet& packet) { receive(value_, readToken(packet)); }
std::string TokenLink::text() const { return value_ ? "token" : ""; }

void Trigger::give(Animator& animator) const { animator.trigger(name()); }

// --- Places ---

Transform::Transform(Properties& in, Member member, Ranges ranges, Sending sending)
    : Property(in, member, sending), ranges_(ranges) {}

Transform::Place Transform::present() const {
  const Vec3 at = ranges_.local ? object_->localPosition() : object_->position();
  const float angle = ranges_.local ? object_->localAngle() : object_->angle();
  // Brings the angle into one turn: -90 becomes 270.
  return {{at.x, at.y}, angle - 360 * std::floor(angle / 360)};
}

void Transform::put(const Place& place) const {
  const Vec3 at{place.position.x, place.position.y, object_->localPosition().z};
  if (ranges_.local)
    object_->localPosition(at);
  else
    object_->position({at.x, at.y, object_->position().z});
  // An angle without bits is read as 0; applying that would turn the object.
  if (ranges_.angle.bits())
    ranges_.local ? object_->localAngle(place.angle) : object_->angle(place.angle);
}

void Transform::bind(const Ref<SceneObject>& object) {
  object_ = object;
  if (!object) return;
  if (!isCopy())
    mark();
  else if (known_)
    put(place_);
}

void Transform::jump() {
  jumps_ = true;
  mark();
}

// Only movements large enough to be visible in the other games count.
void Transform::step() {
  // A jump stays set while its change waits to be sent, and is dropped at the first step after
  // that.
  jumps_ &= changed_;
  if (!object_) return;
  // Both places are compared as encoded. With a precision of 0.1 and a least of 0, a move from
  // 1.01 to 1.04 does not count: both are step 10.
  Packet before, now;
  write(before);
  place_ = present();
  write(now);
  if (before.bytes() != now.bytes()) mark();
}

void Transform::write(Packet& packet) const {
  packet.write(jumps_);
  ranges_.x.write(packet, place_.position.x);
  ranges_.y.write(packet, place_.position.y);
  ranges_.angle.write(packet, place_.angle);
}

void Transform::read(Packet& packet) {
  // The bit must be read first: if !known_ came before it, the || could skip it and shift all that
  // follows. The first place jumps since there is no earlier one to glide from.
  const bool jumps = packet.readBool() || !known_;
  const float x = ranges_.x.read(packet), y = ranges_.y.read(packet);
  place_ = {{x, y}, ranges_.angle.read(packet)};
  known_ = true;
  if (!object_) return;
  if (jumps || distance(present().position, place_.position) > sending_.snap) put(place_);
}

void Transform::glide(float share) {
  if (!object_ || !known_) return;
  const Place from = present();
  if (from == place_) return;
  constexpr float farthest = 0.5f;  // cells by which it may be pushed away
  const Vec2 way = place_.position - from.position;
  // The shorter way round: from 350 to 10 degrees it is 20, not -340.
  const float turn = std::remainder(place_.angle - from.angle, 360.f);
  // An object that yields keeps a position less than farthest from the target, but still turns;
  // beyond that it is pulled back.
  const bool stays = yields_ && way.length() < farthest;
  put({stays ? from.position : from.position + way * share, from.angle + turn * share});
}

std::string Transform::text() const {
  return written(place_.position.x) + ", " + written(place_.position.y);
}

}  // namespace engine::net
