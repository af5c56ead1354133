#include "game/input/key_binding.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(KeyBinding, activeGamepadType)

engine::Ref<KeyBinding> KeyBinding::Instance;

void KeyBinding::created() { UNBUILT(); }

void KeyBinding::enabled() { UNBUILT(); }

void KeyBinding::frame() { UNBUILT(); }

void KeyBinding::focusChanged(bool focused) { UNBUILT(); }

void KeyBinding::GetInput() { UNBUILT(); }

engine::input::Player* KeyBinding::GetPlayer(int i) { return UNBUILT(); }

int KeyBinding::playersCount() const { return UNBUILT(2); }

bool KeyBinding::canConnectPlayer() const { return UNBUILT(); }

bool KeyBinding::isGamepad() const { return UNBUILT(); }

void KeyBinding::AutoAddSecondPlayer() { UNBUILT(); }

void KeyBinding::TrySetGamepadAsSecondPlayer() { UNBUILT(); }

void KeyBinding::AddPlayer() { UNBUILT(); }

void KeyBinding::RemovePlayer() { UNBUILT(); }

void KeyBinding::CheckSecondPlayer() { UNBUILT(); }

void KeyBinding::ActivatePlayer(int index, bool active) { UNBUILT(); }

void KeyBinding::ActivatePlayerOnly(int index) { UNBUILT(); }

void KeyBinding::ActivatePlayersAll(bool value) { UNBUILT(); }

void KeyBinding::ForcedEnableGamepad(bool enabled) { UNBUILT(); }

void KeyBinding::ForcedUpdateAllIcons() { UNBUILT(); }

bool KeyBinding::SupportsDesktopInputAutoSwitch() { return UNBUILT(true); }

bool KeyBinding::SupportsDesktopMouseCursor() { return UNBUILT(true); }

engine::Vec2 KeyBinding::MousePosition() { return UNBUILT(); }

std::string KeyBinding::GetButtonTitle(int id) { return UNBUILT(); }

void KeyBinding::LoadBindings() { UNBUILT(); }

void KeyBinding::SaveBindings() { UNBUILT(); }

void KeyBinding::Button_RemoveBinding() { UNBUILT(); }

void KeyBinding::OnFinishBinding() { UNBUILT(); }

void KeyBinding::Vibrate(float intensity, float time, bool UI, int playerID) { UNBUILT(); }
