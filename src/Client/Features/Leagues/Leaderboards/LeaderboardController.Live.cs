using _TWSDK;
using static Duzu.LeaderboardEventType;
using static Duzu.LeaderboardType;

namespace Duzu;

// Friends' points come while the game is open. Who climbs hears of it; who is away is reminded.
public sealed partial class LeaderboardController
{
    /// <summary>Seconds until friends' points are asked for again: while there is nothing to ask, without a connection, and when no answer has come.</summary>
    private const float Rests = 30, Soon = 2, Patience = 10;
    /// <summary>Milliseconds for which an answer holds.</summary>
    private const long Holds = 120_000, Day = TIME_IN_SECONDS.DAY * 1000L;

    private bool routerStatusAcked_;
    private long lastStatusUpdate_, lastConnectTimestamp_;
    private long prevLbRank_, prevLbScore_ = -1, prevFriendRank_;
    private int friendMoves_;

    /// <summary>Asks for friends' points again, as the connection to the router is a new one.</summary>
    public void OnReconnect()
    {
        (routerStatusAcked_, lastStatusUpdate_) = (false, 0);
        OnRouterJoin();
    }

    public void onStatusGetAck()
    {
        (routerStatusAcked_, lastStatusUpdate_) = (true, Utils.SteadyNow());
        Arm(OnRouterJoin, Rests);
    }

    /// <summary>Asks to be told of friends' points, as long as there is a season of theirs.</summary>
    public void OnRouterJoin()
    {
        var now = Utils.SteadyNow();
        if (GetFriendLbState() != LbState.RUNNING || routerStatusAcked_ && now - lastStatusUpdate_ <= Holds) Arm(OnRouterJoin, Rests);
        else if (now - lastConnectTimestamp_ < Patience * 1000 || !LoginController.Instance.IsLoggedIn || !RouterController.Instance.IsConnected())
            Arm(OnRouterJoin, Soon);
        else
        {
            (routerStatusAcked_, lastConnectTimestamp_) = (false, now);
            Arm(OnRouterJoin, Patience);
            RouterController.Instance.SendMessage(PacketConstants.ROUTER_SERVICE.LEADERBOARD, PacketConstants.ROUTER_URI.SERVICE_CONNECT,
                new DummyPayload(), managed: true);
        }
    }

    public void OnStatusUpdate(LeaderboardRouterPacket packet)
    {
        if (FriendLeaderboard == null) return;
        FriendLeaderboard.update(packet.FriendStatusCache);
        Changed.Tell();
        CheckAndShowRankChangePopup();
    }

    /// <summary>Tells the player in the lobby that they have passed a friend.</summary>
    public void CheckAndShowRankChangePopup()
    {
        if (!SceneController.Instance.IsInLobby() || GetFriendLbState() != LbState.RUNNING || FriendLeaderboard!.GetMyInfo() is not { } me) return;
        if (prevFriendRank_ == me.Rank) return;
        var (before, move) = (prevFriendRank_, ++friendMoves_);
        prevFriendRank_ = me.Rank;
        // While it waits for its turn another one may come: the last one counts.
        if (me.Points > 0 && before > me.Rank)
            LobbyTurn.ShowWhenCalm(ActionShowPopup.Create(POPUPS.LEADERBOARD_RANK_CHANGE).RunAction, () => friendMoves_ == move);
    }

    /// <summary>The board that the lobby shows.</summary>
    public string ShownBoard => IsEligibleForCountry ? COUNTRY : FRIEND;

    /// <summary>How many places the player has moved, since the last call, on the board that the lobby shows; below 0 for better places.</summary>
    public long GetRankChange()
    {
        if (GetMyPlayerInfo(ShownBoard) is not { } me) return 0;
        var change = me.Points == 0 || prevLbRank_ == 0 ? 0 : me.Rank - prevLbRank_;
        if (change != 0)
            TW.StatsController.CountV2("championship", (int)(me.Points - prevLbScore_), "score_change",
                ShownBoard == COUNTRY ? GetCountryLbIdForStats() : GetFriendLbIdForStats(), $"{prevLbRank_}", $"{me.Rank}");
        (prevLbRank_, prevLbScore_) = (me.Rank, me.Points);
        return change;
    }

    /// <summary>How many places the player has moved, below 0 for better ones, and the new place; the lobby tells of it.</summary>
    public (long Places, long Rank) Moved { get; private set; }
    internal void OnMoveTold() => Moved = default;

    /// <summary>Schedules a reminder for tomorrow, for whoever has begun and has days left.</summary>
    public void CheckAndScheduleFriendZeroNotif()
    {
        if (!IsEligibleForFriend || FriendLeaderboardConfig is not { } season || FriendLeaderboard?.GetMyInfo() is not { } me) return;
        NotificationHelper.QueueLBFriendZeroNotification(me.Points > 0 && season.GetTimeLeftForCooldown() > Day ? Day : 0);
    }

    public string GetCountryLbIdForStats() => IdForStats(COUNTRY, "CLB", CountryLeaderboard?.Country) ?? "country";
    public string GetFriendLbIdForStats() => IdForStats(FRIEND, "FLB", UserController.GetCurrentUser()?.Pid) ?? "friend";

    private string? IdForStats(string board, string prefix, string? whose) => GetMyPlayerInfo(board) == null || ConfigOf(board) is not { } season ? null
        : $"{prefix}_{GetEventTypeStrForStats(BoardOf(board)!.EventType)}_{whose}{DateTimeOffset.FromUnixTimeMilliseconds(season.StartTime):yyyy-MM-dd}";

    public static string GetEventTypeStrForStats(string type) => type switch
    {
        VICTORYCOIN => "CGW",
        PAWNKILL => "PWK",
        VICTORYCHEST => "VCO",
        MATCHESWON => "GWO",
        ODDROLLS or ONEROLLED => "ORS",
        EVENROLLS => "ERS",
        SIXROLLED => "SRS",
        FIVEROLLED => "FRS",
        FIRSTKILL => "FKL",
        _ => "",
    };
}
