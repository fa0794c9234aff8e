/*
 * Holds what the server says of the player's voice chat, sells packs for money and single tables
 * for cash, and asks for the microphone. SetVoiceChatInfo is the one way in for new data, from
 * login, Refresh and BuyGame; it notes the time, makes the packs known to payments and tells the
 * listeners. The login step also lets the application and the game ask OnGameAVManager whether
 * there is talking, and VoiceFeature hands that manager the packets of the table.
 */
namespace Duzu;

/// <summary>What the player has of voice chat and can buy of it, and whether the game may use the microphone.</summary>
public sealed class AVController : AbstractController<AVController>
{
    /// <summary>
    /// When the record arrived; SecondsLeft counts down from here, since timeLeft in the record
    /// doesn't change.
    /// </summary>
    private long takenAt_;

    public VoiceChatInfo VoiceChatInfo { get; private set; } = new();
    public event Action? Changed;

    public bool IsEligibleForVoiceChat() => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.VOICE_CHAT) > 1;

    protected override void Initialize() => PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;

    protected override void OnDestroyed()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
        base.OnDestroyed();
    }

    private void OnPurchase(string pack, bool isBought)
    {
        // Purchases of other goods come through the same event, so only a pack from the present
        // list makes the server be asked again.
        if (isBought && VoiceChatInfo.packs.Exists(known => known.pkgId == pack)) Log.Watch(Refresh());
    }

    public void SetVoiceChatInfo(VoiceChatInfo info)
    {
        (VoiceChatInfo, takenAt_) = (info, Utils.MillisecondsNow());
        PaymentController.Instance.AddNewProduct(new()
        {
            packs = [.. info.packs.Select(pack => new TW.ConfigItem { pkg_id = pack.pkgId, price = [pack.price], image = "Art/mic", description_text = NameOf(pack) })],
        });
        Log.Tell(Changed);
        StoreController.Instance.Tell();
    }

    public async Task Refresh()
    {
        if (await Server.Call<VoiceChatInfo>("/voice/info") is { Success: true } answer) SetVoiceChatInfo(answer.Payload!);
    }

    public static string NameOf(VoicePack pack) => LanguageManager.Instance.GetText("VOICE_PACK", new Dictionary<string, string> { ["NUM"] = $"{pack.days}" });

    public static string Days(int number) => LanguageManager.Instance.GetText("SUBSCRIPTION_DAYS", new Dictionary<string, string> { ["NUM"] = $"{number}" });

    /// <summary>
    /// Counted in milliseconds and cut to whole seconds: 90500 with 30000 gone leaves 60. Below a
    /// second it's already 0, and CanOpenTable then depends on free use or a game in stock.
    /// </summary>
    public long SecondsLeft => Math.Max(0, VoiceChatInfo.timeLeft - (Utils.MillisecondsNow() - takenAt_)) / 1000;
    /// <summary>The player can open a table where friends talk.</summary>
    public bool CanOpenTable => VoiceChatInfo.isFree || SecondsLeft > 0 || VoiceChatInfo.games > 0;

    /// <summary>Buys one table with cash.</summary>
    public async Task BuyGame(Button button)
    {
        // Sends the price the player was shown. Without an answer to take over, the record is
        // fetched anew, so that price and stock are the server's again.
        if (await Claim.Take<VoiceChatInfo>(button, "/voice/buy", new BuyVoiceGame { cash = VoiceChatInfo.cash }, closes: false) is { } info) SetVoiceChatInfo(info);
        else await Refresh();
    }

    /// <summary>Asks once whether others may hear the player. Who didn't want it is asked again when they reach for the microphone.</summary>
    public static void CheckOrAskRequiredPermissions(Action onGranted)
    {
        // Calls back at once when the microphone is already allowed. Otherwise the popup gets the
        // action before it's shown, and calling it is left to the popup.
        if (DuzuCache.MicrophoneAllowed) onGranted();
        else if (PopupController.Instance.CreateAndGetPopup(POPUPS.VC_PERMISSION_POPUP) is { } popup)
        {
            popup.GetComponent<VCPermissionPopUp>()!.Granted = onGranted;
            PopupController.Instance.ShowPopup(popup);
        }
    }
}

public sealed class VoiceFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new AtTable<RoomJoinAckPacket>(table => OnGameAVManager.Instance.TakeTable(table)), new AtTable<BootCollectPacket>(table => OnGameAVManager.Instance.TakeTable(table)),
        new AtTable<SelfMuteUpdateAckPacket>(news => OnGameAVManager.Instance.OnMuteUpdate(news)),
    ];
}

public static partial class LoginSteps
{
    public static readonly bool VoiceChat = Login.Add(answer =>
    {
        if (!answer.OfflineUser) AVController.Instance.SetVoiceChatInfo(Records.Read<VoiceChatInfo>(answer.user.Node["voiceChatInfo"]));
        // Asks through NullableInstance, so without a manager the answer is simply that nobody
        // talks.
        ApplicationController.Instance.Talks = () => OnGameAVManager.NullableInstance?.IsTalking == true;
        GameController.Instance.WantsVoices = () => OnGameAVManager.Instance is { IsWanted: true } or { IsTalking: true };
    });
}

public static partial class StoreSections
{
    /// <summary>
    /// Hidden from players who talk for free. The usual number of days is left empty unless it's
    /// above 0, and the price is the platform store's own where it's known.
    /// </summary>
    public static readonly StoreSection Voice = new()
    {
        Name = "voice", Tab = StoreTab.Cash, Order = 2, Token = "VOICE_CHAT", IsThere = () => AVController.Instance.IsEligibleForVoiceChat() && !AVController.Instance.VoiceChatInfo.isFree, SecondsLeft = () => AVController.Instance.SecondsLeft,
        Goods = () => AVController.Instance.VoiceChatInfo.packs.Select(pack => new StoreGoods
        {
            Name = AVController.Days(pack.days), Usual = pack.usualDays > 0 ? $"{pack.usualDays}" : "", Picture = "Art/voice-room",
            Price = BundleController.PriceOf(pack.pkgId, pack.price), Buy = _ => PaymentController.Instance.Purchase(pack.pkgId, "voicePackStoreCard"),
        }),
    };
}
