namespace Duzu;

/// <summary>
/// The streak of good moves in an online game: tokens fill a milestone, a full one pays, and turns without a token cost some.
/// The server counts and pays; this keeps what it says, and lets the table show it.
/// </summary>
public sealed class InGameStreakController : AbstractController<InGameStreakController>, IGameFeatureDataHandler
{
    /// <summary>Milliseconds for which the result waits at the most.</summary>
    private const long LongestDelay = 10_000;

    private int unseen_;
    private long delaysUntil_;

    public string FeatureKey => InGameStreakStateData.FeatureKey;
    /// <summary>What fills the streak at this table; null where there are no streaks.</summary>
    public InGameStreakConfigModel? CurrentConfig { get; private set; }
    public InGameStreakStateData CurrentState { get; private set; } = new();
    public InGameStreakCardUI? CurrentInGameStreakCardUI { get; set; }

    /// <summary>Whether the result waits: the last move has brought something that hasn't been seen.</summary>
    public bool IsBlockingGameEnd => unseen_ > 0 && Utils.SteadyNow() < delaysUntil_;

    /// <summary>Lets the streak read its messages at the table, and delay a game's result. Called at every login.</summary>
    public void TakePart()
    {
        GameController.Instance.FeatureData.Register(this);
        GameController.Instance.HoldResultWhile(() => IsBlockingGameEnd);
    }

    protected override void OnEnabled()
    {
        Follow(GamePlayUiEventSystem.Instance[GamePlayUiEvent.GameStart], ShowAnew);
        Follow(GamePlayUiEventSystem.Instance[GamePlayUiEvent.GameEndResultScreen], RemoveCard);
        Follow(GamePlayUiEventSystem.Instance[GamePlayUiEvent.GameReset], End);
    }

    public string GetRoomJoinFeaturePayloadData(Type sourcePayloadType) => Records.ToNode(DuzuCache.StreakVersions).ToString();

    public void HandleServerFeatureData(JSONNode featureData, Type sourcePacketType)
    {
        if (IsRoomJoinSourcePacketType(sourcePacketType))
        {
            // Whoever comes, comes back or has lost track is told all of it.
            GameController.Instance.HideBoardOwnerName = featureData["hbo"].Bool;
            if (featureData["supported"] is { Exists: true, Bool: false }) CurrentConfig = null;
            HandleRoomJoin(featureData["cv"].Text, featureData["cfg"]);
            CurrentState = InGameStreakStateData.Deserialize(featureData);
            return;
        }
        foreach (var node in featureData.IsArray ? featureData : Enumerable.Repeat(featureData, 1))
        {
            CurrentState = InGameStreakStateData.Deserialize(node);
            if (CurrentState.rewards is { } rewards) Pay(rewards);
            // A game begins with an empty streak, which the table shows when it stands.
            if (sourcePacketType == typeof(BootCollectPacket)) continue;
            unseen_++;
            if (sourcePacketType == typeof(GameEndPacket)) delaysUntil_ = Utils.SteadyNow() + LongestDelay;
            ActionController.Instance.RunActionInNextFrame(ActionUpdateInGameStreakUI.Create(CurrentState));
        }
    }

    private static bool IsRoomJoinSourcePacketType(Type packet) => packet.IsAssignableTo(typeof(RoomJoinAckPacket)) || packet == typeof(ReinitializeAckPacket);

    /// <summary>Pays a reward, which is the player's at once; the table shows it when it has landed.</summary>
    private static void Pay(JSONNode rewards)
    {
        if (GameController.Instance.Game?.GetMyPlayer() is not { } me) return;
        me.Coins += rewards["coins"].Long;
        me.Cash += rewards["cash"].Long;
    }

    private void HandleRoomJoin(string version, JSONNode rules)
    {
        // The game goes on by the rules that are known.
        if (version.Length == 0) return;
        CurrentConfig = null;
        DuzuCache.KeepStreakRules(version, rules.Exists ? rules.ToString() : null);
        var known = new InGameStreakConfigModel(JSONNode.ParseOrNone(DuzuCache.StreakRules(version)));
        if (known.milestones.Count > 0) CurrentConfig = known;
    }

    /// <summary>What the streak's rules show; null at tables without streaks.</summary>
    public InGameStreakInfoPopupData? GetInfoPopupData() => CurrentConfig is { } config ? InGameStreakInfoPopupData.Of(config) : null;

    /// <summary>The milestone that is being filled; null when all of them are complete.</summary>
    public InGameStreakMilestoneConfig? GetMilestoneConfig(InGameStreakStateData state) =>
        CurrentConfig?.milestones.ElementAtOrDefault(state.currentMilestoneIndex);

    /// <summary>Notes that one of the changes has been shown, or can't be.</summary>
    public void OnSeen() => unseen_ = Math.Max(0, unseen_ - 1);

    private void ShowAnew()
    {
        RemoveCard();
        if (CurrentConfig != null) ActionUpdateInGameStreakUI.Create(CurrentState).RunAction();
    }

    private void RemoveCard()
    {
        unseen_ = 0;
        if (CurrentInGameStreakCardUI is { } card && card.Exists()) card.Object.Destroy();
        CurrentInGameStreakCardUI = null;
    }

    private void End()
    {
        RemoveCard();
        CurrentConfig = null;
        GameController.Instance.HideBoardOwnerName = false;
    }
}

[ViewPart("TableTitle", "Board/Streak")]
public sealed class StreaksFeature : Feature
{
    public override void OnLogin(UserGetResponse answer) => InGameStreakController.Instance.TakePart();
}
