#include "tests/net/fights.h"

#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "game/camp/people/npc.h"
#include "tests/party.h"

using engine::Ref;

Ref<AIController> fights::named(const std::string& name) {
  for (const auto& one : engine::findAll<AIController>())
    if (one->object().templateName() == name) return one;
  return {};
}

void fights::sendPeopleAway(Partner& partner) {
  if (partner.number == 0)
    for (const auto& person : engine::findAll<NPC>()) engine::net::destroy(&person->object());
  partner.until("nobody lives here", [] { return engine::findAll<NPC>().empty(); });
  partner.meet("nobody lives here");
}
