using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Vantor;

namespace Duzu;

/// <summary>What a puzzle event's own bundle says: the names of the event and of its pictures.</summary>
public sealed class PuzzleAssetConfig : LocalizeFeatureAsset
{
    /// <summary>The token of the event's name.</summary>
    public string titleTextToken = "";
    /// <summary>Tokens of the pictures' names, by the puzzle.</summary>
    public Dictionary<string, string> pageTokens = [];
}

public sealed class PuzzleAssets() : EventAssets<PuzzleAssetConfig>(config => config.pageTokens.Keys)
{
    public const string PuzzleThemeSound = "PuzzleThemeSound", PuzzlePieceRevealSound = "PuzzlePieceReveal", PuzzleSwapToNextSound = "PuzzleSwapToNext",
        PuzzleCompletedSound = "PuzzleCompleted", PuzzleEventCompletedSound = "PuzzleEventCompleted";

    public string EventNameToken => Config?.titleTextToken ?? VantorEventTokens.EventToken(FEATURE_URI.PUZZLE);
    public string NameTokenOf(string pageId) => Config?.pageTokens.GetValueOrDefault(pageId) ?? "";
    /// <summary>How the pictures are cut; null until they are there.</summary>
    public PuzzleAsset? PuzzleSets => GetRecord<PuzzleAsset>();
}

/// <summary>Pictures under pieces, which tokens from online games take away.</summary>
public sealed partial class PuzzleController : ParentChildEventController<PuzzlePage>
{
    private const string PuzzleCurrencyName = PuzzleTokens.PuzzleCurrencyName, PagesCollectionKey = "pages";

    private readonly PuzzleLnHelper _lnHelper;
    /// <summary>The number of tokens that the player has seen, and of which event.</summary>
    private (string Season, int Tokens) known_;
    private int flying_;
    private Routine? flight_;
    /// <summary>Whether tokens were won since the player last looked at the pictures.</summary>
    private bool _hasNewPuzzleTokens;

    public static PuzzleController Instance => VantorController.Instance.GetFeatureHandler<PuzzleController>(FEATURE_URI.PUZZLE)!;

    public PuzzleCacheHelper PuzzleCacheHelper { get; }
    public PuzzleViewManager ViewManager { get; }
    public PuzzleAssets Assets { get; } = new();

    public PuzzleController()
    {
        PuzzleCacheHelper = new(() => GetIdWithSeason());
        ViewManager = new(PuzzleCacheHelper);
        _lnHelper = new(this);
        ViewManager.ConfigurePromoPopup(new()
        {
            PopupKey = POPUPS.PUZZLE_PROMO_POPUP, EventName = FEATURE_URI.PUZZLE,
            CanShow = () => IsFeatureActiveAndEligibleForUIRendering() && Assets.AssetBundleLoaded,
            GetRewardJson = id => id.Length == 0 ? Config.GetFinalRewardJSON() : ChildFeatures[id].Reward, GetChildFeatureRewardIds = () => ChildFeatures.Keys,
            GetSprite = Assets.GetSprite,
            ThemNameToken = () => Assets.EventNameToken, StartButtonToken = "LETS_GO_TOKEN",
            OnStartButtonClick = () =>
            {
                CountIntro();
                ShowPuzzlePopup("promo");
            },
            OnCloseButtonClick = CountIntro, OnShow = () => CountSeason("popup", "show", "promo_puzzle_mania"),
        });
    }

    protected override PuzzlePage CreateChildFeature(string childFeatureId, EventConfig childConfig) => new(childFeatureId, childConfig);

    // How the player stands

    public int GetUserToken() => GetCurrentPlayerData().GetCurrencyCount(PuzzleCurrencyName);
    public int GetFreeCurrency() => Config.FeatureMeta?.CustomMeta?.FreeCurrency?.GetValueOrDefault(PuzzleCurrencyName) ?? 0;
    public int GetCompletedPuzzle() => ChildFeatures.Values.Count(IsCompleted);
    public int GetTotalPendingPuzzleCount() => GetTotalChildFeature() - GetCompletedPuzzle();
    private PlayerSpecificData.Page? PlayerPageOf(PuzzlePage page) => GetCurrentPlayerData().GetPage(page.Id);
    private bool IsCompleted(PuzzlePage page) => page.IsCompleted(PlayerPageOf(page));
    public bool CanRevealAnyPiece() =>
        TryBuildRuntimeContext(out var context) && context.CurrentPage.HasRevealablePiece(PlayerPageOf(context.CurrentPage), GetUserToken());

    /// <param name="pageId">The picture's id; empty for the reward for all pictures together.</param>
    public bool IsRewardAvailable(string pageId = "") => GetSubFeatureResultsInfo(pageId) is { ClaimedRewardIndices: < 1, RewardsJson.Exists: true };
    /// <summary>The rewards that can still be won in the event.</summary>
    public IEnumerable<JSONNode> GetLiveEventsRewardJson() =>
        GetTotalPendingPuzzleCount() == 0
            ? []
            : ChildFeatures.Values.Where(page => !IsCompleted(page)).Select(page => page.Reward).Prepend(Config.GetFinalRewardJSON());

    public int PendingPageRewardCount => GetPendingPageRewards().Count();
    public bool HasPendingPageRewards() => PendingPageRewardCount > 0;
    public bool HasPendingFinalReward() => GetTotalPendingPuzzleCount() == 0 && IsRewardAvailable();
    public int PendingRewardCount => PendingPageRewardCount + (HasPendingFinalReward() ? 1 : 0);
    public bool HasPendingRewards() => PendingRewardCount > 0;

    /// <summary>Whether the event's card has a red dot.</summary>
    public bool CanShowRedDot => CanRevealAnyPiece() || _hasNewPuzzleTokens || HasPendingRewards();
    public bool IsFeatureActiveAndEligibleForUIRendering() => IsFeatureActive && (IsFeatureElgibile || isFeatureCompleted);

    /// <summary>The event at one moment.</summary>
    /// <param name="CurrentPage">The last one when all are whole.</param>
    /// <param name="HasPuzzleProgress">Whether any piece is gone.</param>
    public sealed record RuntimeContext(PuzzlePage CurrentPage, IReadOnlyList<PuzzleModel> Puzzles, bool HasPuzzleProgress)
    {
        /// <summary>Whether to run the tutorial: the player has free tokens, and hasn't lifted any piece yet.</summary>
        public bool ShouldRunFtue(int freeToken, int currentUserToken) =>
            freeToken > 0 && !HasPuzzleProgress && CurrentPage.GetLastPiece()?.CostAmount < currentUserToken;
    }

    private List<string> GetOrderedPageIds() =>
        [.. PuzzleUnlockStrategy.Deserialize(Config.FeatureMeta?.CustomMeta?.UnlockStrategy ?? JSONNode.None).GetOrderedIds(PagesCollectionKey)
            .Where(ChildFeatures.ContainsKey)];

    /// <summary>Describes the event as it is now; false when there is no picture to play.</summary>
    private bool TryBuildRuntimeContext([NotNullWhen(true)] out RuntimeContext? context)
    {
        context = null;
        var pages = GetOrderedPageIds().ConvertAll(id => ChildFeatures[id]);
        if (pages.Count == 0) return false;
        var active = ExtractActiveEmbedefFeatureFromPlayer(GetCurrentPlayerData());
        var current = pages.Find(page => page.Id == active && !IsCompleted(page)) ?? pages.Find(page => !IsCompleted(page));
        var puzzles = pages.ConvertAll(page => new PuzzleModel(page.Id, page.AssetId,
            IsCompleted(page) ? PuzzleState.Completed : page == current ? PuzzleState.InProgress : PuzzleState.Locked));
        current ??= pages[^1];
        context = new(current, puzzles, pages.Exists(page => page.RevealedPieceCount(PlayerPageOf(page)) > 0));
        return true;
    }

    public PuzzlePopupViewModel BuildPuzzlePopupViewData()
    {
        if (!TryBuildRuntimeContext(out var context)) return new();
        return new()
        {
            puzzles = context.Puzzles, currentPuzzle = CreatePuzzleGridParams(context.CurrentPage),
            currentPuzzleRewards = context.CurrentPage.Reward, finalRewards = Config.GetFinalRewardJSON(), freeToken = GetFreeCurrency(),
            currentUserToken = GetUserToken(),
            ftueStatus = context.ShouldRunFtue(GetFreeCurrency(), GetUserToken()) ? PuzzleCacheHelper.GetFtueStatus() : FtueStatus.Completed,
            ftuePieceId = context.CurrentPage.GetLastPiece()?.Id ?? "",
        };
    }

    private PuzzleView.PuzzleGridParams CreatePuzzleGridParams(PuzzlePage page) =>
        new(page.Id, page.Rows, page.Columns, page.AssetId, page.CreatePieceStates(PlayerPageOf(page)));

    // What games bring

    /// <summary>The picture of a token: an event can have its own.</summary>
    private string TokenArt => Assets.ArtOf("Puzzle_Token") ?? "Art/puzzle-token";
    public override SkiaSharp.SKImage? GetSprite(string name) => Assets.GetSprite(name);

    protected override string MultiplierEvent => EventMultiplierEvents.PUZZLE;
    public override bool CanProgressInThisGame(RuleType ruleType, GameType gameType) =>
        IsFeatureActive && IsFeatureElgibile && GetTotalPendingPuzzleCount() > 0;

    /// <summary>Counts the tokens that a game has brought. The server tells of them while other players still play, or when the game ends.</summary>
    public override ActionResultForUI? UpdateDataAndReturnAnimationData(JSONNode data, bool isOver)
    {
        var won = ApplyPuzzleTokenProgress(data);
        return won < 1 ? null : new() { Currency = won, Art = TokenArt, featureName = "puzzle", featureEventId = GetLiveEventId() };
    }

    /// <summary>How many tokens there were after the last win.</summary>
    private int told_;

    private int ApplyPuzzleTokenProgress(JSONNode actionResult)
    {
        // Servers may name the feature once more.
        var told = (actionResult.Has(GetFeatureName()) ? actionResult[GetFeatureName()] : actionResult)[GetLiveEventId()]["currency"][PuzzleCurrencyName];
        var won = Records.Read<PuzzleTokens>(told);
        // The same may be told while a game goes on and again at its end.
        if (!told.Has("EP") || won.EP < GetUserToken() || won.EP == GetUserToken() && won.EP == told_) return 0;
        told_ = won.EP;
        Update(player => (player.Currency ??= [])[PuzzleCurrencyName] = new() { Count = won.EP });
        return won.DP;
    }

    protected override void RefreshView()
    {
        PuzzleCacheHelper.TakeOver();
        if (known_.Season == GetIdWithSeason() && GetUserToken() > known_.Tokens) FlyToLobby(GetUserToken() - known_.Tokens);
        known_ = (GetIdWithSeason(), GetUserToken());
        Assets.Resolve(Config.ClientMeta?.MainBundle, base.RefreshView);
        _lnHelper.OnRefreshView();
        base.RefreshView();
    }

    /// <summary>Lets what was won since the player last saw the lobby fly there at once.</summary>
    private void FlyToLobby(int tokens)
    {
        _hasNewPuzzleTokens = true;
        flying_ += tokens;
        if (flight_ is not { IsDone: false }) flight_ = StartRoutine(Fly());
    }

    private IEnumerator Fly()
    {
        yield return Wait.Until(SceneController.Instance.IsInLobby);
        CountEvent("events", "token_fly_to_hub", $"{flying_}");
        ActionInitiateFlyIconToTarget.Create(new("puzzle", TokenArt, flying_)).RunAction();
        flying_ = 0;
    }

    /// <summary>The token of the text on how tokens are won, which each event says itself.</summary>
    internal static string InfoToken => Instance.Config.ClientMeta?.infoToken ?? "PUZZLE_RULE_TOKENS";

    // Its popup

    public override void Open() => ShowPuzzlePopup("event_hub");

    public void ShowPuzzlePopup(string source)
    {
        if (!IsFeatureActiveAndEligibleForUIRendering() || !TryBuildRuntimeContext(out var context))
        {
            Toast.Show("PUZZLE_IS_OVER");
            return;
        }
        _hasNewPuzzleTokens = false;
        CountSeason("popup", "show", $"puzzle_board_{source}",
            $"{context.CurrentPage.RevealedPieceCount(PlayerPageOf(context.CurrentPage))}_{context.CurrentPage.TotalPieceCount}_"
            + $"{GetUserToken()}_{context.CurrentPage.Id}_{GetCompletedPuzzle()}");
        PuzzleViewManager.ShowPuzzlePopup();
        _lnHelper.OnEventOpened();
    }

    internal static void Count(string counter, string phylum, string classs = "", string family = "", int count = 1) =>
        TW.StatsController.CountV2(counter, count, "puzzle", phylum, classs, family, $"puzzle_{Instance.GetLiveEventId()}");
    /// <summary>Counts, for statistics, that the player looks at what there is to win.</summary>
    public static void OnRewardClick(string rewardType) => Count("button", rewardType, "puzzle_board");

    public void OnLobbyCardClick()
    {
        CountSeason("button", "open", "event_hub_card", $"{GetTotalChildFeature()}_{GetCompletedPuzzle()}");
        Open();
    }

    private static void CountEvent(string counter, string phylum, string classs) => Count(counter, phylum, classs);
    private void CountSeason(string counter, string phylum, string classs, string family = "") =>
        TW.StatsController.CountV2(counter, 1, "puzzle", phylum, classs, family, $"season_{GetLiveEventId()}");
    private void CountIntro() => TW.StatsController.CountV2("button", 1, "puzzle_intro_popup", "close", "", "", $"puzzle_{GetLiveEventId()}");

    /// <summary>Tells that a friend has finished a picture of the event that the player is in, too.</summary>
    public override void OnFriendsEvent(FriendEventNews news)
    {
        if (!IsFeatureActive || news.eventName != FriendsPuzzle || !int.TryParse(news.meta.GetValueOrDefault("count"), out var count)
            || GetOrderedPageIds().ElementAtOrDefault(count - 1) is not { } page)
            return;
        SliderNotificationController.Instance.Enqueue(new FriendNotificationInfo
        {
            popupName = "friend_puzzle", pid = news.pid, Token = "FRIEND_PUZZLE",
            Args = { ["PICTURE"] = LanguageManager.Instance.GetText(Assets.NameTokenOf(page)) }, Seconds = 6,
        });
    }
}
