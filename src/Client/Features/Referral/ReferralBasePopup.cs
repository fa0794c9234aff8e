/*
 * Holds the task, invite and store screens behind three toggles, with a rail on the left when
 * there is breadth and a bar at the foot otherwise. Opening subscribes to the referral controller,
 * lays everything out, sets the toggles and then runs OnTabChange itself; later presses reach it
 * through the toggles' Changed. OnTabChange activates one screen, and Refresh, which also answers
 * the controller's changes, fills only that one. Arrange decides IsBroad, which SetTabsVisible
 * relies on, so it has to run first.
 */
using System.Numerics;

namespace Duzu;

/// <summary>The programme: what friends do, the ladder, and the store. Its head and its tabs stay.</summary>
public sealed class ReferralBasePopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Margin = 48, TabsHeight = 192, HeadHeight = 376, RailWidth = 210, BroadHead = 168, BarSlides = .5f;

    [Bound] private SceneObject Sky = null!, Dusk = null!, Bar = null!, Rail = null!, Flying = null!;
    [Bound] private Frame Village = null!, Stars = null!, TabBar = null!;
    [Bound] private Picture Flyer = null!;
    [Bound] private ReddotNotif TaskBadge = null!, InviteBadge = null!;
    [Bound] public Toggle TaskTab = null!, InviteTab = null!, StoreTab = null!;
    [Bound] public TaskScreen TaskScreen = null!;
    [Bound] public InviteScreen InviteScreen = null!;
    [Bound] public StoreScreen StoreScreen = null!;
    [Bound] public ReferralHudLayer HudLayer = null!;
    [Bound] private ReferralFtue Ftue = null!;

    private static ReferralController Referral => ReferralController.Instance;

    /// <summary>Where it opens.</summary>
    public PopupTabType FirstTab { get; set; } = PopupTabType.INVITE;
    public bool IsBroad { get; private set; }

    private Toggle ToggleOf(PopupTabType tab) => tab switch { PopupTabType.TASK => TaskTab, PopupTabType.INVITE => InviteTab, _ => StoreTab };
    /// <summary>
    /// Read from the toggles, not stored, so they have to be set before anything calls Refresh.
    /// INVITE is also the answer when no toggle is on.
    /// </summary>
    public PopupTabType CurrentTab => TaskTab.IsOn ? PopupTabType.TASK : StoreTab.IsOn ? PopupTabType.STORE : PopupTabType.INVITE;

    protected override void OnCreated()
    {
        // Moving to another tab turns one toggle off and one on; only the latter acts, so a move
        // is handled once.
        foreach (var tab in Enum.GetValues<PopupTabType>()) ToggleOf(tab).Changed += isOn => { if (isOn && IsRunning) OnTabChange(tab); };
        Arrange();
    }

    protected override void OnRectChanged() => Arrange();

    public void OnPopupEnable()
    {
        Referral.Changed += Refresh;
        HudLayer.Open();
        Arrange();
        // A tab that was open before says it again.
        foreach (var tab in Enum.GetValues<PopupTabType>()) ToggleOf(tab).SetSilently(tab == FirstTab);
        // The toggles were set silently, so the first tab has to be opened by hand.
        OnTabChange(FirstTab);
        Ftue.Begin(this);
        // The tour check stands first because it also starts the tour and must run at every
        // opening. The hint about the task tab comes only if no tour began and that tab isn't the
        // one being opened.
        if (!Referral.Tour.CheckAndStartFtue(Referral.GetInviteProgress(), Referral.IsGrandmaInFriendOrder()) && FirstTab != PopupTabType.TASK && Referral.CanShowGrandmaInTaskScreen() && Referral.IsGrandmaRewardUncollected())
            Tooltip.Show(TaskTab.Object, "REFERRAL_GRANDMA_JOINED");
    }

    public void OnPopupDisable()
    {
        Ftue.End();
        Referral.Changed -= Refresh;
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
        // Comes after the screens are switched, so the one being filled is already active.
        Refresh();
        Referral.Tour.OnTabChange(tab);
    }

    private void Refresh()
    {
        if (!IsRunning) return;
        ShowBadges();
        switch (CurrentTab)
        {
            case PopupTabType.TASK: TaskScreen.Refresh(); break;
            case PopupTabType.INVITE: InviteScreen.Refresh(); break;
            default: StoreScreen.Refresh(); break;
        }
    }

    public void ShowBadges()
    {
        TaskBadge.UpdateNum(Referral.GetRewardToCollectCount());
        InviteBadge.UpdateNum(Referral.GetNewFriendsJoinedCount());
    }

    /// <summary>Orbs fly to their number.</summary>
    public void Fly(TokkaraPassReward reward, Frame from, Action arrived)
    {
        const int Most = 8;
        const float Time = .6f, Apart = .04f;
        // One orb for each point, but at least 1 and at most 8: 3 points send 3 orbs, 50 send 8.
        var (start, end, count) = (from.WorldBounds.Center, HudLayer.GetEndPosition(reward.type), Math.Clamp(reward.point, 1, Most));
        for (var i = 0; i < count; i++)
        {
            var flyer = Views.Copy(Flyer, Flying);
            (flyer.Art, flyer.Frame.Position) = (RewardRendererHelper.GetRenderValues(reward).Art, start);
            // Each orb leaves .04 s after the one before. With 8, the last lands at .28 + .6 = .88
            // s, and arrived is called just after, at .6 + 8 * .04 = .92 s.
            flyer.Frame.Move(end, Time).Delay(i * Apart).Ease(Ease.InOutQuad).OnComplete(() => flyer.Object.Destroy());
        }
        // Whoever closes it meanwhile has them all the same.
        Tween.Call(Time + count * Apart, arrived);
        SoundManager.Instance.PlaySound(SOUNDS.PROGRESS_SOUND, SOUNDPOOL.COMMON);
    }

    /// <summary>The tabs slide out, or in again.</summary>
    public void SetTabsVisible(bool isVisible, bool isAnimated = false, Action? onComplete = null)
    {
        // Ends a slide still under way, which would otherwise go on moving the bar against the new
        // one.
        Tweens.Kill(TabBar);
        // One and a half times its own size takes the bar out of sight: 315 to the left for the
        // rail, 288 down for the bar. Only the animated way calls onComplete.
        var (home, away) = IsBroad ? (Vector2.Zero, new Vector2(-RailWidth * 1.5f, 0)) : (TabHome, TabHome - new Vector2(0, TabsHeight * 1.5f));
        if (isAnimated) TabBar.MoveAnchored(isVisible ? home : away, BarSlides).Ease(Ease.OutBack).OnComplete(() => onComplete?.Invoke());
        else TabBar.AnchoredPosition = isVisible ? home : away;
    }

    /// <summary>
    /// Has to match where Arrange puts the bar. Anchored positions count upwards and Put counts
    /// downwards: at a height of 1280 this is -1088, there it is 1088.
    /// </summary>
    private Vector2 TabHome => new(0, TabsHeight - Frame.Height);

    private void Arrange()
    {
        var (width, height) = (Frame.Width, Frame.Height);
        IsBroad = PopupLayer.IsBroad(Frame.Size);
        // Without a rail the content is centred at the canvas width, however wide the frame: the
        // room is always CanvasWidth - 96. With one, it starts at 210 + 48 = 258 and takes all but
        // 48 on the right.
        var left = IsBroad ? RailWidth + Margin : (width - Stage.CanvasWidth) / 2 + Margin;
        var room = width - left - (IsBroad ? Margin : left);
        HudLayer.Arrange(IsBroad, left, room);
        var (top, foot) = IsBroad ? (BroadHead, 0) : (HeadHeight, TabsHeight);
        // The screens fill what head and tabs leave: at a height of 1280, 1280 - 376 - 192 = 712
        // with the bar, 1280 - 168 = 1112 with the rail.
        foreach (var screen in new Component[] { TaskScreen, InviteScreen, StoreScreen }) screen.Frame.Put(left, top, room, height - top - foot);
        TaskScreen.Arrange(IsBroad);
        InviteScreen.Arrange(IsBroad);
        StoreScreen.Arrange(IsBroad);
        Stars.Size = new(width);
        Village.Size = new(width, 300);
        Village.AnchoredPosition = new(0, IsBroad ? 0 : TabsHeight - 20);
        Bar.SetActive(!IsBroad);
        Rail.SetActive(IsBroad);
        if (IsBroad) TabBar.Put(0, 0, RailWidth, height);
        else TabBar.Put(0, height - TabsHeight, width, TabsHeight);
        // Positions are within TabBar. On the rail the tabs start at 192, 432 and 672, with gaps
        // of 48; in the bar each takes a third of the room.
        foreach (var (i, tab) in new[] { TaskTab, InviteTab, StoreTab }.Index())
            if (IsBroad) tab.Frame.Put(0, BroadHead + 24 + i * 240, RailWidth, TabsHeight);
            else tab.Frame.Put(left + i * room / 3, 0, room / 3, TabsHeight);
    }
}

/// <summary>Drifts on, and comes in again from the left.</summary>
public sealed class Cloud : Component
{
    /// <summary>Units a second.</summary>
    public float Speed { get; set; } = 10;

    protected override void OnFrame()
    {
        using var _ = Stage.Decorate();
        var at = Frame.AnchoredPosition.X + Speed * Clock.Delta;
        // Wraps only once the cloud has wholly left its parent on the right, and restarts it one
        // width left of the edge, so it's never seen to jump. It needs a parent frame.
        Frame.AnchoredPosition = Frame.AnchoredPosition with { X = at > Frame.Parent!.Width ? -Frame.Width : at };
    }
}
