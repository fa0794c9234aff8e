namespace Duzu;

/// <summary>The popup of the referral programme, with three pages: tasks, the ladder and the store.</summary>
public sealed class ReferralBasePopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private SceneObject Sky = null!, Dusk = null!, Flying = null!;
    [Bound] private Picture Flyer = null!;
    [Bound] public PopupTabs PopupTabs = null!;
    [Bound] public TaskScreen TaskScreen = null!;
    [Bound] public InviteScreen InviteScreen = null!;
    [Bound] public StoreScreen StoreScreen = null!;
    [Bound] public ReferralHudLayer HudLayer = null!;
    [Bound] private ReferralFtue Ftue = null!;

    private static ReferralController Referral => ReferralController.Instance;

    /// <summary>The page with which the popup opens.</summary>
    public PopupTabType FirstTab { get; set; } = PopupTabType.INVITE;

    protected override void OnCreated()
    {
        PopupTabs.Init(OnTabChange);
    }

    protected override void OnRectChanged()
    {
        Arrange();
        if (Referral.Tour.IsFtueActive()) Ftue.PointAnew();
    }

    public void OnPopupEnable()
    {
        Follow(Referral.Changed, Refresh);
        HudLayer.Open();
        SetActiveTab(FirstTab);
        Ftue.Begin(this);
        // The tour begins at the ladder, whatever the player has come for.
        if (Referral.Tour.CheckAndStartFtue(Referral.Invites.GetInviteProgress(), Referral.IsGrandmaInFriendOrder())) SetActiveTab(PopupTabType.INVITE);
        else if (FirstTab != PopupTabType.TASK && Referral.CanShowGrandmaInTaskScreen() && Referral.IsGrandmaRewardUncollected()) ShowGrandmaJoined();
    }

    public void SetActiveTab(PopupTabType tab)
    {
        // A tab that is open already doesn't tell of it by itself.
        if (!PopupTabs.ActivateTab(tab)) OnTabChange(tab);
    }

    private void ShowGrandmaJoined() => ShowTooltip(PopupTabType.TASK, "grandma_tooltip_show", "REFERRAL_GRANDMA_JOINED");
    /// <summary>Shows a tip at the store's tab: the player has orbs to spend.</summary>
    public void ShowStoreTooltip() => ShowTooltip(PopupTabType.STORE, "store_tooltip_show", "REFERRAL_TIP_STORE");

    /// <summary>Shows a tip that stays until its page is open; a press opens it.</summary>
    private void ShowTooltip(PopupTabType tab, string counted, string token)
    {
        TW.StatsController.CountV2("tooltip", 1, "referral", $"{PopupTabs.CurrentTab}".ToLowerInvariant(), counted);
        PopupTabs.ShowTip(tab, token, () =>
        {
            TW.StatsController.CountV2("button", 1, "referral", counted.Replace("_show", ""), "referral_screen");
            SetActiveTab(tab);
        });
    }

    public void OnPopupDisable()
    {
        Ftue.End();
        PopupTabs.HideTip(null);
        foreach (var page in new Component[] { TaskScreen, InviteScreen, StoreScreen }) page.Object.SetActive(false);
    }

    private void OnTabChange(PopupTabType tab)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "referral", $"{tab}".ToLowerInvariant(), Referral.Tour.IsFtueActive() ? "ftue" : "");
        TaskScreen.Object.SetActive(tab == PopupTabType.TASK);
        InviteScreen.Object.SetActive(tab == PopupTabType.INVITE);
        StoreScreen.Object.SetActive(tab == PopupTabType.STORE);
        Sky.SetActive(tab == PopupTabType.INVITE);
        Dusk.SetActive(tab != PopupTabType.INVITE);
        Arrange();
        PopupTabs.HideTip(tab);
        Refresh();
        Referral.Tour.OnTabChange(tab);
    }

    private void Refresh()
    {
        if (!IsRunning) return;
        ShowBadges();
        switch (PopupTabs.CurrentTab)
        {
            case PopupTabType.TASK: TaskScreen.RefreshInfo(); break;
            case PopupTabType.INVITE: Referral.Invites.RefreshView(); break;
            default: StoreScreen.RefreshCards(); break;
        }
    }

    public void ShowBadges() => PopupTabs.ShowBadges(Referral.GetRewardToCollectCount(), Referral.Invites.GetNewFriendsJoinedCount());

    /// <summary>Lets orbs fly to their number at the top, which grows when they arrive.</summary>
    public void Fly(TokkaraPassReward reward, Frame from)
    {
        const int Most = 8;
        const float Time = .6f, Apart = .04f;
        var (start, end, count) = (from.WorldBounds.Center, HudLayer.GetEndPosition(reward.Kind), Math.Clamp(reward.point, 1, Most));
        for (var i = 0; i < count; i++)
        {
            var flyer = Views.Copy(Flyer, Flying);
            (flyer.Art, flyer.Frame.Position) = (RewardRendererHelper.GetRenderValues(reward).Art, start);
            flyer.Frame.Move(end, Time).Delay(i * Apart).Ease(Ease.InOutQuad).OnComplete(() => flyer.Object.Destroy());
        }
        HudLayer.Expect(reward, 1);
        Tween.Call(Time + count * Apart, () => HudLayer.Expect(reward, -1));
        SoundManager.Instance.PlaySound(SOUNDS.PROGRESS_SOUND, SOUNDPOOL.COMMON);
    }

    /// <summary>Arranges the contents of the pages, which have their own places by then.</summary>
    private void Arrange()
    {
        var isBroad = PopupLayer.IsBroad(Frame.Size);
        TaskScreen.Arrange(isBroad);
        InviteScreen.Arrange();
        StoreScreen.Arrange(isBroad);
    }
}

/// <summary>A cloud that drifts on, and comes in again from the left.</summary>
public sealed class Cloud : Component
{
    /// <summary>Units a second.</summary>
    public float Speed { get; set; } = 10;

    protected override void OnFrame()
    {
        if (Stage.IsStill) return;
        using var _ = Stage.Decorate();
        var at = Frame.AnchoredPosition.X + Speed * Clock.Delta;
        Frame.AnchoredPosition = Frame.AnchoredPosition with { X = at > Frame.Parent!.Width ? -Frame.Width : at };
    }
}
