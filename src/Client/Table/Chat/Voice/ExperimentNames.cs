/*
 * Holds the server-side names of the reward hub and voice room experiments as compile-time string
 * constants.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string REWARD_HUB = "duzu_reward_hub";
    public const string VOICE_ROOM = "duzu_voice_room";
    public const string VOICE_ROOM_GUEST = "duzu_vcr_guest_enable";
    public const string DUZU_VOICE_CHAT_LOBBY_FLOW = "duzu_voice_chat_lobby_flow";
}
