namespace Duzu;

public enum ZederuEventState { NONE, REGISTRATION_OPEN, CHECK_IN_OPEN, CHECK_IN_CLOSED, LIVE, FINISHED }
public enum ZederuUserEventState { NONE, REGISTERED_FOR_EVENT, CHECKED_IN_FOR_EVENT }
public enum ZederuUserMatchState
{
    NONE, MATCH_SCHEDULED, MATCH_CHECK_IN_OPEN, MATCH_CHECKED_IN, MATCH_LIVE, MATCH_IN_GAME_TOASTER_ACCEPTED,
    MATCH_IN_GAME_TOASTER_REJECTED, MATCH_FINISHED,
}
public enum ZederuUpdateType
{
    NONE, EVENT_REGISTERED, EVENT_CHECK_IN_OPENED, EVENT_CHECKED_IN, MATCH_CHECK_IN_OPENED, PLAYER_CHECKED_IN_FOR_MATCH, MATCH_LIVE,
    MATCH_FINISHED, REWARD_PENDING,
}

/// <summary>The state of an outside platform's tournaments for the player.</summary>
public sealed class ZederuDTO
{
    /// <summary>The token that proves the player to the platform; null for players who see no tournaments.</summary>
    public string? jwt;
    public Dictionary<string, EventInfo> eventInfos = [];
    /// <summary>Whether power-ups are allowed in the platform's matches.</summary>
    public bool powerupEnabled = true;
    [Key("reRollEnabled")] public bool rerollEnabled = true;
    public ScheduledTournaments? scheduledTournaments;
    /// <summary>The name of the cup that the player is in; empty for none. Only our own back end says it.</summary>
    public string ownCup = "";

    /// <summary>The first match in that state.</summary>
    public ZederuMatch? GetMatchInfo(ZederuUserMatchState state) =>
        eventInfos.Values.SelectMany(cup => cup.Matches.Values).FirstOrDefault(match => match.UserState == state);
    public string? GetEventIdFromBracketId(string bracketId) => eventInfos.FirstOrDefault(cup => cup.Value.Matches.ContainsKey(bracketId)).Key;
    public string? GetEventIdForEventCheckInOpen() =>
        eventInfos.FirstOrDefault(cup => cup.Value is { EventState: ZederuEventState.CHECK_IN_OPEN, UserState: ZederuUserEventState.REGISTERED_FOR_EVENT }).Key;
    public bool IsCheckedInForMatch() => GetMatchInfo(ZederuUserMatchState.MATCH_CHECKED_IN) != null;
    /// <summary>The first cup with rewards that the player hasn't collected.</summary>
    public (string EventId, EventInfo Cup)? GetClaimableRewards() =>
        eventInfos.FirstOrDefault(cup => cup.Value.Rewards.Count > 0) is { Key: { } id, Value: var cup } ? (id, cup) : null;

    /// <summary>A cup by its id. An unknown one is added.</summary>
    public EventInfo GetEvent(string eventId)
    {
        if (!eventInfos.TryGetValue(eventId, out var cup)) eventInfos[eventId] = cup = new();
        return cup;
    }

    /// <summary>A match by its bracket. An unknown one is added.</summary>
    public ZederuMatch CheckAndAddMatchInfo(string eventId, string bracketId, MatchMetadata? metadata = null)
    {
        var matches = GetEvent(eventId).Matches;
        if (!matches.TryGetValue(bracketId, out var match)) matches[bracketId] = match = new() { EventId = eventId, BracketId = bracketId };
        match.MatchMetadata = metadata ?? match.MatchMetadata;
        return match;
    }

    public void CheckAndRemoveMatchInfo(string eventId, string bracketId) => eventInfos.GetValueOrDefault(eventId)?.Matches.Remove(bracketId);

    public void OnUserMatchStateUpdate(string eventId, string bracketId, ZederuUserMatchState state)
    {
        if (eventInfos.GetValueOrDefault(eventId)?.Matches.GetValueOrDefault(bracketId) is { } match) match.UserState = state;
    }

    public void SetRewardsForEvent(string eventId, int rank, JSONNode rewards) => (GetEvent(eventId).Rank, GetEvent(eventId).Rewards) = (rank, rewards);

    public void RemoveRewards(string eventId)
    {
        if (eventInfos.TryGetValue(eventId, out var cup)) cup.Rewards = JSONNode.None;
    }
}

public sealed class EventInfo
{
    [Key("userState")] public ZederuUserEventState UserState;
    [Key("eventState")] public ZederuEventState EventState;
    /// <summary>The matches by bracket.</summary>
    [Key("matches")] public Dictionary<string, ZederuMatch> Matches = [];
    /// <summary>What was won, and not collected yet.</summary>
    [Key("rewards")] public JSONNode Rewards = JSONNode.None;
    [Key("rank")] public int Rank;
}

public sealed class ZederuMatch
{
    /// <summary>The ids of the match's cup and of its bracket: they are the keys under which the match stands.</summary>
    [NonSerialized] public string EventId = "", BracketId = "";
    [Key("userState")] public ZederuUserMatchState UserState;
    /// <summary>Milliseconds in which the player can still come to the match.</summary>
    public long remainingTime;
    /// <summary>Until when the player can still come to the match, by the client's clock.</summary>
    [NonSerialized] public long RemainingTimeEpoch;
    [Key("matchMetadata")] public MatchMetadata? MatchMetadata;
}

public sealed class MatchMetadata
{
    [Key("ruleType")] public int RuleType = (int)Duzu.RuleType.CLASSIC;
    [Key("gameType")] public int GameType = (int)Duzu.GameType.TYPE_1v1;
    [Key("betAmount")] public long BetAmount = 500;
    [Key("gameServer")] public ServerMapping? ServerMapping;
}

/// <summary>The cups to come, only for who has another version.</summary>
public sealed class ScheduledTournaments
{
    public int version;
    /// <summary>The cups to come, in a list or by id.</summary>
    public JSONNode upcomingTournaments = JSONNode.None;
}

/// <summary>A cup that can be entered later. Milliseconds since 1970.</summary>
public sealed class ZederuScheduledEventData
{
    public string EventId = "", EventName = "";
    public long RegistrationStartTime, RegistrationEndTime;
}

/// <summary>The cups to come, as the device keeps them.</summary>
public sealed class ZederuScheduledEventsCacheData
{
    public List<ZederuScheduledEventData> ScheduledEvents = [];
    public int Version;
}

/// <summary>The platform's answer to the question whether a player may enter a cup.</summary>
public sealed class ZederuEligibilityResponse
{
    public ZederuEligibilityResponseData? data;
}

public sealed class ZederuEligibilityResponseData
{
    public bool eligible;
    public string reason = "";
}

public sealed class ClaimTournamentReward
{
    public string eventId = "", tracking = "";
    public string client_version = "";
}

public sealed class RejectLiveMatch
{
    public string eventId = "", bracketId = "";
    public string client_version = "";
}

/// <summary>The answer with what was granted, and with whether anything was.</summary>
[Grants("data")]
public sealed class GlobalRewardGrantResponse : GenericReceiptGetResponse
{
    public sealed class Meta { public bool isSuccess; }

    [Key("success")] public bool GrantStatus;
    public Meta data = new();
}

/// <summary>The page of the tournaments' platform, as our own stand-in for the platform describes it: all cups, and the player's.</summary>
public sealed class TournamentPage
{
    /// <summary>The cups, the soonest first.</summary>
    public TournamentCup[] cups = [];
    /// <summary>The cup that the player is in.</summary>
    public TournamentTree? mine;
}

public sealed class TournamentCup
{
    public string id = "", name = "", picture = "";
    public long price, prize;
    /// <summary>Milliseconds until players can enter the cup, until they can check in, and until it begins; below 0 for what is past.</summary>
    public long opensIn, checkInIn, startsIn;
    public int players, places;
    public bool isEntered, isCheckedIn;
}

public sealed class TournamentTree
{
    public TournamentCup cup = new();
    public TournamentPlayer[] players = [];
    /// <summary>The matches of all rounds, the first round first.</summary>
    public TournamentMatch[] matches = [];
    /// <summary>The bracket of the player's last match.</summary>
    public string bracketId = "";
    public ZederuUserMatchState state;
    /// <summary>Milliseconds for what the player has to do now.</summary>
    public long left;
    /// <summary>The player's place in the cup; 0 while they are still playing.</summary>
    public int rank;
    public JSONNode reward = JSONNode.None;
}

public sealed class TournamentPlayer
{
    public string pid = "", name = "";
    public int avatar;
}

/// <summary>Two players by their numbers, and who has won: -1 for nobody yet.</summary>
public sealed class TournamentMatch
{
    public int round, one, other, winner = -1;
}

public sealed class TournamentEntry
{
    public string eventId = "";
    [Seen] public long? price;
    /// <summary>What the winner gets.</summary>
    [Seen] public long? prize;
    /// <summary>The id of the match for which the player is there; each round has another one.</summary>
    [WhichOne] public string? bracket;
}

/// <summary>
/// A message from the platform while the game is open: a tag, the kind, and its fields, each ended by a semicolon. Missing fields stay empty. Rewards
/// are JSON, and may hold anything but a semicolon.
/// </summary>
public sealed class ZederuUpdatePacket
{
    internal const string Tag = "ATU";

    public ZederuUpdateType m_updateType;
    public string EventId = "";
    /// <summary>The id of the match; null when the text ends before it.</summary>
    public string? BracketId;
    /// <summary>When a cup begins, in milliseconds since 1970.</summary>
    public long PlayStartTime;
    public long RemainingTime;
    public MatchMetadata? Metadata;
    public int Rank;
    public JSONNode Rewards = JSONNode.None;

    public static string Write(ZederuUpdateType type, params object[] fields) =>
        Tag + ";" + string.Concat(fields.Prepend((int)type).Select(field => $"{field};"));

    public static ZederuUpdatePacket Parse(string text)
    {
        // What follows the last semicolon isn't whole.
        var fields = new Queue<string>(text.Split(';').Skip(1).SkipLast(1));
        string? Next() => fields.TryDequeue(out var field) ? field : null;
        var update = new ZederuUpdatePacket { m_updateType = (ZederuUpdateType)Fields.Number(Next() ?? ""), EventId = Next() ?? "" };
        switch (update.m_updateType)
        {
            case ZederuUpdateType.EVENT_REGISTERED:
                update.PlayStartTime = Fields.Number(Next() ?? "");
                break;
            case ZederuUpdateType.REWARD_PENDING:
                (update.Rank, update.Rewards) = ((int)Fields.Number(Next() ?? ""), JSONNode.ParseOrNone(Next() ?? ""));
                break;
            case > ZederuUpdateType.EVENT_CHECKED_IN:
                (update.BracketId, update.RemainingTime) = (Next(), Fields.Number(Next() ?? ""));
                if (Next() is not { } rule) break;
                update.Metadata = new()
                {
                    RuleType = (int)Fields.Number(rule), GameType = (int)Fields.Number(Next() ?? ""),
                    BetAmount = Fields.Number(Next() ?? ""),
                };
                if (Next() is { } host) update.Metadata.ServerMapping = new() { host = host, sslHost = Next() ?? "" };
                break;
        }
        return update;
    }
}
