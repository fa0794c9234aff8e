using SkiaSharp;
using Vantor;

namespace Duzu;

/// <summary>What a login tells of the lucky charm; without a new configuration the last one is taken.</summary>
public sealed class LuckyCharmLoginData
{
    public LuckyCharmConfigData? Config { get; private set; }

    public static LuckyCharmLoginData From(JSONNode node)
    {
        var data = new LuckyCharmLoginData();
        data.Deserialize(node);
        return data;
    }

    private void Deserialize(JSONNode node) =>
        ConfigurationController.Instance.TakeConfiguration("LuckyCharmConfiguration", node["config"], node["version"].Text, DuzuCache.LuckyCharmConfigVersion,
            config => Config = LuckyCharmConfigData.From(config));
}

/// <param name="isFtueUser">Whether the player has never used a charm.</param>
/// <param name="bundleInfo">The feature's pictures.</param>
public sealed record LuckyCharmConfigData(bool isFtueUser, AssetBundleDetails? bundleInfo)
{
    public static LuckyCharmConfigData From(JSONNode node) => new(node["isFtueUser"].Bool,
        node["bundleInfo"] is { IsObject: true } bundle ? new() { name = bundle["bundle"].Text, version = bundle["version"].Int, type = "luckycharm" } : null);
}

/// <summary>Charms that work in online games. The server has them, and says when one is used.</summary>
public sealed class LuckyCharmController : AbstractController<LuckyCharmController>, IGameFeatureDataHandler
{
    private const float AckTimeoutSeconds = 5;

    private LuckyCharmConfigData? _configData;
    private LuckyCharmState? state_;
    private int asked_;
    private bool _pendingGratification, _startEffectsPending, _ftueTooltipShown, isGameStart_;

    /// <summary>Whether the player has seen what charms are, and closed it.</summary>
    public bool PromoShownForSession { get; set; }
    /// <summary>Whether a charm was used, and the player hasn't seen yet that it's gone.</summary>
    public bool HasPendingDeductAnim { get; private set; }

    /// <summary>Whether a charm makes this whole game luckier, though it may have been the last.</summary>
    public bool IsWorking { get; private set; }

    public bool InGameDataReceived => state_ != null;
    /// <summary>What new charms cost now; 0 when there is no need.</summary>
    public int Price => state_?.price ?? 0;
    public int LastPurchasePrice => state_?.lastPurchasePrice ?? 0;
    /// <summary>How many charms the player has; -1 until the table has told of them.</summary>
    public int LuckCounter => state_?.luckCounter ?? -1;
    /// <summary>The number of charms to show: a used one is shown until the player has seen it go.</summary>
    public int ShownCounter => LuckCounter + (HasPendingDeductAnim ? 1 : 0);
    public LuckyCharmConsumptionType ConsumptionType => state_?.Kind ?? LuckyCharmConsumptionType.OncePerGame;
    /// <summary>The token of the text that says what a charm does.</summary>
    internal string WhatItDoes => ConsumptionType == LuckyCharmConsumptionType.OncePerGame
        ? "LUCKY_CHARM_IN_GAME_POPUP_DIS_TOKEN"
        : "LUCKY_CHARM_IN_GAME_POPUP_DIS_V2_TOKEN";
    /// <summary>How often the picture pulses when no charm is left; -1 for ever.</summary>
    public int MaxDeactivatedBreatheEffect => ConsumptionType == LuckyCharmConsumptionType.OncePerGame ? -1 : state_!.maxDeactivatedBreatheEffect;

    /// <summary>Whether new charms were asked for, and the server hasn't answered yet.</summary>
    public bool IsRefilling { get; private set; }
    public News<bool> OnPurchaseResponse { get; } = new();
    /// <summary>Told when the player has seen that a charm works, with whether the game had just begun.</summary>
    public News<bool> OnGratificationPopupClosed { get; } = new();
    /// <summary>Told when new charms are offered in the middle of a game.</summary>
    public News OnNudgeAvailable { get; } = new();

    public string FeatureKey => LuckyCharmState.FeatureKey;
    private static GameController Games => GameController.Instance;

    public AssetBundleDetails? GetAssetBundleDetails() => _configData?.bundleInfo;

    /// <summary>Shows a picture of the feature's bundle in the targets; without a bundle they stay as they are.</summary>
    internal void RequestSprite(string sprite, Component owner, params IEnumerable<Picture> targets)
    {
        if (GetAssetBundleDetails() is { } bundle)
            AssetBundleRequestController.Instance.RequestAsset<SKImage>(bundle, sprite, owner,
                image => { foreach (var target in targets) target.Image = image; });
    }

    /// <summary>Whether the feature's pictures are there; without a bundle they came with the game.</summary>
    public bool IsLuckyCharmBundleDownloaded() =>
        _configData != null && (GetAssetBundleDetails() is not { } bundle || AssetBundleRequestController.Instance.IsBundleDownloaded(bundle));
    private bool IsFtueUser => _configData is { isFtueUser: true };
    public bool CanShowPromoPopup() => !PromoShownForSession && IsFtueUser && IsLuckyCharmBundleDownloaded();

    public void OnUserLogin(LuckyCharmLoginData? data)
    {
        if (data == null) return;
        (_configData, _ftueTooltipShown) = (data.Config, false);
        if (GetAssetBundleDetails() is { } bundle) AssetBundleRequestController.Instance.DownloadBundle(bundle, () => { }, DownloadPriority.OWNED);
        // Of a newcomer's first charms servers may tell only in a fresh receipt. It's there before anybody can have chosen a game.
        if (!IsFtueUser || UserController.GetCurrentUser() is not { } user) return;
        user.Receipt = "";
        UserController.Instance.FetchPlayerReceipt(false);
    }

    public string GetRoomJoinFeaturePayloadData(Type sourcePayloadType)
    {
        state_ = null;
        return IsLuckyCharmBundleDownloaded() ? """{"bd":true}""" : """{"bd":false}""";
    }

    public void HandleServerFeatureData(JSONNode featureData, Type sourcePacketType)
    {
        if (!featureData.Exists) return;
        if (sourcePacketType == typeof(InGameFeatureAckPacket)) HandlePurchaseAck(featureData);
        else if (sourcePacketType.IsAssignableTo(typeof(GameStatePacket)))
        {
            state_ = Records.Read<LuckyCharmState>(featureData);
            IsWorking = ConsumptionType == LuckyCharmConsumptionType.OncePerGame
                && (state_.isActivated ?? (IsWorking && sourcePacketType == typeof(ReinitializeAckPacket)));
            if (sourcePacketType == typeof(RoomJoinAckPacket)) (_pendingGratification, HasPendingDeductAnim, _startEffectsPending) = (false, false, false);
            else if (sourcePacketType == typeof(BootCollectPacket)) Activate(state_);
        }
        else if (state_ != null) HandleInGameFeatureData(state_, Records.Read<LuckyCharmNews>(featureData));
    }

    private void Activate(LuckyCharmState state)
    {
        var isOnce = state.Kind == LuckyCharmConsumptionType.OncePerGame;
        _startEffectsPending = isGameStart_ = true;
        _pendingGratification = isOnce ? state.isActivated == true : state.luckCounter > 0;
        HasPendingDeductAnim = isOnce && state.isActivated == true;
        TW.StatsController.CountV2("gameplay", state.luckCounter, isOnce ? "lucky_charm" : "lucky_charm_v2",
            _pendingGratification ? "activated" : "not_activated", $"{state.Kind}", "", Games.Game?.InstanceId ?? "");
    }

    private void HandleInGameFeatureData(LuckyCharmState state, LuckyCharmNews news)
    {
        _pendingGratification |= news.canShowGratification;
        if (state.Kind != LuckyCharmConsumptionType.OncePerEvent) return;
        HasPendingDeductAnim = news.canShowGratification;
        if (news.canShowGratification) (state.luckCounter, state.price) = (news.luckCounter, news.price);
        if (news.canShowNudge) OnNudgeAvailable.Tell();
    }

    private static bool Consume(ref bool flag)
    {
        var was = flag;
        flag = false;
        return was;
    }

    /// <summary>Whether a charm has begun to work. It's true only once, as the caller shows it.</summary>
    public bool ConsumePendingGratification() => Consume(ref _pendingGratification);
    public bool ConsumeStartEffectsPending() => Consume(ref _startEffectsPending);

    /// <param name="from">The charm beside the board, from which the animation starts, and where it ends.</param>
    /// <param name="over">The place over which the charm is shown.</param>
    public void ShowGratificationPopup(Frame from, Frame over)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.LUCKY_CHARM_IN_GAME_GRATIFICATION_POPUP) is not { } popup) return;
        popup.GetComponent<LuckyCharmInGameGratificationPopup>()!.Init(Consume(ref isGameStart_), ConsumptionType, from, over);
        PopupController.Instance.ShowPopup(popup);
    }

    internal void OnGratificationPopupClose(bool isGameStarted) => OnGratificationPopupClosed.Tell(isGameStarted);

    public bool ConsumePendingDeductAnim()
    {
        var was = HasPendingDeductAnim;
        HasPendingDeductAnim = false;
        return was;
    }

    /// <summary>Whether to say what a charm does: once in a login, to whoever has never had one.</summary>
    public bool CanShowFtueTooltip()
    {
        if (!IsFtueUser || _ftueTooltipShown) return false;
        return _ftueTooltipShown = true;
    }

    public bool CanAffordRefill() => Games.Game?.GetMyPlayer() is { } me && me.Cash >= Price;
    public void ShowInsufficientFundsForRefill() => ActionShowInsufficientFundsPopup.Create("cash", Price, false, "Lucky Charm").RunAction();

    public void PurchaseLuckyCharm()
    {
        Games.SendPacket(new InGameFeaturePacket(FeatureKey, Games.Game!.InstanceId, Records.Write(new LuckyCharmPurchaseRequest())), -1);
        var asked = ++asked_;
        IsRefilling = true;
        Schedule(() => { if (asked == asked_) Answer(false); }, AckTimeoutSeconds);
    }

    private void Answer(bool success)
    {
        IsRefilling = false;
        OnPurchaseResponse.Tell(success);
    }

    /// <summary>Handles the answer to a purchase of charms, also one that comes late.</summary>
    private void HandlePurchaseAck(JSONNode featureData)
    {
        asked_++;
        var refill = Records.Read<LuckyCharmRefill>(featureData["data"]);
        if (refill.luckCounter is { } charms && state_ != null)
        {
            (state_.luckCounter, state_.price, state_.lastPurchasePrice) = (charms, refill.price, refill.cash);
            _pendingGratification |= refill.isActivated;
            isGameStart_ |= refill.isActivated;
            HasPendingDeductAnim = refill.isActivated;
            if (Games.Game?.GetMyPlayer() is { } me) me.Cash -= refill.cash;
            UserController.Instance.Purse.Pay(0, refill.cash);
            ActionUpdateInGameHud.Create().RunAction();
        }
        else TWLogger.LogException(new InvalidOperationException("LuckyCharm: purchase failed: " + featureData["error"].Text));
        Answer(refill.luckCounter != null);
    }
}

[ViewPart("Table", "Board/LuckyCharm")]
public sealed class LuckyCharmFeature : Feature
{
    public override void AddExtendedParams(Dictionary<string, string> form) => form["luckyCharm_version"] = DuzuCache.LuckyCharmConfigVersion.Value;
    public override void OnExtendedLogin(UserGetExtendedResponse answer) =>
        LuckyCharmController.Instance.OnUserLogin(answer.dataNode["luckyCharm"].As(LuckyCharmLoginData.From));
    public override void OnSettled(UserGetResponse answer) => GameController.Instance.FeatureData.Register(LuckyCharmController.Instance);
}
