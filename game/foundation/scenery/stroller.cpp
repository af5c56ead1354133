#include "game/foundation/scenery/stroller.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"

COMPONENT(Stroller, columns, rows, speed, pause)

using engine::Int2, engine::Vec2;

void Stroller::started() { start(stroll()); }

engine::Routine Stroller::stroll() {
  engine::Random& dice = engine::cosmeticRandom();
  const auto placeOf = [this](Int2 crossing) {
    return Vec2{columns.at(std::size_t(crossing.x)), rows.at(std::size_t(crossing.y))};
  };
  Int2 at{dice.range(0, int(columns.size())), dice.range(0, int(rows.size()))}, way{};
  const auto goTo = [this](Vec2 place) {
    object().position({place.x, place.y, object().position().z});
  };
  goTo(placeOf(at));
  while (true) {
    std::vector<Int2> ways;
    for (const Int2 next : {Int2{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
      const Int2 to{at.x + next.x, at.y + next.y};
      const bool isBack = next.x == -way.x && next.y == -way.y;
      if (to.x >= 0 && to.y >= 0 && to.x < int(columns.size()) && to.y < int(rows.size()) &&
          !isBack)
        ways.push_back(next);
    }
    way = dice.pick(ways);
    at = {at.x + way.x, at.y + way.y};
    const Vec2 goal = placeOf(at);
    object().angle((goal - Vec2(object().position())).angle());
    while (true) {
      co_await engine::nextFrame();
      const Vec2 rest = goal - Vec2(object().position());
      const float step = speed * engine::time::delta();
      if (rest.length() <= step) break;
      goTo(Vec2(object().position()) + rest * (step / rest.length()));
    }
    goTo(goal);
    if (dice.shareChance(0.35f)) co_await engine::seconds(dice.range(pause.x, pause.y));
  }
}
