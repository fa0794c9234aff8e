/*
 * Draws the ladder of the referral programme, with a cart that climbs it as friends come, and a
 * banner for the great prize. InviteScreen registers with InviteController while it's enabled; the
 * controller calls Init with the number of friends already rewarded, then SetProgression with the
 * number there are now. When the cart has arrived, the callback claims the rewards, and
 * MarkTargetsCompleted lights the rungs once that has worked. Build makes an InviteTarget for each
 * rung, which hands its rewards to its InviteReward. Init has to come first, as it builds the
 * rungs that the rest works on.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>
/// The page with the ladder. It has a rung for each friend to bring, with the rewards for that. In an upright window it leads up to the stars, in a
/// broad one to the right.
/// </summary>
public sealed class InviteScreen : Component
{
    /// <summary>
    /// Step is the length of a rung along the way, Foot the strip below the first rung in an
    /// upright window, and PerRung the seconds the cart takes for a rung.
    /// </summary>
    private const float Step = 236, Foot = 250, PerRung = .3f;

    [Bound] private ScrollView Ladder = null!;
    [Bound] private Frame Crown = null!;
    [Bound] private InviteTarget Target = null!;
    [Bound] private ProgressHead Head = null!;
    [Bound] private Label CrownText = null!;
    [Bound] private SceneObject CreatorBanner = null!;
    [Bound] public StoreBanner Prize = null!;
    [Bound] public Button InviteButton = null!;

    /// <summary>
    /// Index i holds the rung of friend i + 1, so a count of friends is also the index of the next
    /// rung to reach.
    /// </summary>
    private readonly List<InviteTarget> m_inviteTargets = [];
    private int builtFor_;
    /// <summary>
    /// Where the cart stands, counted in friends, with fractions during a climb. It runs ahead of
    /// completed_ until the rewards of the climb are claimed.
    /// </summary>
    private float at_;
    /// <summary>How many rungs are lit.</summary>
    private int completed_;

    private static ReferralController Referral => ReferralController.Instance;
    private Frame Way => Ladder.Content!;

    protected override void OnEnabled()
    {
        // The last climb may have been cut short.
        InviteButton.Interactable = true;
        Referral.Invites.SetInviteScreen(this);
    }

    protected override void OnDisabled()
    {
        // A climb that is stopped here doesn't reach its callback, so it claims nothing, and the
        // next Init puts the cart back to the friends already rewarded.
        StopAllRoutines();
        Referral.Invites.SetInviteScreen(null);
    }

    /// <param name="lastProgressionSeen">For how many friends the player has collected the rewards.</param>
    public void Init(int lastProgressionSeen)
    {
        Build();
        Prize.Init();
        completed_ = lastProgressionSeen;
        ShowTargets();
        ShowProgress(lastProgressionSeen);
        CheckCreatorStatus(lastProgressionSeen);
        SetScrollView(lastProgressionSeen, 0);
    }

    /// <summary>Builds the rungs. The last milestone has none: it's the crown above.</summary>
    private void Build()
    {
        var (config, version) = (Referral.Config, HashCode.Combine(Referral.Config.MinorVersion, Referral.CreatorTarget));
        // Rungs are only built anew when the config or the number of friends for the crown has
        // changed. HashCode.Combine gives other values in each run of the program, so this one may
        // be compared but not stored.
        if (builtFor_ == version) return;
        builtFor_ = version;
        foreach (var target in m_inviteTargets) target.Object.Destroy();
        m_inviteTargets.Clear();
        var isOnFirstSide = true;
        for (var i = 1; i < Referral.CreatorTarget; i++)
        {
            var target = Views.Copy(Target, Way.Object);
            m_inviteTargets.Add(target);
            var milestone = config.Milestones.FirstOrDefault(step => step.Target == i);
            target.Init(i, milestone == null ? [] : TokkaraPassReward.DeserializeBulk(config.GetRewardJsonById(milestone.RewardId)), isOnFirstSide);
            // The side changes only after a rung with rewards, so that rewards alternate however
            // far apart they are. With milestones at 1, 3 and 5, they stand on the first side, the
            // second and the first again.
            if (milestone != null) isOnFirstSide = !isOnFirstSide;
        }
        Head.Object.MoveToFront();
        CrownText.UpdateTokenAndRefresh("REFERRAL_FRIENDS", ("NUM", $"{Referral.CreatorTarget}"));
        Arrange();
    }

    // The way

    public void Arrange()
    {
        var (width, height, isBroad) = (Ladder.Frame.Width, Ladder.Frame.Height, Ladder.Horizontal);
        var length = m_inviteTargets.Count * Step + (isBroad ? 1.5f * Step : Foot + Step);
        // The size has to be set before anything is placed, since the rungs and PlaceOf measure
        // from it. A short ladder still fills the window; in an upright one the spare room is left
        // above, because rungs are counted from the bottom.
        Way.Size = isBroad ? new(Math.Max(length, width), height) : new(width, Math.Max(length, height));
        foreach (var (i, target) in m_inviteTargets.Index())
        {
            if (isBroad) target.Frame.Put(Step / 2 + i * Step, 0, Step, Way.Height);
            else target.Frame.Put(0, Way.Height - Foot - (i + 1) * Step, width, Step);
            target.Arrange(isBroad);
        }
        Crown.AnchoredPosition = PlaceOf(m_inviteTargets.Count + 1) + new Vector2(0, isBroad ? 0 : -20);
        ShowProgress(at_);
        // The way may have been scrolled in the other direction before.
        Way.AnchoredPosition = default;
        SetScrollView((int)at_, 0);
    }

    /// <summary>
    /// The middle of the rung for that many friends, with y going down from the top as a negative
    /// number. In a broad window the first rung reaches from 118 to 354, and 1 gives 118 + .5 * 236
    /// = 236. 0 lies half a rung before the first, and the number of rungs + 1 is the crown's
    /// place.
    /// </summary>
    private Vector2 PlaceOf(float friends) =>
        Ladder.Horizontal ? new(Step / 2 + (friends - .5f) * Step, -Way.Height / 2) : new(Way.Width / 2, -(Way.Height - Foot - (friends - .5f) * Step));

    private void ShowProgress(float friends)
    {
        at_ = friends;
        // The cast rounds down, so the number on the cart goes up only when it reaches the middle
        // of a rung: at 3.9 it still says 3.
        Head.SetProgress((int)friends);
        Head.Frame.AnchoredPosition = PlaceOf(friends);
    }

    private void ShowTargets()
    {
        foreach (var (i, target) in m_inviteTargets.Index()) target.Show(i < completed_, i == completed_);
    }

    /// <summary>Shows a banner in place of the ladder once the player has brought all the friends that it has rungs for.</summary>
    private void CheckCreatorStatus(int progression)
    {
        // Without rungs, as when the target is 1, the ladder stays and no banner comes.
        var isCreator = m_inviteTargets.Count > 0 && progression >= Referral.CreatorTarget;
        CreatorBanner.SetActive(isCreator);
        Ladder.Object.SetActive(!isCreator);
    }

    /// <summary>Lights the rungs whose rewards the player has collected.</summary>
    /// <param name="targets">The numbers of the rungs, from 0.</param>
    public void MarkTargetsCompleted(IReadOnlyList<int> targets)
    {
        completed_ += targets.Count;
        ShowTargets();
        // The last number of a climb may be the crown's, which has no rung. With a target of 10
        // there are rungs 0 to 8, and a climb from 8 to 10 friends brings 8 and 9; the 9 is
        // skipped.
        foreach (var target in targets)
            if (target < m_inviteTargets.Count) m_inviteTargets[target].MarkCompleted();
    }

    /// <summary>Brings the next rung into view.</summary>
    public void SetScrollView(int friends, float seconds)
    {
        // With all rungs done, the count lies past the end of the list, so the last rung is shown
        // instead.
        if (m_inviteTargets.Count > 0) Ladder.ScrollToTargetObject(m_inviteTargets[Math.Min(friends, m_inviteTargets.Count - 1)].Object, seconds);
    }

    /// <summary>Scrolls from the stars down to the village, for players who see the ladder for the first time.</summary>
    public void ScrollFromTopToBottom(Action onComplete) => StartRoutine(Descend(onComplete));

    private IEnumerator Descend(Action onComplete)
    {
        const float Look = 1, Time = 2.5f;
        // The stars are at the start of the range in an upright window but at its end in a broad
        // one, so start and goal swap with the direction.
        Ladder.Offset = Ladder.Horizontal ? Ladder.Range : default;
        yield return Wait.Seconds(Look);
        SoundManager.Instance.PlaySound(SOUNDS.REFERRAL_SCROLL_DOWN, SOUNDPOOL.COMMON);
        Ladder.ScrollTo(Ladder.Horizontal ? default : Ladder.Range, Time, Ease.InSine);
        yield return Wait.Seconds(Time);
        onComplete();
    }

    /// <summary>Lets the cart climb past the rungs of the new friends.</summary>
    /// <param name="currentProgression">How many friends there are now.</param>
    /// <param name="onComplete">Gets the numbers of those rungs, from 0.</param>
    public void SetProgression(int currentProgression, Action<IReadOnlyList<int>> onComplete)
    {
        // If the cart is already there, nothing moves and onComplete isn't called.
        if ((int)at_ < currentProgression) StartRoutine(Climb((int)at_, currentProgression, onComplete));
    }

    private IEnumerator Climb(int from, int to, Action<IReadOnlyList<int>> onComplete)
    {
        var time = (to - from) * PerRung;
        InviteButton.Interactable = false;
        Head.RotateWheels(time, to - from);
        SetScrollView(to, time);
        yield return Tween.Number((float)from, to, time, ShowProgress).Ease(Ease.OutCubic).Target(this);
        CheckCreatorStatus(to);
        // From 3 to 5 friends the cart takes .6 seconds, and the callback gets 3 and 4: the rungs
        // of the fourth and fifth friend.
        onComplete([.. Enumerable.Range(from, to - from)]);
        InviteButton.Interactable = true;
    }

    private void OnInviteFriendClicked()
    {
        Referral.Invites.DoInviteAction(Referral.Tour.IsFtueActive() ? "invite_tab_main_ftue" : "invite_tab_main");
        // Moves the tour on only while it highlights the first target; at other steps the press
        // just invites.
        Referral.Tour.OnInviteButtonClicked();
    }

    private void OnBecomeCreatorClicked()
    {
        SoundManager.Instance.PlayClickSound();
        Referral.ShowBecomeCreatorPopup();
    }
}

/// <summary>A rung of the ladder.</summary>
public sealed class InviteTarget : Component
{
    private const float SideOffset = 338, StepOffset = 150;

    [Bound] private Picture Ladder = null!, Stone = null!;
    [Bound] private SceneObject Stripe = null!;
    [Bound] private InviteReward Reward = null!;
    [Bound] private Label Number = null!;
    private bool isOnFirstSide_, isStriped_;

    public void Init(int friends, List<TokkaraPassReward> rewards, bool isOnFirstSide)
    {
        (isOnFirstSide_, isStriped_) = (isOnFirstSide, friends % 2 == 0);
        Number.Text = $"{friends}";
        Reward.Object.SetActive(rewards.Count > 0);
        Reward.Init(rewards);
    }

    public void Show(bool isDone, bool isNext)
    {
        Ladder.Art = isDone ? "Art/referral-ladder-lit" : "Art/referral-ladder";
        Stone.Art = isDone ? "Art/referral-rung-done" : isNext ? "Art/referral-rung-next" : "Art/referral-rung-later";
        Views.Set(Number.Object, "color", isNext && !isDone ? "ink" : "cream");
        Reward.SetCompleted(isDone, isNext);
    }

    public void MarkCompleted() => Reward.AnimateTick();

    public void Arrange(bool isBroad)
    {
        Ladder.Frame.Rotation = isBroad ? 90 : 0;
        // Only rows reach from edge to edge.
        Stripe.SetActive(isStriped_ && !isBroad);
        // 1 puts the reward to the right of an upright ladder or above a lying one, -1 on the
        // opposite side. The notch goes to the edge that faces the ladder: for 1 that is the left
        // or the bottom one.
        var side = isOnFirstSide_ ? 1 : -1;
        Reward.Frame.Size = new(416, isBroad ? 132 : 180);
        Reward.Frame.AnchoredPosition = isBroad ? new(0, side * StepOffset) : new(side * SideOffset, 0);
        Reward.PointTo(isBroad ? new(.5f, side > 0 ? 0 : 1) : new(side > 0 ? 0 : 1, .5f));
    }
}

/// <summary>
/// The box with the rewards of a rung. It is faded and ticked when they are collected, and locked
/// while the rung is neither done nor next.
/// </summary>
public sealed class InviteReward : Component
{
    private const byte Faded = 107;
    private const float TickFades = .3f, SignInside = 14;

    [Bound] private Frame Notch = null!;
    [Bound] private SceneObject Face = null!, Icon = null!, Lock = null!;
    [Bound] private Picture Tick = null!;
    private readonly List<(Picture Thing, Label Amount)> m_rewardIcons = [];

    /// <summary>
    /// Adds icons without removing earlier ones, so it is to be called once for each box; Build
    /// makes new rungs instead of filling old ones again. If two or more rewards have a number, all
    /// icons of the box get the smaller picture and type.
    /// </summary>
    public void Init(List<TokkaraPassReward> rewards)
    {
        foreach (var reward in rewards)
        {
            var (icon, look) = (Icon.Copy(Face), RewardRendererHelper.GetRenderValues(reward));
            icon.SetActive(true);
            var (thing, amount) = (icon.GetComponentInChildren<Picture>()!, icon.GetComponentInChildren<Label>()!);
            // One of a thing needs no number.
            (thing.Art, amount.Text) = (look.Art, reward.point > 1 ? look.Text : "");
            amount.Object.SetActive(reward.point > 1);
            // Two numbers need their room.
            if (rewards.Count(one => one.point > 1) > 1) (thing.Frame.Height, amount.FontSize) = (60, 46);
            m_rewardIcons.Add((thing, amount));
        }
    }

    /// <summary>
    /// The tick has to be active already, which MarkTargetsCompleted sees to by calling ShowTargets
    /// first.
    /// </summary>
    public void AnimateTick()
    {
        Tick.Color = Tick.Color.WithAlpha(0);
        Tick.Fade(1, TickFades);
    }

    /// <summary>Points the notch towards the ladder. Tick and lock stand in the corner that the cart doesn't pass.</summary>
    public void PointTo(Vector2 edge)
    {
        (Notch.AnchorMin, Notch.AnchorMax, Notch.AnchoredPosition) = (edge, edge, default);
        // Takes the side away from the notch, and the top or right where the notch leaves that
        // open. An edge of (0, .5) gives the corner (1, 1), and the signs move by (-14, -14), back
        // into the box.
        var corner = new Vector2(edge.X == 1 ? 0 : 1, edge.Y == 1 ? 0 : 1);
        foreach (var sign in new[] { Tick.Frame, Lock.Frame })
            (sign.AnchorMin, sign.AnchorMax, sign.AnchoredPosition) = (corner, corner, (new Vector2(.5f) - corner) * 2 * SignInside);
    }

    public void SetCompleted(bool isDone, bool isNext)
    {
        GetComponent<Looks>()!.Set("done", isDone);
        GetComponent<Looks>()!.Set("next", isNext);
        Tick.Object.SetActive(isDone);
        Lock.SetActive(!isDone && !isNext);
        foreach (var (thing, amount) in m_rewardIcons)
        {
            // 107 of 255 is about .42, which keeps the picture in step with the "cream/42" of its
            // amount.
            thing.Color = thing.Color.WithAlpha(isDone ? Faded : byte.MaxValue);
            Views.Set(amount.Object, "color", isNext ? "ink" : isDone ? "cream/42" : "cream");
        }
    }
}

/// <summary>The cart on the ladder, which shows the number of friends.</summary>
public sealed class ProgressHead : Component
{
    [Bound] private Frame[] Wheel = null!;
    [Bound] private Label Count = null!;

    public void SetProgress(int friends)
    {
        Count.Text = $"{friends}";
        Object.SetActive(friends > 0);
    }

    public void RotateWheels(float seconds, int rungs)
    {
        // Each rung is half a turn, and the first two wheels turn against the others: two rungs
        // give -360 and 360 degrees.
        foreach (var (i, wheel) in Wheel.Index()) wheel.Rotate(wheel.Rotation + (i < 2 ? -180 : 180) * rungs, seconds);
    }
}

/// <summary>A banner with the great prize, and how many gold orbs the player has for it.</summary>
public sealed class StoreBanner : Component
{
    [Bound] private Picture Prize = null!;
    [Bound] private Label PrizeName = null!, GoldText = null!;
    [Bound] private ProgressBar Gold = null!;
    [Bound] private Button StoreButton = null!;
    [Bound] private SceneObject Owned = null!;

    private static ReferralController Referral => ReferralController.Instance;

    protected override void OnEnabled() => Follow(Vantor.VantorController.Instance.OnEconomyUpdate, UpdateGoldOrbs);

    public void Init()
    {
        // Without a look for the prize, the banner stays as it is.
        if (Referral.Store.PremiumLook is not { } look) return;
        var pack = Referral.Store.PremiumPack;
        Prize.Art = ReferralStoreController.PictureOf(look);
        PrizeName.UpdateTokenAndRefresh(look.RewardTextName);
        StoreButton.Object.SetActive(pack != null);
        Owned.SetActive(pack == null);
        UpdateGoldOrbs();
    }

    /// <summary>
    /// Runs from Init and again whenever the economy changes while the banner is enabled. No pack
    /// counts as owned: the bar is filled with 1 of 1 and the text is left empty.
    /// </summary>
    private void UpdateGoldOrbs()
    {
        var (pack, gold) = (Referral.Store.PremiumPack, ReferralController.Economy.goldOrbs.free);
        var price = Referral.Store.GetPremiumRewardPrice();
        (Gold.Max, Gold.Value) = pack == null ? (1, 1) : (price, gold);
        GoldText.Text = pack == null ? "" : $"{Utils.GetLocaleNumber(gold)} / {Utils.GetLocaleNumber(price)}";
    }

    private void OnStoreButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "referral", "store_banner", "store");
        // The banner has to lie inside a ReferralBasePopup, whose tabs it switches.
        Object.GetComponentInParent<ReferralBasePopup>()!.SetActiveTab(PopupTabType.STORE);
    }

    private void OnPremiumRewardClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "referral", "store_banner", "premium_reward");
        Referral.ShowInfoPopup("store_banner_premium_reward");
    }
}
