namespace Duzu;

/// <summary>What guests may do with friends, as those do who signed in.</summary>
public sealed record GuestFbParityConfig(bool EnableFriends, bool EnableGuestLuckyKeys)
{
}

/// <summary>Games won and lost against each friend.</summary>
public sealed class FriendScoreBoardData
{
    public readonly record struct Score(int Wins, int Losses)
    {
        public override string ToString() => $"{Wins}:{Losses}";

        internal static Score? Parse(string text) => text.Split(':') is [var wins, var losses] ? new(((JSONNode)wins).Int, ((JSONNode)losses).Int) : null;
    }

    /// <summary>By player id, or a longer key that begins with it.</summary>
    public Dictionary<string, Score> scoreboardValues { get; } = [];

    public void Deserialize(JSONNode node)
    {
        foreach (var (key, value) in node["data"].Entries) scoreboardValues[key] = Score.Parse(value.Text.Split('|')[0]) ?? default;
    }
}
