namespace Duzu;

/// <summary>The tokens in a game: where they lie, who takes one, and what the game has brought in the end. The server decides all of it.</summary>
public sealed class CollectionEventGameScenePlugin : AbstractController<CollectionEventGameScenePlugin>
{
    /// <summary>From here on players are told how many are left.</summary>
    private const int Few = 5;

    private readonly CollectionEventGameUi gameUi_ = new();
    private CollectionInitPacketData atTable_ = new();

    /// <summary>Of the last game; null when it has brought none.</summary>
    public CollectionResult? Result { get; private set; }

    /// <summary>The cells where tokens lie.</summary>
    public int[] Items => atTable_.items;

    private static CollectionEventController Event => CollectionEventController.Instance;

    protected override void OnEnabled()
    {
        GamePlayUiEventSystem.Instance.Subscribe(GamePlayUiEvent.GameStart, ShowAnew);
        GamePlayUiEventSystem.Instance.Subscribe(GamePlayUiEvent.GameReset, Reset);
    }

    protected override void OnDisabled()
    {
        GamePlayUiEventSystem.Instance.Unsubscribe(GamePlayUiEvent.GameStart, ShowAnew);
        GamePlayUiEventSystem.Instance.Unsubscribe(GamePlayUiEvent.GameReset, Reset);
    }

    /// <summary>Whoever comes, comes back or has lost track is told all of it; so is everybody when a game begins.</summary>
    public void ProcessCollectionInitPacket(CollectionInitPacketData? told)
    {
        (atTable_, Result) = (told ?? new(), null);
        if (atTable_.userProgress > 0) Event.SetProgress(Event.Model.points + atTable_.userProgress);
        Queue(null);
    }

    public void ProcessChaalEndPacket(PostChaalEndPacket packet)
    {
        if (packet.collectionEvent is not { } told || packet.RoomId != GameController.Instance.Game?.RoomId) return;
        atTable_ = new()
        {
            items = [.. atTable_.items.Except(told.Cells.removed).Union(told.Cells.added)], leftToCollect = told.maxLeftToBeCollected, allUserProgress = new(atTable_.allUserProgress),
            pointModifierType = atTable_.pointModifierType, pointModifierQty = atTable_.pointModifierQty,
        };
        if (told.collectingPid.Length > 0) atTable_.allUserProgress[told.collectingPid] = told.collected;
        Queue(told);
        if (told.Points > 0) CountOwn(told.Points);
    }

    /// <summary>The player's game is over.</summary>
    public void OnPlayerWinMeta(WinMeta? told)
    {
        if (told?.Collection is not { } tokens || Result != null) return;
        Result = new(tokens, told.EventPoints?.GetValueOrDefault("CE"));
        Event.SetProgress(Event.Model.points + Result.Total - tokens.actualProgress);
    }

    /// <summary>It's seen after the move that has changed it.</summary>
    private void Queue(CollectionChaalEndPacket? news)
    {
        var now = atTable_;
        ActionController.Instance.RunActionInNextFrame(ActionGeneric.Create(() => Show(now, news)));
    }

    /// <summary>More for the player: that may complete a step, or bring a better place.</summary>
    private void CountOwn(int points)
    {
        var before = Event.State;
        var (old, now) = Event.SetProgress(Event.Model.points + points);
        if (Event.State.completedTier > before.completedTier) SliderNotificationController.Instance.Show(new BaseProgressionInfo
        {
            title_token = LanguageManager.Instance.GetText(Event.TextOf("TITLE")), featureSprite = Event.TokenArt, milestonText = $"{before.completedTier + 2} / {before.maxTiers}",
            from = before.progressInCurrentMS, to = before.Target, max = before.Target,
        });
        if (now >= old || Event.Me is not { } me) return;
        var players = Event.Model.leaderboard.players;
        ActionController.Instance.RunActionInNextFrame(ActionGeneric.Create(() => gameUi_.ShowRankChange(ActionController.Instance.componentHolder_!, players, me)));
    }

    private void ShowAnew()
    {
        gameUi_.Clear();
        Show(atTable_, null);
        if (atTable_.items.Length > 0 && atTable_.pointModifierQty > 1) gameUi_.ShowCollectionMultiplierActivated(ActionController.Instance.componentHolder_!, atTable_.pointModifierQty);
        if (atTable_.items.Length == 0 || DuzuCache.HasSeenCollectionTokens) return;
        DuzuCache.HasSeenCollectionTokens = true;
        ActionController.Instance.componentHolder_?.InGameHudComponent.Mention(Event.TextOf("HINT"));
    }

    private void Show(CollectionInitPacketData now, CollectionChaalEndPacket? news)
    {
        if (ActionController.Instance.componentHolder_ is not { } table || GameController.Instance.Game is not { IsOfflineGame: false } game) return;
        if (news is { collectingPid.Length: > 0 } && game.GetPlayerById(news.collectingPid) is { } player)
            gameUi_.OnTokenCollected(table, player, table.CollectionItems.getBoardCellPosition(news.collectedCell), news.collected);
        if (news?.Cells.added.Length > 0) SoundManager.Instance.PlaySound(SOUNDS.COLLECTION_SPAWN, SOUNDPOOL.GAME);
        table.CollectionItems.setFinalState(now.items.ToDictionary(cell => $"{cell}", cell => new CollectionItemData(cell)));
        gameUi_.RefreshAllUserProgress(table, game, now);
        if (news is { collectingPid.Length: > 0 } && now.leftToCollect is > 0 and <= Few) gameUi_.ShowCollectionTokenLeft(table, now.leftToCollect);
    }

    private new void Reset()
    {
        (atTable_, Result) = (new(), null);
        gameUi_.Clear();
    }
}

/// <summary>What the tokens of a game have become: times how much by what, and what came on top.</summary>
public sealed class CollectionResult(CollectionGameResultPacketData tokens, EventPoints? bet)
{
    public int Taken => tokens.actualProgress;
    public int MostCollectedBonus => tokens.mostCollectedBonus;
    public int Multiplied => tokens.actualProgress + tokens.gameWonBonus;
    /// <summary>Without the bet's, which is seen beside that of other events.</summary>
    public float Multiplier => (float)Multiplied / Math.Max(1, tokens.actualProgress);
    public int Total { get; } = tokens.actualProgress + tokens.gameWonBonus + tokens.mostCollectedBonus + (int)(bet?.Added ?? 0);
}

public static partial class DuzuCache
{
    /// <summary>The player knows what lies on the board.</summary>
    public static bool HasSeenCollectionTokens { get => hasSeenCollectionTokens_.Value; set => hasSeenCollectionTokens_.Value = value; }
    private static readonly CacheValue<bool> hasSeenCollectionTokens_ = Flag(PerPlayer("tw:t:collectionTokens"));
}
