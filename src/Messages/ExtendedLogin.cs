namespace Duzu;

/// <summary>The second answer of a login: what the features around the game want to know. Each has its part.</summary>
public sealed class UserGetExtendedResponse : SharedAnswer
{
    public JSONNode dataNode { get => Node; set => Node = value; }
}

/// <summary>The rewards of events, when they have changed while the game was open. Each feature has its part.</summary>
public sealed class RefreshRewardsResponse : SharedAnswer;
