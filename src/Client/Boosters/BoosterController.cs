/*
 * Keeps the player's boosters in one dictionary by kind and answers questions about stock, time
 * left and rewards from it. OnBoosterConfigReceived replaces the whole dictionary, at login for
 * one. The answer to a purchase or an activation, like a grant, replaces single entries through
 * OnBoosterDataOfTypeUpdated. These paths raise OnBoosterDataUpdated, while BoosterDataUpdate
 * raises the counts in place without the event. Purchases and activations share Post, which sends
 * the form and stores what comes back before it tells the caller.
 */
namespace Duzu;

/// <summary>What the player has of every kind of booster.</summary>
public class BoosterConfigRespone : ReceiptGetResponse
{
    [NonSerialized] public Dictionary<BoosterType, BoosterData> BoosterData = [];

    public void applyBoosterData(JSONNode node) => BoosterData = BoostersData.ReadUserData(node["boosters"]);

    public override void Deserialize(JSONNode node)
    {
        applyBoosterData(node);
        base.Deserialize(node);
    }
}

/// <summary>The answer to the purchase or the use of a booster.</summary>
public sealed class BoosterBuyResponse : ReceiptGetResponse
{
    [NonSerialized] public Dictionary<BoosterType, BoosterData> BoosterResponse = [];
    /// <summary>What is left; null when nothing was paid.</summary>
    [NonSerialized] public long? TotalCash;

    public override void Deserialize(JSONNode node)
    {
        BoosterResponse = BoostersData.ReadUserData(node["booster"]);
        TotalCash = Number(node["cash"]);
        base.Deserialize(node);
    }
}

/// <summary>
/// Effects that a player holds in stock and switches on for some time. The server owns them; what is asked here about a kind that
/// the player can't have is answered as for an empty stock.
/// </summary>
public sealed class BoosterController : WeakSingleTon<BoosterController>
{
    /// <summary>
    /// Sets which kinds GetBoostersForUser looks at, and their order. A kind outside this list can
    /// still be asked about by its type, but IsAnyBoosterEffectActive passes over it.
    /// </summary>
    private static readonly BoosterType[] listed_ = [BoosterType.XpBooster, BoosterType.RecoverCoinBooster, BoosterType.PowerUpBooster, BoosterType.LeagueBooster];

    /// <summary>
    /// Null until something has been received, which is not the same as empty: ShowInInventory says
    /// yes to every kind while it's null, and no to an absent kind once there is a dictionary.
    /// </summary>
    private Dictionary<BoosterType, BoosterData>? mBoosterConfigData;

    public event Action? OnBoosterDataUpdated;

    public bool CanShowBooster => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_BOOSTERS) > 1 && mBoosterConfigData is { Count: > 0 };

    private BoosterData? Of(BoosterType type) => mBoosterConfigData?.GetValueOrDefault(type);

    public bool isBoosterAvailable(BoosterType type) => Of(type) != null;
    public bool ShowInInventory(BoosterType type) => mBoosterConfigData == null || Of(type) is { showInInventory: true };
    public int GetCurrentBalance(BoosterType type) => Of(type)?.Bought ?? 0;
    public int GetMaxCount(BoosterType type) => Of(type)?.MaxAllowed ?? 0;
    /// <summary>Below zero once the effect has passed.</summary>
    public TimeSpan GetCurrentTimeLeft(BoosterType type) =>
        Of(type) is { activationEndTime: > 0 } booster ? TimeSpan.FromSeconds(Math.Min(booster.activationEndTime, uint.MaxValue)) - (Clock.UtcNow - DateTime.UnixEpoch) : TimeSpan.Zero;
    /// <summary>
    /// The end is counted in seconds since 1970, so an end of 1000 at second 940 leaves 60 seconds
    /// and the effect is on. At second 1000 nothing is left and it's off, as it is for an end of 0.
    /// </summary>
    public bool IsBoosterEffectActive(BoosterType type) => GetCurrentTimeLeft(type) > TimeSpan.Zero;
    public bool IsAnyBoosterEffectActive() => GetBoostersForUser().Any(IsBoosterEffectActive);
    /// <summary>
    /// Shares the stock with CanShowAddTime: with at least one in stock, a running effect decides
    /// which of the two is true; with none, both are false.
    /// </summary>
    public bool CanActivateBooster(BoosterType type) => GetCurrentBalance(type) >= 1 && !IsBoosterEffectActive(type);
    public bool CanShowAddTime(BoosterType type) => GetCurrentBalance(type) >= 1 && IsBoosterEffectActive(type);
    public BoosterType[] GetBoostersForUser() => [.. listed_.Where(isBoosterAvailable)];

    /// <summary>
    /// Takes the last option in the order of the collection. Without a booster or an option the
    /// pair is the default one, with a null Key and a null Value, so callers have to check Value.
    /// </summary>
    public KeyValuePair<string, PurchaseOption> GetPurchaseOption(BoosterType type) => Of(type)?.PurchaseOption.LastOrDefault() ?? default;
    public string GetAddTimeHourValue(BoosterType type) => GetPurchaseOption(type).Value?.DurationForView ?? "XX";
    /// <summary>
    /// Passes DurationInSeconds on without converting it; 0 for a kind or a key that isn't there.
    /// </summary>
    public long GetDurationInMsValue(BoosterType type, string key) => Of(type)?.PurchaseOption.GetValueOrDefault(key)?.DurationInSeconds ?? 0;
    /// <summary>
    /// Null both when the player lacks the kind and when its reward is of another class than the
    /// one asked for.
    /// </summary>
    public T? GetRewardData<T>(BoosterType type) where T : BoosterReward => Of(type)?.RewardConfig as T;

    /// <summary>By how much the effect multiplies; for power-ups how many there are.</summary>
    public float GetRewardValue(BoosterType type) => Of(type)?.RewardConfig switch
    {
        XpBoosterReward xp => xp.Factor,
        RecoinBoosterReward coins => coins.Factor,
        PowerUpBoosterReward powerUps => powerUps.RewardData.Count,
        LeagueBoosterReward league => league.Factor,
        FreePowerUpBoosterReward free => free.Factor,
        _ => 0,
    };

    public void TriggerGenericStat(string counter, BoosterType type, string kingdom, string family) =>
        TW.StatsController.CountV2(counter, GetCurrentBalance(type), kingdom, $"{type}", IsBoosterEffectActive(type) ? "activated" : "inactivated", family);

    public void BuyBooster(BoosterType type, string packageId, PurchaseOption option, Action<bool> callback) => Post("purchase", type, answer =>
    {
        if (answer.Receipt != null && UserController.GetCurrentUser() is { } user) user.Receipt = answer.Receipt;
        // Without a total the player's cash is left alone, so an answer that says nothing of cash
        // doesn't set it to 0.
        if (answer.TotalCash is { } cash) UserController.Instance.UpdatePlayerEconomy(UserController.Unchanged, cash);
    }, callback, ("id", packageId), ("ptype", $"{option.PurchaseType}"));

    public void ActivateBooster(BoosterType type, Action<bool> callback) => Post("activate", type, _ => { }, callback);

    /// <summary>
    /// Needs a current user whose extended data has arrived; otherwise nothing is sent and the
    /// callback isn't called. The extra fields are written last, so one with the same name would
    /// replace a common field.
    /// </summary>
    private void Post(string what, BoosterType type, Action<BoosterBuyResponse> take, Action<bool> callback, params (string Field, string Value)[] more)
    {
        if (UserController.GetCurrentUser() is not { } user || !UserController.Instance.ExtendedUserDataFetchComplete) return;
        var form = new Dictionary<string, string> { ["access_token"] = user.AccessToken, ["btype"] = $"{(int)type}", ["pid"] = user.Pid };
        foreach (var (field, value) in more) form[field] = value;
        NetworkController.Instance.PostRequestAsync<BoosterBuyResponse>(UserApiController.Instance.getActiveApiUrl() + "/user/boosters/" + what, form, answer =>
        {
            // The user was captured when the request went out. If IsStill denies that this is
            // still the player, the answer is dropped whole, callback included, and can't change
            // another player's stock.
            if (!UserController.IsStill(user.Pid, "boosters")) return;
            if (answer is { Success: true, Payload: { } payload })
            {
                // Runs before the entry is stored, so whoever listens to OnBoosterDataUpdated
                // already finds the new receipt and cash.
                take(payload);
                OnBoosterDataOfTypeUpdated(type, payload.BoosterResponse.GetValueOrDefault(type));
            }
            // A refused request gets here too, with false. By now the stock has its new state, so
            // the caller can read it at once.
            callback(answer.Success);
        });
    }

    public void OnBoosterConfigReceived(BoosterConfigRespone? response)
    {
        // A missing response becomes an empty dictionary, which ends the state in which nothing is
        // known yet.
        mBoosterConfigData = response?.BoosterData ?? [];
        Log.Tell(OnBoosterDataUpdated);
    }

    public void OnBoosterDataOfTypeUpdated(BoosterType type, BoosterData? data)
    {
        // No data for the kind means that the answer didn't mention it: the old entry stays and
        // nobody is told.
        if (data == null) return;
        (mBoosterConfigData ??= [])[type] = data;
        Log.Tell(OnBoosterDataUpdated);
    }

    /// <summary>Takes what a grant tells of the player's boosters.</summary>
    public void BoosterApplyReward(IEnumerable<Dictionary<BoosterType, BoosterData>> list)
    {
        foreach (var (type, data) in list.SelectMany(boosters => boosters)) OnBoosterDataOfTypeUpdated(type, data);
    }

    /// <param name="node">How many of each kind a purchase brought.</param>
    public void BoosterDataUpdate(JSONNode node)
    {
        if (!CanShowBooster) return;
        // The keys are the numbers of the kinds; other keys, and kinds without an entry, are
        // passed over. The sum stops at the maximum: 4 in stock and 3 brought with 5 allowed gives
        // 5.
        foreach (var (type, count) in node.Entries)
            if (int.TryParse(type, out var kind) && Of((BoosterType)kind) is { } booster) booster.Bought = Math.Min(booster.Bought + count.Int, booster.MaxAllowed);
    }
}

public static partial class LoginSteps
{
    /// <summary>
    /// The field exists for its initializer, which adds the step to the login.
    /// </summary>
    public static readonly bool Boosters = Extended.Add(answer => BoosterController.Instance.OnBoosterConfigReceived(new() { BoosterData = BoostersData.ReadUserData(answer.dataNode["boosters"]) }));
}
