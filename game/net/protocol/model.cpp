#include "game/net/protocol/model.h"

#include "engine/net/state.h"
#include "game/net/protocol/commands.h"
#include "game/net/protocol/events.h"
#include "game/net/protocol/floor_events.h"
#include "game/net/protocol/states.h"

namespace {

template <class T>
NetDefinition define(int typeId, std::string_view typeKey) {
  const net::Definition<T> known(typeId);
  return {typeId, engine::className<T>(), typeKey};
}

// Numbers are never reused, and new classes are added at the end.
const NetDefinition definitions[] = {
    define<PlayerCommands>(1, "65567fa6f20dc8499a119148c4ef2a59"),
    define<AttackEvent_Spd>(2, "793503748fe73c409b9714e8513c65a6"),
    define<Event_OnUseUO>(3, "91dd83762500e04e9d3f362c403ef690"),
    define<Event_OnGetDamage>(4, "e16bf3863206324a83d77cf81941a0f3"),
    define<Event_OnGetItem>(5, "e75e3b4b7ebd0841a16bdc618aa2ec8a"),
    define<Event_ContainerDamage>(6, "0c606241c94d0148b931181d79c05813"),
    define<Event_ShowPopup>(7, "c9338afe9de267438506221d5bf32926"),
    define<Event_CharChangeEquip>(8, "8d597f52c58b3c4ebde3cb4ae1abdfb4"),
    define<Event_DungeonGenerated>(9, "c56be5b1dca6b34c86dccb7b3150fe22"),
    define<GlobalEvent_GetMoney>(10, "ec0d08496fadeb42ae5a9bd930e31df2"),
    define<GlobalEvent_GetXP>(11, "1c8087bbb8c4364baf111d26f1d18336"),
    define<GlobalEvent_PlayerSpawn>(12, "0b7a2c8d325c1e48ad783ca0f7433e6b"),
    define<Event_SendMobStats>(13, "7547b210c8bcda4e94e72e1aa2867030"),
    define<AttackEvent_Strength>(14, "df37493d7f594c44b40616c4861be4c5"),
    define<AttackEvent_Special>(15, "f546596afbeee04a8aa24c814b3fe15f"),
    define<Event_OnRoll>(16, "78a23926d6ffbc438987ddda4e68c84a"),
    define<Event_CreatureAddEffect>(17, "34960776bdf08445ad7e35247876a381"),
    define<Event_ChangeBloodType>(18, "24f2652907f26f408858bb6fcd80d3dc"),
    define<Event_CreatureSetAsControlled>(19, "8b7b7b09a305224a8e363c21efa050ca"),
    define<GlobalEvent_ForceDungRequest>(20, "c4d45ee240d4074497a37720ac18844c"),
    define<AttackEvent_BossAttack>(21, "b99be63d9608ad4a872519938bde4362"),
    define<LobbyEvent_KickPlayer>(22, "f209d7a6bce7fc498de0b83ba859c7da"),
    define<GlobalEvent_ForceDungSend>(23, "d4d3349943586046ad9a4daf5cb5c346"),
    define<Chat_SendMessage>(24, "35e6645ad7304245b5c6b75789336a2e"),
    define<GlobalEvent_ReturnToTheFortress>(25, "65b39b69a0b87d4fbef8a2ee2b879e53"),
    define<ArrowState>(26, "83bf0004e65efc419a2002cd32fff360"),
    define<CustomLocationState>(27, "8c58c1042bc8fa4b8c6be6b97c990e8e"),
    define<DropState>(28, "2e437434e3a7fb498c7856ca98739157"),
    define<PlayerInfo>(29, "f5d37451fed5ab40bc48c14eca580d4b"),
    define<StaticObject>(30, "65d26c9aa1c33f45a465158a634ce71e"),
    define<CreatureState>(31, "2bd529fc38417848b6c8897b587644dc"),
    define<BossState_Pumpkinhead>(32, "5e6f7b064f94694bbddc92781a1e5b00"),
    define<DungeonState>(33, "a47a7b06fadc73438cb26aba6757fc0b"),
    define<StaticObjectCustomArray>(34, "107d73079cae9b42bcc1613e4394e461"),
    define<ChatState>(35, "14510654d19d8047a5208fa3794a287d"),
    define<BloodState>(36, "797781cd9d5ebc4db5696919efb86be0"),
    define<CharacterState>(37, "e934dbe1231bdf4398bc419088ca275b"),
    define<BossState_Butcher>(38, "e31a22f61af25641900f731a55354b9a"),
    define<UsableObjectState>(39, "bca3caf8d2635b46a56f87fba8e1bc52"),
    define<ContainerState>(40, "0f5cb6f9e51e324d9866484cfb280050"),
    define<CreatureAtts>(41, "733e60ca9ce3454392940fe78b7a31d5"),
    define<CharacterState::CharacterStats>(42, "5f893cf94efe9b43a3b536381b5d61d2"),
    define<CustomObject>(43, "c3c0ed4a83f78f4fa9efce7bb5dd9f1e"),
    define<MobStats>(44, "4405e52487e04546beaa99ca25e4302b"),
    define<DungeonMap>(45, "b57e4dce7ced5f4587e0627dc9707191"),
    define<DungeMapStringArray>(46, "8a4b77c63815604c97665dd119a24c52"),
    define<DungeonSurfaces>(47, "b49f73511740c84bbc051163212da3cc"),
    define<PlayerCommandsInput>(48, "79362d9b30f7e544bb8efb3c28a42f8b"),
    define<PlayerCommandsResult>(49, "7d32253fa59e4a4da755e106e922ddc8"),
    define<PlayerCommandsLocalResult>(50, "36c76cbe8f16f34fa3861e2576fb416e"),
    define<Event_DoorTurned>(51, "ec1b769fa395fb7b468f44af4575071e"),
    define<Event_WallDamage>(52, "9846559f5d74291e2dfe60fe2311a452"),
    define<Event_PoisonPuddle>(53, "b0d5c1f27a3e4c6f9d182e64a7503b9c"),
    define<Event_CorpseExploded>(54, "5d0c7e1b94a24f3fb86a2f90c3e1d748"),
    define<Event_BurningGround>(55, "c47a90be1f6d4d0a9e35b28871fd60ac"),
    define<Event_PerkLook>(56, "7ae2063bd85f4c19b1470dce92a5f836"),
    define<Event_Harm>(57, "1b93d7f05ce84a26a8f24e60d9b7c315"),
    define<Event_HarmKilled>(58, "92e4c6b80d1f4b7fa35d7c08e1f6a249"),
    define<Event_SkillTrace>(59, "9a284f6a935046c8a89c03cdb3b68aad"),
    define<Event_EffectEnds>(60, "e2840840dfcc4d42adbb14fabcdad222"),
    define<Event_NestOpened>(61, "3fd81c64be0a4f17925e0b7ac6d3189e"),
    define<Event_Push>(62, "c86db4d443c94a1d82be059720cbadf6"),
    define<Event_ArmourWorn>(63, "3e67d58ee95b43ad9e493c2a2512b6c3"),
    define<Event_BeetleFound>(64, "5d0c1e7ab64f4e2f8a93f7d02b6c81e4"),
    define<Event_Fate>(65, "b7f3a09c1de24c5896ab3ed05f71c842"),
    define<Event_AskedBack>(66, "e2c0fa44a56d4bac843f68edc457f4c5"),
};

}  // namespace

std::span<const NetDefinition> netDefinitions() { return definitions; }
