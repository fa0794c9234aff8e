namespace Duzu;

/// <summary>Free coins for newcomers and for whoever can't pay any table. The server says who may have them, once.</summary>
public sealed class BustRecoveryController : AbstractController<BustRecoveryController>
{
    private bool isBust_, isNewcomer_;
    private readonly PopupShowSession popupShowSession = new();
    private NewPlayerRewardGrantConfig config_ = new();

    /// <summary>Where it's claimed; null when there is none.</summary>
    private string? Path => isBust_ ? "/user/bustRecovery/claimFreeCoins" : isNewcomer_ && Offer != null ? "/user/newPlayerFreeCoin/claimFreeCoins" : null;
    private newPlayerEarlyRewardGrantData? Offer => config_.freeCoinsConfigList.Find(offer => Utils.IsUserPassingClientConditions(offer.clientConditions ?? JSONNode.None));

    public bool IsThere => Path != null;
    /// <summary>0 where the server decides it.</summary>
    public long Amount => isBust_ ? 0 : Offer?.free_coin_amount ?? 0;
    /// <summary>It may come by itself: always for who is in need, else so often.</summary>
    public bool MayShow => isBust_ || (IsThere && popupShowSession.CanPopupBeShown(Offer!.life_time_frequency, Offer.session_frequency, DuzuCache.EarlyPayerFreeCoinsGrantKey));

    public void Take(FreeCoinsLogin told)
    {
        if (told.bustRecoveryDTO is { } bust) isBust_ = bust.eligibleForFreeCoinGrant;
        if ((told.newPlayerEarlyRewardGrantConfig?.isFreeCoinGrantAvailable ?? told.earlyPlayerFreeCoinGrant) is { } isThere) isNewcomer_ = isThere;
        if (told.newPlayerEarlyRewardGrantConfig?.config is { } config) config_ = config;
    }

    public void CountShown()
    {
        if (!isBust_) DuzuCache.EarlyPayerFreeCoinsGrantKey = popupShowSession.UpdateToCache(DuzuCache.EarlyPayerFreeCoinsGrantKey);
    }

    public async Task ClaimFreeCoins(Button button, Frame from)
    {
        if (Path is not { } path || await Claim.Take<NewPlayerFreeCoinGrantResponse>(button, path, from: from) is not { } answer) return;
        isNewcomer_ = !isBust_ && answer.stillEligibleForFreeGrant;
        isBust_ = answer.bustRecoveryDTO?.eligibleForFreeCoinGrant == true;
    }
}

public sealed class FreeCoinsFeature : Feature
{
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => BustRecoveryController.Instance.Take(answer.Part<FreeCoinsLogin>());
    public override void OnReceipt(ReceiptGetResponse receipt) => BustRecoveryController.Instance.Take(receipt.Part<FreeCoinsLogin>());

    public override IEnumerable<object> Rows =>
    [
        new LobbyEntry
        {
            Name = "free_coins", Place = LobbyPlace.RewardHub, Priority = 2, Picture = "Art/coins-small", Token = "FREE_COINS_TITLE", IsThere = () => BustRecoveryController.Instance.IsThere, Badge = () => 1,
            Open = () => ActionShowPopup.Create(POPUPS.FREE_COIN_GRANT_POPUP).RunAction(),
        },
    ];
}

/// <summary>A present, so that the next game can begin.</summary>
public sealed class FreeCoinGrantPopup : PopupBase, IPopupEnable
{
    [Bound] private Label Amount = null!;
    [Bound] private Frame Heap = null!;

    public void OnPopupEnable()
    {
        BustRecoveryController.Instance.CountShown();
        Amount.Text = BustRecoveryController.Instance.Amount is > 0 and var coins ? Utils.GetLocaleNumber(coins) : "";
    }

    private void OnCollectButtonClicked(Button button) => Log.Watch(BustRecoveryController.Instance.ClaimFreeCoins(button, Heap));
}

/// <summary>Nobody has to look for help.</summary>
public sealed class FreeCoinsAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.FREE_COIN_GRANT_POPUP;
    public int GetPriority() => 390;
    public bool ComesFirst => true;
    public bool CanShow() => BustRecoveryController.Instance.MayShow;
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);
    public void OnShowComplete(bool shown) { }
}

public static partial class POPUPS
{
    public static readonly int FREE_COIN_GRANT_POPUP = Add("Popups/Lobby/FreeCoinGrantPopup", "NewPlayerFreeCoinGrant");
}

public static partial class DuzuCache
{
    /// <summary>Free coins have shown themselves so often.</summary>
    public static int EarlyPayerFreeCoinsGrantKey { get => earlyPayerFreeCoinsGrantKey_.Value; set => earlyPayerFreeCoinsGrantKey_.Value = value; }
    private static readonly CacheValue<int> earlyPayerFreeCoinsGrantKey_ = Number(PerPlayer("tw:t:free_coins_popup"));
}
