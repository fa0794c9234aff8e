using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Voice;

/// <summary>Voice chat in content: { "durationInHours": 24 }, { "games": 1 }, or { "clips": 1 } for a game that a clip has brought.</summary>
public sealed record VoiceToGive(int DurationInHours = 0, int Games = 0, int Clips = 0) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (DurationInHours < 0 || Games < 0 || Clips < 0 || DurationInHours + Games + Clips == 0)
            throw new JsonException("Voice chat lasts some hours, or some games");
    }
}

/// <summary>Gives voice chat; time is added to what is left.</summary>
[RewardKey("voicepack")]
public sealed class VoiceReward(PlayerStates states, VoiceBalances balances) : RewardKind<VoiceToGive>
{
    public static Reward Of(int days) => Reward.Parse($$"""{ "voicepack": { "durationInHours": {{days * 24}} } }""");

    protected override void Give(Grant grant, VoiceToGive value)
    {
        var state = states.Read<VoiceState>(grant.Pid);
        if (value.DurationInHours > 0) state.until = Math.Max(state.until, ServerTime.Now.ToUnixTimeMilliseconds()) + value.DurationInHours * ServerTime.Hour;
        state.games += value.Games;
        state.clips += value.Clips;
        states.Save(state);
        // Single tables aren't shown as things: who asks for them knows what it brings.
        if (value.DurationInHours == 0) return;
        grant.Count(value.DurationInHours, "voicePacks", "voice_pack", "durationInHours");
        grant.Set("voicePacks.voice_pack.voiceChatBalanceInfo", Records.ToNode(balances.Of(grant.Pid)));
    }
}
