/*
 * Shows one seat of a team, either taken by a player or free. Init gives the seat its number and
 * callback; SetPlayerInfo can then be called again whenever the team changes, and picks the look
 * before it hands over to UpdateScore. The score itself comes from the global events controller,
 * not from the player record. The player and the last score are kept between calls, so that a
 * refresh can tell a new teammate from the same one and count up from the old score.
 */
namespace Duzu;

/// <summary>A seat of the team: a teammate with their points, or a button to invite somebody.</summary>
public sealed class TeammateInfo : Component
{
    private const float Hop = .1f;

    [Bound] private Portrait ProfilePic = null!;
    [Bound] private Label NameText = null!, Score = null!;
    [Bound] private SceneObject FriendBG = null!, NoFriendBG = null!, RedDot = null!;
    [Bound] private Button InviteButton = null!, BellIcon = null!;

    private TeamPlayer? teammateInfo_;
    /// <summary>
    /// The score last handed to the label, from which the next count starts.
    /// </summary>
    private double progress_;

    public bool IsSelfView() => teammateInfo_?.Pid == CoOpController.Me;
    private int position_;
    private Action onInviteClicked = static () => { };

    private static CoOpController CoOp => CoOpController.Instance;

    /// <param name="position">The number of the seat, from 1.</param>
    /// <param name="onInviteClicked">Called when the player presses a free seat.</param>
    public void Init(int position, Action onInviteClicked)
    {
        (position_, this.onInviteClicked) = (position, onInviteClicked);
        Object.Name = $"TeammateInfo_{position}";
    }

    /// <summary>Lets the player remind the teammate again: once for each time that the event is opened.</summary>
    public void AllowNudge() => BellIcon.Interactable = true;

    /// <param name="player">Null for a free seat.</param>
    /// <param name="animate">Whether points count up.</param>
    public void SetPlayerInfo(TeamPlayer? player, bool animate)
    {
        // Has to be compared before teammateInfo_ is overwritten.
        var isSame = teammateInfo_?.Pid == player?.Pid;
        teammateInfo_ = player;
        FriendBG.SetActive(player != null);
        NoFriendBG.SetActive(player == null);
        if (player == null) return;
        ProfilePic.Show(player.Pid, player.Avatar, player.CustomPicUrl ?? "");
        if (IsSelfView()) NameText.UpdateTokenAndRefresh("YOU_TOKEN");
        else NameText.UpdateTextAndRefresh(player.Name);
        // Nobody is behind a computer player who could be reminded.
        BellIcon.Object.SetActive(!IsSelfView() && player.Pid.All(char.IsAsciiDigit) && CoOp.State == TournamentState.TOURNAMENT_STARTED);
        // A new player counts from 0 and can be reminded. The same player keeps both values, so a
        // refresh doesn't bring back a bell that was already used.
        if (!isSame) (progress_, BellIcon.Interactable) = (0, true);
        UpdateScore(animate);
    }

    private void UpdateScore(bool withAnimation)
    {
        // SetPlayerInfo calls this only for a taken seat, so teammateInfo_ isn't null. A player
        // without event data has 0.
        var score = GlobalEventsController.Instance.GetPlayerDataForEvent(CoOp.GetEventId(), teammateInfo_!.Pid)?.Progress ?? 0;
        var before = progress_;
        // Stored before the animation runs, so a call in the middle of a count starts from its
        // goal and not from the number on screen.
        progress_ = score;
        // Only a rise counts up: 90 to 120 is animated, 120 to 90 is shown at once.
        if (!withAnimation || score <= before)
        {
            Score.Text = Utils.GetLocaleNumber((long)score);
            return;
        }
        new Sequence().Append(Frame.Scale(1.1f, Hop))
            .Append(Utils.NumberTickerAction((long)before, (long)score, value => Score.Text = Utils.GetLocaleNumber(value)))
            .Append(Frame.Scale(1, Hop)).Target(Frame);
    }

    public void AnimateWave() => Utils.AnimateWaveX(Object);
    public void SetRedDot(bool show) => RedDot.SetActive(show);
    /// <summary>
    /// Affects the invite button alone; the bell has its own rules in SetPlayerInfo.
    /// </summary>
    public void DisableInteractions(bool isOver) => InviteButton.Interactable = !isOver;

    private void OnInviteClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", position_, "member_invite_vantor", "", "", CoOp.GetTeam()?.TeamId ?? "", CoOp.Config?.EventUniqueId ?? "");
        ActionShowPopup.Create(POPUPS.CO_OP_INVITE_TEAMMATES_POPUP).RunAction();
        onInviteClicked();
    }

    private void OnBellIconClicked()
    {
        // Comes before the bell is disabled, so that a press while offline doesn't use up the
        // reminder.
        if (teammateInfo_ == null || Utils.CheckAndShowOfflinePopup()) return;
        // Quick taps remind once.
        BellIcon.Interactable = false;
        TW.StatsController.CountV2("button", 1, "friend_nudge", teammateInfo_.Pid, "", CoOp.GetTeam()?.TeamId ?? "", CoOp.Config?.EventUniqueId ?? "");
        // Swings to one side, across to the other and back to rest, in 0.4 seconds altogether.
        new Sequence().Append(BellIcon.Frame.Rotate(30, .1f).Ease(Ease.InOutSine)).Append(BellIcon.Frame.Rotate(-30, .2f).Ease(Ease.InOutSine))
            .Append(BellIcon.Frame.Rotate(0, .1f).Ease(Ease.InOutSine));
        // Shown before the request goes out, so it doesn't depend on the answer.
        Tooltip.Show(BellIcon.Object, "COOP_REMINDER_SEND", duration: 2);
        CoOp.SendNudgeRequest(teammateInfo_);
    }
}
