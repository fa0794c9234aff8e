namespace Duzu;

/// <summary>
/// Effects that a player holds in stock and switches on for some time. The server owns them; what is asked here about a kind that
/// the player can't have is answered as for an empty stock.
/// </summary>
public sealed class BoosterController : WeakSingleTon<BoosterController>
{
    private Dictionary<BoosterType, BoosterData>? mBoosterConfigData;
    private readonly OneAtATime asking_ = new();
    /// <summary>The requests that have no answer yet: "purchase" or "activate", and the kind of booster.</summary>
    private readonly HashSet<(string, int)> asked_ = [];

    public News OnBoosterDataUpdated { get; } = new();
    /// <summary>Told when the player has switched a booster on.</summary>
    public News<BoosterType> Activated { get; } = new();
    /// <summary>Coins of lost stakes that have come back, in all.</summary>
    public long CoinsBack { get; set; }

    public bool CanShowBooster =>
        ExperimentController.Variant(ExperimentNames.DUZU_BOOSTERS) > 1 && mBoosterConfigData is { Count: > 0 };

    private BoosterData? Of(BoosterType type) => mBoosterConfigData?.GetValueOrDefault(type);

    public bool isBoosterAvailable(BoosterType type) => Of(type) != null;
    public bool ShowInInventory(BoosterType type) => Of(type)?.showInInventory ?? true;
    public int GetCurrentBalance(BoosterType type) => Of(type)?.Bought ?? 0;
    public int GetMaxCount(BoosterType type) => Of(type)?.MaxAllowed ?? 0;
    /// <summary>The time that the effect still lasts; below zero once it has passed.</summary>
    public TimeSpan GetCurrentTimeLeft(BoosterType type) =>
        Of(type) is { activationEndTime: > 0 } booster
            ? TimeSpan.FromSeconds(Math.Min(booster.activationEndTime, uint.MaxValue) - Vantor.VantorController.SecondsNow)
            : TimeSpan.Zero;
    public bool IsBoosterEffectActive(BoosterType type) => GetCurrentTimeLeft(type) > TimeSpan.Zero;
    public bool CanActivateBooster(BoosterType type) => GetCurrentBalance(type) > 0 && !IsBoosterEffectActive(type);
    /// <summary>Whether another booster can make the running one last longer.</summary>
    public bool CanShowAddTime(BoosterType type) => GetCurrentBalance(type) > 0 && IsBoosterEffectActive(type);
    public BoosterType[] GetBoostersForUser() => [.. from kind in BoosterKind.All where kind.IsKept && isBoosterAvailable(kind.Type) select kind.Type];

    public KeyValuePair<string, PurchaseOption> GetPurchaseOption(BoosterType type) => Of(type)?.PurchaseOption.LastOrDefault() ?? default;
    /// <summary>How many milliseconds a booster of this option lasts; 0 when there is no such option.</summary>
    public long GetDurationInMsValue(BoosterType type, string option) => Of(type)?.PurchaseOption.GetValueOrDefault(option)?.DurationInSeconds ?? 0;
    /// <summary>How long a booster lasts, as players read it.</summary>
    public string GetAddTimeHourValue(BoosterType type) =>
        GetPurchaseOption(type).Value is not { } option ? "XX"
            : option.DurationForView.Length > 0 ? option.DurationForView
            : Utils.FormatOneTime(option.DurationInSeconds / 1000);
    public static BoosterAssetInfo GetBoosterAssetInfoByType(BoosterType type) =>
        Array.Find(ConfigurationController.Instance.BoosterAssetConfig.Boosters,
            asset => Enum.TryParse<BoosterType>(asset.Type, out var named) && named == type)
            ?? new();
    /// <summary>The picture of a kind. A newer configuration may name one that this version of the game doesn't have.</summary>
    public static string PictureOf(BoosterType type) => Art.Pictures.Named(GetBoosterAssetInfoByType(type).Image) ?? "Art/booster-xp";
    public T? GetRewardData<T>(BoosterType type) where T : BoosterReward => Of(type)?.RewardConfig as T;

    /// <summary>The factor of the running effect, or of the next one when none runs; for the booster of power-ups their number.</summary>
    public float GetRewardValue(BoosterType type) => ((IsBoosterEffectActive(type) ? Of(type)?.Running : null) ?? Of(type)?.RewardConfig)?.Value ?? 0;

    public void TriggerGenericStat(string counter, BoosterType type, string kingdom, string family) =>
        TW.StatsController.CountV2(counter, GetCurrentBalance(type), kingdom, $"{type}", IsBoosterEffectActive(type) ? "activated" : "inactivated", family);

    /// <param name="type">The kind that is bought.</param>
    /// <param name="button">The button that was pressed; it waits for the answer.</param>
    public async Task<bool> BuyBooster(BoosterType type, Button button)
    {
        return GetPurchaseOption(type).Value is { } option && await Ask(button, "purchase", new BuyBooster
        {
            btype = (int)type, id = option.PackageId, ptype = option.PurchaseType, effect = option.Effect,
        });
    }

    public async Task<bool> ActivateBooster(BoosterType type, Button button)
    {
        var isActive = await Ask(button, "activate", new ActivateBooster { btype = (int)type });
        if (isActive) Activated.Tell(type);
        return isActive;
    }

    private async Task<bool> Ask(Button button, string what, BoosterWish wish)
    {
        if (!asked_.Add((what, wish.btype))) return false;
        BoosterBuyResponse? answer = null;
        try
        {
            // A booster that is used while another is bought changes how many there are.
            await asking_.Do(button.Object, async () =>
            {
                var booster = Of((BoosterType)wish.btype);
                (wish.had, wish.until) = (booster?.Bought, (long?)booster?.activationEndTime);
                answer = await Claim.Take<BoosterBuyResponse>(button, "/user/boosters/" + what, wish, closes: false,
                    more: new() { Refused = Claim.ExplainAndRenew });
                if (answer != null) Take(answer.booster);
            });
        }
        finally { asked_.Remove((what, wish.btype)); }
        return answer != null;
    }

    /// <summary>Stores what the server tells of some kinds of boosters; the others stay as they are.</summary>
    internal void Take(JSONNode boosters)
    {
        foreach (var (kind, data) in BoostersData.ReadUserData(boosters)) OnBoosterDataOfTypeUpdated(kind, data);
    }

    public void OnBoosterConfigReceived(Dictionary<BoosterType, BoosterData> boosters)
    {
        mBoosterConfigData = boosters;
        OnBoosterDataUpdated.Tell();
    }

    /// <summary>Adds boosters that came with a purchase, up to the most that the player may hold.</summary>
    public void BoosterDataUpdate(JSONNode boostersGranted)
    {
        if (!CanShowBooster) return;
        foreach (var (kind, count) in boostersGranted.Entries)
            if (int.TryParse(kind, out var type) && Of((BoosterType)type) is { } booster)
                booster.Bought = Math.Min(booster.Bought + count.Int, booster.MaxAllowed);
        OnBoosterDataUpdated.Tell();
    }

    public void BoosterApplyReward(List<Dictionary<BoosterType, BoosterData>> granted)
    {
        foreach (var (type, data) in granted.SelectMany(kinds => kinds)) OnBoosterDataOfTypeUpdated(type, data);
    }

    public void OnBoosterDataOfTypeUpdated(BoosterType type, BoosterData data)
    {
        (mBoosterConfigData ??= [])[type] = data;
        OnBoosterDataUpdated.Tell();
    }
}

public sealed class BoostersFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        boostersSection_, boostersEntry_, .. BoosterKind.All.Where(kind => kind.IsKept).Select(Preview),
    ];

    /// <summary>Adds the boosters that come with a purchase.</summary>
    public override void OnPurchase(PurchaseResult result) => BoosterController.Instance.BoosterDataUpdate(result.Node["boostersGranted"]);

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        BoosterController.Instance.CoinsBack = answer.dataNode["coinsBack"].Long;
        BoosterController.Instance.OnBoosterConfigReceived(BoostersData.ReadUserData(answer.dataNode["boosters"]));
    }

    public override void OnReceipt(ReceiptGetResponse receipt)
    {
        BoosterController.Instance.CoinsBack = receipt.Node["coinsBack"].Long;
        BoosterController.Instance.Take(receipt.Node["boosters"]);
    }

    private static readonly LobbyEntry boostersEntry_ = new()
    {
        Name = "boosters", Place = LobbyPlace.Top, FeatureSprite = "Art/rocket", TitleText = "INVENTORY_BOOSTERS",
        IsThere = () => BoosterController.Instance.CanShowBooster,
        // A tile may still ask when its player has gone.
        SecondsLeft = () => (long)BoosterController.Instance.GetBoostersForUser().Select(BoosterController.Instance.GetCurrentTimeLeft)
            .DefaultIfEmpty().Max().TotalSeconds,
        OnCardClick = () =>
        {
            TW.StatsController.CountV2("button", 1, "booster_hud");
            ActionShowPopup.Create(POPUPS.BOOSTER_QUICK_ACCESS_POPUP).RunAction();
        },
    };

    private static readonly StoreSection boostersSection_ = new()
    {
        Name = "boosters", Tab = StoreSectionType.Chests, Order = 1, Token = "INVENTORY_BOOSTERS",
        GetCardsData = () => BoosterController.Instance.CanShowBooster
            ? BoosterController.Instance.GetBoostersForUser().Where(type => BoosterController.Instance.GetPurchaseOption(type).Value is { IsForSale: true })
                .Select(CardOf)
            : [],
    };

    private static StoreFeatureCardData CardOf(BoosterType type)
    {
        var option = BoosterController.Instance.GetPurchaseOption(type).Value;
        var isOfPass = option?.PurchaseType == BoosterPrimitive.BySeasonPass;
        return new()
        {
            title = LanguageManager.Instance.GetText(BoosterController.GetBoosterAssetInfoByType(type).Name), Picture = BoosterController.PictureOf(type),
            Currency = isOfPass ? "" : "Art/cash", price = isOfPass ? LanguageManager.Instance.GetText("SEASON_PASS") : $"{option?.Cost}",
            OnCardClicked = _ => ActionShowBoosterPreviewPopup.Create(type).RunAction(),
        };
    }

    public override void OnGranted(DuzuRewards rewards)
    {
        if (rewards.boosters is { } boosters) BoosterController.Instance.BoosterApplyReward(boosters.userBoosterData);
        if (rewards.boosterXp > 0) ActionPlayLobbyBoosterXpAnimation.Create(rewards.boosterXp).RunAction();
    }

    private static RewardPreview Preview(BoosterKind kind) => new(kind.Reward, _ => ActionShowBoosterPreviewPopup.Create(kind.Type).RunAction())
    {
        CanShow = _ => BoosterController.Instance.GetPurchaseOption(kind.Type).Value != null,
    };
}
