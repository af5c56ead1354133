/*
 * Plays a timed reveal of one item in a popup, then closes the popup when the player confirms.
 * ShowPopup fills the popup and builds mainSequence in two ways: sounds and sparks are appended
 * one after another, while the helpers insert their animations at absolute times, so both must
 * count from the same constants. The end of the sequence sets _isFinished, which decides whether
 * Advance confirms or skips ahead. created has to run first, because it records the heights to
 * which the animations return.
 */
#include "game/ui/inventory/identify.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/foundation/show.h"
#include "game/items/equipment.h"
#include "game/ui/rows/inventory_slot.h"
#include "game/ui/rows/item_effect_container.h"

COMPONENT(InventoryItemIdentify, go_ui, img_bg, img_window, img_header, label_header,
          label_itemTitle, btn_confirm, itemPreview, effectsArray, colorsHeader, colorsBody,
          colorsTitle, particles_qualityGlow, particles_firework, particles_shineBg, sfx_onShow,
          sfx_onShowQuality, sfx_showEffect, sfx_onFinish, sfx_onSuccess, Button_Confirm, SkipState,
          Advance)

using engine::Colour, engine::Ease, engine::Ref, engine::RectTransform, engine::Tween;
namespace tween = engine::tween;

namespace {

constexpr Colour clear{0, 0, 0, 0}, white{1, 1, 1, 1}, yellow{1, 0.92156863f, 0.015686275f, 1};
constexpr float itemAt = 1, effectsAt = 2, secondsPerEffect = 0.9f;

// These three functions set the start value at once, even if the animation begins later.
Tween appear(const Ref<engine::Graphic>& graphic, Colour colour, float seconds) {
  graphic->colour = clear;
  return tween::colour(graphic, colour, seconds);
}

Tween springIn(const engine::Component& part, float from, float seconds) {
  part.object().localScale(from);
  return tween::scale(&part.object(), {1, 1}, seconds).ease(Ease::OutElastic);
}

Tween rise(const engine::Component& part, float from, float to, float seconds) {
  const auto rect = part.get<RectTransform>();
  rect->anchored.y = from;
  return tween::anchored(rect, {rect->anchored.x, to}, seconds);
}

}  // namespace

void InventoryItemIdentify::created() {
  go_ui->setActive(false);
  // Read once, before an animation moves these parts; a later reading could take a height from the
  // middle of a movement.
  defY_mainWindow = img_window->get<RectTransform>()->anchored.y;
  defY_button = btn_confirm->get<RectTransform>()->anchored.y;
}

void InventoryItemIdentify::ShowPopup(Ref<SO_Item> item) {
  // Has to come first: it stops a reveal that is still running and clears _isFinished, so that the
  // new item can't be confirmed early.
  closeAtOnce();
  go_ui->setActive(true);
  _canBeSkipped = true;
  show::menuSound(sfx_onShow);
  const auto gear = engine::as<SO_ItemEquip>(item);
  // Items that aren't gear count as quality 0. The colour and sound lists are read with at, which
  // throws if they have no entry for a quality.
  const auto quality = gear ? std::size_t(gear->Quality) : 0;
  const int effects = fill(item, quality);

  tween::Sequence& steps = mainSequence.emplace();
  steps.pause(itemAt).call([clip = sfx_onShowQuality.at(quality)] { show::menuSound(clip); });
  steps.pause(effectsAt - itemAt).call([window = img_window] {
    tween::shakePosition(&window->object(), 5, 0.5f, 25);
  });
  // Rows follow at 2, 2.9 and 3.8 seconds, the same times that dropEffect gets below.
  for (int i = 0; i < effects; ++i)
    steps
        .call([this, row = effectsArray[std::size_t(i)]] {
          row->object().child("sparks")->setActive(true);
          show::menuSound(engine::cosmeticRandom().pick(sfx_showEffect));
        })
        .pause(secondsPerEffect);
  steps.call([clip = sfx_onFinish] { show::menuSound(clip); });

  openWindow(quality);
  steps.insert(itemAt, springIn(*itemPreview->GetIcon(), 0, 1))
      .insert(itemAt, springIn(*label_itemTitle, 0.6f, 1))
      .insert(itemAt, appear(label_itemTitle, gear ? colorsTitle.at(quality) : white, 1));
  for (int i = 0; i < effects; ++i)
    dropEffect(*effectsArray[std::size_t(i)], effectsAt + secondsPerEffect * float(i));
  raiseButton(effectsAt + secondsPerEffect * float(effects));
  // The button's rise ends last: with three effects it starts at 2 + 3 * 0.9 = 4.7 seconds and
  // takes one more, so confirming works from 5.7 seconds on.
  steps.onEnd([this] { _isFinished = true; });

  itemPreview->ChangeBgColor(white, {0, 0, 0, 1}, 6);
  itemPreview->ChangeIconColor(white, 0.8f);
}

int InventoryItemIdentify::fill(const Ref<SO_Item>& item, std::size_t quality) {
  label_itemTitle->text(item->InGameTitle());
  itemPreview->Initialize(0, item);
  for (const auto& glow : particles_qualityGlow) {
    glow->colour = colorsTitle.at(quality).withAlpha(glow->colour.a);
    // Runs outside mainSequence, so SkipState doesn't hurry it. It also restores the scale that
    // Button_Confirm shrinks to zero.
    springIn(*glow, 0, 0.5f);
  }
  // Quality 2 lights fireworks 0 and 1, but only shine 0, as shine 1 needs quality 3.
  for (std::size_t i = 0; i < particles_firework.size(); ++i)
    particles_firework[i]->setActive(i < quality);
  for (std::size_t i = 0; i < particles_shineBg.size(); ++i)
    particles_shineBg[i]->setActive(quality > i + 1);

  const auto gear = engine::as<SO_ItemEquip>(item);
  const auto effects = gear ? gear->GetAllEffects() : std::vector<Ref<ItemEffect>>();
  for (std::size_t i = 0; i < effectsArray.size(); ++i) {
    ItemEffectContainer& row = *effectsArray[i];
    // Off until the row's turn comes in ShowPopup.
    row.object().child("sparks")->setActive(false);
    row.object().setActive(i < effects.size());
    if (i < effects.size()) row.Initialize(effects[i], true, false, nullptr);
  }
  // Effects beyond the available rows are not shown, and the limit keeps ShowPopup's loops inside
  // effectsArray.
  return int(std::min(effects.size(), effectsArray.size()));
}

void InventoryItemIdentify::openWindow(std::size_t quality) {
  // Button_Confirm leaves the window half a screen away from here.
  img_window->get<RectTransform>()->anchored.y = defY_mainWindow;
  mainSequence->insert(0, springIn(*img_window, 0, 1))
      .insert(0, appear(img_bg, {0, 0, 0, 0.5f}, 0.2f))
      .insert(0, appear(img_window, colorsBody.at(quality), 0.7f))
      .insert(0, appear(img_header, colorsHeader.at(quality), 0.7f))
      .insert(0, rise(*label_header, 150, 250, 1))
      .insert(0, appear(label_header, yellow, 0.7f));
}

void InventoryItemIdentify::dropEffect(ItemEffectContainer& row, float at) {
  const auto whole = row.get<engine::CanvasGroup>();
  // The row is already active, so it must be invisible until its fade begins.
  whole->alpha = 0;
  mainSequence->insert(at, tween::fade(whole, 1, 0.5f))
      .insert(at, rise(*row.Icon, -30, 0, 0.7f))
      .insert(at + 0.7f, tween::punchScale(&row.Icon->object(), {0.2f, 0.2f}, 0.2f));
}

void InventoryItemIdentify::raiseButton(float at) {
  const auto whole = btn_confirm->get<engine::CanvasGroup>();
  whole->alpha = 0;
  mainSequence->insert(at, tween::fade(whole, 1, 0.4f))
      .insert(at, rise(*btn_confirm, defY_button - 50, defY_button, 1));
}

void InventoryItemIdentify::SkipState() {
  if (_canBeSkipped && mainSequence && mainSequence->isActive())
    mainSequence->jumpTo(mainSequence->elapsed() + 0.5f);
}

void InventoryItemIdentify::Button_Confirm() {
  // Taking the flag at once makes a second press unable to start the closing animation again.
  if (!std::exchange(_isFinished, false)) return;
  const float halfScreen = go_ui->get<RectTransform>()->realSize().y / 2;
  // Replaces the finished reveal. The popup stays active until the window has moved away, and only
  // then is it hidden.
  mainSequence.emplace()
      .append(rise(*img_window, defY_mainWindow, defY_mainWindow + halfScreen, 0.6f)
                  .ease(Ease::InElastic)
                  .onEnd([page = go_ui] { page->setActive(false); }))
      .join(tween::colour(label_header, clear, 0.7f));
  show::menuSound(sfx_onSuccess);
  for (const auto& glow : particles_qualityGlow) tween::scale(&glow->object(), {}, 0.2f);
}

// While the popup closes, _isFinished is already false, so another press goes to SkipState.
void InventoryItemIdentify::Advance() { _isFinished ? Button_Confirm() : SkipState(); }

void InventoryItemIdentify::closeAtOnce() {
  if (mainSequence) mainSequence->kill();
  tween::kill(itemPreview->img_bg);
  // Cleared after the kill, so the flag ends up false whatever the sequence did before.
  _isFinished = false;
  go_ui->setActive(false);
}
