#include "engine/net/event.h"

#include "engine/net/exchange.h"
#include "engine/net/session_state.h"

namespace engine::net {

Event::Event(const Ref<Entity>& entity, EntityTargets targets, Reliability reliability)
    : entity_(entity), targets_(std::uint8_t(targets)), reliability_(reliability) {
  if (!entity) throw std::invalid_argument("entity");
  if (!entity->isAttached())
    throw std::logic_error("You can not raise events on entities which are not attached");
}

Event::Event(GlobalTargets targets, Reliability reliability)
    : targets_(std::uint8_t(targets)), reliability_(reliability) {}

Event::Event(int connection, Reliability reliability)
    : Event(GlobalTargets::Connection, reliability) {
  connection_ = connection;
}

void Event::Send() const { Exchange::send(*this); }

bool Event::FromSelf() const { return from_ && from_ == ownNumber(); }
bool Event::IsFromHost() const { return from_ == hostNumber; }
bool Event::IsFromOwner() const { return entity_ && entity_->owner() == from_; }

std::string Event::ToString() const {
  std::string text = "[" + std::string(name());
  for (const Property* property : all())
    text += " " + std::string(property->name()) + "=" + property->text();
  return text + "]";
}

}  // namespace engine::net
