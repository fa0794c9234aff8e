/*
 * Shows the player's balances, name, picture and level above the lobby, and takes gains that fly
 * into it. OnCreated fills it once from the current user and follows the events that later refresh
 * it. A change in the economy counts the purse from the balances kept in coin_ and cash_ to the
 * new ones, refreshes the level and, if asked, shows the gain. While flights_ is above zero the
 * purse may stand over popups, which also holds back the gain labels. Disabling ends that state,
 * so a later return starts from the usual place.
 */
namespace Duzu;

/// <summary>The bar at the top of the lobby: what the player owns, who they are, how far they have come.</summary>
public sealed partial class LobbyHudComponent : Component, IPurseDisplay
{
    private const int LongestName = 13;
    private const float GainStays = 2;

    /// <summary>Whether only the purse is shown.</summary>
    public bool IsEconomyOnly;
    [Bound] private Label CoinsValue = null!;
    [Bound] private Label CashValue = null!;
    [Bound] private Label coinAmount = null!;
    [Bound] private Label cashAmount = null!;
    [Bound] private SceneObject Coins = null!;
    [Bound] private SceneObject Gems = null!;
    [Bound] private SceneObject EconomyLayer = null!;
    [Bound(Optional = true)] private Label? PlayerName = null;
    [Bound(Optional = true)] private Portrait? profileComponent = null;
    [Bound(Optional = true)] private Label? LevelText = null;
    [Bound(Optional = true)] private Label? XpText = null;
    [Bound(Optional = true)] private ProgressBar? LevelSlider = null;
    [Bound(Optional = true)] private SceneObject? LevelLayer = null;
    [Bound(Optional = true)] private SceneObject? Settings = null;
    [Bound(Optional = true)] private SceneObject? MoreCoins = null;
    [Bound(Optional = true)] private SceneObject? MoreCash = null;

    /// <summary>
    /// The balances last given to the labels, from which the next count starts. They hold the
    /// target at once, even while the labels are still counting towards it.
    /// </summary>
    private long coin_, cash_;

    protected override void OnCreated()
    {
        // Buttons whose popup isn't built are hidden, so that none of them leads nowhere.
        Settings?.SetActive(PopupController.IsBuilt(POPUPS.SETTING_POPUP));
        foreach (var more in new[] { MoreCoins, MoreCash }) more?.SetActive(PopupController.IsBuilt(POPUPS.STORE_POPUP_NEW));
        Follow(UserController.Instance.EconomyUpdated, OnEconomyUpdated);
        Follow(UserController.Instance.OnPlayerProfileUpdated, UpdatePlayerProfile);
        Follow(InventoryController.Instance.OnInventoryUpdate, UpdatePlayerProfile);
        Follow(LanguageManager.OnLanguageSet, ShowNumbers);
        // The events are followed before this check, so a bar created without a user is filled by
        // the first update that finds one.
        if (UserController.GetCurrentUser() is not { } user) return;
        (coin_, cash_) = (user.Coins, user.Cash);
        // Both fields were just set to these balances, so start and end are equal and nothing
        // counts up from 0.
        UpdateCurrencyValues(coin_, cash_, 0);
        UpdatePlayerProfile();
        UpdateXpLevel();
    }

    protected override void OnDisabled()
    {
        // The layer is put back only if a flight had raised it. With the count at 0 afterwards, an
        // AnimateHudBack that comes late finds nothing to lower and can't take the count below
        // zero.
        if (flights_ > 0) SetHudLayer(false);
        flights_ = 0;
        CancelAll();
        // CancelAll has also dropped the pending HideGain, so the gain labels are hidden here;
        // otherwise they would still show when the bar is enabled again.
        HideGain();
    }

    private void OnEconomyUpdated(EconomyUpdateEventArgs change)
    {
        if (UserController.GetCurrentUser() is not { } user) return;
        UpdateCurrencyValues(user.Coins, user.Cash, change.Duration);
        UpdateXpLevel();
        // The gain is the new balance less the previous one: from 500 to 700 coins shows 200. A
        // currency that didn't change passes 0, and one that was spent a negative number; both
        // keep their label hidden.
        if (change.ShowDifference)
            ShowCoinCashamount(change.CoinsUpdated ? user.Coins - change.PrevCoinsValue : 0, change.CashUpdated ? user.Cash - change.PrevCashValue : 0);
    }

    /// <summary>
    /// Writes the same balances again without counting, for when the language is set.
    /// </summary>
    private void ShowNumbers() => UpdateCurrencyValues(coin_, cash_, 0);

    /// <param name="coins">The new balance of coins.</param>
    /// <param name="cash">The new balance of cash.</param>
    /// <param name="duration">Seconds to count; -1 fits them to the change.</param>
    public void UpdateCurrencyValues(long coins, long cash, float duration)
    {
        // Both counts start from the old fields, so these may be overwritten only after the two
        // calls; the other way round each label would count from the new balance to itself.
        Utils.ScrollingNumberAction(CoinsValue, coin_, coins, duration);
        Utils.ScrollingNumberAction(CashValue, cash_, cash, duration);
        (coin_, cash_) = (coins, cash);
    }

    /// <summary>Shows for a moment what was gained.</summary>
    public void ShowCoinCashamount(long coin, long cash)
    {
        // Below a purse that stands above a popup is its title.
        if (flights_ > 0 && PopupController.Instance.IsAnyPopupActive()) return;
        Show(coinAmount, coin);
        Show(cashAmount, cash);
        // Each gain gets its full time: with a second one 1.5 seconds after the first, the labels
        // go at 3.5 seconds instead of 2.
        Cancel(nameof(HideGain));
        Schedule(HideGain, GainStays);

        static void Show(Label label, long gain)
        {
            label.Object.SetActive(gain > 0);
            label.Text = "+ " + Utils.GetLocaleNumber(gain);
        }
    }

    private void HideGain()
    {
        coinAmount.Object.SetActive(false);
        cashAmount.Object.SetActive(false);
    }

    public void UpdatePlayerProfile()
    {
        // A bar with only the purse has no profile to fill, and without a user the old one stays.
        if (IsEconomyOnly || UserController.GetCurrentUser() is not { } user) return;
        // A made-up offline name means nothing to the player, so the translated word for "you"
        // stands there instead.
        if (Utils.IsOfflineRandomName(user.Name)) PlayerName?.UpdateTokenAndRefresh("YOU_TOKEN");
        else PlayerName?.UpdateTextAndRefresh(Utils.TruncateString(user.Name, LongestName));
        profileComponent?.Show(user.Pid, user.SnAvatarId);
        var frame = user.GetCurrentEquippedAsset(InventoryCardType.FRAME);
        profileComponent?.ShowFrame(frame, InventoryController.Instance.GetAssetLevel("frame", frame));
    }

    public Frame? NameFrame => PlayerName?.Frame;

    /// <param name="look">"gold", "diamond", or empty.</param>
    public void OnGoldNameFlyCompleted(string look)
    {
        // Sets the look that matches and clears the other, so the two never show together; an
        // empty look clears both.
        foreach (var known in new[] { "gold", "diamond" }) PlayerName?.GetComponent<Looks>()?.Set(known, known == look);
    }

    public void UpdateXpLevel()
    {
        if (IsEconomyOnly || UserController.GetCurrentUser() is not { } user) return;
        var progress = LevelProgress.Of(user.Xp);
        if (LevelText != null) LevelText.Text = $"{progress.Level}";
        if (LevelSlider != null) LevelSlider.Value = progress.Part;
        if (XpText != null) progress.ShowOn(XpText);
    }

    private static void Click(string kingdom)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("lobby", 1, kingdom);
    }

    private void OnCoinsPressed() => ShowStore("coins", "coins");
    private void OnCashPressed() => ShowStore("gems", "cash");

    /// <summary>
    /// The click and the store's tab are counted under separate names, since they differ for cash:
    /// "gems" for the click, "cash" for the tab.
    /// </summary>
    private static void ShowStore(string counted, string tab)
    {
        Click(counted);
        TW.StatsController.CountV2("button", 1, "store", tab);
        ActionShowStore.Create(tab, source: "lobby").RunAction();
    }

    private void ShowProfile()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "ProfilePidComponent", "", "lobby");
        ActionShowPlayerProfile.Create().RunAction();
    }

    private void ShowSettings()
    {
        Click("settings");
        TW.StatsController.CountV2("button", 1, "lobby_settings");
        ActionShowPopup.Create(POPUPS.SETTING_POPUP, Utils.currentSceneGameInstanceTrackingData()).RunAction();
    }
}
