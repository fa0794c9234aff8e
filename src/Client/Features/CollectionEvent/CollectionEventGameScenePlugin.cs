namespace Duzu;

/// <summary>Follows the tokens in a game: where they lie, who takes one, and what the game has brought in the end. The server decides all of it.</summary>
public sealed class CollectionEventGameScenePlugin : AbstractController<CollectionEventGameScenePlugin>
{
    /// <summary>The number of tokens from which on players are told how many are left.</summary>
    private const int Few = 5;
    /// <summary>Seconds by which the result comes later when there is something to say of the tokens.</summary>
    private const float ResultDelay = 3;

    private readonly CollectionEventGameUi _collectionEventGameUi = new();
    private readonly HashSet<int> collectibles = [];
    private Dictionary<string, int> userProgresses = [];
    private int maxLeftToCollect;
    private PointsModifierPerkMeta? perkMetaActive;
    private GlobalLeaderboardRankChangeHandler? _rankChangeHandler;
    /// <summary>Whether the game has tokens.</summary>
    private bool enabled;
    /// <summary>The time until which the result waits.</summary>
    private double mostShownUntil_;

    /// <summary>What the last game has brought; null for nothing.</summary>
    public CollectionEventResultsMeta? Result { get; private set; }

    /// <summary>Whether a game has ended while the line was away: only the server knows what its end has added.</summary>
    public bool IsEndMissed { get; set; }

    /// <summary>The cells where tokens lie.</summary>
    public IReadOnlyCollection<int> Items => collectibles;

    private static CollectionEventController Event => CollectionEventController.Instance;

    protected override void Initialize() => GameController.Instance.HoldResultWhile(() => Clock.Time < mostShownUntil_);

    protected override void OnEnabled()
    {
        Follow(GamePlayUiEventSystem.Instance[GamePlayUiEvent.GameStart], OnGameStart);
        Follow(GamePlayUiEventSystem.Instance[GamePlayUiEvent.GameReset], Reset);
    }

    private void Forget()
    {
        collectibles.Clear();
        (userProgresses, maxLeftToCollect, perkMetaActive, enabled, Result) = ([], 0, null, false, null);
    }

    /// <summary>
    /// Stores the whole state of the tokens. The server sends it to everybody when a game begins, and to a player who joins, comes back or has lost
    /// track.
    /// </summary>
    public void ProcessCollectionInitPacket(CollectionInitPacketData? told)
    {
        Forget();
        if (told != null)
        {
            enabled = true;
            collectibles.UnionWith(told.items);
            (userProgresses, maxLeftToCollect) = (new(told.allUserProgress), told.leftToCollect);
            if (told.pointModifierType.Length > 0) perkMetaActive = new() { operation = told.pointModifierType, qty = told.pointModifierQty };
            Event.IncrementProgression(told.userProgress);
            _rankChangeHandler = new(GlobalLeaderboardController.Instance.GetRunningLeaderboardPlayerData(LeaderboardType.COLLECTIONEVENT));
        }
        RefreshBoardItemUI(null);
    }

    /// <summary>
    /// Removes the tokens where the player's own pawns have stopped, without waiting for the server to count them. While the computer plays for the player,
    /// it takes none.
    /// </summary>
    public void OnPawnProgress(IEnumerable<PawnProgressInfo> moves)
    {
        if (enabled && GameController.Instance.Game?.GetMyPlayer() is { AutoPlay: false } && moves.Count(move => collectibles.Remove(move.FinalPos)) > 0)
            RefreshBoardItemUI(null);
    }

    public void processChaalEndPacket(PostChaalEndPacket packet)
    {
        if (!enabled || packet.collectionEvent is not { } told) return;
        if (packet.RoomId != GameController.Instance.Game?.RoomId)
        {
            TW.StatsController.CountV2("debug", 1, "chaalEnd", "notInRoom", "", GameController.Instance.Game?.RoomId ?? "");
            return;
        }
        collectibles.ExceptWith(told.Cells.removed);
        collectibles.UnionWith(told.Cells.added);
        maxLeftToCollect = told.maxLeftToBeCollected;
        if (told.collectingPid.Length > 0) userProgresses[told.collectingPid] = told.collected;
        RefreshBoardItemUI(told);
        if (told.Points > 0) CountOwn(told.Points);
    }

    /// <summary>Counts the tokens in the player's result, but for those that the bet has added, which <c>IncrementUpdate</c> counts.</summary>
    public void OnPlayerWinMeta(WinMeta? told)
    {
        if (told?.Collection is not { } tokens || Result != null) return;
        Result = new(tokens, perkMetaActive, told.EventsMultiplierPacket?.GetValueOrDefault("CE"));
        Event.IncrementProgression(tokens.mostCollectedBonus + tokens.gameWonBonus);
    }

    /// <summary>Tells the player, once the whole game is over, that they have taken the most tokens.</summary>
    public void ShowMostCollected()
    {
        if (Result is not { mostCollectedBonus: > 0 and var bonus } || ActionController.Instance.componentHolder_ is not { } table
            || GameController.Instance.Game?.GetMyPlayer() is not { } me)
            return;
        mostShownUntil_ = Clock.Time + ResultDelay;
        _collectionEventGameUi.ShowMostCollected(table, me, bonus);
    }

    /// <summary>Changes the board after the move that has changed the tokens was seen.</summary>
    private void RefreshBoardItemUI(CollectionChaalEndPacket? news)
    {
        var (cells, progresses, left) = (collectibles.ToArray(), new Dictionary<string, int>(userProgresses), maxLeftToCollect);
        ActionController.Instance.RunActionInNextFrame(ActionGeneric.Create(() => Show(cells, progresses, left, news)));
    }

    /// <summary>Counts more tokens for the player: that may complete a step, or bring a better place.</summary>
    private void CountOwn(int points)
    {
        var before = Event.Progress;
        Event.IncrementProgression(points);
        TW.StatsController.CountV2("events", 1, "collectionEvent", "milestone_progress_game_scene",
            $"{Event.Progress.remainingProgressForCurrentMs}_{Event.Progress.completedTier}");
        if (Event.Progress.completedTier > before.completedTier) SliderNotificationController.Instance.Enqueue(new BaseProgressionInfo
        {
            // At a table there is no room for the two texts side by side.
            title_token = LanguageManager.Instance.GetText(Event.TextOf("TITLE")) + "\n"
                + LanguageManager.Instance.GetText("MILESTONE_OUT_OF", ("NUM", $"{before.completedTier + 2}"), ("TOTAL", $"{before.maxTiers}")),
            featureSprite = Event.TokenArt,
            from = before.progressInCurrentMS, to = before.Target, max = before.Target,
        });
        UpdateLeaderboardPoints(points);
    }

    private void UpdateLeaderboardPoints(int points)
    {
        if (_rankChangeHandler?.UpdateMyPoints(points) is not var (old, now) || now >= old) return;
        var (me, nearest) = (_rankChangeHandler.myPlayer!, _rankChangeHandler.GetPlayersNearestToMyRank());
        ActionController.Instance.RunActionInNextFrame(ActionGeneric.Create(() => _collectionEventGameUi.ShowRankChange(
            ActionController.Instance.componentHolder_!, nearest, me)));
    }

    /// <summary>Shows the new game's tokens in the next frame, when this feature has read them from the message that begins the game.</summary>
    private void OnGameStart() => ActionController.Instance.RunActionInNextFrame(ActionGeneric.Create(RefreshGameUi));

    private void RefreshGameUi()
    {
        _collectionEventGameUi.Clear();
        Show([.. collectibles], userProgresses, maxLeftToCollect, null);
        if (collectibles.Count == 0) return;
        if (perkMetaActive != null)
            _collectionEventGameUi.ShowCollectionMultiplierActivated(ActionController.Instance.componentHolder_!,
                Utils.GetRewardStringForPointsModifier(perkMetaActive));
        if (DuzuCache.HasSeenCollectionTokens) return;
        DuzuCache.HasSeenCollectionTokens = true;
        ActionController.Instance.componentHolder_?.InGameHudComponent.Mention(Event.TextOf("HINT"));
    }

    private void Show(int[] cells, Dictionary<string, int> progresses, int left, CollectionChaalEndPacket? news)
    {
        if (ActionController.Instance.componentHolder_ is not { } table || GameController.Instance.Game is not { IsOfflineGame: false } game) return;
        if (news is { collectingPid.Length: > 0 } && game.GetPlayerById(news.collectingPid) is { } player)
            _collectionEventGameUi.OnTokenCollected(table, player, table.boardComponent.collectionItemUI.getBoardCellPosition(news.collectedCell),
                news.collected);
        if (news?.Cells.added.Length > 0) SoundManager.Instance.PlaySound(SOUNDS.COLLECTION_SPAWN, SOUNDPOOL.GAME);
        table.boardComponent.collectionItemUI.setFinalState(cells.ToDictionary(cell => $"{cell}", cell => new CollectionItemData(cell)));
        _collectionEventGameUi.RefreshAllUserProgress(table, game, progresses);
        if (news is { collectingPid.Length: > 0 } && left is > 0 and <= Few) _collectionEventGameUi.ShowCollectionTokenLeft(table, left);
    }

    private new void Reset()
    {
        Forget();
        _collectionEventGameUi.Clear();
    }
}

/// <summary>The tokens that a game has brought, with what has multiplied them, and with bonuses.</summary>
public sealed class CollectionEventResultsMeta(CollectionGameResultPacketData tokens, PointsModifierPerkMeta? modifier, EventsMultiplierMeta? bet)
{
    public int mostCollectedBonus => tokens.mostCollectedBonus;
    /// <summary>The tokens that a modifier has added. Those that the bet has added are shown beside other events'.</summary>
    public int multiplierGameWonBonus => modifier == null ? 0 : tokens.gameWonBonus;
    public string multiplierString => modifier == null ? "" : Utils.GetRewardStringForPointsModifier(modifier);
    public int Total => tokens.actualProgress + tokens.gameWonBonus + tokens.mostCollectedBonus + (int)(bet?.mpVal ?? 0);
}

public static partial class DuzuCache
{
    /// <summary>Whether the player has been told what the tokens on the board are.</summary>
    public static bool HasSeenCollectionTokens { get => hasSeenCollectionTokens_.Value; set => hasSeenCollectionTokens_.Value = value; }
    private static readonly CacheValue<bool> hasSeenCollectionTokens_ = Flag(PerPlayer("tw:t:collectionTokens"));
}
