namespace Duzu;

/// <summary>The card of a player in a list: their picture, which leads to their profile, a line about them, and buttons for what can be done.</summary>
public sealed partial class FriendsCard : Component, IInboxCardView
{
    private const int LongestName = 10;

    [Bound] private Portrait ProfilePic = null!;
    [Bound] private Picture StatusIcon = null!;
    [Bound] private Label LastActiveText = null!, YourScore = null!, OpponentScore = null!, CoinAmount = null!;
    [Bound] private SceneObject NewDot = null!, Sent = null!, Score = null!, CoinIcon = null!;
    [Bound] private ProviderBadge friendIndicatorImage = null!;
    [Bound] private PlayerNameUI PlayerName = null!;
    /// <summary>A button for each thing that can be done with people, by its name.</summary>
    [Bound] private Button[] Deeds = null!;

    private readonly Dictionary<string, Func<Task>> doing_ = [];
    /// <summary>What the picture leads to; null for nothing.</summary>
    private Action? OnProfileView;
    private int shows_;

    public InvitableFriend Person { get; private set; } = new();

    protected override void OnCreated()
    {
        foreach (var button in Deeds) button.Clicked += () => Log.Watch(Press(button));
    }

    /// <param name="person">The person.</param>
    /// <param name="note">The line about them.</param>
    /// <param name="status">The sign at the picture; null for none.</param>
    /// <param name="deeds">The buttons by their names, from the left.</param>
    public void Show(InvitableFriend person, string note, string? status = null, params (string Name, Func<Task> Do)[] deeds)
    {
        // Whoever is shown once more may still wait for an answer.
        var isSame = person.Pid == Person.Pid;
        if (!isSame) shows_++;
        Person = person;
        OnProfileView = () => ActionShowPlayerProfile.Create(person.Pid, person.Name, person.SnAvatarId).RunAction();
        ProfilePic.Show(person.Pid, person.SnAvatarId);
        StatusIcon.Object.SetActive(status != null);
        if (status != null) StatusIcon.Art = status;
        ShowSource(person, friendIndicatorImage);
        ShowName(person, PlayerName);
        LastActiveText.UpdateTextAndRefresh(note);
        Score.SetActive(false);
        CoinIcon.SetActive(false);
        NewDot.SetActive(person.IsNew);
        Sent.SetActive(false);
        doing_.Clear();
        foreach (var (name, act) in deeds) doing_[name] = act;
        foreach (var button in Deeds)
        {
            var isThere = doing_.ContainsKey(button.Object.Name);
            if (!isSame || !isThere) Utils.HideSpinner(button.Object);
            button.Object.SetActive(isThere);
        }
    }

    /// <summary>Shows the provider from which the player knows somebody; nothing when it's the game.</summary>
    internal static void ShowSource(InvitableFriend person, ProviderBadge badge)
    {
        var provider = person.IsFbFriend() ? FriendsSyncController.Instance.BannerModel.Provider : "";
        badge.Object.SetActive(provider.Length > 0);
        if (provider.Length > 0) badge.Show(provider);
    }

    internal static void ShowName(InvitableFriend person, PlayerNameUI name) =>
        name.SetData(Utils.TruncateString(person.Name, LongestName),
            NameInGoldController.OfFriend(person.Pid, ProfileServiceController.Instance.Get(person.Pid).GetValueOrDefault(person.Pid)?.NameLook ?? ""));

    protected override void OnEnabled()
    {
        Follow(ProfileServiceController.Instance.ProfileUpdated, OnProfiles);
        Follow(Controller.FriendsListChanged, RefreshInInbox);
        Follow(StatusController.Instance.onFriendStatusUpdate, (_, _) => RefreshInInbox());
    }

    private void OnProfiles(IReadOnlyCollection<string> pids)
    {
        if (pids.Contains(Person.Pid)) ShowName(Person, PlayerName);
    }

    /// <summary>Says that the picture leads to the profile.</summary>
    internal void TellOfProfile() => ToolTipFtueHandler.ShowTooltipOnce(TkToolTips.FRIEND_POPUP_PROFILE_TOOL_TIP, ProfilePic.Object, "TAP_TO_VIEW_PROFILE");

    public void SetOnProfileViewClick(Action? callback) => OnProfileView = callback;

    private void OnProfileViewClick()
    {
        if (OnProfileView == null) return;
        SoundManager.Instance.PlayClickSound();
        ToolTipFtueHandler.MarkTooltipComplete(TkToolTips.FRIEND_POPUP_PROFILE_TOOL_TIP);
        OnProfileView();
    }

    private async Task Press(Button button)
    {
        if (!doing_.TryGetValue(button.Object.Name, out var act)) return;
        SoundManager.Instance.PlayClickSound();
        await Wait(button, act);
    }

    private async Task Wait(Button button, Func<Task> act)
    {
        var shown = shows_;
        Utils.ShowSpinner(button.Object);
        try { await act(); }
        // By then it may show somebody else.
        finally { if (shown == shows_) Utils.HideSpinner(button.Object); }
    }
}
