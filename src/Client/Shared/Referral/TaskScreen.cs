using Vantor;

namespace Duzu;

/// <summary>The page with the tasks of the player, and of the friends whom they have brought.</summary>
public sealed class TaskScreen : Component
{
    private const float UntilRowLeaves = 1;

    [Bound] private EnterRefCode EnterRefCode = null!;
    [Bound] private SceneObject FriendsTaskDivision = null!, List = null!, Lists = null!, How = null!, Beside = null!, Chosen = null!;
    [Bound] private Label FriendCount = null!;
    [Bound] private Button NudgeAllButton = null!;
    [Bound] private ScrollView Groups = null!;
    [Bound] private TaskGroupCard Group = null!;

    private readonly Dictionary<string, TaskGroupCard> m_taskGroupCards = [];
    private bool hasSaidHow_;
    private TaskGroupCard? chosen_;

    private static ReferralController Referral => ReferralController.Instance;
    private static string Me => UserController.GetCurrentUser()?.Pid ?? "";

    public TaskGroupCard? Grandma => m_taskGroupCards.GetValueOrDefault(REFERRAL.GRANDMA_PID);

    protected override void OnCreated() => EnterRefCode.Init(code => Log.Watch(BecomeRefereeAction(code)));
    protected override void OnEnabled() => hasSaidHow_ = false;

    /// <summary>Arranges the page. In a broad window the tasks of the chosen row show beside the list, and no row unfolds.</summary>
    public void Arrange(bool isBroad)
    {
        if (isBroad == Beside.ActiveSelf) return;
        Beside.SetActive(isBroad);
        chosen_ = null;
        var open = m_taskGroupCards.Values.FirstOrDefault(group => group.IsExpanded);
        foreach (var group in m_taskGroupCards.Values) group.SetExpanded(false, isAnimated: false);
        open?.SetExpanded(true, isAnimated: false);
        ChooseFirst();
    }

    private void ChooseFirst()
    {
        if (Beside.ActiveSelf && !chosen_.Exists())
            m_taskGroupCards.Values.OrderBy(group => group.Object.SiblingIndex).FirstOrDefault(group => group.CanOpen)?.SetExpanded(true, isAnimated: false);
    }

    /// <summary>Whether tasks show beside the list: rows don't unfold then.</summary>
    internal bool ShowsBeside => Beside.ActiveSelf;

    internal SceneObject PlaceFor(TaskGroupCard group)
    {
        var before = chosen_;
        chosen_ = group;
        if (before.Exists() && before != group) before.SetExpanded(false, isAnimated: false);
        return Chosen;
    }

    public void RefreshInfo()
    {
        var (mine, friends) = (Referral.Tasks.GetMyTasksInfo(), Referral.GetFriendOrder());
        // Players who were brought by a friend have entered a code already.
        var canEnterCode = mine == null && VantorController.Instance.PlayerMeta.RefereeId.Length == 0 && PromoController.Instance.CanPlayerEnterPromoCode();
        // The row with the code leaves by itself when one was right.
        if (!EnterRefCode.IsLeaving) EnterRefCode.Object.SetActive(canEnterCode);
        FriendsTaskDivision.SetActive(friends.Count > 0);
        FriendCount.Text = $"{friends.Count}";
        NudgeAllButton.Object.SetActive(friends.Count > 1);
        RefreshNudgeAll();
        string[] shown = [.. mine == null ? [] : new[] { Me }, .. friends];
        foreach (var gone in m_taskGroupCards.Keys.Except(shown).ToArray())
        {
            m_taskGroupCards[gone].SetExpanded(false, isAnimated: false);
            // The card exists until the frame ends, and would keep another one from being chosen.
            if (chosen_ == m_taskGroupCards[gone]) chosen_ = null;
            m_taskGroupCards[gone].Object.Destroy();
            m_taskGroupCards.Remove(gone);
        }
        foreach (var pid in shown)
        {
            if (!m_taskGroupCards.TryGetValue(pid, out var group))
            {
                m_taskGroupCards[pid] = group = Views.Copy(Group, List);
                if (pid != Me) TW.StatsController.CountV2("visit", 1, "referral", "task_screen", pid, $"{m_taskGroupCards.Count - (mine == null ? 1 : 2)}");
            }
            group.Object.MoveToFront();
            // The heading stands between the player's own and those of friends.
            if (pid == Me) FriendsTaskDivision.MoveToFront();
            group.Init(pid, pid == Me ? mine! : Referral.GetFriendTasksInfo(pid), isMine: pid == Me);
        }
        Lists.SetActive(shown.Length > 0);
        How.SetActive(shown.Length == 0);
        ChooseFirst();
        if (shown.Length > 0 || canEnterCode || hasSaidHow_) return;
        hasSaidHow_ = true;
        Referral.ShowInfoPopup("no_tasks");
    }

    /// <summary>Switches off the button that reminds all friends when nobody is left to be reminded.</summary>
    internal void RefreshNudgeAll() => NudgeAllButton.Interactable = Referral.GetFriendOrder().Any(Referral.CanNudge);

    public void CheckAndSetScrollToBottomOfCard(TaskGroupCard group) => Groups.EnsureVisibility(group.Object);

    private void NudgeAllFriends()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "referral", "nudge_all", $"fc_{Referral.GetFriendOrder().Count}");
        Referral.SendNudgeToFriend(Referral.GetFriendOrder().Where(Referral.CanNudge));
        RefreshInfo();
    }

    private async Task BecomeRefereeAction(string code) => OnRefereeAdded(await ReferralTaskController.OnBecomeRefereeAction(code));

    /// <summary>Shows the player's own tasks in place of the row for a friend's code. If the code was refused, the player can try again.</summary>
    private void OnRefereeAdded(bool success)
    {
        if (!success)
        {
            EnterRefCode.Refuse();
            return;
        }
        EnterRefCode.ShowTickMark();
        Schedule(() => EnterRefCode.Remove(RefreshInfo), UntilRowLeaves);
    }
}

/// <summary>A field for the code of the friend who has brought the player.</summary>
public sealed class EnterRefCode : Component
{
    private const float Sliding = .5f, Beyond = 1.3f;

    [Bound] private TextField CodeField = null!;
    [Bound] private Button ArrowButton = null!;
    [Bound] private SceneObject Tick = null!;
    private Action<string> onCodeEntered_ = _ => { };

    public bool IsLeaving { get; private set; }

    protected override void OnCreated() => CodeField.Submitted += _ => OnArrowClicked();

    public void Init(Action<string> onCodeEntered) => onCodeEntered_ = onCodeEntered;

    private void OnArrowClicked()
    {
        if (!ArrowButton.Interactable) return;
        SoundManager.Instance.PlayClickSound();
        Utils.ShowSpinner(ArrowButton.Object);
        onCodeEntered_(CodeField.Text);
    }

    /// <summary>Lets the player try again; what was typed stays.</summary>
    public void Refuse()
    {
        Utils.HideSpinner(ArrowButton.Object);
        var home = CodeField.Frame.AnchoredPosition;
        Tween.Number(0f, 1f, .4f, part => CodeField.Frame.AnchoredPosition = home with { X = home.X + 18 * (1 - part) * MathF.Sin(part * MathF.PI * 6) })
            .Target(this);
    }

    public void ShowTickMark()
    {
        IsLeaving = true;
        Utils.HideSpinner(ArrowButton.Object);
        ArrowButton.Object.SetActive(false);
        Tick.SetActive(true);
    }

    public void Remove(Action onComplete) =>
        Frame.MoveAnchored(Frame.AnchoredPosition with { X = Beyond * Frame.Width }, Sliding).Ease(Ease.InBack).OnComplete(() =>
        {
            IsLeaving = false;
            onComplete();
        });
}
