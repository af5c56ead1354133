#include "game/ui/hud/counters.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_manager.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/ui/companions/pet_ui_controller.h"
#include "game/ui/kit/window.h"

COMPONENT(MoneyGemsPanel, txt_money, txt_gems, exchange, OnUpdate, TestTextAnimation_Gold,
          OpenExchange)
COMPONENT(BaseCoinsUpper, goldSFX, goldSpawn, value, targetPosition, type, active, maxLifetime)

using engine::Ease;
using engine::Ref;
using engine::Vec2;
namespace tween = engine::tween;

Ref<MoneyGemsPanel> MoneyGemsPanel::Instance;

engine::Colour moneyColour(MoneyType type) {
  return type == MoneyType::gems ? engine::Colour{0, 1, 0, 1} : engine::rgb(0xFFEB04);
}

std::string moneyText(int amount) {
  return amount < 10 ? std::to_string(amount) : engine::texts::format("{0:0,0}", {amount});
}

namespace {

void stopTweens(const Ref<engine::Label>& label) {
  if (!label) return;
  tween::kill(label);
  tween::kill(&label->object());
}

void flash(const Ref<engine::Label>& label, MoneyType type) {
  if (!label) return;
  stopTweens(label);
  label->object().localScale(1);
  tween::punchScale(&label->object(), {0.2f, 0.2f}, 0.3f).ease(Ease::OutBack);
  tween::colour(label, moneyColour(type), 0.3f).onEnd([label] {
    tween::colour(label, {1, 1, 1, 1}, 0.3f);
  });
}

}  // namespace

// --- The counters ---

void MoneyGemsPanel::OnUpdate() {
  if (txt_money) txt_money->text(moneyText(FileBasedPrefs::GetInt(keys::money)));
  if (txt_gems) txt_gems->text(moneyText(FileBasedPrefs::GetInt(keys::gems)));
  if (PetUI_controller::Instance) PetUI_controller::Instance->UpdatePetSkills_CanUpgradeStatus();
}

void MoneyGemsPanel::OnUpdateAnimated(bool gold, bool gems) {
  if (gold) flash(txt_money, MoneyType::gold);
  if (gems) flash(txt_gems, MoneyType::gems);
  OnUpdate();
}

Ref<engine::SceneObject> MoneyGemsPanel::GetTextTransform() const { return &txt_money->object(); }

void MoneyGemsPanel::KillTextTweens() {
  stopTweens(txt_money);
  stopTweens(txt_gems);
}

void MoneyGemsPanel::OpenExchange() {
  if (!window_) window_ = engine::spawn(exchange);
  window_->get<QDUI_Controller>()->Show();
}

void MoneyGemsPanel::destroyed() {
  KillTextTweens();
  if (Instance == this) Instance = {};
}

// --- Flying money ---

namespace {

struct Purse {
  const char *money, *flying;
};
constexpr Purse purses[] = {{keys::money, "money_flying"}, {keys::gems, "gems_flying"}};  // by type

void addToPurse(const Purse& purse, int amount) {
  FileBasedPrefs::SetInt(purse.money, FileBasedPrefs::GetInt(purse.money) + amount);
}

}  // namespace

void flying_money::send(MoneyType type, int amount) {
  const char* key = purses[int(type)].flying;
  FileBasedPrefs::SetInt(key, FileBasedPrefs::GetInt(key) + amount);
}

void flying_money::arrive(MoneyType type, int amount) {
  const Purse& purse = purses[int(type)];
  addToPurse(purse, amount);
  FileBasedPrefs::SetInt(purse.flying, std::max(0, FileBasedPrefs::GetInt(purse.flying) - amount));
}

void flying_money::creditUnfinished() {
  for (const Purse& purse : purses) {
    addToPurse(purse, FileBasedPrefs::GetInt(purse.flying));
    FileBasedPrefs::DeleteKey(purse.flying);
  }
}

// --- A flying coin ---

void BaseCoinsUpper::Initialize() {
  showGain();
  if (SFXController::Instance) SFXController::Instance->PlaySFX(goldSpawn, 1);
  StartCoinAnimation();
}

// Shows the amount at the coin's start. PopupTextManager's texts would be hidden behind windows.
void BaseCoinsUpper::showGain() {
  const auto gain = object().child("gain");
  const auto label = gain->get<engine::Label>();
  label->text("+" + std::to_string(value));
  label->colour = moneyColour(type);
  engine::Random& dice = engine::cosmeticRandom();
  gain->setParent(object().parent());
  gain->setActive(true);
  gain->localScale(dice.range(0.8f, 1.2f));
  const auto place = gain->get<engine::RectTransform>();
  constexpr float seconds = 0.7f;
  const Vec2 way{dice.range(-90.f, 90.f), dice.range(40.f, 130.f)};
  tween::anchored(place, place->anchored + way, seconds).ease(Ease::OutQuad);
  tween::colour(label, moneyColour(type).withAlpha(0), seconds).ease(Ease::InQuad).onEnd([gain] {
    engine::destroy(gain);
  });
}

void BaseCoinsUpper::StartCoinAnimation() {
  if (std::exchange(animationStarted, true)) return;
  const Ref<engine::SceneObject> coin(&object());
  const auto inWorld = [&](Vec2 local) {
    return coin->parent() ? coin->parent()->pointToWorld(local) : local;
  };
  engine::Random& dice = engine::cosmeticRandom();
  const Vec2 middle = (Vec2(coin->localPosition()) + targetPosition) * 0.5f;
  const Vec2 bend = middle + Vec2{0, dice.range(-50.f, 50.f)};
  const float seconds = dice.range(0.2f, 0.45f);

  coinAnimation.emplace()
      .append(tween::path(coin, {inWorld(bend), inWorld(targetPosition)}, seconds)
                  .ease(Ease::InOutQuad))
      .join(tween::turn(coin, dice.range(-180.f, 180.f), seconds).ease(Ease::InOutQuad))
      .join(tween::scale(coin, {1.1f, 1.1f}, 0.3f * seconds).ease(Ease::OutBack))
      .insert(0.3f * seconds, tween::scale(coin, {1, 1}, 0.7f * seconds).ease(Ease::InQuad))
      .onEnd([self = Ref(this)] {
        if (self) self->Destr();
      });
  const auto cutShort = [this] {
    if (coinAnimation->isActive()) Destr();
  };
  later("maxLifetime", maxLifetime, cutShort, engine::Clock::Real);
}

void BaseCoinsUpper::stopFlight() {
  if (coinAnimation) coinAnimation->kill();
}

void BaseCoinsUpper::Destr() {
  if (std::exchange(isDestroyed, true)) return;
  collectedNaturally = true;
  stopFlight();
  engine::destroy(Ref(&object()));
}

void BaseCoinsUpper::destroyed() {
  stopFlight();
  if (!active) return;
  const bool isGem = type == MoneyType::gems;
  flying_money::arrive(type, value);
  if (BaseManager::Instance) BaseManager::Instance->UpdateMoneyText();
  if (const auto panel = MoneyGemsPanel::Instance)
    collectedNaturally ? panel->OnUpdateAnimated(!isGem, isGem) : panel->OnUpdate();
  if (collectedNaturally) show::menuSound(goldSFX);
}
