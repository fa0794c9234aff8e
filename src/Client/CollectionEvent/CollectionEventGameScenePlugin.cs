namespace Duzu;

/// <summary>The tokens in a game: where they lie, who takes one, and what the game has brought in the end. The server decides all of it.</summary>
public sealed class CollectionEventGameScenePlugin : AbstractController<CollectionEventGameScenePlugin>, IGameFeatureDataHandler
{
    /// <summary>From here on players are told how many are left.</summary>
    private const int Few = 5;

    private readonly CollectionEventGameUi gameUi_ = new();
    private CollectionAtTable atTable_ = new();

    /// <summary>Of the last game; null when it has brought none.</summary>
    public CollectionGameResult? Result { get; private set; }

    /// <summary>The cells where tokens lie.</summary>
    public int[] Items => atTable_.items;

    public string FeatureKey => CollectionAtTable.Key;
    public string GetRoomJoinFeaturePayloadData(Type sourcePayloadType) => "";

    private static CollectionEventController Event => CollectionEventController.Instance;

    /// <summary>Before the first game, and again with every login.</summary>
    public void TakePart() => GameController.Instance.FeatureData.Register(this);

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

    public void HandleServerFeatureData(JSONNode featureData, Type sourcePacketType)
    {
        // Whoever comes, comes back or has lost track is told all of it; so is everybody when a game begins.
        var isWhole = featureData.IsObject || sourcePacketType == typeof(BootCollectPacket);
        if (isWhole) Result = null;
        foreach (var told in featureData.IsObject ? [featureData] : featureData.ToArray())
        {
            var now = atTable_ = Records.Read<CollectionAtTable>(told);
            if (now.result is { } result)
            {
                Result = result;
                Event.SetProgress(result.points);
            }
            if (isWhole) continue;
            ActionController.Instance.RunActionInNextFrame(ActionGeneric.Create(() => Show(now)));
            if (now.collected is { } token && token.pid == GameController.Instance.Game?.GetMyPlayer()?.Pid) CountOwn();
        }
    }

    /// <summary>One more for the player: it may complete a step, or bring a better place.</summary>
    private void CountOwn()
    {
        var before = Event.State;
        var (old, now) = Event.SetProgress(Event.Model.points + 1);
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
        Show(atTable_);
        if (atTable_.items.Length > 0 && Event.Modifier > 1) gameUi_.ShowCollectionMultiplierActivated(ActionController.Instance.componentHolder_!);
        if (atTable_.items.Length == 0 || DuzuCache.HasSeenCollectionTokens) return;
        DuzuCache.HasSeenCollectionTokens = true;
        ActionController.Instance.componentHolder_?.InGameHudComponent.Mention(Event.TextOf("HINT"));
    }

    /// <summary>When the move that changed it has been seen.</summary>
    private void Show(CollectionAtTable now)
    {
        if (ActionController.Instance.componentHolder_ is not { } table || GameController.Instance.Game is not { IsOfflineGame: false } game) return;
        if (now.collected is { } token && game.GetPlayerById(token.pid) is { } player)
            gameUi_.OnTokenCollected(table, player, table.CollectionItems.getBoardCellPosition(token.cell), now.allUserProgress[token.pid]);
        table.CollectionItems.setFinalState(now.items.ToDictionary(cell => $"{cell}", cell => new CollectionItemData(cell)));
        gameUi_.RefreshAllUserProgress(table, game, now);
        if (now.collected != null && now.leftToCollect is > 0 and <= Few) gameUi_.ShowCollectionTokenLeft(table, now.leftToCollect);
    }

    private new void Reset()
    {
        (atTable_, Result) = (new(), null);
        gameUi_.Clear();
    }
}

public static partial class DuzuCache
{
    /// <summary>The player knows what lies on the board.</summary>
    public static bool HasSeenCollectionTokens { get => hasSeenCollectionTokens_.Value; set => hasSeenCollectionTokens_.Value = value; }
    private static readonly CacheValue<bool> hasSeenCollectionTokens_ = Flag(PerPlayer("tw:t:collectionTokens"));
}
