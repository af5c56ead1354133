// Options whose effect only shows in certain situations: what the player then sees or feels.
#include "engine/assets/resources.h"
#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/floor/blood.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/frame_rate.h"
#include "game/foundation/asset_holder.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/items/item.h"
#include "game/monsters/bosses/boss_ai.h"
#include "tests/ui/settings_support.h"

using engine::Ref;
using engine::Vec2;
namespace fake = engine::input::fake;

namespace {

// Runs whichever game is current, so a scene has to exist. The accessors below likewise look their
// objects up on each call, because each row of the table gets a new scene and a kept reference
// would outlive the old one.
void wait(double seconds) { engine::Game::current()->run(seconds); }
Character& hero() { return *GameManager::localHero(); }
CameraController& rig() { return *CameraController::Instance; }
// Needs a connected gamepad, as the first of the list is taken without a check.
int pad() { return engine::input::gamepads()[0].id; }

// Leaves out the first letter to match both "Goblin" and "goblin". The result is dereferenced
// without a check, so the scene must contain one.
Mob& goblin() {
  const auto all = engine::findAll<Mob>();
  return **std::ranges::find_if(
      all, [](const auto& m) { return m->object().name.find("oblin") != std::string::npos; });
}

// Whether an action adds visible objects to the scene.
bool leavesSomething(auto deed) {
  // Compares numbers of sprites, so the deed has to add more than it removes.
  const auto before = engine::findAll<engine::Sprite>().size();
  deed();
  return engine::findAll<engine::Sprite>().size() > before;
}

// Reads the motor shortly after the start, then waits on so that the rumbling has died down before
// the next round.
bool shakesTheGamepad(bool inMenu) {
  KeyBinding::Vibrate(0.5f, 0.1f, inMenu, 0);
  wait(0.05);
  const float power = fake::rumbling(pad()).x;
  wait(0.2);
  return power > 0;
}

// Puts the goblin 1.5 units beside the hero and asks whether the cursor has settled on it, within
// 0.2 units. The mouse goes to a fixed point, so the result does not depend on where it was left.
bool marksTheTarget() {
  goblin().object().position(hero().object().position() + engine::Vec3{1.5f, 0, 0});
  fake::mouseMove({600, 300});  // the camera moves, too
  wait(0.6);
  return distance(Vec2(rig().cursor->position()), Vec2(goblin().object().position())) < 0.2f;
}

// Each function brings about one situation and returns whether the effect was seen. It runs twice
// in the same scene, with the option off and then on, so it must undo whatever would disturb the
// second run. An option may have several rows, one for each place or device where it matters.
const struct {
  const char* control;
  bool (*happens)();
  Visitor::With device = Visitor::With::Gamepad;
} options[] = {
    {"main_countFPS",
     [] {
       wait(1.1);
       return engine::findFirst<FrameRate>()->fpsText->text() == "60";
     }},
    {"main_targetSelection", marksTheTarget},
    {"main_targetSelection", marksTheTarget, Visitor::With::Mouse},
    {"main_blood",
     [] {
       BloodManager& blood = *BloodManager::Instance;
       // Fetched before the call, since this is the puddle that CreateBlood is about to use.
       const auto puddle = blood.bloodsPool.at(std::size_t(blood.bloodsIndex));
       goblin().CreateBlood(true);
       EXPECT_TRUE(puddle->isActive()) << "powers soak it up, seen or not";
       // The puddle itself is active either way, so only its sprite tells whether the option shows
       // it.
       return puddle->getInChildren<engine::Sprite>()->isEnabled();
     }},
    {"main_blood",
     [] {
       hero().debuffDamageBleeding = 1;
       // Makes the next bleeding due at once instead of after the usual interval.
       hero().nextBleeding = 0;
       wait(0.5);
       hero().debuffDamageBleeding = 0;
       return std::ranges::any_of(AssetsContainerManager::Instance()->pool_fx_blood_onDie.GetAll(),
                                  [](const auto& drops) { return drops->isActive(); });
     }},
    {"main_blood",
     [] {
       const auto sprays = [] {
         // Counts by template, so that particles of other kinds do not matter.
         return std::ranges::count_if(engine::findAll<engine::Particles>(), [](const auto& drops) {
           return drops->object().templateName() == "Blood";
         });
       };
       // Spawns a victim, hurts it and compares the sprays before and after. The victim is
       // deactivated at the end to keep it out of the later steps.
       const auto bleeds = [&](const char* who, auto hurt) {
         const auto victim = engine::spawn(engine::resources::find<engine::SceneObject>(who));
         wait(0.1);
         const auto before = sprays();
         hurt(*victim);
         const bool isSeen = sprays() > before;
         victim->setActive(false);
         return isSeen;
       };
       const bool boss = bleeds("Bosses/H_GiantRat", [](engine::SceneObject& rat) {
         rat.get<BossAI>()->SpawnBlood(Vec2(rat.position()), 0);
       });
       // Boss and ordinary monster bleed through different calls, so both are tried and must
       // agree. One result can then stand for both.
       EXPECT_EQ(bleeds("Mobs/Pet_Zombie",
                        [](engine::SceneObject& zombie) { zombie.get<Mob>()->Death(); }),
                 boss);
       return boss;
     }},
    {"main_autoGetDrop",
     [] {
       const auto before = hero().inventory.size();
       // Clones the item, so that the drop does not work on the shared resource itself.
       engine::clone(engine::resources::find<SO_Item>("gladius"))
           ->CreateDrop(hero().object().position(), false);
       wait(2);
       return hero().inventory.size() > before;
     }},
    {"inp_viewWithStick",
     [] {
       fake::padAxis(pad(), "rightx", 1);
       wait(0.1);
       const bool looks = rig().stickOffset.x > 0.9f;
       // Centres the stick again, or the next run would begin with it already pushed.
       fake::padAxis(pad(), "rightx", 0);
       return looks;
     }},
    {"cam_offset_sprint",
     [] {
       rig().smartCamera = false;  // or it would look at the goblin
       wait(0.1);
       // Sprinting takes both a direction and the pressed stick, and both are released after the
       // reading.
       fake::padAxis(pad(), "leftx", -1);
       fake::padButton(pad(), "leftstick", true);
       wait(0.3);
       const bool leads = rig().cameraFollows[0].IsSprintOffsetActive();
       fake::padAxis(pad(), "leftx", 0);
       fake::padButton(pad(), "leftstick", false);
       return leads;
     }},
    {"main_vibration", [] { return shakesTheGamepad(false); }},
    {"main_vibration_UI", [] { return shakesTheGamepad(true); }},
    {"vid_efPoisn",
     [] {
       // A very small amount, enough to count as poisoned without doing real harm to the hero.
       hero().debuffDamagePoison = 0.01f;
       wait(0.1);
       return rig().GetContrastStretch(0)->isEnabled();
     }},
    {"vid_otherLight",
     [] { return engine::findByName("spill")->get<engine::Light>()->isEnabled(); }},
    {"vid_deadBodies", [] { return leavesSomething([] { goblin().CreateDeadBody({}); }); }},
    {"vid_destrContainer",
     [] {
       // Spawned outside the measured action, or the barrel's own sprites would count as its
       // remains.
       const auto barrel =
           engine::spawn(engine::resources::find<engine::SceneObject>("Objects/Barrel"));
       return leavesSomething([&] { barrel->get<Container>()->CreateDestrObjectFromSprites({}); });
     }},
};

}  // namespace

TEST(OptionsInPlay, eachSwitchesWhatItNames) {
  // A new scene for each row keeps changed options, debuffs and moved monsters away from the next
  // one.
  for (const auto& [control, happens, device] : options) {
    SettingsScene scene;
    Visitor player(device);
    engine::spawn(engine::resources::find<engine::SceneObject>("Objects/WallTorch"));
    // Leaves the goblin as the one active monster, so that no other can draw the aim or hurt the
    // hero.
    for (const auto& monster : engine::findAll<Mob>())
      if (monster != &goblin()) monster->object().setActive(false);
    wait(0.5);
    // Both values are checked, so an option without any effect fails in one of the two rounds,
    // whichever way the effect is stuck.
    for (const bool on : {false, true}) {
      scene.set(control, on);
      EXPECT_EQ(happens(), on) << control;
    }
  }
}
