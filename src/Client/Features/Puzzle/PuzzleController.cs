using Vantor;

namespace Duzu;

/// <summary>The names of an event's pictures, which came later than this version of the game.</summary>
public sealed class PuzzleAssetConfig : LocalizeFeatureAsset
{
    /// <summary>A text.</summary>
    public string titleTextToken = "";
    /// <summary>Texts, by the puzzle.</summary>
    public Dictionary<string, string> pageTokens = [];
}

public sealed class PuzzleAssets() : EventAssets<PuzzleAssetConfig>("puzzle", config => config.pageTokens.Keys)
{
    public string EventNameToken => Config?.titleTextToken ?? "PUZZLE_TITLE";
    public string NameTokenOf(PuzzlePage page) => Config?.pageTokens.GetValueOrDefault(page.id) ?? "";
}

/// <summary>What the player has seen of an event's puzzles on this device.</summary>
public sealed class PuzzleSeen
{
    /// <summary>Which event's.</summary>
    public string puzzle = "";
    public bool intro;
    /// <summary>Whole pictures that were looked at.</summary>
    public List<string> pages = [];
}

public static partial class DuzuCache
{
    public static PuzzleSeen? PuzzleSeen { get => puzzleSeen_.Value; set => puzzleSeen_.Value = value; }
    private static readonly CacheValue<PuzzleSeen?> puzzleSeen_ = Record<PuzzleSeen>(PerPlayer("tw:t:puzzle_seen"));
}

/// <summary>Pictures under pieces, which tokens from online games take away.</summary>
public sealed class PuzzleController : BaseEventController
{
    private const string FriendsPuzzle = "friend_puzzle_completed";

    private readonly LnHelper reminders_;
    /// <summary>Of which event the tokens have been seen.</summary>
    private (string Season, int Tokens) known_;

    public static PuzzleController Instance => VantorController.Instance.GetFeatureHandler<PuzzleController>(FEATURE_URI.PUZZLE)!;

    public PuzzleController() => reminders_ = new(this, "puzzle", (id, _) => BuildReminder(id));

    /// <summary>As views show it.</summary>
    public PuzzleInfo Event { get; private set; } = new();
    public PuzzleAssets Assets { get; } = new();
    /// <summary>Won since the player last looked at the pictures.</summary>
    public bool HasNewTokens { get; private set; }

    /// <summary>The next whole picture that hasn't paid yet.</summary>
    public PuzzlePage? NextReady => Array.Find(Event.pages, page => page is { IsCompleted: true, hasCollected: false });
    private bool IsAllReady => Event is { IsCompleted: true, hasCollected: false };
    public int ReadyCount => Event.pages.Count(page => page is { IsCompleted: true, hasCollected: false }) + (IsAllReady ? 1 : 0);
    public bool CanRevealAnyPiece => Event.Current?.HasRevealablePiece(Event.tokens) == true;

    internal static void Count(string counter, string phylum, string place, string detail = "") => TW.StatsController.CountV2(counter, 1, "puzzle", phylum, place, detail, $"puzzle_{Instance.GetLiveEventId()}");

    protected override string MultiplierEvent => EventMultiplierEvents.PUZZLE;
    public override bool CanProgressInThisGame(RuleType ruleType, GameType gameType) => IsFeatureActive && !Event.IsCompleted;

    protected override void RefreshView()
    {
        Event = new(Config, GetCurrentPlayerData(), part => GetSubFeatureResultsInfo(part) is { ClaimedRewardIndices: < 1, RewardsJson.Exists: true });
        if (known_.Season == GetIdWithSeason() && Event.tokens > known_.Tokens)
        {
            HasNewTokens = true;
            ActionController.Instance.RunActionOnCondition(ActionInitiateFlyIconToTarget.Create("puzzle", "Art/puzzle-token"), LobbyAction.IsLobbyFree);
        }
        known_ = (GetIdWithSeason(), Event.tokens);
        Assets.Resolve(Config.ClientMeta?.MainBundle, base.RefreshView);
        reminders_.OnRefreshView();
        base.RefreshView();
    }

    private EventLNPayload? BuildReminder(string id) => id switch
    {
        _ when Event.IsCompleted => null,
        EventReminder.End => new("PUZZLE_TITLE", "REMIND_LAST_DAY"),
        EventReminder.Open => CanRevealAnyPiece ? new("PUZZLE_TITLE", "PUZZLE_REMIND_TOKENS") : null,
        EventReminder.Left => new("PUZZLE_TITLE", "PUZZLE_REMIND_LEFT", new() { ["NUM"] = $"{Event.pages.Length - Event.CompletedPages}" }),
        _ => new("PUZZLE_TITLE", "PUZZLE_REMIND_PROGRESS"),
    };

    /// <summary>Tokens come while the game still goes on for others, or with its end.</summary>
    public override ActionResultForUI? UpdateDataAndReturnAnimationData(JSONNode data, bool isOver)
    {
        // Servers may name the feature once more.
        var told = (data.Has(GetFeatureName()) ? data[GetFeatureName()] : data)[GetLiveEventId()]["currency"][PuzzleTokens.Currency];
        var won = Records.Read<PuzzleTokens>(told);
        if (!told.Has("EP") || won.EP < Event.tokens) return null;
        Update(player => (player.Currency ??= [])[PuzzleTokens.Currency] = new() { Count = won.EP });
        return won.DP < 1 ? null : new() { Currency = won.DP, Art = "Art/puzzle-token", featureName = "puzzle", featureEventId = GetLiveEventId() };
    }

    /// <summary>Takes a piece off the picture in play.</summary>
    public async Task UnlockCard(PuzzlePage page, int piece)
    {
        Count("button", "piece_tap", "puzzle_board", $"{page.id}-{piece + 1}_{page.costs[piece]}_{Event.tokens}");
        var before = Event.CompletedPages;
        var answer = await Server.Call<VantorActionResponse>(FeatureApiRoutes.PuzzleManiaUnlockCard(GetLiveEventId()), new UnlockPuzzleCard { cardId = $"{page.id}-{piece + 1}" });
        if (answer is not { Success: true, Payload.Success: true })
        {
            Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
            return;
        }
        VantorController.Instance.ProcessRewardsMap(answer.Payload.Data, []);
        Count("button", "piece_unlock", "puzzle_board", $"{page.id}-{piece + 1}_{page.costs[piece]}_{Event.tokens}");
        if (Event.CompletedPages > before) SendServerClevertapEventToFriends(FriendsPuzzle, new() { ["count"] = $"{Event.CompletedPages}" });
    }

    /// <summary>Lets the player collect what is ready: picture by picture, and then what there is for all of them.</summary>
    public void OfferReward()
    {
        if (NextReady is { } page) Offer(page.id, page.reward, "reward_collect_puzzle", Assets.NameTokenOf(page), "PUZZLE_DONE", new() { ["NUM"] = $"{Event.CompletedPages}", ["ALL"] = $"{Event.pages.Length}" });
        else if (IsAllReady) Offer("", Event.reward, "reward_collect_grand", Assets.EventNameToken, "PUZZLE_ALL_DONE", []);
    }

    private void Offer(string page, JSONNode reward, string kind, string title, string text, Dictionary<string, string> words)
    {
        Count("popup", "show", kind, page);
        ActionShowUncollectedRewardPopup.Create(TokkaraPassReward.DeserializeBulk(reward), new() { titleToken = title, descriptionToken = text, descriptionArgs = words }, async button =>
        {
            if (await CollectReward(button, GetIdWithSeason(page), closes: true)) Count("button", kind, "", page);
        }).RunAction();
    }

    private PuzzleSeen Seen => DuzuCache.PuzzleSeen is { } seen && seen.puzzle == GetIdWithSeason() ? seen : new() { puzzle = GetIdWithSeason() };

    private void Keep(Action<PuzzleSeen> change)
    {
        var seen = Seen;
        change(seen);
        DuzuCache.PuzzleSeen = seen;
    }

    public bool HasSeenIntro => Seen.intro;
    public void SeeIntro() => Keep(seen => seen.intro = true);
    public bool IsNew(PuzzlePage page) => page.IsCompleted && !Seen.pages.Contains(page.id);
    public void MarkPuzzleSeen(PuzzlePage page) => Keep(seen => seen.pages.Add(page.id));

    public override void Open()
    {
        if (IsFeatureActive) ActionShowPopup.Create(POPUPS.PUZZLE_POPUP).RunAction();
        else Toast.Show("PUZZLE_IS_OVER");
    }

    internal void OnOpened()
    {
        HasNewTokens = false;
        reminders_.OnEventOpened();
    }

    /// <summary>A friend has finished a picture of the event that the player is in, too.</summary>
    public override void OnFriendsEvent(FriendEventNews news)
    {
        if (!IsFeatureActive || news.eventName != FriendsPuzzle || !int.TryParse(news.meta.GetValueOrDefault("count"), out var count) || Event.pages.ElementAtOrDefault(count - 1) is not { } page) return;
        SliderNotificationController.Instance.Show(new FriendNotificationInfo
        {
            Name = "friend_puzzle", Pid = news.pid, Token = "FRIEND_PUZZLE", Args = { ["PICTURE"] = LanguageManager.Instance.GetText(Assets.NameTokenOf(page)) }, Seconds = 6,
        });
    }
}
