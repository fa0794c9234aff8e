/*
 * Keeps the settings' link button up to date and cycles the provider icons on it. The entry looks
 * for the first provider with a reward and dresses icons, labels and look to match; it does so
 * again when it's enabled and when the language changes. A click opens the link popup and reports
 * whether a reward was on display. The animator runs by itself and shares nothing with the entry
 * but the provider order.
 */
using System.Collections;

namespace Duzu;

/// <summary>The settings' button to the linked accounts, with the reward for the next link.</summary>
public sealed class LinkAccountsEntry : Component
{
    [Bound] private SceneObject CashRewardIconNewLinkProgress = null!, CoinRewardIconNewLinkProgress = null!;
    [Bound] private Label LinkProgressRewardText = null!, PlayerName = null!, WayText = null!, WayReward = null!;
    [Bound] private Portrait Me = null!;
    /// <summary>
    /// The amount from the last refresh, kept so that a click reports what the player saw rather
    /// than a newer value.
    /// </summary>
    private long reward_;

    protected override void OnCreated()
    {
        GetComponent<Button>()!.Clicked += OnLinkProgressClicked;
        Follow(UserController.Instance.OnPlayerProfileUpdated, ShowPlayer);
    }

    private void OnLinkProgressClicked()
    {
        SoundManager.Instance.PlayClickSound();
        if (Utils.CheckAndShowOfflinePopup()) return;
        TW.StatsController.CountV2("button", 1, "auth", "link_progress", "settings", reward_ > 0 ? "reward_displayed" : "reward_not_displayed", DuzuCache.Duid);
        LoginAccountController.OpenLinkProgressPopup();
    }


    protected override void OnEnabled()
    {
        Follow(LanguageManager.OnLanguageSet, UpdateLinkProgressRewardLabel);
        UpdateLinkProgressRewardLabel();
        ShowPlayer();
    }

    /// <summary>
    /// Without a current user the old portrait and name stay as they are.
    /// </summary>
    private void ShowPlayer()
    {
        if (UserController.GetCurrentUser() is not { } me) return;
        Me.Show(me.Pid, me.SnAvatarId);
        PlayerName.Text = me.Name;
    }

    private void UpdateLinkProgressRewardLabel()
    {
        var accounts = LoginAccountController.Instance;
        // The first provider in order that pays wins, not the one that pays most: amounts 0, 500,
        // 1000 give 500. If none pays, the provider is "", and an amount of 0 hides all reward
        // parts below.
        var provider = LoginAccountController.GetProviderOrder().FirstOrDefault(provider => accounts.GetProviderRewardAmount(provider) > 0, "");
        reward_ = accounts.GetProviderRewardAmount(provider);
        var isCash = accounts.IsProviderRewardCash(provider);
        CashRewardIconNewLinkProgress.SetActive(reward_ > 0 && isCash);
        CoinRewardIconNewLinkProgress.SetActive(reward_ > 0 && !isCash);
        LinkProgressRewardText.Text = reward_ > 0 ? "+" + Utils.GetLocaleNumber(reward_) : "";
        GetComponent<Looks>()!.Set("rewarded", reward_ > 0);
        WayText.UpdateTokenAndRefresh(reward_ > 0 ? "LOGIN_ACCOUNT_LINK_BUTTON" : "LOGIN_ACCOUNT_LINK_PROGRESS_TITLE");
        WayReward.Object.SetActive(reward_ > 0);
        // The non-breaking space keeps the icon and the number on one line.
        WayReward.Text = reward_ > 0 ? $"<sprite name=\"{(isCash ? "cash" : "coin")}\">\u00a0{Utils.GetLocaleNumber(reward_)}" : "";
    }
}

/// <summary>Shows the providers in turn: one spins away, and the next spins into its place.</summary>
public sealed class LinkProgressButtonIconAnimator : Component
{
    /// <summary>
    /// The swap falls halfway through the rotation: 4.8 s of waiting and 0.2 s of the first half
    /// make 5 s from swap to swap.
    /// </summary>
    private const float swapIntervalSeconds = 5, rotationDurationSeconds = .4f;
    private static readonly Ease firstHalfEase = Ease.InQuad, secondHalfEase = Ease.OutQuad;

    [Bound] private ProviderBadge iconImage = null!;

    protected override void OnEnabled()
    {
        // Starts upright, whatever angle an earlier spin left behind.
        iconImage.Object.Frame.Rotation = 0;
        var order = LoginAccountController.GetProviderOrder();
        if (order.Length > 0) iconImage.Show(order[0]);
        if (order.Length > 1) StartRoutine(Cycle(order));
    }

    /// <summary>
    /// Starts at 1 because OnEnabled already shows order[0]. With three providers, next = 3 wraps
    /// round to index 0.
    /// </summary>
    private IEnumerator Cycle(string[] order)
    {
        // Turns half a circle. The second half runs from 180 to 360, which the remainder turns
        // into 0, so the next round starts upright.
        void Spin(float from, Ease ease) =>
            Tween.Number(from, from + 180, rotationDurationSeconds / 2, angle => iconImage.Object.Frame.Rotation = angle % 360).Ease(ease).Target(Object);
        for (var next = 1; ; next++)
        {
            yield return Wait.Seconds(swapIntervalSeconds - rotationDurationSeconds / 2);
            Spin(0, firstHalfEase);
            yield return Wait.Seconds(rotationDurationSeconds / 2);
            iconImage.Show(order[next % order.Length]);
            Spin(180, secondHalfEase);
        }
    }
}
