namespace Duzu;

/// <summary>The card of another player, with their picture, name and coins. Derived cards add what the player can do about them.</summary>
public abstract class CommonManageFriendsCard : Component
{
    [Bound] private Portrait profilePicComponent = null!;
    [Bound] private Label extraText = null!;
    [Bound] private PlayerNameUI PlayerName = null!;
    [Bound] private ProviderBadge friendIndicatorImage = null!;

    protected string playerId { get; private set; } = "";

    protected void SetupCard(InvitableFriend friend)
    {
        playerId = friend.Pid;
        profilePicComponent.Show(friend.Pid, friend.SnAvatarId);
        FriendsCard.ShowName(friend, PlayerName);
        FriendsCard.ShowSource(friend, friendIndicatorImage);
        extraText.UpdateTextAndRefresh(Utils.GetLocaleNumber(friend.Coins, compress: true));
    }
}

/// <summary>A friend's card with one button, which asks them to something, once.</summary>
public sealed class FriendsActionCard : CommonManageFriendsCard
{
    [Bound] private Button actionButton = null!;
    private Action<string>? onAction;
    private string actionToken = "", actionedToken = "";

    /// <param name="friend">The friend.</param>
    /// <param name="alreadyActioned">Whether they have been asked, or are there.</param>
    /// <param name="onAction">Asks them, by their id.</param>
    /// <param name="actionToken">What the button says before they are asked.</param>
    /// <param name="actionedToken">What the button says after that.</param>
    public void Setup(InvitableFriend friend, bool alreadyActioned, Action<string> onAction, string actionToken, string actionedToken)
    {
        (this.onAction, this.actionToken, this.actionedToken) = (onAction, actionToken, actionedToken);
        SetupCard(friend);
        SetActioned(alreadyActioned);
    }

    private void SetActioned(bool actioned)
    {
        actionButton.Interactable = !actioned;
        actionButton.Label!.UpdateTokenAndRefresh(actioned ? actionedToken : actionToken);
    }

    private void OnActionClicked()
    {
        SoundManager.Instance.PlayClickSound();
        SetActioned(true);
        onAction?.Invoke(playerId);
    }
}

/// <summary>A friend, with the menu of what can be done.</summary>
public sealed class ManageFriendsRemoveCard : CommonManageFriendsCard
{
    [Bound] private Button optionsButton = null!;
    private bool isBlockAction;
    private Action<string, Frame, bool>? onOptionsTapped;

    /// <summary>The button at which a friend's menu hangs; null on the cards of others.</summary>
    public Frame? AnchorFor(string pid) => pid == playerId ? optionsButton.Frame : null;

    /// <param name="friend">The friend.</param>
    /// <param name="onOptionsTapped">Called with their id, where the menu hangs, and whether they can only be blocked.</param>
    public void SetupRemoveCard(InvitableFriend friend, Action<string, Frame, bool> onOptionsTapped)
    {
        (isBlockAction, this.onOptionsTapped) = (friend.IsFbFriend(), onOptionsTapped);
        SetupCard(friend);
    }

    private void OnOptionsClicked()
    {
        SoundManager.Instance.PlayClickSound();
        onOptionsTapped?.Invoke(playerId, optionsButton.Frame, isBlockAction);
    }
}

/// <summary>The card of a player who is blocked.</summary>
public sealed class ManageFriendsBlockCard : CommonManageFriendsCard
{
    [Bound] private Button unblockButton = null!;
    private Func<string, Task>? OnUnblock;

    public void SetupBlockCard(InvitableFriend friend, Func<string, Task> onUnblock)
    {
        OnUnblock = onUnblock;
        if (friend.Pid != playerId) Utils.HideSpinner(unblockButton.Object);
        SetupCard(friend);
    }

    private async Task OnUnblockClicked()
    {
        SoundManager.Instance.PlayClickSound();
        var pid = playerId;
        Utils.ShowSpinner(unblockButton.Object);
        try { if (OnUnblock != null) await OnUnblock(pid); }
        // By then it may show somebody else.
        finally { if (pid == playerId) Utils.HideSpinner(unblockButton.Object); }
    }
}
