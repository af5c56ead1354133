/*
 * Plays an object's clips one after another. The queue holds indices into the prepared motions,
 * and its front is the clip being played. play, queue and stop decide what is played;
 * Animation::advance writes the values, calls the events and starts the next clip. The number
 * `changes` tells advance that something it called has altered the queue.
 */
#include "engine/animation/animation.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"

COMPONENT(engine::ClipPlayer, clips, first, playOnEnable, speed, realTime)

namespace engine {

// Returns the index of the clip with this name (empty: the default one), or -1 if there is none.
int ClipPlayer::numberOf(std::string_view name) {
  if (!running_) {
    running_ = std::make_shared<Running>();
    for (const Ref<Clip>& clip : clips) running_->motions.push_back(running_->values.add(clip));
    if (first) running_->motions.push_back(running_->values.add(first));
    running_->moved.bind(object(), running_->values);
  }
  const std::vector<Motion>& all = running_->motions;
  // `first` was added last: with three clips and a `first`, the default is index 3.
  if (name.empty()) return first ? int(all.size()) - 1 : all.empty() ? -1 : 0;
  for (std::size_t i = 0; i < all.size(); ++i)
    if (all[i].clip && all[i].clip->name == name) return int(i);
  reportMissingName(*this, "Unknown clip", name);
  return -1;
}

void ClipPlayer::begin() {
  Running& r = *running_;
  ++r.changes;
  r.passed = r.began = 0;
  r.nextEvent = 0;
  r.moved.acceptCurrentValues();
}

void ClipPlayer::play(std::string_view name) {
  int number = numberOf(name);
  if (number < 0) return;
  running_->queue = {std::size_t(number)};
  begin();
}

void ClipPlayer::queue(std::string_view name) {
  int number = numberOf(name);
  if (number < 0) return;
  running_->queue.push_back(std::size_t(number));
  if (running_->queue.size() == 1) begin();
}

void ClipPlayer::stop() {
  if (!running_) return;
  ++running_->changes;
  running_->queue.clear();
}

bool ClipPlayer::isPlaying(std::string_view name) const {
  if (!running_ || running_->queue.empty()) return false;
  const Motion& m = running_->motions[running_->queue.front()];
  return name.empty() || (m.clip && m.clip->name == name);
}

void ClipPlayer::enabled() {
  Animation::players.add(*this);
  if (playOnEnable) play();
}
void ClipPlayer::disabled() {
  Animation::players.remove(*this);
  stop();
}

void Animation::advance(ClipPlayer& p, float delta) {
  // This copy keeps the state alive while called operations run.
  std::shared_ptr<ClipPlayer::Running> r = p.running_;
  delta *= p.speed;
  if (!r || delta <= 0) return;
  std::uint32_t changes = r->changes;
  auto canContinue = [&] { return r->changes == changes && Lifecycle::getsCallbacks(p); };
  while (!r->queue.empty()) {
    const Motion& m = r->motions[r->queue.front()];
    r->passed += delta;
    r->moved.pose(m, clipTime(m, r->passed), 1);
    if (!r->moved.write(1, canContinue)) return;
    // One step may cover several rounds. With length 1 and 2.5 seconds passed, `began` moves to 1
    // and then 2, and the events of each round are called in order. This ends only because a
    // looping motion has a length above 0.
    for (;;) {
      while (r->nextEvent < m.events.size() &&
             r->began + m.events[r->nextEvent].time <= r->passed) {
        callOperation(p, *m.clip, m.events[r->nextEvent++]);
        if (!canContinue()) return;
      }
      if (!m.loop || r->passed < r->began + m.length) break;
      r->began += m.length;
      r->nextEvent = 0;
    }
    // A loop ends when another clip is waiting.
    bool ends = m.loop ? r->queue.size() > 1 && r->began > 0 : r->passed >= m.length;
    if (!ends) return;
    // The time left over goes to the next clip: 1.2 seconds into a clip of 1 second leave 0.2.
    delta = float(r->passed - (m.loop ? r->began : double(m.length)));
    r->queue.erase(r->queue.begin());
    p.begin();
    // begin() has raised the number itself, which must not count as an interruption.
    changes = r->changes;
  }
}

}  // namespace engine
