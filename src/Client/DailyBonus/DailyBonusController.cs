namespace Duzu;

/// <summary>The answer to asking for today's bonus.</summary>
public sealed class PdbNewGrantFlowResponse
{
    [NonSerialized] public PDBData? PDBConfig;
    [NonSerialized] public string Receipt = "";

    public void Deserialize(JSONNode node) => (PDBConfig, Receipt) = (node["pdbMeta"].Exists ? PDBData.From(node["pdbMeta"]) : null, node["rcpt"].Text);
}

/// <summary>
/// A present for coming back each day. The server puts it into the purse at once; the lobby shows it only when the player has taken it.
/// The days of the growing bonus have no view of their own yet: it's given like the plain one.
/// </summary>
public sealed class DailyBonusController : AbstractController<DailyBonusController>
{
    /// <summary>The purse counts while the last coins reach it.</summary>
    private const float CountingTime = .6f;

    private DailyBonusMeta dbMeta = new();
    private long timeToDailyBonus;
    private bool isInitialized;

    public ProgressiveDailyBonusMeta ProgressiveDbData { get; private set; } = new();
    /// <summary>A bonus was granted, and the player hasn't taken it.</summary>
    public bool IseligibleForBonus { get; private set; }
    /// <summary>Seconds until the next one.</summary>
    public long TimeToBonus() => isInitialized ? timeToDailyBonus - Utils.SecondsNow() : 0;

    private static int Variant(string experiment) => ExperimentController.Instance.GetVariantForExperiment(experiment);

    public bool IsEligibleForProgressiveBonus() => ProgressiveDbData.RewardData.Count > 0 && (ProgressiveDbData.CurrentDay > 0 || !IseligibleForBonus)
        && (Variant(ExperimentController.ExperimentNames.DUZU_PROGRESSIVE_DAILY_BONUS) > 1 || Variant(ExperimentController.ExperimentNames.DUZU_PDB_V2) > 1);

    private ProgressiveDBDay? Today => IsEligibleForProgressiveBonus() ? ProgressiveDbData.RewardData.GetValueOrDefault(ProgressiveDbData.CurrentDay) ?? new() : null;
    public long GetCoinsReward() => Today?.Coins ?? dbMeta.coins;
    public long GetCashReward() => Today?.Cash ?? 0;
    public long GetXpReward() => Today?.Xp ?? 0;

    /// <param name="data">The bonus as it stands.</param>
    /// <param name="pdbNewGrantFlow">There may be one: it's granted to who asks.</param>
    public void OnUserGetResponse(PDBData? data, bool pdbNewGrantFlow)
    {
        if (SessionController.Instance.ShowNotParseOfflineUserDoc()) return;
        if (pdbNewGrantFlow) AskForBonus();
        else if (data != null)
        {
            InitializeBonus(data);
            if (IseligibleForBonus) Hold();
            CheckAndShowDailyBonusPopup(false);
        }
    }

    private void AskForBonus()
    {
        var form = UserController.Instance.getRequestParams();
        form["client_version"] = $"{DuzuCache.ClientVersion}";
        NetworkController.Instance.PostRequestAsync<PdbNewGrantFlowResponse>(UserApiController.Instance.getActiveApiUrl() + "/user/grantDailyBonus", form, answer =>
        {
            if (!this.Exists() || answer is not { Success: true, Payload.PDBConfig: { } data } || UserController.GetCurrentUser() is not { } user || user.Pid != form["pid"]) return;
            if (answer.Payload.Receipt.Length > 0) user.Receipt = answer.Payload.Receipt;
            InitializeBonus(data);
            CheckAndShowDailyBonusPopup(false);
        }, false);
    }

    private void InitializeBonus(PDBData data)
    {
        (ProgressiveDbData, dbMeta, IseligibleForBonus, isInitialized) = (data.progressiveDbData, data.bMeta, data.daily_bonus_granted, true);
        timeToDailyBonus = Utils.SecondsNow() + data.time_remaining_in_next_collect;
    }

    /// <summary>Shown as soon as the player is in the lobby.</summary>
    public void CheckAndShowDailyBonusPopup(bool force)
    {
        if (isInitialized && (force || IseligibleForBonus) && GetCoinsReward() + GetCashReward() > 0)
            ActionController.Instance.RunActionOnCondition(ActionShowDailyBonusPopup.Create(), SceneController.Instance.IsLobbyLoaded);
    }

    public void Collect()
    {
        // After a reload it may be somebody else's purse.
        if (!IseligibleForBonus || !this.Exists() || UserController.GetCurrentUser() is not { } user) return;
        IseligibleForBonus = false;
        UserController.Instance.UpdatePlayerEconomy(user.Coins + GetCoinsReward(), user.Cash + GetCashReward(), CountingTime, showDifrence: true);
        user.IncrementXp(GetXpReward());
        UserController.Instance.UpdatePersistantUserInfo();
    }

    /// <summary>The server's balances hold it already.</summary>
    private void Hold()
    {
        if (UserController.GetCurrentUser() is not { } user) return;
        UserController.Instance.UpdatePlayerEconomy(user.Coins - GetCoinsReward(), user.Cash - GetCashReward());
        user.IncrementXp(-GetXpReward());
    }
}

public static partial class LoginSteps
{
    public static readonly bool DailyBonus = Extended.Add(answer => DailyBonusController.Instance.OnUserGetResponse(answer.PDBConfig, answer.PdbNewGrantFlow));
}

public static partial class LobbySteps
{
    /// <summary>The last visit may have ended before its popup's turn came.</summary>
    public static readonly bool DailyBonus = PlayerLoaded.Add(_ => DailyBonusController.Instance.CheckAndShowDailyBonusPopup(false));
}
