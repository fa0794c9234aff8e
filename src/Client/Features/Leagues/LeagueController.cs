namespace Duzu;

public enum LeagueStage
{
    /// <summary>The player's level is too low.</summary>
    Locked,
    /// <summary>No game of this week has counted yet.</summary>
    Unplaced,
    Running,
    /// <summary>The places are final, and the next week hasn't begun.</summary>
    Cooldown,
}

/// <summary>The player's league and its group of this week, as the server has last told it.</summary>
public sealed class LeagueController : AbstractController<LeagueController>, IEventMultiplierHandler
{
    /// <summary>Seconds between two looks at the clock.</summary>
    private const float Beat = 5;
    /// <summary>Before a server that still tells the old week is asked again.</summary>
    private const double Pause = 30;
    private const long BeforeEnd = 4 * 3_600_000;

    private long toldAt_;
    private double askedAt_ = double.MinValue;
    private bool isOfferingResult_;
    /// <summary>How the player stood when the last game began.</summary>
    private (string Group, long Points, long Rank) beforeGame_ = ("", 0, 0);

    public UserGetLeagueObject Leagues { get; private set; } = new();
    public LeagueDef[] LeagueDefs { get; set; } = [];
    public event Action? Changed;

    public int MyLeague => Math.Max(1, Leagues.league);
    public LeagueDef? MyDef => GetLeagueDef(MyLeague);
    public LeagueDef? GetLeagueDef(int league) => LeagueDefs.ElementAtOrDefault(league - 1);
    public static bool IsMe(LeaguePlayerInfo player) => player.Pid == UserController.GetCurrentUser()?.Pid;
    public LeaguePlayerInfo? GetMyPlayerInfo() => Array.Find(Leagues.players, IsMe);

    public static string BadgeOf(LeagueDef? league) => $"Art/league-{league?.Name ?? "copper"}";
    public static string TokenOf(LeagueDef? league) => $"LEAGUES_{league?.Name}_TOKEN".ToUpperInvariant();

    public new LeagueStage Stage =>
        LeagueDefs.Length == 0 || (UserController.GetCurrentUser()?.Level ?? 0) < Leagues.levelToUnlock ? LeagueStage.Locked
        : SecondsLeft <= 0 ? LeagueStage.Cooldown : Leagues.id.Length == 0 ? LeagueStage.Unplaced : LeagueStage.Running;

    /// <summary>Until the week ends; below 0 when it has.</summary>
    public long SecondsLeft => Left(Leagues.expiry);
    public long SecondsToNext => Left(Leagues.nextIn);
    private long Left(long time) => (time - (Utils.MillisecondsNow() - toldAt_)) / 1000;

    protected override void Initialize()
    {
        Schedule(FollowTime, 1, Beat);
        GameController.Instance.GameStarted += OnGameStarted;
        BoosterController.Instance.Activated += OnBoosterActivated;
    }

    protected override void OnDestroyed()
    {
        if (GameController.NullableInstance is { } games) games.GameStarted -= OnGameStarted;
        BoosterController.Instance.Activated -= OnBoosterActivated;
        base.OnDestroyed();
    }

    private static void OnBoosterActivated(BoosterType type)
    {
        if (type == BoosterType.LeagueBooster) LeagueRankingAnimation.Create().RunAction();
    }

    internal void OnGameStarted(Game? game) => beforeGame_ = (Leagues.id, GetMyPlayerInfo()?.Points ?? 0, GetMyPlayerInfo()?.Rank ?? 0);

    /// <summary>What the last game has brought, and by how many places; none for the first game of a week, which finds a group.</summary>
    public (long Points, long Places) AddedByGame
    {
        get
        {
            if (GetMyPlayerInfo() is not { } me) return default;
            var isSame = beforeGame_.Group == Leagues.id;
            return (me.Points - (isSame ? beforeGame_.Points : 0), isSame && beforeGame_.Rank > 0 ? beforeGame_.Rank - me.Rank : 0);
        }
    }

    public void Take(UserGetLeagueObject leagues)
    {
        (Leagues, toldAt_) = (leagues, Utils.MillisecondsNow());
        EventsMultiplierController.Instance.RegisterHandlers(EventMultiplierEvents.RANKINGPOINTS, this);
        OfferResult();
        Remind();
        Log.Tell(Changed);
    }

    /// <summary>While the game is in the background: before the week ends, and when the prizes are there.</summary>
    private void Remind()
    {
        void At(string name, string text, long left)
        {
            if (left <= 0 || Leagues.id.Length == 0) _TWSDK.TWSDKController.Instance.DeleteLocalNotification(name);
            else _TWSDK.TWSDKController.Instance.SetLocalNotification(new(name, LanguageManager.Instance.GetText(TokenOf(MyDef)), LanguageManager.Instance.GetText(text))
            {
                DeltaTime = left, CustomData = new() { ["link"] = "tokkara://open?promo=/league" },
            });
        }

        At("league_ends", "LEAGUE_REMIND_END", Leagues.expiry - BeforeEnd);
        At("league_prizes", "LEAGUE_REMIND_PRIZES", Leagues.nextIn);
    }

    /// <summary>Once a visit, until it's collected.</summary>
    private void OfferResult()
    {
        if (isOfferingResult_ || Leagues.result == null) return;
        isOfferingResult_ = true;
        ActionController.Instance.RunActionOnCondition(ActionShowLeagueResultPopup.Create(), LobbyAction.IsLobbyFree);
    }

    /// <summary>With the next news of the player's league.</summary>
    internal void OfferAgain() => isOfferingResult_ = false;

    /// <summary>After a long absence there may be another one.</summary>
    internal void OnCollected(UserGetLeagueObject leagues)
    {
        OfferAgain();
        Take(leagues);
    }

    /// <summary>Somebody in the group has won points, and may have passed others.</summary>
    internal void OnPoints(LeagueUpdatePacket news)
    {
        if (news.LeagueId != Leagues.id || Array.Find(Leagues.players, player => player.Pid == news.Pid) is not { } player || player.Points >= news.Points) return;
        player.Points = news.Points;
        Leagues.players = LeaguePlayerInfo.Ranked(Leagues.players.OrderByDescending(one => one.Points));
        Log.Tell(Changed);
    }

    /// <summary>Receipts tell how the league stands.</summary>
    public void Refresh()
    {
        askedAt_ = Clock.RealTime;
        UserController.Instance.FetchPlayerReceipt(false);
    }

    /// <summary>The next week begins.</summary>
    private void FollowTime()
    {
        if (Clock.RealTime - askedAt_ > Pause && LeagueDefs.Length > 0 && Leagues.nextIn > 0 && SecondsToNext <= 0 && !NetworkController.Instance.IsUserOffline()) Refresh();
    }

    public bool CheckEventIsActive(int ruleType, int gameType) => gameType != (int)GameType.TYPE_PRIVATE && Stage is LeagueStage.Unplaced or LeagueStage.Running;

    public bool CheckForDoubleUp(out float boosterMultiplier)
    {
        var isRunning = BoosterController.Instance.IsBoosterEffectActive(BoosterType.LeagueBooster);
        boosterMultiplier = isRunning ? BoosterController.Instance.GetRewardValue(BoosterType.LeagueBooster) : 1;
        return isRunning;
    }
}

public static partial class RouterMessages
{
    public static readonly bool LeaguePoints = Hear<LeagueUpdatePacket>(news => LeagueController.Instance.OnPoints(news));
}

public static partial class LoginSteps
{
    public static readonly bool LeagueDefs = Told<List<LeagueDef>>("leagueDefs", defs => LeagueController.Instance.LeagueDefs = [.. defs], order: -1);
    public static readonly bool Leagues = Told<UserGetLeagueObject>("leagues", leagues => LeagueController.Instance.Take(leagues));
}

public static partial class LobbyEntries
{
    private static LeagueController League => LeagueController.Instance;

    public static readonly LobbyEntry Leagues = new()
    {
        Name = "league", Place = LobbyPlace.Event, Priority = 8, Picture = "Art/league-copper", Face = () => LeagueController.BadgeOf(League.MyDef), Token = "LEAGUES_TITLE",
        IsThere = () => League.Stage != LeagueStage.Locked, SecondsLeft = () => Math.Max(0, League.SecondsLeft), Open = () => PopupController.Instance.ShowPopup(LeaderboardController.Instance.GetLeaguesPopup(LeaderboardType.RANKING)),
    };

    /// <summary>Newcomers find them among all events, with the level that opens them.</summary>
    public static readonly LobbyEntry LockedLeagues = new()
    {
        Name = "league_locked", Place = LobbyPlace.Hub, Picture = "Art/league-copper", Token = "LEAGUES_TITLE", IsThere = () => League.LeagueDefs.Length > 0 && League.Stage == LeagueStage.Locked,
        Note = () => LanguageManager.Instance.GetText("UNLOCK_TEXT_TOKEN", LeagueLevel), Open = () => LeagueInfoPopup.Show(1),
    };

    internal static Dictionary<string, string> LeagueLevel => new() { ["NUM"] = $"{League.Leagues.levelToUnlock}" };
}
