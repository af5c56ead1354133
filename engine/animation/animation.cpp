/*
 * Advances all animators and clip players and holds the values that their clips change. pose()
 * computes the next numbers without writing them, so several layers can build on each other before
 * write() applies the result; pictures are set at once. The physics step passes its frame number
 * along, which lets animate() recognize animators that were already updated.
 */
#include "engine/animation/animation.h"

#include "engine/animation/tween.h"
#include "engine/core/clock.h"
#include "engine/core/profile_scope.h"
#include "engine/scene/frame_steps.h"

namespace engine {

Roster<Animator, &Animator::place_> Animation::animators;
Roster<ClipPlayer, &ClipPlayer::place_> Animation::players;

// --- What clips move ---

void Moved::bind(SceneObject& root, const MovedValues& values) {
  // The indices match those in `values`, which is how pose() finds its targets. Old entries are
  // dropped without being restored, so release() has to come first if that is wanted.
  numbers.assign(values.tracks.size(), {});
  pictures.assign(values.pictures.size(), {});
  for (std::size_t i = 0; i < numbers.size(); ++i)
    numbers[i].property = Property::find(root, values.tracks[i]);
  for (std::size_t i = 0; i < pictures.size(); ++i)
    pictures[i].property = Property::picture(root, values.pictures[i]);
}

// A blend that is interrupted at 4 on its way from 0 to 10 thus continues from 4 without a jump.
void Moved::blendFromHere() {
  for (MovedNumber& n : numbers) n.from = n.now;
}

// With a share of 1, owned values that no pose has touched since the last write return to `rest`
// at once and are given up.
void Moved::release() {
  write(1, [] { return true; });
}

// The next pose() finds them not owned and records what it reads then as `rest`.
void Moved::acceptCurrentValues() {
  for (MovedNumber& n : numbers) n.owned = n.touched = false;
  for (MovedPicture& p : pictures) p.owned = p.touched = false;
}

void Moved::pose(const Motion& motion, float seconds, float weight) {
  for (const Motion::Track& track : motion.tracks) {
    MovedNumber& n = numbers[std::size_t(track.value)];
    if (!n.property.isBound()) continue;
    if (!n.owned) {
      n.rest = n.from = n.now = n.property.get();
      n.owned = true;
    }
    // Builds on what an earlier pose left in this update. If that is 5, an added track at 1 gives
    // 6, or 5.5 with weight 0.5; a plain track at 1 gives 3 with that weight. Discrete values
    // cannot be mixed and take the new value whole.
    float below = n.touched ? n.next : n.rest;
    float value = track.curve->at(seconds) + (track.added ? below : 0);
    n.next = weight < 1 && !n.property.isDiscrete() ? lerpUnclamped(below, value, weight) : value;
    n.touched = true;
  }
  for (const Motion::Pictures& list : motion.pictures) {
    MovedPicture& p = pictures[std::size_t(list.value)];
    if (!p.property.isBound()) continue;
    if (!p.owned) p.rest = p.property.picture();
    p.owned = p.touched = true;
    const std::vector<Ref<Picture>>& all = list.pictures->pictures;
    // The small addition keeps rounding from showing the previous picture at a boundary. At 10 per
    // second, 0.5 s gives number 5; of four pictures, a loop shows index 1 and a single run stays
    // at 3.
    std::size_t number = std::size_t(std::max(0.f, seconds * list.pictures->perSecond + 1e-4f));
    p.property.picture(all[motion.loop ? number % all.size() : std::min(number, all.size() - 1)]);
  }
}

float clipTime(const Motion& motion, double passed) {
  // For a clip of 2 s, 5 s passed give 1 s in a loop and 2 s otherwise.
  if (motion.loop) return float(std::fmod(passed, double(motion.length)));
  return float(std::min(passed, double(motion.length)));
}

void callOperation(const Component& from, const Object& source, const ClipEvent& event) {
  const ProfileScope effort(ProfileScope::Rest);  // time of the called code, not of animation
  if (!from.object().send(event.operation, event.argument))
    reportMissingName(source, "Nobody took the event", event.operation);
}

// --- The frame ---

namespace steps {

void animatePhysics(float delta) {
  const ProfileScope effort(ProfileScope::Animation);
  Animation::animators.run("animator", [delta](Animator& a) {
    if (a.timing == Animator::Timing::Physics) Animation::advance(a, delta, clockState.frame);
  });
}

void animate(float delta, float unscaledDelta) {
  const ProfileScope effort(ProfileScope::Animation);
  Animation::animators.run("animator", [=](Animator& a) {
    // Without the second check, an animator that left physics timing after a step would advance
    // twice in this frame.
    if (a.timing != Animator::Timing::Physics && !Animation::ranInStep(a, clockState.frame))
      Animation::advance(a, a.timing == Animator::Timing::Real ? unscaledDelta : delta);
  });
  Animation::players.run("clip player", [=](ClipPlayer& p) {
    Animation::advance(p, p.realTime ? unscaledDelta : delta);
  });
}

void forgetAnimation() {
  forgetTweens();
  forgetReportedNames();
}

}  // namespace steps
}  // namespace engine
