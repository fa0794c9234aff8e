namespace Duzu;

/// <summary>
/// The dice machine at online tables: the player wins with the same dice as the machine shows. The server rolls; the controller asks for rolls, and tells of
/// them.
/// </summary>
public sealed class InGameDiceJackPotController : AbstractController<InGameDiceJackPotController>, IGameFeatureDataHandler
{
    private const float AckTimeoutSeconds = 5;

    private int waitingFor_;
    /// <summary>The number of the last roll that was shown: the same one may be answered twice.</summary>
    private int seen_ = -1;

    public InGameDiceJackPotClientData? InGameDiceJackPotData { get; private set; }
    public string FeatureKey => InGameDiceJackPotClientData.FeatureKey;

    /// <summary>Told when the dice have fallen.</summary>
    public News<DiceJackpotClientResponse> PlayGameResponseAction { get; } = new();
    /// <summary>Told when there is no answer: nobody knows how the dice have fallen.</summary>
    public News errorAction { get; } = new();
    /// <summary>Whether a roll is still to be seen: the result waits for it.</summary>
    public bool HasBlockedGameScene { get; set; }

    private static GameController Games => GameController.Instance;

    protected override void Initialize() => Games.HoldResultWhile(() => HasBlockedGameScene);

    public string GetRoomJoinFeaturePayloadData(Type sourcePayloadType)
    {
        if (sourcePayloadType == typeof(RoomJoinPacket)) InGameDiceJackPotData = null;
        return "";
    }

    public void HandleServerFeatureData(JSONNode featureData, Type sourcePacketType)
    {
        if (!featureData.Exists) return;
        if (sourcePacketType.IsAssignableTo(typeof(GameStatePacket)))
            (InGameDiceJackPotData, seen_) = (Records.Read<InGameDiceJackPotClientData>(featureData), -1);
        else if (sourcePacketType == typeof(InGameFeatureAckPacket)) HandleInGameFeatureAck(featureData);
    }

    /// <summary>Whether the machine shows: power-ups that are free for a while have its place.</summary>
    public bool IsIngameDiceJackpotEligibleToShow() =>
        InGameDiceJackPotData is { clientConfig: not null } && checkGameAndRuleTypeEligibility() && !PowerPlayController.Instance.IsFeatureFreePowerUpActive();

    private bool checkGameAndRuleTypeEligibility() => Games.Game is { IsOfflineGame: false } && !Games.IsComputerMode()
        && InGameDiceJackPotData!.eligibleGames.Exists(games => games.ruleType == Games.RuleType && games.allowedGameTypes.Contains(Games.Game!.GameType));

    public void SendPlayRequest()
    {
        var data = InGameDiceJackPotData!;
        Games.SendPacket(new InGameFeaturePacket(FeatureKey, Games.Game!.InstanceId, Records.Write(new PlayDiceJackpot
        {
            rollCount = data.rollCount, expectedRoll = data.expectedRoll,
        })), -1);
        var asked = ++waitingFor_;
        Schedule(() => { if (waitingFor_ == asked) Tell(null); }, AckTimeoutSeconds);
    }

    private void Tell(DiceJackpotClientResponse? rolled)
    {
        waitingFor_++;
        if (rolled != null) PlayGameResponseAction.Tell(rolled);
        else errorAction.Tell();
    }

    private void HandleInGameFeatureAck(JSONNode featureData)
    {
        var isError = !featureData.Has("error") || featureData["error"].Kind != JSONKind.Null;
        var answer = Records.Read<PlayDiceJackpotPayload>(featureData["data"]).clientResponse;
        // Without faces there is nothing to see.
        var isSeen = !isError && answer != null && answer.playedDiceRoll.Split('_') is { Length: 3 } faces && faces.All(face => face is [>= '1' and <= '6']);
        if (isSeen && answer!.rollCount > seen_)
        {
            seen_ = answer.rollCount;
            UpdateUserCurrency(answer);
            // Told before the next roll is known: views compare the dice with those that were asked for until now.
            Tell(answer);
        }
        if (answer != null) SetNextDiceRollAndConfig(answer);
        if (!isSeen) Tell(null);
    }

    /// <summary>Counts the price and the prize of a roll. For an earlier roll, told after the player came back, the balances contain both already.</summary>
    private void UpdateUserCurrency(DiceJackpotClientResponse answer)
    {
        TW.StatsController.CountV2("debug", 1, "InGameDiceJackpot", "Client", "UpdateUserCurrency");
        if (answer.rollCount <= InGameDiceJackPotData?.rollCount) return;
        var (won, cost) = (answer.userWon ? answer.rewards?.cash ?? 0 : 0, InGameDiceJackPotData?.clientConfig?.cost ?? 0);
        if (Games.Game?.GetMyPlayer() is { } me) me.Cash += won - cost;
        UserController.Instance.Purse.Pay(0, cost);
        UserController.Instance.Purse.Gain(new(0, won, 0));
    }

    /// <summary>Stores the price of the next roll and the dice that win it, unless the answer is an old one.</summary>
    private void SetNextDiceRollAndConfig(DiceJackpotClientResponse answer)
    {
        if (InGameDiceJackPotData is { } data && answer.rollCount >= data.rollCount)
            (data.rollCount, data.expectedRoll, data.clientConfig) = (answer.rollCount, answer.nextRollValues, answer.config);
    }
}

[ViewPart("Table", "Board/DiceMachine")]
public sealed class DiceMachineFeature : Feature
{
    public override void OnSettled(UserGetResponse answer) => GameController.Instance.FeatureData.Register(InGameDiceJackPotController.Instance);
}

public static partial class DuzuCache
{
    /// <summary>When the dice machine last introduced itself, in seconds since 1970.</summary>
    public static long GetLastShownInGameDiceJackpotTooltip() => lastShownInGameDiceJackpotTooltip_.Value;
    public static void SetLastShownInGameDiceJackpotTooltip(long value) => lastShownInGameDiceJackpotTooltip_.Value = value;
    private static readonly CacheValue<long> lastShownInGameDiceJackpotTooltip_ = Long(PerPlayer("tw:t:lastInGameDiceJackpotToolTipShown_"));
}
