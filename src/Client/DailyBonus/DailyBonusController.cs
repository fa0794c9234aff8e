/*
 * Keeps the state of the daily bonus and offers it in the lobby. The login step passes the
 * server's data to OnUserGetResponse, and the answer to a grant comes through OnTaken; both
 * replace the state as a whole in InitializeBonus, which also sets the reminder. The lobby entry
 * and the auto-show read that state to decide whether to open the popup. TakeUnseen asks for a
 * bonus that is still open and passes the answer to OnTaken as well.
 */
namespace Duzu;

/// <summary>The answer to asking for today's bonus.</summary>
public sealed class PdbNewGrantFlowResponse
{
    [NonSerialized] public PDBData? PDBConfig;
    [NonSerialized] public string Receipt = "";

    /// <summary>
    /// Without "pdbMeta" the data is null, which OnTaken reads as nothing to update.
    /// </summary>
    public void Deserialize(JSONNode node) => (PDBConfig, Receipt) = (node["pdbMeta"].Exists ? PDBData.From(node["pdbMeta"]) : null, node["rcpt"].Text);
}

/// <summary>
/// A present for coming back each day.
/// The days of the growing bonus have no view of their own yet: it's given like the plain one.
/// </summary>
public sealed class DailyBonusController : AbstractController<DailyBonusController>
{
    internal const string Grant = "/user/grantDailyBonus";

    private DailyBonusMeta dbMeta = new();
    /// <summary>
    /// The moment of the next bonus on the clock of Utils.SecondsNow, not a remaining time. With
    /// 3600 seconds left at 1000 it is 4600, and at 1600 TimeToBonus gives 3000.
    /// </summary>
    private long timeToDailyBonus;
    private bool isInitialized;

    public ProgressiveDailyBonusMeta ProgressiveDbData { get; private set; } = new();
    /// <summary>There is one today, and the player hasn't taken it.</summary>
    public bool IseligibleForBonus { get; private set; }
    /// <summary>Seconds until the next one.</summary>
    public long TimeToBonus() => isInitialized ? timeToDailyBonus - Utils.SecondsNow() : 0;

    private static int Variant(string experiment) => ExperimentController.Instance.GetVariantForExperiment(experiment);

    /// <summary>
    /// Needs a reward table and a variant above 1 in either experiment. Day 0 counts only when
    /// there is nothing to take; with a bonus waiting on day 0 the plain coins apply.
    /// </summary>
    public bool IsEligibleForProgressiveBonus() => ProgressiveDbData.RewardData.Count > 0 && (ProgressiveDbData.CurrentDay > 0 || !IseligibleForBonus)
        && (Variant(ExperimentNames.DUZU_PROGRESSIVE_DAILY_BONUS) > 1 || Variant(ExperimentNames.DUZU_PDB_V2) > 1);

    /// <summary>
    /// Null means the plain bonus applies, and GetCoinsReward falls back to dbMeta. A day missing
    /// from the table gives an empty day instead, so the coins are 0 and not the plain amount.
    /// </summary>
    private ProgressiveDBDay? Today => IsEligibleForProgressiveBonus() ? ProgressiveDbData.RewardData.GetValueOrDefault(ProgressiveDbData.CurrentDay) ?? new() : null;
    public long GetCoinsReward() => Today?.Coins ?? dbMeta.coins;
    public long GetCashReward() => Today?.Cash ?? 0;

    /// <param name="data">What the bonus brings.</param>
    /// <param name="isThere">It can be taken.</param>
    public void OnUserGetResponse(PDBData? data, bool isThere)
    {
        // Leaves before any state is touched, so without earlier data isInitialized stays false
        // and TimeToBonus keeps giving 0.
        if (data == null || SessionController.Instance.ShowNotParseOfflineUserDoc()) return;
        InitializeBonus(data, isThere);
    }

    private void InitializeBonus(PDBData data, bool isThere)
    {
        (ProgressiveDbData, dbMeta, IseligibleForBonus, isInitialized) = (data.progressiveDbData, data.bMeta, isThere, true);
        timeToDailyBonus = Utils.SecondsNow() + data.time_remaining_in_next_collect;
        _TWSDK.NotificationHelper.Remind("login_bonus_notification", "DAILY_BONUS_TITLE", "DAILY_BONUS_REMINDER", _TWSDK.NotificationHelper.UntilPolite(data.time_remaining_in_next_collect), "daily_bonus");
    }

    public void OnTaken(PdbNewGrantFlowResponse answer)
    {
        // Comes before the check for data, so a receipt is kept even when the answer brings no new
        // bonus state.
        if (answer.Receipt.Length > 0 && UserController.GetCurrentUser() is { } user) user.Receipt = answer.Receipt;
        if (answer.PDBConfig is not { } data) return;
        // On another device, perhaps.
        if (!data.daily_bonus_granted && IseligibleForBonus) Toast.Show("COLLECTED_ALREADY");
        // The check above needs the old eligibility, so the state is replaced only now. False
        // closes the bonus, and a later TakeUnseen returns at once.
        InitializeBonus(data, false);
    }

    /// <summary>The popup was closed without it: it comes all the same.</summary>
    public async Task TakeUnseen()
    {
        if (!IseligibleForBonus) return;
        // Disposed when the method ends, so it spans both the call and OnTaken. If the call fails,
        // eligibility stays as it was.
        using var arrival = UserController.Instance.Purse.Expect();
        if (await Server.Call<PdbNewGrantFlowResponse>(Grant) is { Success: true, Payload: { } answer }) OnTaken(answer);
    }
}

public static partial class LoginSteps
{
    public static readonly bool DailyBonus = Extended.Add(answer => DailyBonusController.Instance.OnUserGetResponse(answer.dataNode["pdbMeta"].As(PDBData.From), answer.dataNode["pdbGrantEligible"].Bool));
}

public static partial class LobbyEntries
{
    /// <summary>
    /// TimeToBonus is 0 until the first data arrives, so the entry stays hidden until then.
    /// </summary>
    public static readonly LobbyEntry DailyBonus = new()
    {
        Name = "daily_bonus", Place = LobbyPlace.RewardHub, Priority = 1, Picture = "Art/bag-coins", Token = "DAILY_BONUS_TITLE",
        IsThere = () => DailyBonusController.Instance.TimeToBonus() > 0, Badge = () => DailyBonusController.Instance.IseligibleForBonus ? 1 : 0,
        SecondsLeft = () => DailyBonusController.Instance.IseligibleForBonus ? 0 : DailyBonusController.Instance.TimeToBonus(),
        Open = () =>
        {
            if (DailyBonusController.Instance.IseligibleForBonus) PopupController.Instance.ShowPopup(DailybonusPopup.Create());
            else Toast.Show("COLLECTED_ALREADY");
        },
    };
}

/// <summary>Players who come every day needn't look for it.</summary>
public sealed class DailyBonusLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.DAILY_BONUS_POPUP;
    public int GetPriority() => 495;
    /// <summary>
    /// Coins and cash together must be more than 0, so a bonus worth nothing doesn't open by
    /// itself.
    /// </summary>
    public bool CanShow() => DailyBonusController.Instance is { IseligibleForBonus: true } bonus && bonus.GetCoinsReward() + bonus.GetCashReward() > 0;
    public void GetPopUp(Action<SceneObject?> onLoaded) => onLoaded(DailybonusPopup.Create());
    public void OnShowComplete(bool shown) { }
}
