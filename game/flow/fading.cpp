#include "game/flow/fading.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(Fading, fadeImage, loadDelay, duration, savePrefsOnLoad, disableIfReloadDung)

engine::Ref<Fading> Fading::Instance;

void Fading::created() { Instance = this; }

void Fading::started() { UNBUILT(); }

bool Fading::GameStarted() { return UNBUILT(true); }

void Fading::LoadScene(const std::string& sceneName, bool destroyCamera, bool useLoadingScreen,
                       bool useRandomEvents) {
  UNBUILT();
}

void Fading::LoadScene_Network(const std::string& sceneName, bool destroyCamera,
                               bool useLoadingScreen) {
  UNBUILT();
}

engine::Routine Fading::FadeToBlack(std::string sceneName, bool destroyCamera,
                                    bool useLoadingScreen) {
  return UNBUILT();
}

engine::Routine Fading::FadeToClear(float durationMod) { return UNBUILT(); }

engine::Routine Fading::FadeToBlack_Simple(float durationMod) { return UNBUILT(); }

engine::Routine Fading::FadeToBlack_Network() { return UNBUILT(); }

float Fading::TraderChance(int lvl) { return UNBUILT(); }
