/*
 * Holds the layer that covers the table before a game of teams, created when first asked for and
 * then reused. PreGameStartLayer2v2 shows either the code to share or the four waiting places, and
 * sets up the chosen one after making it active. When the game starts, the waiting places give way
 * to a versus animation. Its callbacks run when the animation ends or when the component is
 * disabled, whichever comes first.
 */
namespace Duzu;

public partial class ComponentHolder
{
    private PreGameStartLayer2v2? preGameStartLayer2v2_;

    /// <summary>The layer that shows before games of teams. It's made for the first such game.</summary>
    public PreGameStartLayer2v2 PreGameStartLayer2v2 => preGameStartLayer2v2_ ??= Views.Create<PreGameStartLayer2v2>("Board/PreGameStart2v2", WorldCanvas);
    /// <summary>
    /// Lets callers ask without creating the layer, which reading PreGameStartLayer2v2 would do.
    /// Code that merely hides the layer should check this first.
    /// </summary>
    public bool HasPreGameStartLayer2v2 => preGameStartLayer2v2_ != null;
}

/// <summary>Shows, before a game of teams, the code for the partner, then the four who play, then the start.</summary>
public sealed class PreGameStartLayer2v2 : Component
{
    [Bound] private WaitingLayerComponent_2v2 WaitingLayerComponent = null!;
    [Bound] private ShareAndInviteLayer2v2 ShareAndInviteLayer = null!;
    [Bound] private SceneObject ClassicBG = null!;
    [Bound] private SceneObject RushBG = null!;
    [Bound] private SceneObject BoltBG = null!;
    [Bound] private SceneObject BGContainer = null!;

    public WaitingLayerComponent_2v2 GetWaitingLayer() => WaitingLayerComponent;
    public ShareAndInviteLayer2v2 GetShareAndInviteLayer() => ShareAndInviteLayer;

    protected override void OnCreated()
    {
        var rule = GameController.Instance.RuleType;
        // Rules without a background of their own, DASH_DEATH among them, get the classic one.
        ClassicBG.SetActive(rule is not (RuleType.RUSH or RuleType.BOLT));
        RushBG.SetActive(rule == RuleType.RUSH);
        BoltBG.SetActive(rule == RuleType.BOLT);
        // The canvas may be missing, in which case its parts of the count are left empty.
        var (canvas, place) = (BGContainer.GetComponentInParent<Canvas>(), BGContainer.Frame.LocalPosition);
        TW.StatsController.CountV2("debug", 1, "boardDebug", $"{rule}_wait", $"{canvas?.Layer}_{canvas?.Order}",
            FormattableString.Invariant($"({place.X:0.00}, {place.Y:0.00}, 0.00)"));
    }

    public void ShowWaitingLayer()
    {
        Show(false);
        WaitingLayerComponent.Initialize();
    }

    public void ShowShareAndInviteLayer(string code)
    {
        Show(true);
        ShareAndInviteLayer.Initialize(code);
    }

    /// <summary>
    /// Exactly one of the two layers is left active, and the object around them is switched on
    /// because hiding may have switched it off.
    /// </summary>
    private void Show(bool share)
    {
        Object.SetActive(true);
        ShareAndInviteLayer.Object.SetActive(share);
        WaitingLayerComponent.Object.SetActive(!share);
    }

    private void OnLeavePressed() => BaseJoinPrivateTablePopup.AskToLeave();
}

/// <summary>Shows the table's code for the partner.</summary>
public sealed class ShareAndInviteLayer2v2 : Component
{
    private const float MessageStays = 2;
    /// <summary>
    /// The partner takes place 2 and the player place 0, so partners don't have neighbouring
    /// numbers.
    /// </summary>
    private const int PartnerSeat = 2;

    [Bound] private Label PrivateKey = null!;
    [Bound] private WaitingLayerProfileComponent Me = null!;
    [Bound] private WaitingLayerProfileComponent Partner = null!;

    public void Initialize(string code)
    {
        TW.StatsController.CountV2("gameplay", 1, "invite_fullscreen");
        PrivateKey.Text = code;
        Me.Show(GameController.Instance.Game, 0);
        Partner.Show(GameController.Instance.Game, PartnerSeat);
    }

    private void OnCopyClicked()
    {
        Application.Clipboard = PrivateKey.Text;
        ActionShowInGameGenericMsg.Create("CODE_COPIED", MessageStays).RunAction();
    }

    private void OnInvaitClicked()
    {
        TW.StatsController.CountV2("button", 1, "invite_fullscreen", "friend", UserController.GetCurrentUser()?.PromoCode ?? "",
            UserController.GetCurrentUser()?.Country ?? "");
        FriendsActionsPopup.ShowInGameInvite();
    }

    private void OnShareViaClicked()
    {
        TW.StatsController.CountV2("button", 1, "share_n_invite", "2v2_friends_game", "native");
        GameController.Instance.StartShare();
        ActionShowInGameGenericMsg.Create("INVITATION_COPIED", MessageStays).RunAction();
    }
}

/// <summary>Shows four places that fill; then one team meets the other.</summary>
public sealed class WaitingLayerComponent_2v2 : Component
{
    private const string VersusClip = "Versus";

    [Bound] private WaitingLayerProfileComponent[] PlayerProfiles = null!;
    [Bound] private Label HeadingText = null!;
    [Bound] private SceneObject VersusLayer = null!;
    [Bound] private Animator VersusAnimator = null!;
    /// <summary>
    /// Callbacks waiting for the end of the animation; null when none is due.
    /// </summary>
    private Action? onVsAnimationComplete_;

    public void Initialize()
    {
        // Clears what an earlier clash left. AnimateAndHide takes an active animator as a sign
        // that the clash is running, so without this the next one would return before scheduling
        // its end.
        VersusAnimator.Object.SetActive(false);
        VersusLayer.SetActive(true);
        UpdateConnectionState("WAITING_FOR_PLAYERS");
    }

    protected override void OnDisabled()
    {
        // The scheduled end is dropped and the callbacks run at once, so whoever waits for the
        // clash isn't left hanging when the layer goes early.
        CancelAll();
        CompleteVersus();
    }

    /// <summary>
    /// An empty token falls back to the waiting text; null isn't accepted.
    /// </summary>
    public void UpdateConnectionState(string token) => HeadingText.UpdateTokenAndRefresh(token.Length > 0 ? token : "WAITING_FOR_PLAYERS");

    /// <summary>Shows the places as the table is now.</summary>
    public void ShowPlayers(Game game)
    {
        // The index of a profile is also the place it shows, so the order of the bound array
        // matters.
        for (var i = 0; i < PlayerProfiles.Length; i++) PlayerProfiles[i].Show(game, i);
    }

    /// <summary>Lets one team meet the other, then calls back: once, whatever happens to the animation.</summary>
    public void AnimateAndHide(Action onComplete)
    {
        // Added before the check below, so a second call during the clash doesn't restart it, yet
        // its callback runs at the same end.
        onVsAnimationComplete_ += onComplete;
        UpdateConnectionState("GAME_STARTING_GAME");
        if (VersusAnimator.Object.ActiveSelf) return;
        VersusLayer.SetActive(false);
        VersusAnimator.Object.SetActive(true);
        VersusAnimator.Play(VersusClip);
        // The end comes from a timer of the animation's length, not from the animator itself.
        Schedule(CompleteVersus, VersusAnimator.Length);
    }

    private void CompleteVersus()
    {
        // The field is emptied before the call because a callback may hide the layer, which leads
        // through OnDisabled back to here. That second pass then finds null and does nothing, so
        // no callback runs twice.
        var complete = onVsAnimationComplete_;
        onVsAnimationComplete_ = null;
        complete?.Invoke();
    }
}
